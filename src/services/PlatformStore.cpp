#include "services/PlatformStore.h"

#include "engine/data/Files.h"
#include "engine/data/Records.h"

PlatformStore::PlatformStore(const std::filesystem::path& file)
    : prices(FromJson<OrderedMap<std::string, double>>(ParseJson(ReadFile(file)))) {}

double PlatformStore::PriceOf(const std::string& product) const {
  const double* price = prices.Find(product);
  return price ? *price : 0;
}
