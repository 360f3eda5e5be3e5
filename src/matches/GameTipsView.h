#pragma once
#include "cards/model/ContentRecords.h"
#include "engine/core/Object.h"

class Text;

// Advice to read while an opponent is found: a new one every few seconds, each once before any comes again.
class GameTipsView : public Component {
 public:
  void FetchGameTips(bool league);  // with those about leagues first

  void Bind(Binder& bind) override;

 private:
  Ref<Text> gameTipTitle, gameTipText;
  std::vector<TQGameTip> standardTips, leagueTips;  // not shown yet
  bool leagueGame = false;
  Timer next;

  void LoadTips();
  void LoadGameTip();
};
