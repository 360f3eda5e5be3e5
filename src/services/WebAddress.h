#pragma once
#include <map>
#include <optional>
#include <string>
#include <string_view>

#include <fmt/format.h>

// Text as one part of a path or as a value of a query: never a separator, and never a step up ("..").
std::string EncodeAddressPart(std::string_view text);

namespace addresses {
template <class T>
using Encoded = std::string;
template <class T>
std::string Encode(const T& value) {
  return EncodeAddressPart(fmt::format("{}", value));
}
}  // namespace addresses

// AddressPath("customers/{}/summary", id): each value becomes one part of the path, whatever it holds.
template <class... Values>
std::string AddressPath(fmt::format_string<addresses::Encoded<Values>...> pattern, const Values&... values) {
  return fmt::format(pattern, addresses::Encode(values)...);
}

// A web address taken apart; http and https only.
struct WebAddress {
  std::string scheme;
  std::string host;
  std::string path;                          // decoded
  std::map<std::string, std::string> query;  // decoded

  static std::optional<WebAddress> Parse(const std::string& text);
  std::string Query(const std::string& name) const;  // empty when missing
};
