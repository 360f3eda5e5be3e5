#pragma once
#include "engine/core/Object.h"
#include "store/packs/OpenPackData.h"

class Text;

// The packs that wait for the player, on the home screen: how many there are, and the way to open them.
class UnopenedPacks : public Component {
 public:
  void Bind(Binder& bind) override;
  void Start() override;

 private:
  Ref<Object> pile;
  Ref<Text> countLabel;
  std::vector<OpenPackData::Pack> waiting;

  void Show(const Json& packs);
};
