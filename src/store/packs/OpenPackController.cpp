#include "store/packs/OpenPackController.h"

#include "account/Currency.h"
#include "account/CurrencyContainerController.h"
#include "account/CustomerManager.h"
#include "app/AnalyticsManager.h"
#include "app/Backend.h"
#include "app/Localised.h"
#include "app/RemoteConfigVariablesManager.h"
#include "cards/ownership/CardSummaryManager.h"
#include "engine/core/Answer.h"
#include "engine/core/Binder.h"
#include "engine/data/Log.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/SceneChange.h"
#include "engine/ui/Text.h"
#include "progression/levels/XPLevelRanksHelper.h"
#include "progression/season/BattlePass.h"
#include "services/Services.h"
#include "social/sharing/ShareViewController.h"
#include "store/packs/NewCardXpTextModule.h"
#include "store/packs/OpenPackCardController.h"
#include "store/packs/OpenPackCardTutorialController.h"
#include "store/packs/PackAnimController.h"
#include "ui/audio/Sounds.h"
#include "ui/effects/CollectingEffectController.h"
#include "ui/effects/ItemDisplayerV2.h"
#include "ui/images/ImageManager.h"
#include "ui/images/TarvoRawImage.h"

namespace {

Registered<OpenPackController> registered;

void SendOnboardingStep(const char* step) {
  if (OpenPackData::Get().starterPack)
    AnalyticsManager::SendGenericAnalyticsEvent("onboarding_step", {{"step_name", step}});
}

constexpr double patience = 4;       // then the player may go on without the cards
constexpr int turnedBeforeSkip = 3;  // of the first pack, which teaches how it is done

int NumberIn(const std::string& text) { return static_cast<int>(std::strtol(text.c_str(), nullptr, 10)); }

}  // namespace

void OpenPackController::Bind(Binder& bind) {
  animation = object().Get<PackAnimController>();
  bind("overlayPanel", overlayPanel)("backstage", backstage)("stage", stage)("nextCardButton",
                                                                             nextCardButton);
  bind("tapHereHint", tapHereHint)("cardsLeftLabel", cardsLeftLabel)("background", background);
  bind("skipButton", skipButton)("shareButton", shareButton)("shade", shade);
  bind("currencyContainer", currency)("xpText", xpText)("grid", grid);
  bind.Value("closeOnLastSwipe", closeOnLastSwipe);
  bind("lateAnswer", lateAnswer);
  bind.Action("LaterPressed", &OpenPackController::LaterPressed);
  bind.Action("NextCardPressed", &OpenPackController::NextCardPressed);
  bind.Action("SkipPressed", &OpenPackController::SkipPressed);
  bind.Action("ShareButtonPressed", &OpenPackController::ShareButtonPressed);
}

// Not only at the start: a link may lead on before there is one.
void OpenPackController::Awake() { OpenPackData::Get().loading.reset(); }

void OpenPackController::Start() {
  experience = OpenPackData::Get().experience;
  ShowExperience(0);
  seasonPoints = OpenPackData::Get().seasonPoints;
  currency->Counter(Currency::seasonPoints).SetQuantity(seasonPoints);
  ShowSeasonPoints(0);
  // Until the list of all cards they grow as the player sees it.
  currency->followsBalances = [this] { return grid->object().ActiveSelf(); };
  // The balances may have come while some was still on its way to a counter.
  CollectingEffectController::collectingEffectDelegate.Add(this, [this] {
    if (grid->object().ActiveSelf()) CustomerManager::Instance()->UpdateCustomerCurrency();
  });
  animation->packMovedDown.Add(this, [this] {
    nextCardButton->SetActive(true);
    LoadNextCard();
  });
  StartRoutine(ShowPack());
  StartRoutine(PrepareCards());
}

void OpenPackController::OnDestroy() {
  if (!world().HasQuit()) OpenPackData::ScreenGone();
}

