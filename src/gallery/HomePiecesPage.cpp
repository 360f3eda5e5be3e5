#include "account/Customer.h"
#include "app/AppStaticData.h"
#include "engine/core/Binder.h"
#include "engine/ui/ComponentTypes.h"
#include "gallery/Offer.h"
#include "matches/challenges/CustomRulesSlideViewController.h"
#include "matches/modes/GameModeController.h"
#include "matches/modes/UnlockLeaguePopupController.h"
#include "onboarding/GameIntroController.h"
#include "onboarding/InitialPack.h"
#include "onboarding/IntroAnimController.h"
#include "onboarding/tutorials/OnboardingTutorialPopup.h"
#include "social/avatars/PlayerNonconImageLoader.h"
#include "store/RewardRequests.h"
#include "ui/images/ImageManager.h"
#include "ui/images/TarvoRawImage.h"
#include "ui/navigation/HomeScreenSceneLoader.h"
#include "ui/navigation/TabBarController.h"
#include "ui/overlay/CanvasOverlay.h"
#include "ui/overlay/NotificationController.h"
#include "ui/widgets/Badge.h"
#include "ui/widgets/Countdown.h"

namespace {

// What belongs to home and to the first run, but has no place there: ./play --scene HomePieces
class HomePiecesPage : public Component {
 public:
  void Bind(Binder& bind) override { bind("buttons", buttons)("sideBadge", badges)("midnight", midnight); }
  void Start() override;

 private:
  Ref<Object> buttons;
  std::vector<Ref<Badge>> badges;
  Ref<Countdown> midnight;
  Routine ClaimInitialPack();
};
Registered<HomePiecesPage> registered;

// Chooses between the two kinds of matches, once the player knows the game.
class PlayModeController : public Popup {
 public:
  void Bind(Binder& bind) override {
    bind("modeSelectScreen", modeSelectScreen);
    bind.Action("PlayButtonPressed", [this](Object&) {
      Customer::Instance()->gameWins > 0 ? modeSelectScreen->SetActive(true)
                                         : GameIntroController::SetupNextGame();
    });
    const auto setsUp = [&](const char* action, GameStaticData::GameType type) {
      bind.Action(action, [this, type](Object&) {
        Close();
        GameModeController::Open(type);
      });
    };
    setsUp("CasualPlayButtonPressed", GameStaticData::GameType::CASUAL);
    setsUp("LeaguesPlayButtonPressed", GameStaticData::GameType::LEAGUE);
  }

 private:
  Ref<Object> modeSelectScreen;
};
Registered<PlayModeController> modes;

// Three fixed pictures, one after the other.
class ScrollingBanner : public Component {
 public:
  void Bind(Binder& bind) override { bind.Value("pictures", pictures); }
  void Start() override {
    Every(0, 3, [this] {
      ImageManager::LoadImageForKey(pictures[currentBanner++ % pictures.size()],
                                    object().Get<TarvoRawImage>());
    });
  }

 private:
  std::vector<std::string> pictures;
  size_t currentBanner = 0;
};
Registered<ScrollingBanner> banners;

// Two panels, of which a tab shows one.
class FriendsAndTrades : public Component, public TabBarDelegate {
 public:
  void Bind(Binder& bind) override { bind("container", containers); }
  void TabBarButtonPressed(int tab) override {
    for (int i = 0; i < static_cast<int>(containers.size()); ++i) containers[i]->SetActive(i == tab);
  }

 private:
  std::vector<Ref<Object>> containers;
};
Registered<FriendsAndTrades> switches;

template <class T>
std::function<void()> Opens(const char* layout) {
  return [layout] { CanvasOverlay::Instance()->Open<T>(layout); };
}

// The introduction over this screen; it leads on from there.
void Introduce(Object& screen, const std::string& animation) {
  Object& stage = screen.AddSleepingChild("introduction");
  Templates::BuildScene("IntroScene", stage);
  stage.Wake();
  stage.GetInChildren<IntroAnimController>()->LoadAnimByName(animation);
}

}  // namespace

void HomePiecesPage::Start() {
  const Customer* player = Customer::Instance();
  if (!player) return;
  for (size_t i = 0; i < badges.size(); ++i) badges[i]->Show(static_cast<int>(i) + 1);
  midnight->To(PlayerNonconImageLoader::GetTimestampFromMidnight());
  Object& names = *buttons;
  using TUTORIAL = OnboardingTutorialPopup::TUTORIAL;
  Offer(names, "trading post", this, Opens<Popup>("Home/UnlockCommunityPopup"));
  Offer(names, "leagues", this, Opens<UnlockLeaguePopupController>("Home/UnlockLeaguePopup"));
  Offer(names, "play modes", this, Opens<PlayModeController>("Gallery/PlayModePopup"));
  for (const auto& [name, tutorial] : {std::pair("about cards", TUTORIAL::CARDS),
                                       {"about decks", TUTORIAL::DECK_BUILDING},
                                       {"about building", TUTORIAL::BUILDING_A_DECK}})
    Offer(names, name, this, [tutorial] { OnboardingTutorialPopup::Open(tutorial); });
  Offer(names, "friend's rules", this,
        [player] { CustomRulesSlideViewController::Open({.custId = player->custId}); });
  Offer(names, "request sent", this,
        [player] { NotificationController::ShowPlayer(player->custId, "Friend Request Sent", "Marie"); });
  for (const char* animation : {"quick_intro", "long_intro"})
    Offer(names, animation, this, [this, animation] { Introduce(object(), animation); });
  Offer(names, "first pack", this, [this] { StartRoutine(ClaimInitialPack()); });
}

// By the operator's code for newcomers. Only the welcome cards are revealed.
Routine HomePiecesPage::ClaimInitialPack() {
  const auto claim = co_await Send<ClaimPromoCodeRequest>("WELCOME");
  if (!claim->succeeded || claim->answer.packs.empty()) co_return;
  const CodeReward::Pack& pack = claim->answer.packs.front();
  std::vector<OpenPackCardModel> rows;
  co_await InitialPack::Open(pack.ids.front(), LoadingView(), rows);
  std::vector<std::string> welcome = AppStaticData::Get().welcomeCards();
  if (welcome.empty()) welcome = {"BLUEWHALE", "ORCA", "SEAOTTER"};
  if (!rows.empty())
    InitialPack::Show(
        pack.mid, rows, [&](const std::string& code) { return std::erase(welcome, code) == 0; },
        &HomeScreenSceneLoader::LoadHomeScreen);
}
