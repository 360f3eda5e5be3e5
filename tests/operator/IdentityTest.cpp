#include "operator/Identity.h"

#include <gmock/gmock.h>

#include "operator/TestOperator.h"

namespace {

struct IdentityTest : testing::Test {
  TestOperator test;
  const Json ada = {{"email", "Ada@Example.com"}, {"password", "analytical"}};

  std::string Refused(const std::string& path, const Json& body, const Headers& headers = {}) {
    const Response response = test.Ask("POST", "identity/" + path, body, headers);
    return response.status == 200 ? ""
                                  : ParseJson(response.body).at("error").at("message").get<std::string>();
  }
  // The path of its link.
  std::string LastMail(const std::string& recipient = "ada@example.com") {
    const std::string link = *test.host.store.Value<std::string>(
        "SELECT text FROM mail WHERE recipient = ? ORDER BY id DESC LIMIT 1", recipient);
    EXPECT_TRUE(link.starts_with(test.host.identity.address));
    return link.substr(test.host.identity.address.size());
  }
  static std::string CodeOf(const std::string& link) {
    return link.substr(link.rfind('/') + 1, link.find('?') - link.rfind('/') - 1);
  }
  static Headers As(const Json& account) {
    return {{"Authorization", "Bearer " + account.at("idToken").get<std::string>()}};
  }
};

TEST_F(IdentityTest, AGuestKeepsEverythingWhenLinkingAnAddress) {
  const Json guest = test.Get("POST", "identity/anonymous");
  EXPECT_EQ(guest.at("isAnonymous"), true);
  const Json linked = test.Get("POST", "identity/link", ada, As(guest));
  EXPECT_EQ(linked.at("uid"), guest.at("uid"));
  EXPECT_EQ(linked.at("isAnonymous"), false);
  EXPECT_EQ(Refused("link", ada, As(guest)), "") << "the answer may have got lost";
  EXPECT_NE(Refused("link", {{"email", "ada@example.com"}, {"password", "wrong one"}}, As(guest)), "");
  const Json back =
      test.Get("POST", "identity/signIn", {{"email", "ada@example.com"}, {"password", "analytical"}});
  EXPECT_EQ(back.at("uid"), guest.at("uid"));
  EXPECT_EQ(Refused("signUp", ada), "") << "the same here";
  for (const char* way : {"signUp", "signIn"})
    EXPECT_NE(Refused(way, {{"email", "ada@example.com"}, {"password", "wrong one"}}), "");
  EXPECT_NE(Refused("signUp", {{"email", "ben@example"}, {"password", "long enough"}}), "");
  EXPECT_NE(Refused("signUp", {{"email", "ben@example.com"}, {"password", "short"}}), "");

  EXPECT_EQ(back.at("emailVerified"), false);
  test.host.Handle({"GET", LastMail()});
  EXPECT_EQ(test.Get("GET", "identity/account", {}, As(back)).at("emailVerified"), true);
}

TEST_F(IdentityTest, ProvidersAreAccountsByName) {
  const Json google = {{"provider", "google"}, {"name", "Ada"}, {"secret", "phone"}};
  const Json first = test.Get("POST", "identity/signIn", google);
  EXPECT_EQ(test.Get("POST", "identity/signIn", google).at("uid"), first.at("uid"));
  EXPECT_NE(Refused("link", google, As(test.Get("POST", "identity/anonymous"))), "");
  EXPECT_NE(Refused("unlink", {{"provider", "google"}}, As(first)), "");
  test.Get("POST", "identity/link", {{"provider", "apple"}, {"name", "Ada"}, {"secret", "phone"}}, As(first));
  test.now += 6 * 60'000;
  EXPECT_EQ(Refused("unlink", {{"provider", "google"}}, As(first)), "Please sign in again first.");
  test.now -= 6 * 60'000;
  for (const char* lost : {"first", "second"})
    EXPECT_EQ(test.Get("POST", "identity/unlink", {{"provider", "google"}}, As(first)).at("providers").size(),
              1u)
        << lost;
}

TEST_F(IdentityTest, TokensEndAndAreRefreshed) {
  const Json account = test.Get("POST", "identity/signUp", ada);
  test.now += 3601 * 1000;
  EXPECT_EQ(test.Ask("GET", "identity/account", {}, As(account)).status, 401);
  const Json refreshed = test.Get("POST", "identity/refresh", {{"refreshToken", account.at("refreshToken")}});
  EXPECT_EQ(test.Ask("GET", "identity/account", {}, As(refreshed)).status, 200);

  // Refreshing proves nothing; what matters needs the password again.
  const Json newPassword = {{"password", "difference"}};
  EXPECT_NE(Refused("changePassword", newPassword, As(refreshed)), "");
  const Json proven =
      test.Get("POST", "identity/reauthenticate", {{"password", "analytical"}}, As(refreshed));
  for (const char* answer : {"lost", "received"})
    EXPECT_EQ(Refused("changePassword", newPassword, As(proven)), "") << answer;
  EXPECT_EQ(Refused("refresh", account), "The password is new.");
  EXPECT_NE(Refused("signIn", ada), "");
}

TEST_F(IdentityTest, SignInsLastWithUseAndEndWithSigningOut) {
  const int64_t day = 24 * 3600 * 1000;
  const Json guest = test.Get("POST", "identity/anonymous"),
             account = test.Get("POST", "identity/signUp", ada);
  const auto refresh = [&](const Json& who) {
    return test.Ask("POST", "identity/refresh", {{"refreshToken", who.at("refreshToken")}});
  };
  for (int year = 0; year < 15; year += 3) {  // whoever stays away for long still has their cards
    test.now += 3 * 365 * day;
    EXPECT_EQ(refresh(account).status, 200) << year;
  }
  test.Get("POST", "identity/anonymous");  // clears away what has ended
  EXPECT_EQ(refresh(guest).status, 200);

  const Json used = ParseJson(refresh(account).body);
  // Another name is no proof of who is playing, nor can it be added to get one.
  EXPECT_NE(Refused("link", {{"provider", "google"}, {"name", "Eve"}, {"secret", "phone"}}, As(used)), "");
  const Json elsewhere =
      test.Get("POST", "identity/signIn", {{"email", "ada@example.com"}, {"password", "analytical"}});
  test.Get("POST", "identity/signOut", {{"refreshToken", account.at("refreshToken")}});
  EXPECT_EQ(refresh(account).status, 401);
  EXPECT_EQ(test.Ask("GET", "identity/account", {}, As(used)).status, 401);
  EXPECT_EQ(test.Ask("GET", "identity/account", {}, As(elsewhere)).status, 200);
}

TEST_F(IdentityTest, AForgottenPasswordIsReplacedByMail) {
  const TestPlayer thief(test, test.Get("POST", "identity/signUp", ada));
  test.Get("POST", "identity/sendPasswordReset", {{"email", "ada@example.com"}});
  EXPECT_EQ(test.host.Handle({"GET", LastMail()}).contentType, "text/html; charset=utf-8");
  const Json reset = {{"code", CodeOf(LastMail())}, {"password", "difference"}};
  const std::string line = test.host.Connect(), others = test.host.Connect();
  test.Get("PUT", "connections/" + line + "/listeners/x", {{"path", "prefs/" + thief.uid}}, thief.Login());
  test.Get("PUT", "connections/" + others + "/listeners/x", {{"path", "level"}}, TestPlayer(test).Login());
  test.Get("POST", "identity/resetPassword", reset);
  EXPECT_FALSE(test.host.database.connections.IsOpen(line)) << "whoever knew the old one hears no more";
  EXPECT_TRUE(test.host.database.connections.IsOpen(others));
  EXPECT_EQ(Refused("resetPassword", reset), "") << "the answer may have got lost";
  for (int i = 0; i < 20; ++i)
    EXPECT_NE(Refused("resetPassword", {{"code", reset["code"]}, {"password", "another one"}}), "");
  EXPECT_NE(Refused("resetPassword", reset), "") << "who has found the old mail could go on guessing";
  const Json account =
      test.Get("POST", "identity/signIn", {{"email", "ada@example.com"}, {"password", "difference"}});

  TestPlayer player(test, account);
  const std::string changed = "cust_profiles/" + player.customer + "/changed_email";
  test.Get("POST", "identity/changeEmail", {{"email", "lovelace@example.com"}}, As(account));
  EXPECT_EQ(test.Get("GET", "identity/account", {}, As(account)).at("email"), "ada@example.com");
  EXPECT_EQ(player.Read(changed), true);
  const std::string lost = LastMail("lovelace@example.com");
  test.Get("POST", "identity/sendVerification", {}, As(account));
  const std::string again = LastMail("lovelace@example.com");
  EXPECT_NE(again, lost);
  const Json newPassword = {{"password", "engine no. 2"}};
  EXPECT_EQ(Refused("changePassword", newPassword, As(account)), "");
  for (const char* touch : {"first", "second"})
    EXPECT_EQ(Refused("verifyEmail", {{"code", CodeOf(again)}}), "") << touch;
  EXPECT_EQ(test.Get("GET", "identity/account", {}, As(account)).at("email"), "lovelace@example.com");
  EXPECT_EQ(player.Read(changed), nullptr);

  // An address that is given up again can't be confirmed later.
  test.Get("POST", "identity/changeEmail", {{"email", "ada@example.com"}}, As(account));
  test.Get("POST", "identity/changeEmail", {{"email", "lovelace@example.com"}}, As(account));
  EXPECT_EQ(player.Read(changed), nullptr);
  EXPECT_NE(Refused("verifyEmail", {{"code", CodeOf(LastMail())}}), "");

  // Whoever knew the old password can't take the account over by mail.
  const Json elsewhere =
      test.Get("POST", "identity/signIn", {{"email", "lovelace@example.com"}, {"password", "engine no. 2"}});
  test.Get("POST", "identity/changeEmail", {{"email", "thief@example.com"}}, As(elsewhere));
  EXPECT_EQ(Refused("changePassword", {{"password", "difference"}}, As(account)), "");
  EXPECT_NE(Refused("verifyEmail", {{"code", CodeOf(LastMail("thief@example.com"))}}), "");
}

TEST_F(IdentityTest, WhoeverTookAnothersAddressKeepsNoKey) {
  const Json google = {{"provider", "google"}, {"name", "Eve"}, {"secret", "phone"}};
  const Json signIn = {{"email", "ada@example.com"}, {"password", "difference"}};
  const Json eve = test.Get("POST", "identity/signUp", ada);
  const std::string confirmation = LastMail();
  test.Get("POST", "identity/link", google, As(eve));
  test.Get("POST", "identity/changeEmail", {{"email", "eve@example.com"}}, As(eve));
  test.Get("POST", "identity/verifyEmail", {{"code", CodeOf(confirmation)}});
  const auto choosePassword = [&] {
    test.Get("POST", "identity/sendPasswordReset", {{"email", "ada@example.com"}});
    test.Get("POST", "identity/resetPassword", {{"code", CodeOf(LastMail())}, {"password", "difference"}});
  };
  choosePassword();
  const Json back = test.Get("POST", "identity/signIn", signIn);
  EXPECT_EQ(back.at("uid"), eve.at("uid"));
  EXPECT_EQ(back.at("newEmail"), "");
  EXPECT_NE(Refused("signIn", google), "");
  // Nor does somebody who got to know the password of a confirmed one.
  test.Get("POST", "identity/link", google, As(back));
  choosePassword();
  EXPECT_NE(Refused("signIn", google), "");

  // Nor does the reader of one address keep a key when another one's is taken.
  const Json again = test.Get("POST", "identity/signIn", signIn);
  test.Get("POST", "identity/link", google, As(again));
  test.Get("POST", "identity/changeEmail", {{"email", "ben@example.com"}}, As(again));
  test.Get("POST", "identity/verifyEmail", {{"code", CodeOf(LastMail("ben@example.com"))}});
  test.Get("POST", "identity/sendPasswordReset", {{"email", "ben@example.com"}});
  test.Get("POST", "identity/resetPassword",
           {{"code", CodeOf(LastMail("ben@example.com"))}, {"password", "his own one"}});
  EXPECT_NE(Refused("signIn", google), "");
}

TEST_F(IdentityTest, NobodysMailboxIsFilled) {
  test.Get("POST", "identity/signUp", ada);
  const auto mails = [&] { return test.host.store.Value<int>("SELECT count(*) FROM mail"); };
  const auto askOften = [&] {
    int refused = 0;
    for (int i = 0; i < 20; ++i) refused += !Refused("sendPasswordReset", {{"email", ada["email"]}}).empty();
    EXPECT_EQ(refused, 15) << "nobody waits for a mail that never comes";
  };
  askOften();
  EXPECT_EQ(mails(), 1 + 5);
  test.now += 3'700'000;
  askOften();
  EXPECT_EQ(mails(), 1 + 10);

  int sent = 0;
  test.host.identity.mailed = [&](const Mail&) { ++sent; };
  for (int i = 0; i < 300; ++i) {
    const Json invented = {{"email", std::to_string(i) + "@example.com"}, {"password", "long enough"}};
    test.host.Handle({"POST", "identity/signUp", JsonText(invented), {}, "thief"});
  }
  EXPECT_EQ(sent, 200) << "none for an account that is refused";
}

TEST_F(IdentityTest, MailsAndTheirPagesSpeakThePlayersLanguage) {
  const auto read = [&](const Headers& headers = {}) {
    const std::string page = test.host.Handle({"GET", LastMail(), "", headers}).body;
    EXPECT_EQ(page.find("[["), page.npos) << page;
    return page;
  };
  test.Get("POST", "identity/signUp?locale=de_DE", ada);
  EXPECT_EQ(test.host.store.Value<std::string>("SELECT subject FROM mail"), "Bestätige deine E-Mail-Adresse");
  EXPECT_THAT(read({{"Accept-Language", "fr"}}), testing::HasSubstr("Deine E-Mail-Adresse ist bestätigt."));
  test.now += 25 * 3'600'000;
  EXPECT_THAT(read(), testing::HasSubstr("Dieser Link ist nicht mehr gültig."));

  test.Get("POST", "identity/sendPasswordReset", {{"email", "ada@example.com"}});
  EXPECT_THAT(read(), testing::HasSubstr("Choose a new password"));
  const std::string plain = LastMail().substr(0, LastMail().find('?'));
  EXPECT_THAT(test.host.Handle({"GET", plain, "", {{"Accept-Language", "fr-CH,fr;q=0.9"}}}).body,
              testing::HasSubstr("Choisis un nouveau mot de passe"));
}

TEST_F(IdentityTest, AnotherWayInHasNoAddressOfItsOwn) {
  const Json account =
      test.Get("POST", "identity/signIn", {{"provider", "google"}, {"name", "Ada"}, {"secret", "phone"}});
  EXPECT_NE(Refused("changeEmail", {{"email", "ada@example.com"}}, As(account)), "");
  EXPECT_NE(Refused("changePassword", {{"password", "difference"}}, As(account)), "");
}

TEST_F(IdentityTest, WhoHasLeftIsNobodysFriend) {
  const Json account = test.Get("POST", "identity/signUp", ada);
  TestPlayer player(test, account), other(test);
  const auto follow = [&] {
    return test.Ask("POST", "friends/following/" + player.customer, {}, other.Session()).status;
  };
  EXPECT_EQ(follow(), 200);
  test.Get("POST", "friends/following/" + other.customer, {}, player.Session());
  const int card = test.host.catalogue->FindCard(other.Deck()[0].get<std::string>())->id;
  test.host.Change([&] {
    test.host.trades.Offer({other.customer, player.customer, {card}, {card}}, "", test.now);
  });
  EXPECT_EQ(test.host.trades.OpenBy(other.customer).size(), 1u);

  test.Get("DELETE", "identity/account", {}, As(account));
  EXPECT_EQ(test.Ask("GET", "identity/account", {}, As(account)).status, 401);
  EXPECT_EQ(test.Get("GET", "friends/followers/me", {}, other.Session()), Json::array());
  EXPECT_TRUE(test.host.trades.OpenBy(other.customer).empty());
  EXPECT_NE(follow(), 200);
}

}  // namespace
