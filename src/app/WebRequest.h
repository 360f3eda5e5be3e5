#pragma once
#include <string>

#include "engine/data/Http.h"
#include "engine/data/Json.h"
#include "services/WebAddress.h"

// One call of the backend, and its answer once it is there. Each value becomes one part of the path.
//
//   WebRequest::Get("rewards/period/claim/{}", channelId).ChangesSomething()
//   WebRequest::Post("friends/following/").Body({{"nickname", nickname}})
struct WebRequest {
  std::string method;
  std::string path;  // below the backend's base address, or a whole address
  std::string body;
  HttpHeaders headers;
  double timeout = 0;    // seconds; 0 takes what the operator has set
  std::string language;  // of the answer; empty: the player's
  // Carried out at most once, however often it is sent. Off for plain GETs.
  bool once = false;

  int status = 0;     // 0: no answer
  std::string text;   // of the answer
  std::string error;  // of the transport

  template <class... Values>
  using Pattern = fmt::format_string<addresses::Encoded<Values>...>;

  template <class... Values>
  static WebRequest Get(Pattern<Values...> path, const Values&... values) {
    return {"GET", AddressPath(path, values...)};
  }
  template <class... Values>
  static WebRequest Post(Pattern<Values...> path, const Values&... values) {
    return WebRequest{"POST", AddressPath(path, values...)}.ChangesSomething();
  }
  template <class... Values>
  static WebRequest Put(Pattern<Values...> path, const Values&... values) {
    return WebRequest{"PUT", AddressPath(path, values...)}.ChangesSomething();
  }
  template <class... Values>
  static WebRequest Delete(Pattern<Values...> path, const Values&... values) {
    return WebRequest{"DELETE", AddressPath(path, values...)}.ChangesSomething();
  }

  // For the GETs that claim or open something.
  WebRequest ChangesSomething() && {
    once = true;
    return std::move(*this);
  }
  // For the others that only ask: they see the present state each time.
  WebRequest ChangesNothing() && {
    once = false;
    return std::move(*this);
  }
  // A text is sent as it is, anything else as JSON.
  WebRequest Body(const Json& content) && {
    body = content.is_string() ? content.get<std::string>() : JsonText(content);
    return std::move(*this);
  }
  // For texts that come with several requests: the player may choose another language meanwhile.
  WebRequest In(std::string answerLanguage) && {
    language = std::move(answerLanguage);
    return std::move(*this);
  }
  WebRequest Header(std::string name, std::string value) && {
    headers.emplace_back(std::move(name), std::move(value));
    return std::move(*this);
  }
};
