#pragma once
#include "account/CustomerSummary.h"
#include "app/BackendRequest.h"
#include "app/Session.h"
#include "services/Services.h"

// What the backend is asked about players and their balances.

// Exchanges the account's proof for a session of the backend. The launch screen explains what is wrong.
struct AuthenticationRequest : BackendRequest<Session> {
  static inline bool offersFirstRun =
      false;  // players made by it begin with the first run; see ./play --help
  explicit AuthenticationRequest(const std::string& idToken)
      : BackendRequest(WebRequest::Post("authorisation/session")
                           .Body({{"token", idToken},
                                  {"firstRun", offersFirstRun},
                                  {"device", Services::Current().device.id}})) {
    needsSession = false;
    supressErrorMessage = true;
  }
  void Read(const Json& json) override;
};

// Brings the player's balance of one currency up to date, or all of them.
struct CurrencyRequest : BackendRequest<Json> {
  explicit CurrencyRequest(const std::string& currencyId = {});
  void Succeeded() override;
};

// The record of a currency, for its picture.
struct CurrencyWithCodeRequest : BackendRequest<Json> {
  explicit CurrencyWithCodeRequest(const std::string& code)
      : BackendRequest(WebRequest::Get("currency/{}", code)) {}
  std::string FileKey() const;  // empty when the record names no picture
};

// Tells the operator how to reach the player: the e-mail address, which may be empty, and the device's
// language.
struct CustomerInfoRequest : BackendRequest<> {
  explicit CustomerInfoRequest(const std::string& email);
};

// Who another player is.
struct GetCustomerSummaryRequest : BackendRequest<CustomerSummary> {
  explicit GetCustomerSummaryRequest(const std::string& customerId)
      : BackendRequest(WebRequest::Get("customers/{}/summary", customerId)) {}
};

// Gives the player a nickname. Who asks shows what is wrong with it.
struct SetCustomerNicknameRequest : BackendRequest<> {
  explicit SetCustomerNicknameRequest(std::string nickname);
  void Succeeded() override;
  const std::string nickname;
};

// With the code of a mail, whoever plays here. The screen that asks tells what is wrong.
struct MailedCodeRequest : BackendRequest<> {
  MailedCodeRequest(const char* endpoint, const Json& body)
      : BackendRequest(WebRequest::Post("identity/{}", std::string(endpoint)).Body(body)) {
    needsSession = false;
    supressErrorMessage = true;
  }
  std::string Problem() const;  // as the sign-in service words it; empty after success
};
struct VerifyEmailRequest : MailedCodeRequest {
  explicit VerifyEmailRequest(const std::string& code) : MailedCodeRequest("verifyEmail", {{"code", code}}) {}
};
struct ResetPasswordRequest : MailedCodeRequest {
  ResetPasswordRequest(const std::string& code, const std::string& password)
      : MailedCodeRequest("resetPassword", {{"code", code}, {"password", password}}) {}
};
