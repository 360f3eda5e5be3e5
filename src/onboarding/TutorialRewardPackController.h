#pragma once
#include <string>
#include <vector>

#include "engine/core/Object.h"
#include "store/packs/PackRequests.h"

class Button;
class Image;
class Localised;
class PackFan;

// The packs that a new player may begin with, and the cards won in the games before: the table
// "starter_packs".
struct StarterPacks {
  struct Pack {
    int task = 0;       // claimed for it
    std::string name;   // for the analytics
    std::string title;  // a localisation key without "LK_"
    std::string album;
    std::vector<std::string> cards;  // the best one last
    template <class V>
    void Members(V&& v) {
      v("task", task);
      v("name", name);
      v("title", title);
      v("album", album);
      v("cards", cards);
    }
  };
  std::vector<Pack> packs;
  std::vector<std::string> won;
  template <class V>
  void Members(V&& v) {
    v("packs", packs);
    v("won", won);
  }
};

// Lets a new player choose the first pack, whose cards become the first deck. Who was interrupted after the
// choice goes on to the opening; the backend gives one such pack only, and shows it again as often as it is
// asked.
class TutorialRewardPackController : public Component {
 public:
  void Bind(Binder& bind) override;
  void Start() override;

 private:
  Ref<PackFan> fan;
  Ref<Image> burst;
  Ref<Localised> albumLabel, bubbleText;
  Ref<Object> options, bubble, panel;
  Ref<Button> claimButton;
  StarterPacks table;
  size_t chosen = 0;
  bool packClaimed = false;  // or being claimed

  Routine Load();
  void Choose(size_t option);
  void ClaimPressed();
  Routine ClaimPack(int task);
  void StepAside(bool aside);
};
