#include "store/packs/PackTutorialBanner.h"

#include "account/Currency.h"
#include "app/Localised.h"
#include "app/RemoteConfigVariablesManager.h"
#include "engine/core/Binder.h"
#include "engine/ui/ComponentTypes.h"
#include "store/packs/OpenPackData.h"

namespace {

Registered<PackTutorialBanner> registered;

const std::map<std::string, const char*> flavourTexts = {
    {Currency::coins, "Coins get you new packs in the shop."},
    {Currency::seasonPoints, "Season points bring you rewards in the season pass."}};

}  // namespace

void PackTutorialBanner::Bind(Binder& bind) { bind("bannerText", bannerText); }

void PackTutorialBanner::Explain(const std::string& currency) {
  const auto text = flavourTexts.find(currency);
  const bool explains = text != flavourTexts.end() && OpenPackData::Get().starterPack &&
                        RemoteConfigVariablesManager::GetBoolVariable("showPackTutorialBanner");
  object().SetActive(explains);
  if (explains) bannerText->Show(text->second);
}
