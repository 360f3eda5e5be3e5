#pragma once
#include "engine/core/Component.h"

class ArenaWindTweens;
class Particles;

// The wind of the land arena: a breeze, and gusts with flying leaves when a side scores. Beside the
// ArenaWindTweens that sways what grows there.
class LifeOnLandWindManager : public Component {
 public:
  float neutralWind = 0.6f, strongWind = 0.9f;

  void CreateNeutralWind();
  void CreatePlayerWind(int score) { CreateWind(*playerSidePosition, playerWindParticles, score); }
  void CreateOpponentWind(int score) { CreateWind(*opponentSidePosition, opponentWindParticles, score); }
  static float InfluenceOf(int score);  // 0.5 to 1

  void Bind(Binder& bind) override;
  void Start() override;

 private:
  using Systems = std::vector<Ref<Particles>>;  // leaves, streaks
  Ref<Object> playerSidePosition, opponentSidePosition, neutralPosition;
  Ref<ArenaWindTweens> wind;
  Systems playerWindParticles, opponentWindParticles;

  void CreateWind(const Object& source, const Systems& systems, int score);
  static void PlayWindParticles(const Systems& systems, float influence);
};