Routine OpenPackController::ShowPack() {
  OpenPackData& opened = OpenPackData::Get();
  animation->SetPicture(opened.look.Asset("img"), opened.look.name);
  animation->Appear(std::exchange(opened.place, {}));
  const std::string scenery = opened.look.Asset("packOpeningBackground");
  const bool isThere = ImageManager::Instance()->textures.Find(scenery) != nullptr;  // else it follows
  if (isThere) ImageManager::LoadImageForKey(scenery, background);
  co_await Until([this] { return !world().Get<SceneChange>().Covers(); });
  animation->StartPackAnimation();
  if (!isThere) ImageManager::LoadImageForKey(scenery, background);
}

// While the pack comes, and as long as it takes.
Routine OpenPackController::PrepareCards() {
  Timer late = After(patience, [this] { lateAnswer->SetActive(true); });
  const OpenPackData::Contents rows = co_await OpenPackData::Get().contents;
  if (!rows) co_return OpenPackData::GiveUp();
  LoadPictures(*rows);
  OpenPackData::Get().SendCurrencyEvent(*rows);
  CustomerManager::Instance()->UpdateCustomerCurrency();
  if (const auto cards = CardSummaryManager::Instance()) {
    const Answer<bool> updated;
    cards->UpdateCardSummaryAndCardModels(updated);
    co_await Until([updated] { return updated.Ready(); }, patience);  // the cards can be shown without it
  }
  late.Cancel();
  lateAnswer->SetActive(false);
  co_await Until([this] { return animation->HasLanded(); });
  CreateCards(*rows);
  // All faces are drawn now: each takes a frame's time, which the player would see later.
  for (size_t i = 0; i < waiting.size(); ++i) {
    waiting[i]->Compose(*backstage);
    co_await NextFrame();
  }
  constexpr double longest = 3;
  co_await Until(
      [this] { return std::ranges::all_of(waiting, [](const auto& reveal) { return reveal->Composed(); }); },
      longest);
  for (size_t pictures = 3 * waiting.size(); pictures > 0; --pictures) co_await NextFrame();
  const OpenPackData& opened = OpenPackData::Get();
  AnalyticsManager::SendGenericAnalyticsEvent("pack_opened", {{"pack_type", opened.starterPack ? "starterPack"
                                                                            : opened.product   ? "purchase"
                                                                                               : ""},
                                                              {"pack_model_id", opened.packModelID}});
  if (!grid->object().ActiveSelf()) animation->OfferToOpen();  // unless it was skipped
}

// Those of the cards to turn, and the small ones of the list at the end.
void OpenPackController::LoadPictures(const std::vector<OpenPackCardModel>& rows) {
  for (const OpenPackCardModel& row : rows) {
    const CardModel card = row.cmid.empty() ? nullptr : DatabaseManager::GetCardModel(NumberIn(row.cmid));
    if (!card) continue;
    const auto keep = [self = Ref(this)](const TexturePtr& picture, const auto&, const auto&) {
      if (self) self->pictures.push_back(picture);
    };
    for (const char* size : {"", "_r"}) ImageManager::GetImageForKey(card->GetAsset("img") + size, keep);
    if (const auto collection = DatabaseManager::GetCollection(card->cid))
      ImageManager::GetImageForKey(collection->GetAsset("team_logo"), keep);
  }
}

