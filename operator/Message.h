#pragma once
#include <exception>
#include <map>
#include <string>

#include "engine/data/Json.h"

struct IgnoreCase {
  bool operator()(const std::string& a, const std::string& b) const;
};
using Headers = std::map<std::string, std::string, IgnoreCase>;

struct Request {
  std::string method = "GET";
  // As it stands in an address, after the host's "/": "customers/1001/summary?locale=pt_BR"
  std::string path;
  std::string body;
  Headers headers;
  std::string line = {};  // the network address that it came from
};

struct Response {
  int status = 200;
  std::string body;
  std::string contentType = "application/json";
  Headers headers;
  bool confidential = false;  // holds tokens: never stored to answer a repeated request

  Response() = default;
  Response(const Json& json) : body(JsonText(json)) {}
  Response(std::string text, std::string type) : body(std::move(text)), contentType(std::move(type)) {}
};

// Thrown by an endpoint: nothing that the request changed is kept, and the game gets the error record.
struct Refusal : std::exception {
  int code;
  std::string message;      // for developers, and the identity service's localisation keys
  std::string custMessage;  // shown to the player in place of the game's own text for the code
  int status = 400;
  bool allowRetry = true;

  Refusal(int code, std::string message, std::string custMessage = {}, int status = 400)
      : code(code), message(std::move(message)), custMessage(std::move(custMessage)), status(status) {}
  const char* what() const noexcept override { return message.c_str(); }
  Response Answer() const;
};

// The request makes no sense: a fault of the caller's program, not of the player.
Refusal BadRequest(std::string message);
