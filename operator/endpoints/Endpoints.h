#pragma once
#include <cstdint>
#include <string>

class Operator;
struct Call;

// A feature's endpoints are one file here with one function, which also defines the feature's tables:
//
//   void AddStore(Operator& host) {
//     host.store.Define("CREATE TABLE IF NOT EXISTS product (...)");
//     host.router.Get("store/history/{page}", [](Call& call) -> Response {
//       return Json{{"page", call.Number("page")}, {"customer", call.customerId}};
//     });
//   }
//
// To refuse a request, throw a Refusal. Sessions, repeated requests, languages, transactions and error
// records are the business of `Operator::Attempt`.
void AddAdverts(Operator& host);
void AddBattles(Operator& host);
void AddCards(Operator& host);
void AddCheats(Operator& host);
void AddConfiguration(Operator& host);
void AddCrafting(Operator& host);
void AddCustomers(Operator& host);
void AddDatabase(Operator& host);
void AddDecks(Operator& host);
void AddFriends(Operator& host);
void AddIdentity(Operator& host);
void AddLeaderboards(Operator& host);
void AddLinks(Operator& host);
void AddNews(Operator& host);
void AddOpponents(Operator& host);
void AddPacks(Operator& host);
void AddPictures(Operator& host);
void AddProfiles(Operator& host);
void AddReferrals(Operator& host);
void AddRewards(Operator& host);
void AddRooms(Operator& host);
void AddSeasonPass(Operator& host);
void AddStore(Operator& host);
void AddTasks(Operator& host);
void AddTrades(Operator& host);

// Asked while a player is welcomed: it brings the first cards. Later the player may write anything there.
bool BeginsWithFirstRun(Operator& host, const std::string& customer);

// Neither of two players between whom there is a block reaches the other, nor hears why.
void RefuseBlocked(Call& call, const std::string& other);

// Tells those whose lists the player is on of a new name, or that the player has left; returns them.
std::vector<std::string> TellFriends(Operator& host, const std::string& customer);

// Asked when a player has played, or comes again. Accounts cost nothing, so whoever was brought by a friend
// brings that friend something only once they are known well enough to trade.
void CountAsBrought(Operator& host, const std::string& newcomer, int64_t now);

inline void AddEndpoints(Operator& host) {
  for (const auto add :
       {AddAdverts,    AddBattles, AddCards,    AddCheats,   AddConfiguration, AddCrafting, AddCustomers,
        AddDatabase,   AddDecks,   AddFriends,  AddIdentity, AddLeaderboards,  AddLinks,    AddNews,
        AddOpponents,  AddPacks,   AddPictures, AddProfiles, AddReferrals,     AddRewards,  AddRooms,
        AddSeasonPass, AddStore,   AddTasks,    AddTrades})
    add(host);
}
