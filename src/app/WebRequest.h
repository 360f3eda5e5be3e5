#pragma once
#include <string>

#include "services/WebAddress.h"

// One call of the backend, and its answer once it is there.
//
//   WebRequest::Get(AddressPath("rewards/period/claim/{}", channelId)).ChangesSomething()
struct WebRequest {
  std::string method;
  std::string path;  // below the backend's base address, or a whole address
  std::string body;
  double timeout = 0;  // seconds; 0 takes what the operator has set
  // Carried out at most once, however often it is sent. Off for plain GETs.
  bool once = false;

  int status = 0;     // 0: no answer
  std::string text;   // of the answer
  std::string error;  // of the transport

  static WebRequest Get(std::string path) { return {"GET", std::move(path)}; }
  static WebRequest Post(std::string path) { return Changing("POST", std::move(path)); }
  static WebRequest Put(std::string path) { return Changing("PUT", std::move(path)); }
  static WebRequest Delete(std::string path) { return Changing("DELETE", std::move(path)); }
  // For the GETs that claim or open something.
  WebRequest ChangesSomething() && {
    once = true;
    return std::move(*this);
  }

 private:
  static WebRequest Changing(std::string method, std::string path) {
    return WebRequest{std::move(method), std::move(path)}.ChangesSomething();
  }
};
