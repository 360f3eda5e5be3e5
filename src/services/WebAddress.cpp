#include "services/WebAddress.h"

#include <curl/curl.h>

#include <algorithm>
#include <memory>

#include "engine/data/Http.h"

namespace {

std::string Taken(char* text) {
  const std::unique_ptr<char, void (*)(void*)> owned(text, curl_free);
  return text ? text : "";
}

std::string PartOf(CURLU* address, CURLUPart part, unsigned flags = 0) {
  char* text = nullptr;
  return curl_url_get(address, part, &text, flags) == CURLUE_OK ? Taken(text) : "";
}

}  // namespace

std::string EncodeAddressPart(std::string_view text) {
  if (text.empty()) return {};
  if (text == "." || text == "..") return text.size() == 1 ? "%2E" : "%2E%2E";
  return Taken(curl_easy_escape(nullptr, text.data(), static_cast<int>(text.size())));
}

std::optional<WebAddress> WebAddress::Parse(const std::string& text) {
  const std::unique_ptr<CURLU, void (*)(CURLU*)> address(curl_url(), curl_url_cleanup);
  if (curl_url_set(address.get(), CURLUPART_URL, text.c_str(), 0) != CURLUE_OK) return std::nullopt;
  WebAddress parsed{PartOf(address.get(), CURLUPART_SCHEME), PartOf(address.get(), CURLUPART_HOST),
                    PartOf(address.get(), CURLUPART_PATH, CURLU_URLDECODE)};
  if ((parsed.scheme != "http" && parsed.scheme != "https") || parsed.host.empty()) return std::nullopt;
  std::string query = PartOf(address.get(), CURLUPART_QUERY);
  while (!query.empty()) {
    const size_t end = std::min(query.find('&'), query.size()), equals = std::min(query.find('='), end);
    parsed.query[Unescaped(query.substr(0, equals), true)] =
        Unescaped(query.substr(std::min(equals + 1, end), end - std::min(equals + 1, end)), true);
    query.erase(0, end + 1);
  }
  return parsed;
}

std::string WebAddress::Query(const std::string& name) const {
  const auto found = query.find(name);
  return found == query.end() ? "" : found->second;
}
