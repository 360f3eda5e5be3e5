#include "onboarding/TutorialRewardPackController.h"

#include <algorithm>

#include "account/AccountRequests.h"
#include "account/Currency.h"
#include "app/AnalyticsManager.h"
#include "app/Localised.h"
#include "cards/decks/DeckFirebaseManager.h"
#include "cards/views/CardPreloader.h"
#include "engine/core/Binder.h"
#include "engine/core/Tweens.h"
#include "engine/ui/Button.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Image.h"
#include "engine/ui/Templates.h"
#include "onboarding/FirstRun.h"
#include "onboarding/GameIntroController.h"
#include "progression/tasks/TaskRequests.h"
#include "services/Services.h"
#include "store/packs/OpenPackData.h"
#include "store/shop/PackFan.h"
#include "ui/effects/AlbumsData.h"

namespace {
Registered<TutorialRewardPackController> registered;
constexpr double leaveSeconds = 0.35;
}  // namespace

void TutorialRewardPackController::Bind(Binder& bind) {
  bind("fan", fan)("burst", burst)("albumLabel", albumLabel)("options", options)("claimButton", claimButton);
  bind("bubble", bubble)("panel", panel);
  bind.Action("ClaimPressed", &TutorialRewardPackController::ClaimPressed);
}

void TutorialRewardPackController::Start() { StartRoutine(Load()); }

Routine TutorialRewardPackController::Load() {
  {
    const LoadingView loading;
    while (table.packs.empty()) {
      const DataSnapshot packs = co_await Services::Current().database.Reference("starter_packs").Read();
      packs.Exists() ? Populate(table, packs.value) : void();
      if (table.packs.empty()) co_await Seconds(2);
    }
  }
  for (size_t option = 0; option < table.packs.size(); ++option) {
    Object& made = Templates::Create("Packs/StarterOption", *options);
    made.name = table.packs[option].album;
    made.Find("pack")->Get<Image>()->SetSprite("Packs/" + table.packs[option].album);
    made.Get<Button>()->clicked.Add(this, [this, option] { Choose(option); });
  }
  const int before = FirstRun::Get().starterPack;
  const auto known = std::ranges::find(table.packs, before, &StarterPacks::Pack::task);
  Choose(known == table.packs.end() ? 0 : static_cast<size_t>(known - table.packs.begin()));
  if (before != 0) co_await ClaimPack(before);
}

void TutorialRewardPackController::Choose(size_t option) {
  if (packClaimed) return;
  chosen = option;
  const StarterPacks::Pack& pack = table.packs[option];
  for (size_t i = 0; i < options->ChildCount(); ++i) {
    options->Child(i).Find("frame")->SetActive(i == option);
    TweenTo(options->Child(i), Property::Scale, i == option ? 1.08f : 0.95f, 0.15);
  }
  albumLabel->Show(pack.title);
  TweenTo(burst, &Image::color, AlbumsData::ColourOf(pack.album, AlbumsData::Shade::Light), 0.25);
  const auto card = [&](size_t fromTheEnd) {
    return DatabaseManager::GetCardModelWithCode(pack.cards[pack.cards.size() - fromTheEnd]);
  };
  if (pack.cards.size() >= 3) fan->Show("Sprites/Packs/" + pack.album, {card(3), card(2), card(1)});
}

void TutorialRewardPackController::ClaimPressed() {
  if (!packClaimed && !table.packs.empty()) StartRoutine(ClaimPack(table.packs[chosen].task));
}

// The stage belongs to the pack that was taken.
void TutorialRewardPackController::StepAside(bool aside) {
  TweenTo(bubble, Property::AnchoredY, aside ? 400 : -76, leaveSeconds).Ease(Easing::InOutQuad);
  TweenTo(panel, Property::AnchoredY, aside ? -700 : 40, leaveSeconds).Ease(Easing::InOutQuad);
  TweenTo(fan, Property::AnchoredY, aside ? -160 : 0, leaveSeconds).Ease(Easing::InOutQuad);
  TweenTo(fan, Property::Scale, aside ? 1.15f : 1, leaveSeconds).Ease(Easing::OutBack);
}

Routine TutorialRewardPackController::ClaimPack(int task) {
  std::optional<LoadingView> loading(std::in_place);
  packClaimed = true;
  StepAside(true);
  const double ready = world().clock.time + leaveSeconds;
  const auto option = std::ranges::find(table.packs, task, &StarterPacks::Pack::task);
  AnalyticsManager::SendGenericAnalyticsEvent(
      "onboarding_pack_selected", {{"option", option == table.packs.end() ? "none" : option->name}});
  FirstRun::Get().SetStarterPack(task);
  const auto claim = co_await Send<TaskRewardRequest>(task, 0);
  if (claim->succeeded && claim->answer.pack.size() > 0 && !claim->answer.pack.begin()->second.empty()) {
    const auto& [model, ids] = *claim->answer.pack.begin();
    const auto opened = co_await Send<OpenPackRequest>(std::to_string(ids.front()));
    if (opened->succeeded && (co_await Send<CurrencyRequest>())->succeeded) {
      const Answer<LoadedDecks> decks;
      DeckFirebaseManager::FetchFirebaseDecks(decks);
      const LoadedDecks known = co_await decks;
      if (!known.failed && known.decks.empty()) DeckFirebaseManager::SetInitialDeck(DeckOf(opened->answer));
      loading.reset();
      co_await Until([=, this] { return world().clock.time >= ready; });
      co_return ShowOpening(model, opened->answer);
    }
  }
  StepAside(false);
  packClaimed = false;  // trying again gives the same pack
}

std::vector<int> TutorialRewardPackController::DeckOf(const std::vector<OpenPackCardModel>& rows) {
  std::vector<int> cards;
  for (const OpenPackCardModel& row : rows)
    if (!row.cmid.empty() && static_cast<int>(cards.size()) < RWDeck::DeckSize())
      cards.push_back(std::atoi(row.cmid.c_str()));
  return cards;
}

// What was won in the games isn't new; it counts as experience, of which a player had none before. Amounts
// are among the balances by now, and are taken off again until the screen has asked for them anew.
void TutorialRewardPackController::ShowOpening(const std::string& model,
                                               const std::vector<OpenPackCardModel>& rows) {
  int64_t experience = 0;
  std::vector<OpenPackCardModel> reveal;
  for (const OpenPackCardModel& row : rows) {
    const CardModel card =
        row.cmid.empty() ? nullptr : DatabaseManager::GetCardModel(std::atoi(row.cmid.c_str()));
    if (card && std::ranges::find(table.won, card->code) != table.won.end()) {
      experience += row.xp;
    } else {
      const Currency* currency = Currency::Find(row.curid);
      if (currency && currency->balance)
        Customer::Instance()->*currency->balance -= std::atoll(row.qty.c_str());
      reveal.push_back(row);
      CardPreloader::PreloadCard(card);
    }
  }
  OpenPackData::ShowStarterPack(model, std::move(reveal), experience, [] {
    GameIntroController::StarterPackSeen();
    GameIntroController::LoadNextScene();
  });
}
