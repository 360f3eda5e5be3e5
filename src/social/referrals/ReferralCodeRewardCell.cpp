#include "social/referrals/ReferralCodeRewardCell.h"

#include "engine/core/Binder.h"
#include "engine/core/Tweens.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Text.h"
#include "engine/ui/Theme.h"
#include "ui/images/ImageManager.h"
#include "ui/images/TarvoRawImage.h"

namespace {
Registered<ReferralCodeRewardCell> registered;
}

void ReferralCodeRewardCell::Bind(Binder& bind) {
  bind("backgroundImage", backgroundImage)("tierLabel", tierLabel)("rewardLabel", rewardLabel)("friendsImage",
                                                                                               friendsImage);
  bind("ready", ready)("progress", progress)("progressFill", progressFill)("progressLabel", progressLabel);
  bind("claimButton", claimButton);
  bind.Action("ClaimButtonPressed", [this](Object&) { content.claim(); });
}

void ReferralCodeRewardCell::Show(Content newContent) {
  content = std::move(newContent);
  tierLabel->SetText(content.title);
  rewardLabel->SetText(content.reward);
  ImageManager::LoadImageForKey(content.picture, backgroundImage);
  const bool canClaim = content.claim != nullptr;
  ready->SetActive(canClaim);
  claimButton->SetActive(canClaim);
  tierLabel->color = rewardLabel->color = Theme::Get().ColorOf(canClaim ? ThemeColour("onAccent") : "ink");
  friendsImage->color = Theme::Get().ColorOf(canClaim ? ThemeColour("onAccent") : "accent");
  progress->SetActive(!canClaim && content.needed > 0);
  if (!progress->ActiveSelf()) return;
  progressLabel->SetText(fmt::format("{}/{}", content.reached, content.needed));
  const float part = static_cast<float>(content.reached) / static_cast<float>(content.needed);
  progressFill->SetActive(part > 0);
  progressFill->rect.SetAnchors({0, 0}, {std::clamp(part, 0.04f, 1.0f), 1});
}