void OpenPackController::CreateCards(const std::vector<OpenPackCardModel>& rows) {
  std::vector<std::pair<CardModel, OpenPackCardModel>> cards;
  for (const OpenPackCardModel& row : rows) {
    if (row.cmid.empty()) {
      currencies.push_back(row);
    } else if (const CardModel card = DatabaseManager::GetCardModel(NumberIn(row.cmid))) {
      cards.emplace_back(card, row);
    } else {
      LogWarning("Missing CMID = {}", row.cmid);
    }
  }
  if (const int xp = std::exchange(OpenPackData::Get().xpRewardInPack, 0); xp > 0)
    currencies.push_back({.curid = Currency::experience, .qty = std::to_string(xp)});
  // The best card comes last.
  std::ranges::stable_sort(cards, {}, [](const auto& card) { return card.first->matchValue; });
  for (auto row = currencies.rbegin(); row != currencies.rend(); ++row) AddReveal(*row, nullptr);
  for (const auto& [card, row] : cards) {
    if (const auto owned = CardSummaryManager::Instance()) owned->SetCardOwnedIfNotAlready(card->id);
    cardModels.push_back(card);
    AddReveal(row, card);
  }
  skipButton->SetActive(!OpenPackData::Get().starterPack);
  ChooseTutorial();
  for (const auto& reveal : waiting)
    if (reveal->Light()) animation->SetLight(*reveal->Light());  // the best comes last
  cardsLeftLabel->SetText(std::to_string(waiting.size()));
}

// One card a pack may be explained; it comes before the others.
void OpenPackController::ChooseTutorial() {
  const Customer* player = Customer::Instance();
  if (!player || !player->prefs.onboardingComplete ||
      !RemoteConfigVariablesManager::GetBoolVariable("showCardTutorialPopups2") ||
      !Services::Current().preferences.Has(player->custId + "_show_card_tutorials_2"))
    return;
  const auto firstCard =
      std::ranges::find_if(waiting, [](const auto& reveal) { return reveal->cardModel != nullptr; });
  const auto chosen = std::find_if(firstCard, waiting.end(), [](const auto& reveal) {
    auto* tutorial = reveal->object().template Get<OpenPackCardTutorialController>();
    return tutorial->CheckToShowTutorialForCard(*reveal->cardModel);
  });
  if (chosen == waiting.end()) return;
  std::rotate(firstCard, chosen, chosen + 1);
  skipButton->SetActive(false);
}

void OpenPackController::AddReveal(const OpenPackCardModel& row, const CardModel& card) {
  auto& reveal = Templates::Create<OpenPackZoomController>("Packs/Reveal", *stage);
  reveal.object().SetActive(false);
  reveal.row = row;
  reveal.cardModel = card;
  waiting.emplace_back(reveal);
}

// --- The player's taps ---

// What has reached the backend is carried out, and the cards are the player's; else the pack waits at home.
void OpenPackController::LaterPressed() {
  OpenPackData& opened = OpenPackData::Get();
  Backend::Current().GiveUpWaiting(opened.askedAt);
  if (opened.contents.Ready()) return OpenPackData::Close();
  opened.contents(std::nullopt);
}

void OpenPackController::NextCardPressed() {
  if (tutorialIsDue || (current && !current->HeedsTaps())) return;
  if (current && current->FaceDown()) return TurnCard();
  if (current) current->Leave();
  LoadNextCard();
}

void OpenPackController::LoadNextCard() {
  const bool first = !current;
  const double delay = first ? 0 : OpenPackZoomController::leaveSeconds;  // not two of them at once
  if (first) SendOnboardingStep("openPackAnimFinished");
  current = nullptr;
  shareButton->SetActive(false);
  if (waiting.empty()) {
    nextCardButton->SetActive(false);
    return FinishPackOpening();
  }
  current = waiting.front();
  waiting.pop_front();
  animation->Nudge();
  current->ZoomIn(delay);
  tapHereHint->SetActive(false);
  After(delay + OpenPackZoomController::flySeconds, [this, card = current] {
    if (card && card == current && card->FaceDown()) tapHereHint->SetActive(true);
  });
  Sounds::Play("Card Draw");
  if (!current->cardModel) Collect(current->row);
  cardsLeftLabel->SetText(std::to_string(waiting.size()));
}

void OpenPackController::TurnCard() {
  tapHereHint->SetActive(false);
  current->TurnOver();
  shareButton->SetActive(!OpenPackData::Get().starterPack);
  if (OpenPackData::Get().starterPack && ++turned == turnedBeforeSkip) skipButton->SetActive(true);
  ExplainCard();
  const int xp = current->row.xp;
  if (current->cardModel->rarity > 0) Sounds::Play("Reward");
  if (xp <= 0) return;
  CollectExperience(xp);
  xpText->ShowPopupText(xp, current->cardModel->rarityTier());
}

