#include "operator/Operator.h"
#include "operator/endpoints/Endpoints.h"

namespace {

constexpr size_t longestAddress = 2000;

Response Shorten(Call& call) {
  const std::string address = call.Text("link");
  const bool isPlain = std::ranges::all_of(address, [](unsigned char c) { return c > ' ' && c != 0x7f; });
  if (!isPlain || address.size() > longestAddress ||
      (!address.starts_with("https://") && !address.starts_with("http://")))
    throw BadRequest("No web address");
  const std::string code = RandomText(12);
  call.host.store.Run("INSERT INTO link VALUES (?, ?, ?)", code, address, call.now);
  return Json{{"code", code}, {"path", "l/" + code}};
}

// A browser is sent on; the game reads the address from the answer.
Response Follow(Call& call) {
  const auto address =
      call.host.store.Value<std::string>("SELECT address FROM link WHERE code = ?", call.Part("code"));
  if (!address) throw Refusal(404, "No such link", {}, 404);
  Response response(Json{{"link", *address}});
  const auto accepts = call.request.headers.find("Accept");
  if (accepts != call.request.headers.end() && accepts->second == "application/json") return response;
  response.status = 302;
  response.headers["Location"] = *address;
  return response;
}

}  // namespace

void AddLinks(Operator& host) {
  host.store.Define(
      "CREATE TABLE IF NOT EXISTS link (code TEXT PRIMARY KEY, address TEXT NOT NULL, created INTEGER NOT "
      "NULL)");
  host.router.Post("links", Shorten, Caller::Account);
  host.router.Get("l/{code}", Follow, Caller::Anyone);
}
