#include "battle/view/TugOfWar.h"

#include "battle/view/ScorePath.h"
#include "engine/core/Tweens.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Theme.h"
#include "ui/audio/Sounds.h"
#include "ui/effects/AlbumsData.h"

namespace {
Registered<TugOfWar> registered;

// The greater the lead, the faster the referee runs.
double HopTime(int lead) {
  constexpr double strolling = 0.28, running = 0.12, fullSpeed = 1000;
  return std::lerp(strolling, running, std::min(std::abs(lead) / fullSpeed, 1.0));
}
}  // namespace

void TugOfWar::Bind(Binder& bind) {
  bind("shieldHolder", shieldHolder)("playerBar", playerBar)("opponentBar", opponentBar);
  bind("referee", referee)("shield", shield)("scoreboard", scoreboard)("leadLabel", leadLabel);
  bind("background", background)("shieldImage", shieldImage);
}

// The shield wears the colour of who leads by the number on it.
void TugOfWar::Awake() {
  leadLabel->stepped.Add(this, [this](float lead) {
    shield->color = Theme::Get().ColorOf(lead > 0   ? ThemeColour("infoDeep")
                                         : lead < 0 ? ThemeColour("dangerDeep")
                                                    : "accentDeep");
  });
}

void TugOfWar::ApplyMovementToShieldBars(int newRoundDiff, double seconds, bool willPlayAudio) {
  const float to = ScorePath::PlaceOf(newRoundDiff);
  const bool changes = newRoundDiff != leadLabel->Value();
  KillTweens(*this);
  TweenValue(this, shieldPathPos, to, seconds, [this](float pos) { MoveShield(pos); });
  leadLabel->CountTo(newRoundDiff, seconds);
  ticking.Cancel();
  if (willPlayAudio && changes) {
    constexpr double beat = 0.07;
    ticking = Every(0, beat, [] { Sounds::Play("Count", 0.6f); });
  }

  walking.Kill();
  if (to != shieldPathPos) {
    Face(to > shieldPathPos ? 1 : -1);
    const double hop = HopTime(newRoundDiff);
    walking = TweenTo(referee, Property::AnchoredY, 14, hop / 2)
                  .Relative()
                  .Loops(2 * std::max(1, static_cast<int>(seconds / hop)), Loop::ThereAndBack);
  }
  After(seconds, [this, newRoundDiff, willPlayAudio] {
    ticking.Cancel();
    if (willPlayAudio) Sounds::Play("Switch", 0.6f);
    CheckCurrentScoreShield(newRoundDiff);
  });
}

void TugOfWar::MoveShield(float pos) {
  shieldPathPos = pos;
  shieldHolder->rect.SetAnchors({pos, 0.5f}, {pos, 0.5f});
  playerBar->rect.SetAnchors({0, 0}, {pos, 1});
  opponentBar->rect.SetAnchors({pos, 0}, {1, 1});
}

void TugOfWar::Face(int direction) { referee->rect.SetScale({static_cast<float>(direction), 1, 1}); }

void TugOfWar::CheckCurrentScoreShield(int diff) {
  const char* sign = diff > 0 ? "Icons/Up" : diff < 0 ? "Icons/Down" : "Icons/Minus";
  if (sign == scoreboard->SpriteName()) return;
  scoreboard->SetSprite(sign);
  scoreboard->color = Theme::Get().ColorOf(diff > 0   ? ThemeColour("good")
                                           : diff < 0 ? ThemeColour("danger")
                                                      : "quiet");
  bounce.Kill();
  shieldImage->rect.SetScale(1);
  bounce = Punch(shieldImage, Property::Scale, 0.25f, 0.5, 3, 0.4f);
}

void TugOfWar::ChangeArena(const std::string& albumKey) {
  referee->Get<Image>()->SetSprite("Game/Referee/" + albumKey);
  background->SetFill(AlbumsData::ColourOf(albumKey, AlbumsData::Shade::Night));
  background->shape.border = Fill::Plain(AlbumsData::ColourOf(albumKey, AlbumsData::Shade::Light));
}

Routine TugOfWar::AddDelayForRefereeScaredAnimation(int power, int direction) {
  constexpr int frightening = 100;
  if (std::abs(power) <= frightening) co_return;
  Face(direction);
  Shake(referee, Property::AnchoredPosition, {10, 6}, 1, 20);
  co_await Seconds(1);
}

double TugOfWar::CalculateRefereeMovementTime(int turnScore) {
  return std::min(3 * std::min(std::abs(turnScore) / 500.0, 1.0), 1.8);
}