void OpenPackController::ExplainCard() {
  auto* tutorial = current->object().Get<OpenPackCardTutorialController>();
  if (!tutorial->HasTutorial()) return;
  const bool hasLight = current->Light().has_value();  // which is to be seen first
  tutorialIsDue = true;
  tutorial->ShowTutorialForCard(hasLight ? 2.2 : 0.8, [self = Ref(this)] {
    if (!self) return;
    self->tutorialIsDue = false;
    self->skipButton->SetActive(!OpenPackData::Get().starterPack);
  });
}

void OpenPackController::CollectExperience(int xp) {
  experience += xp;
  ShowExperience(1.3);
  currency->Collect(Currency::experience, xp, 0.5);
}

void OpenPackController::Collect(const OpenPackCardModel& row) {
  const int quantity = NumberIn(row.qty);
  if (row.curid == Currency::experience) return CollectExperience(quantity);
  if (row.curid == Currency::seasonPoints) {
    seasonPoints += quantity;
    ShowSeasonPoints(1.5);
  }
  currency->Collect(row.curid, quantity);
}

void OpenPackController::ShowExperience(double seconds) {
  if (seconds <= 0) currency->Counter(Currency::experience).SetQuantity(experience);
  currency->ShowProgress(Currency::experience, XPLevelRanksHelper::ProgressAt(experience), seconds);
}

void OpenPackController::ShowSeasonPoints(double seconds) {
  const TQBattlePass& season = Customer::Instance()->Get<TQBattlePass>();
  if (season.code.empty()) return;
  currency->ShowProgress(Currency::seasonPoints, season.ProgressAt(seasonPoints), seconds);
}

void OpenPackController::SkipPressed() {
  if (grid->object().ActiveSelf()) return;  // two fingers at once
  AnalyticsManager::SendGenericAnalyticsEvent("skipped_pack_opening");
  int xp = current && current->FaceDown() ? current->row.xp : 0;
  for (const auto& reveal : waiting) {
    xp += reveal->row.xp;
    if (!reveal->cardModel) Collect(reveal->row);
  }
  experience += xp;
  currency->Counter(Currency::experience).AddItem(xp);
  ShowExperience(0.6);
  FinishPackOpening();
}

void OpenPackController::ShareButtonPressed() {
  if (current && current->cardModel)
    ShareViewController::ShareCard(current->cardModel->id, "single_card_pack_open");
}

void OpenPackController::FinishPackOpening() {
  if (!overlayPanel || grid->object().ActiveSelf()) return;
  if (closeOnLastSwipe) {
    overlayPanel->Destroy();
    return void(After(0.5, [] { OpenPackData::Close(); }));
  }
  ShowExperience(1);
  SendOnboardingStep("openPackGridShown");
  waiting.clear();
  StartRoutine(ShowGrid());
}

// Its cards are drawn behind the scenery, one after another, and come together.
Routine OpenPackController::ShowGrid() {
  auto &old = overlayPanel->GetOrAdd<CanvasGroup>(), &now = grid->object().GetOrAdd<CanvasGroup>();
  old.takesInput = now.takesInput = false;
  grid->SetCardModels(cardModels, currencies);
  for (size_t pictures = 8 + 2 * cardModels.size(); pictures > 0; --pictures) co_await NextFrame();
  grid->object().SetAsLastSibling();
  currency->object().SetAsLastSibling();
  TweenTo(shade, Property::Opacity, 1, 1);
  now.opacity = 0;
  TweenTo(now, Property::Opacity, 1, 0.2);
  co_await TweenTo(old, Property::Opacity, 0, 0.2);
  now.takesInput = true;
  backstage->Destroy();
  overlayPanel->Destroy();
}
