#pragma once
#include "engine/core/Object.h"

// What a card of each album could strike another one with.
struct AlbumAttacks {
  static std::string SelectPrefabBasedOnAlbum(const std::string& albumKey);  // a scratch for unknown ones
  static void Play(const std::string& albumKey, Object& layer);
};

// Takes its object away again after a while.
class Destroy : public Component {
 public:
  void Bind(Binder& bind) override;
  void Start() override;

 private:
  double destroyTime = 3;
};
