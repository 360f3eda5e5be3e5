#include "home/HomePlaces.h"

#include "account/CreateAccountPopup.h"
#include "account/CustomerManager.h"
#include "app/Localised.h"
#include "app/TimerFormatting.h"
#include "collection/ReadyFusions.h"
#include "crafting/formulas/CraftingRequests.h"
#include "engine/core/Tweens.h"
#include "engine/ui/Button.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Text.h"
#include "home/HomeAnimatorController.h"
#include "home/HomeUnlocks.h"
#include "home/UnlockTradesPanel.h"
#include "home/news/FeedCache.h"
#include "matches/PracticeBattle.h"
#include "matches/modes/GameModeController.h"
#include "matches/modes/UnlockLeaguePopupController.h"
#include "onboarding/FirstRun.h"
#include "progression/season/BattlePass.h"
#include "progression/tasks/TasksManager.h"
#include "settings/SettingsScreenController.h"
#include "social/alerts/AlertsManager.h"
#include "social/profiles/ProfileViewController.h"
#include "social/referrals/ReferralCodeViewController.h"
#include "store/packs/UnopenedPacks.h"
#include "store/rewards/RewardChannels.h"
#include "store/rewards/RewardsPopup.h"
#include "store/shop/LevelUpOffer.h"
#include "ui/images/ImageManager.h"
#include "ui/overlay/CanvasOverlay.h"
#include "ui/popups/Popup.h"
#include "ui/widgets/Badge.h"

namespace {

Registered<HomePlaces> registered;

// Who comes from the first run has no face and no name yet.
void OpenPlayer() {
  const Customer& player = *Customer::Instance();
  if (FirstRun::Get().position && !player.HasNickname())
    return World::Current().scenes.Load("OnboardingScene", SceneMode::Add);
  ProfileViewController::Open(player.custId, World::Current().scenes.ActiveRoot()->Find("avatar"));
}

bool IsGuest(Customer&) { return CustomerManager::Instance()->IsGuest(); }
// In the first days, and a guest is led to an account first.
bool MayEnterCode(Customer&) { return CustomerManager::Instance()->MayEnterReferralCode(); }
TimedText TimeToEnterCode(Customer&) {
  return {CustomerManager::Instance()->SecondsToEnterCode(), [](int64_t seconds) {  // days in hours, too
            return seconds < TimedText::day ? TimerFormatting::GetFormattedTimeStringFromSeconds(seconds).now
                                            : Localised::Of("[NUMBER] Hrs", seconds / 3600);
          }};
}
int UnreadAlerts(Customer& player) { return player.Get<AlertsManager>().UnreadCount(); }
int UnreadNews(Customer& player) { return player.Get<FeedCache>().UnreadCount(); }
int TradesToAnswer(Customer& player) {
  return player.HasUnlockedTrading() ? static_cast<int>(player.Get<AlertsManager>().UnreadOffers().size())
                                     : 0;
}
int RequestsOfFriends(Customer& player) {
  return static_cast<int>(std::ranges::count_if(player.Get<AlertsManager>().alerts, [](const auto& entry) {
    return !entry.second.read && entry.second.type == RWAlert::FriendRequest;
  }));
}
bool HasFinishedFirstSteps(Customer& player) {
  const auto& quests = player.Get<TasksManager>().quests;
  return quests && std::ranges::count(quests->unclaimedQuests, FirstSteps::finishAll, &TQQuestDetail::code);
}
int PacksToOpen(Customer& player) { return static_cast<int>(player.Get<UnopenedPacks>().waiting.size()); }
void OpenPacks() {
  const Object& button = *World::Current().Find("unopenedPacksButton");
  OpenPackData::Get().place = button.Find("picture")->rect.WorldRect();
  OpenPackData::Open(Customer::Instance()->Get<UnopenedPacks>().waiting);
}

// --- One line for each button; the layout says where it is ---
const HomePlace places[] = {
    // Above the stage.
    {.button = "avatarButton", .open = OpenPlayer},
    {.button = "xpButton", .scene = "LevelsScene"},
    {.button = "menuButton",
     .open = [] { CanvasOverlay::Instance()->Open<Popup>("Home/HomeMenu"); },
     .waiting = [](Customer& player) { return UnreadAlerts(player) + UnreadNews(player); }},

    // Beside it.
    {.button = "questsButton",
     .scene = "QuestsAndAchievementsScene",
     .waiting =
         [](Customer& player) {
           const auto& tasks = player.Get<TasksManager>();
           return tasks.GetCountOfUnclaimedQuests() + tasks.GetCountOfUnclaimedAchievementRewards();
         },
     .caption = [](Customer& player) -> TimedText {
       return Localised::Of(HasFinishedFirstSteps(player) ? "Reward" : "Quests");
     },
     .shines = HasFinishedFirstSteps},

    {.button = "rewardsButton",
     .open = [] { RewardsPopup::Open(); },
     .waiting = [](Customer& player) { return player.Get<RewardChannels>().ReadyCount(); },
     .caption = [](Customer& player) { return player.Get<RewardChannels>().Caption(); }},

    {.button = "offerButton",
     .open = [] { LevelUpOffer::Show(); },
     .endsIn =
         [](Customer&) {
           return TimerFormatting::GetFormattedTimeStringFromSeconds(LevelUpOffer::SecondsLeft());
         },
     .shown = [](Customer&) { return LevelUpOffer::SecondsLeft() > 0; }},

    {.button = "unopenedPacksButton",
     .open = OpenPacks,
     .waiting = PacksToOpen,
     .picture = [](Customer& player) { return player.Get<UnopenedPacks>().picture.value_or(""); },
     .shown = [](Customer& player) { return player.Get<UnopenedPacks>().picture.has_value(); }},

    {.button = "friendsButton", .scene = "FriendsScene", .waiting = RequestsOfFriends},

    {.button = "keepSafeButton",
     .open = [] { CreateAccountPopup::Open(&ReferralCodeViewController::Offer); },
     .shown = [](Customer& player) { return IsGuest(player) && !MayEnterCode(player); }},
    {.button = "friendCodeButton",
     .open = &ReferralCodeViewController::Open,
     .endsIn = TimeToEnterCode,
     .shown = MayEnterCode},

    // Below it.
    {.button = "battlePassButton",
     .scene = "BattlePassScene",
     .waiting = [](Customer& player) { return player.Get<TQBattlePass>().ClaimableCount(); }},

    {.button = "deckButton", .scene = "DecksScene"},
    {.button = "matchButton", .open = &GameModeController::OpenLast},
    {.button = "leaguesButton",
     .open = &UnlockLeaguePopupController::OpenLeagues,
     .waiting = [](Customer& player) { return int{player.leagueRewardToClaim}; }},
    {.button = "eventsButton", .scene = "EventsScene"},

    // The places at the foot.
    {.button = "shopButton",
     .scene = "ShopScene",
     .waiting = [](Customer& player) { return int{player.Get<RewardChannels>().DailyReady()}; }},

    {.button = "collectionButton",
     .scene = "CollectionScene",
     .waiting = [](Customer&) { return ReadyFusions::UnseenCount(); }},
    {.button = "decksButton", .scene = "DecksScene"},
    {.button = "craftingButton",
     .scene = "CraftingScene",
     .waiting =
         [](Customer& player) {
           return player.Get<CraftingSlots>().ReadyCount(World::Current().clock.UtcNow());
         }},

    {.button = "tradeButton", .open = &UnlockTradesPanel::OpenTrades, .waiting = TradesToAnswer},

    // In the menu.
    {.button = "alertsButton", .scene = "AlertsScene", .waiting = UnreadAlerts},

    {.button = "announcementsButton",
     .scene = "AnnouncementsScene",
     .waiting = UnreadNews,
     .shown = [](Customer&) { return !FeedCache::ShouldHideNews(); }},

    {.button = "leaderboardsButton", .scene = "LeaderboardsScene"},
    {.button = "practiceButton", .open = PracticeBattle::Begin},
    {.button = "settingsButton", .open = &SettingsScreenController::Open},
    {.button = "createAccountButton",
     .open = [] { CreateAccountPopup::Open(&ReferralCodeViewController::Offer); },
     .shown = IsGuest},
};

}  // namespace

