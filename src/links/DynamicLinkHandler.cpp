#include "links/DynamicLinkHandler.h"

#include "account/AccountMails.h"
#include "account/AccountOptions.h"
#include "account/Customer.h"
#include "app/AnalyticsManager.h"
#include "app/AppStaticData.h"
#include "app/Localised.h"
#include "battle/engine/records/GameStaticData.h"
#include "engine/core/World.h"
#include "engine/data/Log.h"
#include "links/ReferralRequests.h"
#include "services/Services.h"
#include "services/WebAddress.h"
#include "ui/navigation/HomeScreenSceneLoader.h"
#include "ui/overlay/LoadingView.h"

namespace {

constexpr std::string_view tabMark = "sceneTab", deckMark = "deckCode";

std::string SceneLink(const std::string& data, const std::string& metadata) {
  return "?pnAction=1&pnData=" + data + "&metadata=" + EncodeAddressPart(metadata);
}

// Anybody can write a link: what couldn't be a nickname is dropped.
std::string NicknameIn(const std::string& name) {
  constexpr size_t longest = 15;
  const bool isOne = name.size() <= longest && std::ranges::all_of(name, [](unsigned char c) {
                       return (c < 128 && std::isalnum(c)) || c == '-' || c == '_';
                     });
  return isOne ? name : "";
}

// The launch goes on to another screen by itself, unless the player is to sign in.
bool IsLaunching() {
  const World& world = World::Current();
  return world.scenes.Active() == "AppLaunchScene" && !world.Find<AccountOptions>();
}

bool IsTooEarly(bool opensOverScreen) {
  return GameStaticData::InBattle() || (opensOverScreen && IsLaunching());
}

Routine DoInTime(std::function<void()> action, bool opensOverScreen) {
  co_await Until([=] { return !IsTooEarly(opensOverScreen); });
  action();
}

void OpenShareSheet(int linkType, const std::string& link) {
  const AppStaticData& now = AppStaticData::Get();
  const Customer* player = Customer::Instance();
  const std::string name = player ? player->nickname() : "", code = player ? player->referralCode : "";
  ShareSheet& sheet = Services::Current().shareSheet;
  if (linkType == DynamicLinkHandler::Referral)
    return void(sheet.Share(Localised::Of(now.configuration.referralText, link, code)));
  AnalyticsManager::ContentShared("nickname", name);
  const std::string& text = now.publicVariables.addFriendText;
  sheet.Share(Localised::Of(text.empty() ? "{0} wants to be your friend: {1}" : text, name, link));
}

Routine ShareOnceMade(int linkType, Answer<std::string> link) {
  const LoadingView loading;
  co_await loading.For(link);
  if (!link.Ready()) co_return;  // the player has gone back
  if (!link.Value().empty()) {
    OpenShareSheet(linkType, link.Value());
  } else {
    CanvasOverlay::ShowErrorMessage(Localised::Of("Cannot contact the server. Please try again."));
  }
}

}  // namespace

DynamicLinkHandler& DynamicLinkHandler::Get() { return World::Current().Get<DynamicLinkHandler>(); }

void DynamicLinkHandler::Listen() {
  if (std::exchange(listening, true)) return;
  Links& links = Services::Current().links;
  links.activated.Add([](const std::string& url) { ParseDynamicLink(url); });
  if (!links.launchLink.empty()) ParseDynamicLink(links.launchLink);
}

bool DynamicLinkHandler::Waits(std::function<void()> action, bool opensOverScreen) {
  if (!IsTooEarly(opensOverScreen)) return false;
  RoutineHandle& waiting = Get().waiting;
  waiting.Stop();
  waiting = World::Current().routines.Start(DoInTime(std::move(action), opensOverScreen));
  return true;
}

void DynamicLinkHandler::ParseDynamicLink(const std::string& url) {
  Services::Current().links.Expand(url, [](const std::string& address) {
    const auto openMail = AccountMails::ActionOf(address);
    if (Waits([address] { ParseDynamicLink(address); }, openMail != nullptr)) return;
    if (openMail) return openMail();
    const auto link = WebAddress::Parse(address);
    if (!link) {
      LogWarning("The game was opened with a link that makes no sense");
      return;
    }
    DynamicLinkHandler& handler = Get();
    if (const std::string code = link->Query("referral"); !code.empty()) {
      Services::Current().preferences.SetText("referee", NicknameIn(link->Query("from")));
      AppStaticData& app = AppStaticData::Get();
      app.referrersCode = code;
      app.wasInvited = true;
      handler.referred(code);
      if (app.appLoaded) handler.GoTo(HomeScreenSceneLoader::GetSceneName());  // which answers it
    }
    handler.Act(ActionOf(*link), link->Query("pnData"), link->Query("metadata"));
  });
}

