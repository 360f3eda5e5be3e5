// Taunts: what the players say to each other during a battle.
#include "app/AppStaticData.h"
#include "app/Localised.h"
#include "battle/view/UIController.h"
#include "battle/view/taunts/TauntHelper.h"
#include "cards/db/DatabaseManager.h"

// The bot hears nothing.
void UIController::ShowMyTaunt(const TQNonCon& taunt) {
  playerSide->tauntSaid->Say(taunt);
  if (gameMaster->multiplayerController) gameMaster->multiplayerController->SendTaunt(taunt.key);
  gameMaster->gameDataTracker.TauntSent(TauntBubble::IsPicture(taunt) ? "EMOTE" : "QUIP");
  TauntHelper::DisableTauntsButton(*playerSide->avatar->Get<Button>());
}

void UIController::ShowOpponentTaunt(const std::string& tauntID) {
  if (!TauntHelper::IsHeard(GameStaticData::opponentData->custId)) return;
  const auto taunt = DatabaseManager::GetNonConWithKey(tauntID);
  if (!taunt) return LogWarning("Taunt is null! key was: {}", tauntID);
  opponentSide->tauntSaid->Say(*taunt);
}

// A second tap counts only once the answer to the first has been read.
void UIController::MuteTauntsButtonPressed() {
  bool& disabledTaunts = AppStaticData::Get().disabledTaunts;
  disabledTaunts = !disabledTaunts;
  std::string words = Localised::Of(disabledTaunts ? "I'M MUTED" : "I'M NOT MUTED");
  if (gameMaster->multiplayerController) words += "\n" + Localised::Of("Hold my picture to see me");
  opponentSide->tauntSaid->Say(words);
  Object& speechBubble = *opponentSide->avatar->Child("speechBubble");
  speechBubble.SetActive(true);
  speechBubble.Get<Image>()->SetSprite(disabledTaunts ? "Game/speechBubbleInactive"
                                                      : "Game/speechBubbleActive");
  auto* button = opponentSide->avatar->Get<Button>();
  button->SetInteractable(false);
  After(TauntBubble::readingTime, [button] { button->SetInteractable(true); });
}