void HomePlaces::Awake() {
  for (const HomePlace& place : places)
    if (Object* button = object().Find(place.button)) Join(place, *button);
  Every(0, 1, [this] { Count(); });
  Every(6, 6, [this] { Nod(); });
}

void HomePlaces::Join(const HomePlace& place, Object& button) {
  if (!place.open && !world().scenes.Exists(place.scene)) return button.SetActive(false);
  joined.push_back({&place, &button});
  button.Get<Button>()->clicked.Add(this, [this, &place] {
    if (auto* menu = object().Get<Popup>()) menu->Close();
    place.open ? place.open() : world().scenes.Load(place.scene);
  });
}

void HomePlaces::Count() {
  Customer* player = Customer::Instance();
  if (!player) return;
  for (auto& [place, button, picture] : joined) {
    if (const HomeUnlock* unlock = HomeUnlock::Find(place->button))
      button->Find("lock")->GetInParent<HomeAnimatorController>()->Show(*unlock, *player);
    if (std::string now = place->picture ? place->picture(*player) : ""; now != picture) {
      picture = std::move(now);
      ImageManager::LoadImageForKey(picture, button->Find("icon")->Get<Image>());
    }
    if (place->shown) button->SetActive(place->shown(*player));
    if (place->caption) button->Find("label")->Get<Text>()->SetText(place->caption(*player));
    if (place->endsIn) {
      button->Find("timeTag")->SetActive(true);
      button->Find("timeLabel")->Get<Text>()->SetText(place->endsIn(*player));
    }
    const bool shines = place->shines && place->shines(*player);
    if (place->shines)
      for (const char* part : {"light", "claimTag"}) button->Find(part)->SetActive(shines);
    if (place->waiting) button->Find("badge")->Get<Badge>()->Show(shines ? 0 : place->waiting(*player));
  }
}

// What waits beside the stage reminds of itself, one after another.
void HomePlaces::Nod() {
  for (size_t step = 1; step <= joined.size(); ++step) {
    const size_t next = (lastNod + step) % joined.size();
    const auto& [place, button, own] = joined[next];
    Object* picture = button->Find("picture");
    if (!picture || !button->ActiveSelf() || !button->Find("badge")->ActiveSelf()) continue;
    lastNod = next;
    Punch(picture, Property::Rotation, 14, 0.9, 5);
    return;
  }
}
