#pragma once
#include <cstdint>
#include <functional>
#include <map>
#include <string>
#include <vector>

#include "operator/Message.h"
#include "operator/Password.h"

class Operator;

// Who may call an endpoint.
enum class Caller {
  Anyone,   // an account's ID token is looked at when there is one
  Account,  // header "Authorization: Bearer <ID token>"
  Session,  // header "sessionToken"
  Line,     // whoever knows the name of the {connection}: nobody but its player does
};

// One request on its way through an endpoint.
struct Call {
  Operator& host;
  const Request& request;
  SlowWork& slow;
  int64_t now = 0;            // epoch milliseconds
  std::string uid;            // the caller's account, empty for nobody
  int64_t authenticated = 0;  // when that player last proved who they are
  std::string login;          // the sign-in that this comes from
  std::string customerId;     // the caller's customer id, empty before the first session
  std::string locale = "en_GB";
  std::map<std::string, std::string> parts;  // what stands for "{name}" in the pattern

  const std::string& Part(const std::string& name) const { return parts.at(name); }
  int64_t Number(const std::string& name) const;
  std::string Query(const std::string& name, std::string fallback = {}) const;
  // The body as JSON; refuses the request when it isn't.
  Json Body() const;
  // The member of the body as text; refuses the request when it is missing.
  std::string Text(const std::string& member) const;
  // A text in the caller's language, for `custMessage`.
  std::string Localised(const std::string& key) const;
};

using Handler = std::function<Response(Call&)>;

// Endpoints by method and pattern. "{name}" stands for one part of the path, "{name...}" for all the rest.
class Router {
 public:
  void Get(std::string pattern, Handler handler, Caller caller = Caller::Session);
  void Post(std::string pattern, Handler handler, Caller caller = Caller::Session);
  void Put(std::string pattern, Handler handler, Caller caller = Caller::Session);
  void Patch(std::string pattern, Handler handler, Caller caller = Caller::Session);
  void Delete(std::string pattern, Handler handler, Caller caller = Caller::Session);

  struct Endpoint {
    Handler handler;
    Caller caller;
  };
  // Fills in the call's parts. Refuses an unknown path.
  const Endpoint& Find(Call& call) const;

 private:
  struct Route {
    std::string method;
    std::vector<std::string> pattern;
    Endpoint endpoint;
  };
  std::vector<Route> routes;  // sorted, which puts fixed names before "{...}"

  void Add(const char* method, const std::string& pattern, Handler handler, Caller caller);
};
