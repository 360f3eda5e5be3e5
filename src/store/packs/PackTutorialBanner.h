#pragma once
#include "engine/core/Component.h"

class Localised;

// Tells below a currency of the starter pack what it is good for.
class PackTutorialBanner : public Component {
 public:
  void Explain(
      const std::string& currency);  // by its id; the banner stays away where there is nothing to say
  void Bind(Binder& bind) override;

 private:
  Ref<Localised> bannerText;
};
