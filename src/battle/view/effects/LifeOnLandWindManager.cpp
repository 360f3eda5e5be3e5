#include "battle/view/effects/LifeOnLandWindManager.h"

#include "battle/view/effects/ArenaWindTweens.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Particles.h"

namespace {
Registered<LifeOnLandWindManager> registered;

constexpr int maxScore = 250;
// Units a second at influence 0 and 1: of the leaves, then of the streaks.
constexpr Vec2 speeds[] = {{400, 800}, {800, 1600}};
constexpr float slowest = 0.6f;  // of those speeds
}  // namespace

void LifeOnLandWindManager::Bind(Binder& bind) {
  bind("playerSidePosition", playerSidePosition)("opponentSidePosition", opponentSidePosition);
  bind("neutralPosition", neutralPosition);
  bind("playerWindParticles", playerWindParticles)("opponentWindParticles", opponentWindParticles);
  wind = object().Get<ArenaWindTweens>();
}

void LifeOnLandWindManager::Start() { CreateNeutralWind(); }

void LifeOnLandWindManager::CreateNeutralWind() {
  if (wind) wind->ApplyWind(neutralPosition->rect.Position(), neutralWind);
}

float LifeOnLandWindManager::InfluenceOf(int score) {
  return static_cast<float>(std::clamp(std::abs(score), maxScore / 2, maxScore)) / maxScore;
}

void LifeOnLandWindManager::CreateWind(const Object& source, const Systems& systems, int score) {
  const float influence = InfluenceOf(score);
  PlayWindParticles(systems, influence);
  if (wind) wind->ApplyWind(source.rect.Position(), strongWind * influence);
}

void LifeOnLandWindManager::PlayWindParticles(const Systems& systems, float influence) {
  for (size_t i = 0; i < systems.size(); i++) {
    if (i < std::size(speeds)) {
      const float speed = std::lerp(speeds[i].x, speeds[i].y, influence);
      systems[i]->speed = {speed * slowest, speed};
    }
    systems[i]->Play();
  }
}
