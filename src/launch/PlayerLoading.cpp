#include "launch/PlayerLoading.h"

#include "account/AccountRequests.h"
#include "account/Customer.h"
#include "account/CustomerManager.h"
#include "app/AnalyticsManager.h"
#include "app/AppStaticData.h"
#include "app/Backend.h"
#include "app/InBackground.h"
#include "app/LoadingBar.h"
#include "app/Localised.h"
#include "app/RemoteConfigVariablesManager.h"
#include "battle/engine/match/PlayerMatchServices.h"
#include "battle/requests/BattleRequests.h"
#include "cards/db/DatabaseUpdater.h"
#include "cards/ownership/CardSummaryManager.h"
#include "crafting/formulas/CraftingRequests.h"
#include "home/news/FeedCache.h"
#include "links/PushNotificationHandler.h"
#include "matches/MatchmakingManager.h"
#include "matches/challenges/FriendChallengeManager.h"
#include "matches/leagues/LeagueRequests.h"
#include "onboarding/FirstRun.h"
#include "onboarding/GameIntroController.h"
#include "progression/LevelNotice.h"
#include "progression/levels/XPLevelRanksHelper.h"
#include "progression/season/BattlePass.h"
#include "progression/tasks/TasksManager.h"
#include "services/Services.h"
#include "social/alerts/AlertsManager.h"
#include "social/friends/FriendRequests.h"
#include "store/adverts/WatchedAdverts.h"
#include "store/products/IAPManager.h"
#include "store/rewards/RewardChannels.h"

namespace {

// Each kind of match with the setting that switches it on; empty: always.
constexpr std::pair<RatingChannel, const char*> kinds[] = {{RatingChannel::League, "leaguesEnabled"},
                                                           {RatingChannel::Event, "eventsEnabled"},
                                                           {RatingChannel::Casual, ""}};

template <class Request>
std::vector<Sent<Request>> AskForResults() {
  std::vector<Sent<Request>> results;
  for (const auto& [channel, setting] : kinds)
    if (!*setting || RemoteConfigVariablesManager::GetBoolVariable(setting))
      results.push_back(Send<Request>(channel));
  return results;
}

}  // namespace

// Nothing here depends on another answer, so all of it is asked for at once. The steps take it up in their
// order.
struct PlayerLoading::Asked {
  explicit Asked(Customer& customer)
      : profile(Read("cust_profiles/" + customer.custId)),
        preferences(Read("prefs/" + customer.firebaseUID)),
        favourites(Read("favourites/" + customer.custId)),
        summary(Send<GetCustomerSummaryRequest>(customer.custId)),
        ranks(XPLevelRanksHelper::Load(customer)),
        quests(customer.Get<TasksManager>().GetNewQuests()),
        products(customer.Get<IAPManager>().RefreshStoreData()) {
    customer.Get<CardSummaryManager>().GetCardSummary(cards);
    CustomerManager::Instance()->GetStatusUser(status);
  }
  const Answer<bool> cards, status;
  const Answer<DataSnapshot> profile, preferences, favourites;
  const Sent<GetCustomerSummaryRequest> summary;
  const Answer<bool> ranks, quests, products;
  const Sent<CurrencyRequest> balances = Send<CurrencyRequest>();
  const Sent<NonConOwnedRequest> cosmetics = Send<NonConOwnedRequest>();
  const std::vector<Sent<MultiplayerSummaryRequest>> results = AskForResults<MultiplayerSummaryRequest>();

 private:
  static Answer<DataSnapshot> Read(const std::string& path) {
    return Services::Current().database.Reference(path).Read();
  }
};

