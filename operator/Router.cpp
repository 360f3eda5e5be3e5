#include "operator/Router.h"

#include <algorithm>

#include "engine/data/Http.h"
#include "engine/data/Unicode.h"
#include "operator/Operator.h"

namespace {

std::vector<std::string> Split(std::string_view text, char separator) {
  std::vector<std::string> parts;
  while (!text.empty()) {
    const size_t end = std::min(text.find(separator), text.size());
    if (end > 0) parts.emplace_back(text.substr(0, end));
    text.remove_prefix(std::min(end + 1, text.size()));
  }
  return parts;
}

bool IsRest(const std::string& part) { return part.ends_with("...}"); }

bool Fits(const std::vector<std::string>& pattern, const std::vector<std::string>& path,
          std::map<std::string, std::string>& parts) {
  parts.clear();
  for (size_t i = 0; i < pattern.size(); ++i) {
    if (IsRest(pattern[i])) {
      std::string rest;
      for (size_t j = i; j < path.size(); ++j) {
        const std::string part = Unescaped(path[j]);
        if (part.find('/') != part.npos) throw BadRequest("A part of the path holds a '/'");
        rest += (j > i ? "/" : "") + part;
      }
      parts[pattern[i].substr(1, pattern[i].size() - 5)] = std::move(rest);
      return true;
    }
    if (i >= path.size()) return false;
    if (pattern[i].front() == '{') {
      parts[pattern[i].substr(1, pattern[i].size() - 2)] = Unescaped(path[i]);
    } else if (pattern[i] != path[i]) {
      return false;
    }
  }
  return pattern.size() == path.size();
}

}  // namespace

int64_t Call::Number(const std::string& name) const {
  if (const auto number = ToNumber<int64_t>(Part(name))) return *number;
  throw BadRequest("\"" + name + "\" must be a number");
}

std::string Call::Query(const std::string& name, std::string fallback) const {
  const std::string start = name + "=";
  const size_t mark = request.path.find('?');
  if (mark == request.path.npos) return fallback;
  for (const std::string& pair : Split(std::string_view(request.path).substr(mark + 1), '&'))
    if (pair.starts_with(start)) return Unescaped(pair.substr(start.size()), true);
  return fallback;
}

Json Call::Body() const {
  if (auto json = TryParseJson(request.body)) return std::move(*json);
  throw BadRequest("The body is no JSON");
}

std::string Call::Text(const std::string& member) const {
  const Json body = Body();
  const Json* value = FindMember(body, member);
  if (!value || !value->is_string()) throw BadRequest("The body lacks the text \"" + member + "\"");
  return value->get<std::string>();
}

std::string Call::Localised(const std::string& key) const { return host.texts.Find(key, locale); }

void Router::Get(std::string pattern, Handler handler, Caller caller) {
  Add("GET", pattern, std::move(handler), caller);
}
void Router::Post(std::string pattern, Handler handler, Caller caller) {
  Add("POST", pattern, std::move(handler), caller);
}
void Router::Put(std::string pattern, Handler handler, Caller caller) {
  Add("PUT", pattern, std::move(handler), caller);
}
void Router::Patch(std::string pattern, Handler handler, Caller caller) {
  Add("PATCH", pattern, std::move(handler), caller);
}
void Router::Delete(std::string pattern, Handler handler, Caller caller) {
  Add("DELETE", pattern, std::move(handler), caller);
}

void Router::Add(const char* method, const std::string& pattern, Handler handler, Caller caller) {
  Route route{method, Split(pattern, '/'), {std::move(handler), caller}};
  const auto place = std::upper_bound(routes.begin(), routes.end(), route,
                                      [](const Route& a, const Route& b) { return a.pattern < b.pattern; });
  routes.insert(place, std::move(route));
}

const Router::Endpoint& Router::Find(Call& call) const {
  const std::string_view address = call.request.path;
  const std::vector<std::string> path = Split(address.substr(0, address.find('?')), '/');
  for (const Route& route : routes) {
    if (route.method == call.request.method && Fits(route.pattern, path, call.parts)) return route.endpoint;
  }
  throw Refusal(404, "No such endpoint", {}, 404);
}
