#include <cctype>
#include <cstring>

#include "operator/Operator.h"
#include "operator/Page.h"
#include "operator/endpoints/Endpoints.h"

namespace {

constexpr size_t longestAddress = 2000;
constexpr int64_t month = 30LL * 24 * 3600 * 1000;

Response Shorten(Call& call) {
  const std::string address = call.Text("link");
  const bool isPlain = std::ranges::all_of(address, [](unsigned char c) { return c > ' ' && c != 0x7f; });
  if (!isPlain || address.size() > longestAddress ||
      (!address.starts_with("https://") && !address.starts_with("http://")))
    throw BadRequest("No web address");
  call.host.store.Run("DELETE FROM link WHERE created < ?", call.now - 12 * month);
  const std::string code = RandomText(12);
  call.host.store.Run("INSERT INTO link VALUES (?, ?, ?)", code, address, call.now);
  return Json{{"code", code}, {"path", "l/" + code}};
}

// There is no web site behind the links of a game that is built at home: the page tells how to open them.
Response PageFor(const Call& call) {
  const auto sent = call.request.headers.find("Host");
  const std::string host = sent == call.request.headers.end() ? "" : sent->second;
  const bool isHost =
      std::ranges::all_of(host, [](unsigned char c) { return std::isalnum(c) || std::strchr(":.-[]", c); });
  return Page(call, fmt::format(R"(<h1>[[Somebody has shared something of Curio with you]]</h1>
<p>[[Open it in the game, which may be running already:]]
<pre>./play http://{}/l/{}</pre>)",
                                isHost ? host : "", call.Part("code")));
}

// A browser gets a page; the game reads the address from the answer.
Response Follow(Call& call) {
  const auto address =
      call.host.store.Value<std::string>("SELECT address FROM link WHERE code = ?", call.Part("code"));
  if (!address) throw Refusal(404, "No such link", {}, 404);
  // As good as new: only those go that nobody opens any more.
  call.host.store.Run("UPDATE link SET created = ?1 WHERE code = ?2 AND created < ?1 - ?3", call.now,
                      call.Part("code"), month);
  const auto accepts = call.request.headers.find("Accept");
  const bool isGame = accepts != call.request.headers.end() && accepts->second == "application/json";
  return isGame ? Response(Json{{"link", *address}}) : PageFor(call);
}

}  // namespace

void AddLinks(Operator& host) {
  host.store.Define(R"(
    CREATE TABLE IF NOT EXISTS link (
      code TEXT PRIMARY KEY, address TEXT NOT NULL, created INTEGER NOT NULL);
    CREATE INDEX IF NOT EXISTS linkByTime ON link (created))");
  host.router.Post("links", Shorten, Caller::Account);
  host.router.Get("l/{code}", Follow, Caller::Anyone);
}
