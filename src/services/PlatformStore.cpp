#include "services/PlatformStore.h"

#include "engine/core/World.h"
#include "engine/data/Files.h"
#include "engine/data/Records.h"

PlatformStore::PlatformStore()
    : prices(FromJson<OrderedMap<std::string, double>>(
          ParseJson(ReadFile(ProjectRoot() / "assets/prices.json")))) {}

PlatformStore& PlatformStore::Current() { return World::Current().Get<PlatformStore>(); }

double PlatformStore::PriceOf(const std::string& product) const {
  const double* price = prices.Find(product);
  return price ? *price : 0;
}
