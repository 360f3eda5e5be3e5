#pragma once
#include "engine/core/Object.h"

class LeagueShields;
class TarvoRawImage;
class Text;

// What stands between the two sides while an opponent is found: the player's tier in a league match, else
// only a sign that the search goes on.
class SearchRankView : public Component {
 public:
  void Show(bool isLeague);
  void Hide();

  void Bind(Binder& bind) override;

 private:
  Ref<Object> spinner, rankView, dragonCountContainer;
  Ref<TarvoRawImage> leagueRankImage;
  Ref<LeagueShields> shieldsContainer;
  Ref<Text> rankLabel, rankNameLabel, totalCountLabel;
};
