#include "trading/board/PitlaneCell.h"

#include "app/Localised.h"
#include "app/ShownName.h"
#include "app/TimerFormatting.h"
#include "cards/lists/DeckSelectedCardCell.h"
#include "cards/ownership/CardSummaryManager.h"
#include "engine/core/Binder.h"
#include "engine/core/World.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Text.h"
#include "social/avatars/AvatarHelper.h"

namespace {
Registered<PitlaneCell> registered;
}

void PitlaneCell::Bind(Binder& bind) {
  bind("card", card)("avatar", avatar)("usernameLabel", usernameLabel);
  bind("messageLabel", messageLabel)("duplicatesLabel", duplicatesLabel)("timeLabel", timeLabel);
  bind("tapCellButton", tapCellButton)("answerSign", answerSign)("myPostImage", myPostImage);
  bind("ownBackground", ownBackground)("helps", helps);
  bind.Action("CellTapped", &PitlaneCell::CellTapped);
  card->pressed.Add(this, [this](int) { CellTapped(); });
}

void PitlaneCell::SetData(const RWPitlaneMessage& post, const Ref<Object>& zoomView) {
  if (post.custId != pitlaneMessage.custId) avatar->LoadAvatarForUser(post.custId);
  pitlaneMessage = post;
  const bool mine = post.IsMine(), wants = post.message == RWPitlaneMessage::Want;
  const int copies = CardSummaryManager::Instance()->CardsOwnedForCardModel(post.cmid);
  const bool open = !mine && (!wants || copies > 0);
  card->zoomView = zoomView;
  card->Show(DatabaseManager::GetCardModel(post.cmid));
  usernameLabel->SetText(ShownName(post.nickname));
  messageLabel->SetText(Localised::Of(mine    ? wants ? "I want this card!" : "I'm offering this card!"
                                      : wants ? "Wants this card!"
                                              : "Is offering this card!"));
  duplicatesLabel->SetText(
      copies > 0 ? Localised::Count(copies, "You have [NUMBER] COPY", "You have [NUMBER] COPIES")
                 : Localised::Of(mine == wants ? "You need this card" : "You don't own this card"));
  ShowAge();
  ageing = Every(60, [this] { ShowAge(); });
  answerSign->SetActive(open);
  helps->SetActive(open || mine);
  myPostImage->SetActive(mine);
  ownBackground->SetActive(mine);
  tapCellButton->opacity = open || mine ? 1 : 0.55f;
}

void PitlaneCell::ShowAge() {
  timeLabel->SetText(TimerFormatting::GetAge((world().clock.UtcNow() - pitlaneMessage.timestamp) / 1000));
}
