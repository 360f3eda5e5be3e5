#pragma once
#include "services/Services.h"

class SendMailCrossPlatform {
 public:
  // Opens the mail app with a message ready to send.
  static void SendEmail(const std::string& address, const std::string& subject, const std::string& body) {
    Services::Current().browser.WriteMail(address, subject, body);
  }
};
