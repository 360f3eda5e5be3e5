#include "engine/data/Files.h"
#include "operator/Operator.h"
#include "operator/endpoints/Endpoints.h"

namespace {

// content/news.json. An article comes out so many hours after the operator's first day; those before it are
// there from the start, so that nobody finds an empty page.
Json PostOf(const Json& article, int64_t date, const std::string& locale) {
  const Json& texts =
      article.contains(locale) && article[locale].is_array() ? article[locale] : article.at("en_GB");
  if (article.contains("video")) {
    const Json assets = {{"thumbnail", article.at("picture")}, {"video", article["video"]}};
    return {"video", date, texts.at(0), nullptr, assets.dump()};
  }
  std::string text = texts.at(1);
  if (const size_t link = text.find("<link>"); link != text.npos)
    text.replace(link, 6, "<link=\"https://cards.example/" + ValueOr(article, "link", "") + "\">");
  const Json assets = {{"1000", article.at("picture")}};
  return {"news", date, texts.at(0), text, assets.dump(), ValueOr(article, "notify", false)};
}

// What came out since: the last time is served again, and ends the reading.
Response Communication(const Json& articles, Call& call) {
  const int64_t since = call.Number("since");
  const int64_t first = *call.host.store.Value<int64_t>("SELECT first FROM newsDay");
  int64_t latest = since;
  Json posts = Json::object();
  for (const Json& article : articles.at("articles")) {
    const int64_t date = first + ValueOr(article, "hours", 0) * 3'600'000LL;
    if (date <= since || date > call.now) continue;
    posts[article.at("key").get<std::string>()] = PostOf(article, date, call.locale);
    latest = std::max(latest, date);
  }
  // Each league season brings one, with its title, in place of those before it.
  const Season season = call.host.seasons.At(Channel::League, call.now);
  if (season.start > std::max(since, first)) {
    const auto number = static_cast<size_t>(season.number);
    Json article = articles.at("season");
    article["picture"] = article["pictures"].at(number % article["pictures"].size());
    Json post = PostOf(article, season.start, call.locale);
    post[2] = call.host.seasons.Title(Channel::League, season.number, call.locale);
    Json takenBack = post;  // devices keep what they have, but show nothing without a title
    takenBack[1] = 0;
    takenBack[2] = "";
    constexpr int64_t shown = 20;
    const int64_t known = call.host.seasons.At(Channel::League, std::max(since, first)).number;
    const auto keyOf = [](int64_t one) { return "season-" + std::to_string(one); };
    posts[keyOf(known)] = takenBack;  // also when the device was away for long
    for (int64_t past = std::max(known, season.number - shown); past < season.number; ++past)
      posts[keyOf(past)] = takenBack;
    posts[keyOf(season.number)] = std::move(post);
    latest = std::max(latest, season.start);
  }
  return Json{{"maxTimestamp", latest}, {"communication", posts}};
}

}  // namespace

void AddNews(Operator& host) {
  host.store.Define("CREATE TABLE IF NOT EXISTS newsDay (first INTEGER NOT NULL)");
  host.store.Run("INSERT INTO newsDay SELECT ? WHERE NOT EXISTS (SELECT 1 FROM newsDay)", host.Now());
  host.router.Get("customers/communication/{since}",
                  std::bind_front(Communication, ParseJson(ReadFile(host.Files() / "content/news.json"))));
}