DynamicLinkHandler::Action DynamicLinkHandler::ActionOf(const WebAddress& link) {
  const std::string action = link.Query("pnAction");
  const bool isOne = action.size() == 1 && action[0] >= '1' && action[0] <= '4';
  return isOne ? static_cast<Action>(action[0] - '0') : Action::None;
}

void DynamicLinkHandler::Act(Action action, const std::string& data, const std::string& metadata) {
  AppStaticData& app = AppStaticData::Get();
  if (data.empty()) return;
  switch (action) {
    case Action::None:
      return;
    case Action::OpenScene:
      return OpenScene(data, metadata);
    case Action::RedeemCode:
      app.promoCode = data;
      break;
    case Action::ShowProduct:
    case Action::BuyProduct:
      app.productCode = data;
      break;
  }
  // The home hub takes the codes up when it is shown.
  if (app.appLoaded) GoTo(HomeScreenSceneLoader::GetSceneName());
}

void DynamicLinkHandler::OpenScene(const std::string& data, const std::string& metadata) {
  AppStaticData& app = AppStaticData::Get();
  if (const size_t mark = metadata.rfind(tabMark); mark != metadata.npos) {
    const std::string tab = metadata.substr(mark + tabMark.size());
    if (tab.size() == 1 && tab[0] >= '0' && tab[0] <= '9') app.sceneTab = tab[0] - '0';
    app.dynamicLinkMetaDataString = metadata.substr(0, mark);
  } else if (metadata.starts_with(deckMark)) {
    app.deckCode = metadata.substr(deckMark.size());
    deckLinked();
  } else if (IsOneOf(metadata, "PROFILE", "FUSION", "DECKS", "CRAFTING")) {
    app.sceneSection = metadata;
  }
  // Anybody can write a link: it leads to where players can go from home.
  constexpr std::string_view places[] = {
      "Alerts",  "Announcements", "BattlePass",   "Collection", "Crafting", "Decks",
      "Events",  "Friends",       "Leaderboards", "Levels",     "Shop",     "QuestsAndAchievements",
      "Spinner", "Trades"};
  const std::string place = data == "Deck" ? "Decks" : data.substr(0, data.rfind("Scene"));
  const Customer* player = Customer::Instance();
  if (place == "Trades" && !(player && player->HasUnlockedTrading())) {
    app.sceneSection = "TRADES";  // home shows what is missing
    return GoTo(HomeScreenSceneLoader::GetSceneName());
  }
  if (std::ranges::count(places, place) > 0) return GoTo(place + "Scene");
  if (place != "Home") LogWarning("A link asks for the unknown place {}", place);
  GoTo(HomeScreenSceneLoader::GetSceneName());
}

void DynamicLinkHandler::GoTo(const std::string& scene) {
  Scenes& scenes = World::Current().scenes;
  if (!AppStaticData::Get().appLoaded) {
    sceneName = scene;
  } else if (scenes.Exists(scene)) {
    scenes.Load(scene);
  } else {
    LogWarning("A link asks for the unknown scene {}", scene);
  }
}

void DynamicLinkHandler::OpenFirstScene() {
  AppStaticData::Get().appLoaded = true;  // from now on links open what they ask for
  Scenes& scenes = World::Current().scenes;
  const std::string asked = std::exchange(sceneName, {});
  scenes.Load(!asked.empty() && scenes.Exists(asked) ? asked : HomeScreenSceneLoader::GetSceneName());
}

std::string DynamicLinkHandler::AddressOf(int linkType) {
  const AppStaticData& app = AppStaticData::Get();
  const Customer* player = Customer::Instance();
  std::string query;
  if (linkType == Referral && player && !player->referralCode.empty())
    query = "?referral=" + EncodeAddressPart(player->referralCode) +
            (player->HasNickname() ? "&from=" + EncodeAddressPart(player->nickname()) : "");
  if (linkType == AddFriend) query = SceneLink("Friends", (player ? player->nickname() : "") + "sceneTab1");
  if (linkType == Deck) query = SceneLink("Deck", "deckCode" + app.sharedDeckCode);
  return app.configuration.linkUrl + query;
}

void DynamicLinkHandler::ShareDynamicLink(int linkType, std::function<void(const std::string&)> block) {
  const Customer* player = Customer::Instance();
  if (linkType == Referral && player && player->referralCode.empty()) {
    Send<ReferralTierStatusRequest>().Then(
        &Get(), [block = std::move(block), loading = LoadingView()](const auto& status) {
          if (!status->answer.referralCode.empty()) return ShareDynamicLink(Referral, block);
          if (block) block("");
        });
    return;
  }
  const Answer<std::string> link;
  Services::Current().links.Shorten(AddressOf(linkType), link);
  if (block) link.Then(&Get(), std::move(block));
  if (linkType != Deck) World::Current().routines.Start(ShareOnceMade(linkType, link));
}