namespace {

using Asked = PlayerLoading::Asked;

Json ValueOf(const DataSnapshot& snapshot) {
  if (snapshot.unanswered) throw CustomerManager::NoAnswer(snapshot.error);
  return snapshot.value;
}

void RequireAnswer(const RWGenericRequest& request) {
  constexpr int serverError = 500;
  const int status = request.error.responseCode;
  if (!request.succeeded && (status == 0 || status >= serverError))
    throw CustomerManager::NoAnswer(request.error.message);
}

Routine UpdateCatalogue(Customer&, const Asked&) {
  bool& languageChanged = AppStaticData::Get().hasNewPlayerChangedLanguage;
  co_await DatabaseUpdater{.loadingBar = CustomerManager::Instance()->loadingBar,
                           .fullFetch = std::exchange(languageChanged, false)}
      .Run();
}

Routine LoadOwnedCards(Customer&, const Asked& asked) { co_await asked.cards; }
Routine LoadOwnedCosmetics(Customer&, const Asked& asked) { RequireAnswer(*co_await asked.cosmetics); }

Routine LoadStatus(Customer& customer, const Asked& asked) {
  RequireAnswer(*co_await asked.balances);
  co_await asked.status;
  if (const Json profile = ValueOf(co_await asked.profile); !profile.is_null())
    customer.custProfile = FromJson<CustProfile>(profile);
}

// Without one the player is a guest by name.
Routine LoadNickname(Customer& customer, const Asked& asked) {
  const auto summary = co_await asked.summary;
  RequireAnswer(*summary);
  if (!summary->answer.nickname.empty()) customer.SetNickname(summary->answer.nickname);
}

Routine LoadPreferences(Customer& customer, const Asked& asked) {
  const Json preferences = ValueOf(co_await asked.preferences);
  customer.prefs = FromJson<FirebasePrefs>(preferences);
  FirstRun& firstRun = customer.Get<FirstRun>();
  if (preferences.contains("firstRun")) Populate(firstRun, preferences.at("firstRun"));
  if (GameIntroController::IsDue()) firstRun.Follow();
}

std::vector<int> FavouritesIn(const Json& favourites) {
  std::vector<int> cards;
  for (const auto& [card, favourite] : FromJson<OrderedMap<int, bool>>(favourites))
    if (favourite) cards.push_back(card);
  return cards;
}

Routine LoadFavourites(Customer& customer, const Asked& asked) {
  customer.favouriteCmids = FavouritesIn(ValueOf(co_await asked.favourites));
  // The player's other device gives hearts, too.
  Services::Current()
      .database.Reference("favourites/" + customer.custId)
      .On(DataEvent::Value, &customer, [&customer](const DataSnapshot& now) {
        if (!now.error.empty()) return;
        auto cards = FavouritesIn(now.value);
        if (std::ranges::is_permutation(cards, customer.favouriteCmids)) return;  // given here
        customer.favouriteCmids = std::move(cards);
        customer.Get<CardSummaryManager>().changed();
      });
}

Routine LoadMatchResults(Customer& customer, const Asked& asked) {
  customer.gamesPlayed += GameIntroController::IsTaught();
  customer.gameWins += GameIntroController::IsTaught();
  for (const auto& sent : asked.results) RequireAnswer(*co_await sent);
  // Matches for practice and with friends aren't known there, and yet whoever has played one needs no lesson.
  if (PlayerMatchServices().IsGameTutorialDone()) customer.gamesPlayed = std::max(customer.gamesPlayed, 1);
  if (RemoteConfigVariablesManager::GetBoolVariable("leaguesEnabled")) co_await Send<LeagueStatusRequest>();
}

Routine PrepareMatches(Customer&, const Asked&) {
  MatchmakingManager::Instance()->LoadDecks();
  co_await MatchmakingManager::Instance()->FetchMultiplayerConfig();
}

Routine PrepareNotifications(Customer&, const Asked&) {
  PushNotificationHandler::TagPlayer();
  co_return;
}

// Those that take no time lie in no slot. One that is found had begun when the game ended.
Routine FinishFusions() {
  const auto jobs = co_await Send<FusionListRequest>();
  for (const Fusion& job : jobs->answer) {
    Customer* player = Customer::Instance();
    if (!player || player->Get<CraftingSlots>().Holds(job.fusionId)) continue;
    const auto claim = co_await Send<ClaimFusionRequest>(job.fusionId);
    if (claim->succeeded) Backend::Current().answeredLate("fusion/claim/");
  }
}

Routine LoadCraftingSlots(Customer&, const Asked&) {
  if (!RemoteConfigVariablesManager::GetBoolVariable("craftingEnabled")) co_return;
  const auto slots = co_await Send<CraftingFusionContainersRequest>();
  if (slots->succeeded) CustomerManager::Instance()->StartRoutine(FinishFusions());
}

Routine HearAlerts(Customer& customer, const Asked&) {
  customer.Get<AlertsManager>().GetAlerts();
  co_return;
}

Routine LoadRanks(Customer& customer, const Asked& asked) {
  co_await asked.ranks;
  customer.Get<LevelNotice>();
}

Routine LoadBlockedUsers(Customer&, const Asked&) { co_await Send<BlockedUsersRequest>(); }

Routine LoadTasks(Customer& customer, const Asked& asked) {
  co_await asked.quests;
  customer.Get<TasksManager>().SendKept();
  co_await customer.Get<TasksManager>().GetStarredTasks();
}

// Nobody waits for the news.
Routine LoadNews(Customer& customer, const Asked&) {
  customer.Get<FeedCache>().GetNews();
  co_return;
}

Routine LoadProducts(Customer& customer, const Asked& asked) {
  co_await asked.products;
  customer.Get<IAPManager>().SendKept();
  customer.Get<WatchedAdverts>().TellKept();
}

Routine LoadSeasonPass(Customer&, const Asked&) {
  if (RemoteConfigVariablesManager::GetBoolVariable("battlePassEnabled"))
    co_await Send<BattlePassStatusRequest>();
}

Routine HearChallenges(Customer& customer, const Asked&) {
  customer.Get<FriendChallengeManager>().GetChallengeRequests();
  co_return;
}

constexpr PlayerLoading::Step steps[] = {
    {"load_card_models", 0.24f, "", UpdateCatalogue},
    {"load_card_summary", 0.62f, "Worshipping Gods", LoadOwnedCards},
    {"load_owned_cosmetics", 0.64f, "", LoadOwnedCosmetics},
    {"load_customer_status", 0.66f, "", LoadStatus},
    {"load_nickname", 0.72f, "", LoadNickname},
    {"load_preferences", 0.76f, "Finding Your Place", LoadPreferences},
    {"set_challenge_listener", 0.8f, "Networking Terminals..", HearChallenges},
    {"load_favourites", 0.82f, "Polishing Your Favourites", LoadFavourites},
    {"load_alerts", 0.83f, "", HearAlerts},
    {"load_rank_data", 0.84f, "", LoadRanks},
    {"load_match_results", 0.86f, "", LoadMatchResults},
    {"load_blocked_users", 0.9f, "", LoadBlockedUsers},
    {"load_crafting_containers", 0.91f, "", LoadCraftingSlots},
    {"load_quests", 0.91f, "", LoadTasks},
    {"load_store", 0.92f, "", LoadProducts},
    {"load_season_pass", 0.92f, "", LoadSeasonPass},
    {"load_news", 0.92f, "", LoadNews},
    {"init_rooms", 0.92f, "", PrepareMatches},
    {"set_notification_channels", 0.96f, "", PrepareNotifications},
};

Routine RunStep(const PlayerLoading::Step& step, Customer& customer, const Asked& asked) {
  try {
    co_await step.run(customer, asked);
  } catch (const CustomerManager::NoAnswer&) {
    throw;
  } catch (const std::exception& error) {
    LogError("Loading the player, {}: {}", step.name, error.what());
  }
}

// The player's other device may have claimed, crafted or finished something.
void LookForRewards(Customer& customer) {
  customer.Get<TasksManager>().LookForRewards();
  Send<InBackground<GetRewardChannelsRequest>>();
  if (customer.leveledUp) Send<InBackground<GetClaimableLevelsRequest>>();
  if (customer.leagueRewardToClaim) Send<InBackground<LeagueStatusRequest>>();
  if (RemoteConfigVariablesManager::GetBoolVariable("craftingEnabled"))
    Send<InBackground<CraftingFusionContainersRequest>>();
  if (customer.IsBeginner()) AskForResults<InBackground<MultiplayerSummaryRequest>>();  // they open places
}

}  // namespace

Routine PlayerLoading::Run(Customer& customer, Ref<LoadingBar> loadingBar) {
  const Asked asked(customer);
  customer.possessionsChanged.Add(&customer, [&customer] { LookForRewards(customer); });
  for (const Step& step : steps) {
    AnalyticsManager::PlayerLoadingStep(step.name);
    if (loadingBar) loadingBar->UpdateLoadingBar(step.progress, Localised::Of(step.text));
    co_await RunStep(step, customer, asked);
  }
  if (loadingBar) loadingBar->UpdateLoadingBar(1);
}
