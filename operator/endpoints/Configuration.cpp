#include "operator/Operator.h"
#include "operator/endpoints/Endpoints.h"

// What the game loads before anybody signs in, and the records of currencies.
void AddConfiguration(Operator& host) {
  Router& router = host.router;

  // Games ask again for pictures that they fetched before any was drawn anew.
  const auto drawn = [&host, known = std::make_shared<int64_t>()] {
    if (*known == 0)
      *known = std::max(host.catalogue->Written(), Catalogue::WrittenAt(host.Files() / "pictures"));
    return *known;
  };
  router.Get(
      "configuration",
      [drawn](Call& call) {
        Json settings = call.host.database.Read(DataPath("remote_config"));
        settings["picturesDrawn"] = drawn();
        return settings;
      },
      Caller::Anyone);
  router.Get(
      "texts/Locale.csv",
      [](Call& call) { return Response(call.host.texts.Strings(), "text/plain; charset=utf-8"); },
      Caller::Anyone);
  router.Get(
      "texts/Tags.csv",
      [](Call& call) { return Response(call.host.texts.Tags(), "text/plain; charset=utf-8"); },
      Caller::Anyone);
  router.Get(
      "texts/profanity.txt",
      [](Call& call) { return Response(call.host.texts.RudeWords(), "text/plain; charset=utf-8"); },
      Caller::Anyone);

  router.Get("currency/{code}", [](Call& call) -> Response {
    Json currency = call.host.database.Read(DataPath("currencies").Child(call.Part("code")));
    if (currency.is_null()) throw Refusal(404, "No such currency");
    return currency;
  });
}
