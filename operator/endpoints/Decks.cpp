
#include "engine/data/Files.h"
#include "engine/data/Random.h"
#include "engine/data/Records.h"
#include "operator/Operator.h"
#include "operator/endpoints/Endpoints.h"

// Decks that players share by a code, and decks that the operator recommends.
namespace {

constexpr int malformedCode = 535, unknownCode = 530;
constexpr size_t codeLength = 6, mostCards = 60;
constexpr std::string_view codeLetters = "ABCDEFGHJKLMNPQRSTUVWXYZ23456789";  // none that looks like another

// Chosen by hand; see content/decks.json.
struct Recommendation {
  int id = 0, daysOld = 0;
  std::string title, description, creator, creatorInfo, picture;
  std::vector<std::string> cards;
  template <class V>
  void Members(V&& v) {
    v("id", id);
    v("daysOld", daysOld);
    v("title", title);
    v("description", description);
    v("creator", creator);
    v("creatorInfo", creatorInfo);
    v("picture", picture);
    v("cards", cards);
  }
};

// The ids of the cards, with a repeated or unknown one left out.
std::vector<int> ReadCards(Call& call) {
  const Json body = call.Body();
  if (!body.is_array() || body.empty() || body.size() > mostCards)
    throw BadRequest("Expected a list of cards");
  std::vector<int> cards;
  for (const int id : FromJson<std::vector<int>>(body))
    if (call.host.catalogue->FindCard(id) && std::ranges::find(cards, id) == cards.end()) cards.push_back(id);
  if (cards.empty()) throw BadRequest("None of these cards exist");
  return cards;
}

Response Share(Call& call) {
  Store& store = call.host.store;
  const std::string cards = JsonText(ToJson(ReadCards(call)));
  if (const auto code = store.Value<std::string>(
          "SELECT code FROM deck_share WHERE customer = ? AND cards = ?", call.customerId, cards))
    return Json{{"share_id", *code}};
  std::string code;
  do {
    code.clear();
    while (code.size() < codeLength) code += codeLetters[Chance().Index(codeLetters.size())];
  } while (store.Has("SELECT 1 FROM deck_share WHERE code = ?", code));
  store.Run("INSERT INTO deck_share VALUES (?, ?, ?, ?)", code, call.customerId, cards, call.now);
  return Json{{"share_id", code}};
}

Response Shared(Call& call) {
  std::string code = call.Part("code");
  for (char& letter : code) letter = static_cast<char>(std::toupper(static_cast<unsigned char>(letter)));
  const bool wellFormed =
      code.size() == codeLength && code.find_first_not_of(codeLetters) == std::string::npos;
  if (!wellFormed) throw Refusal(malformedCode, "Not a code");
  std::optional<Json> deck;
  call.host.store.Each(
      [&](SQLite::Statement& row) {
        const std::string customer = row.getColumn(0).getString();
        const int64_t created = row.getColumn(2).getInt64();
        deck = Json{{"deckShareJsonArray", ParseJson(row.getColumn(1).getString())},
                    {"custId", std::stoll(customer)},
                    {"nickname", call.host.customers.NicknameOf(customer)},
                    {"createDate", created},
                    {"modifiedDate", created}};
      },
      "SELECT customer, cards, created FROM deck_share WHERE code = ?", code);
  if (!deck) throw Refusal(unknownCode, "No deck has this code");
  return *deck;
}

Json Describe(Call& call, const Recommendation& deck) {
  Json cards = Json::array();
  for (const std::string& code : deck.cards)
    if (const auto* card = call.host.catalogue->FindCard(code)) cards.push_back(card->id);
  constexpr int64_t day = 86'400'000;
  const int64_t opened =
      call.host.store.Value<int64_t>("SELECT opened FROM curated_decks").value_or(call.now);
  const int64_t created = opened - deck.daysOld * day;
  return {{"share_id", deck.id},
          {"title", call.Localised("LK_" + deck.title)},
          {"description", call.Localised("LK_" + deck.description)},
          {"creator", deck.creator},
          {"creator_info", call.Localised("LK_" + deck.creatorInfo)},
          {"card_models", cards},
          {"create_date", created},
          {"modified_date", created},
          {"assets", {{"img", deck.picture}}}};
}

}  // namespace

void AddDecks(Operator& host) {
  host.store.Define(
      "CREATE TABLE IF NOT EXISTS deck_share (code TEXT PRIMARY KEY, customer TEXT NOT NULL, cards TEXT NOT "
      "NULL,"
      " created INTEGER NOT NULL);"
      "CREATE INDEX IF NOT EXISTS deck_share_customer ON deck_share (customer);"
      "CREATE TABLE IF NOT EXISTS curated_decks (opened INTEGER NOT NULL)");
  if (!host.store.Has("SELECT 1 FROM curated_decks"))
    host.store.Run("INSERT INTO curated_decks VALUES (?)", host.Now());

  host.router.Post("battle/deck/community/", Share);
  host.router.Get("battle/deck/community/{code}", Shared);

  const auto recommended = std::make_shared<const std::vector<Recommendation>>(
      FromJson<std::vector<Recommendation>>(ParseJson(ReadFile(host.Files() / "content/decks.json"))));
  host.router.Get("battle/deck/curated/", [recommended](Call& call) -> Response {
    Json decks = Json::array();
    for (const Recommendation& deck : *recommended) decks.push_back(Describe(call, deck));
    return Json{{"decks", decks}, {"nextQueryDateMillis", nullptr}, {"nextQueryShareId", nullptr}};
  });
  host.router.Get("battle/deck/curated/{id}", [recommended](Call& call) -> Response {
    const auto deck = std::ranges::find(*recommended, call.Number("id"), &Recommendation::id);
    if (deck == recommended->end()) throw Refusal(404, "No such deck", {}, 404);
    return Describe(call, *deck);
  });
}
