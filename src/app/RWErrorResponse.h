#pragma once
#include <string>

// What the backend says of a refused request; without such a record, `code` is the HTTP status.
struct RWErrorResponse {
  int code = 0;
  int responseCode = 0;
  std::string message;
  std::string custMessage;  // the text to show, when the server has one
  bool allowRetry = true;
  template <class V>
  void Members(V&& v) {
    v("code", code);
    v("responseCode", responseCode);
    v("message", message);
    v("custMessage", custMessage);
    v("allowRetry", allowRetry);
  }
};
