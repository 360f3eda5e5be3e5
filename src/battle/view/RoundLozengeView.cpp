#include "battle/view/RoundLozengeView.h"

#include "app/Localised.h"
#include "battle/view/ArenaTexts.h"
#include "engine/core/Tweens.h"
#include "engine/ui/ComponentTypes.h"
#include "ui/effects/AlbumsData.h"

namespace {
Registered<RoundLozengeView> registered;
}

void RoundLozengeView::Bind(Binder& bind) {
  bind("activeGlow", activeGlowObject)("infoPopUp", infoPopUp)("won", wonObject)("lost", lostObject);
  bind("collection", collection);
  bind("albumIcon", albumIcon)("roundBg", roundBg)("turnText", turnText);
}

void RoundLozengeView::Setup(const RoundLozenge& round, int roundNumber) {
  albumIcon->SetSprite("Icons/Album" + round.albumKey);
  roundBg->SetFill(Fill::Vertical(AlbumsData::ColourOf(round.albumKey),
                                  AlbumsData::ColourOf(round.albumKey, AlbumsData::Shade::Deep)));
  collection->Show(round);
  infoPopUp->SetArena(roundNumber + 1, round.albumKey, round.albumBoost);
  infoPopUp->SetInfo(ArenaTexts::CollectionLine(round));
}

void RoundLozengeView::SetActive(int numberOfTurns) {
  activeGlowObject->SetActive(true);
  SetTurn(0, numberOfTurns);
  Punch(object(), Property::Scale, 0.3f, 0.6, 3, 0.4f);
}

void RoundLozengeView::SetTurn(int turnNumber, int numberOfTurns) {
  turnText->SetText(turnNumber < numberOfTurns ? fmt::format("{} / {}", turnNumber + 1, numberOfTurns)
                                               : Localised::Of("SUDDEN DEATH"));
}

void RoundLozengeView::SetResult(int playerScore, int opponentScore) {
  activeGlowObject->SetActive(false);
  turnText->SetText("");
  std::string score = Localised::Of("Round Score\\n[NUMBER] -  [NUMBER]", playerScore, opponentScore);
  std::ranges::replace(score, '\n', ' ');
  infoPopUp->SetInfo(score);
}

void RoundLozengeView::ShowWinner(bool won) { (won ? wonObject : lostObject)->SetActive(true); }

void RoundLozengeView::DisableRound() { TweenTo(*roundBg, Property::Opacity, 0.35f, 0.5); }
