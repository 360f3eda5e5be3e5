#include "ui/popups/HelpCell.h"

#include "app/AppStaticData.h"
#include "app/LocalisationManager.h"
#include "engine/core/Binder.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Text.h"
#include "ui/images/ImageManager.h"
#include "ui/images/TarvoRawImage.h"
#include "ui/popups/HelpPopupController.h"

namespace {
Registered<HelpCell> registered;
}

void HelpCell::Bind(Binder& bind) { bind("cellImage", cellImage)("helpText", helpText); }

void HelpCell::SetData(const HelpInfo& info, const std::string& folder, int number) {
  helpText->SetText(info.Text());
  const std::string& language = LocalisationManager::Get().languageKey;
  const std::string locale = language.starts_with("en") ? "" : "?locale=" + language;
  ImageManager::LoadImageForKey(fmt::format("{0}/help_cards_v2/{1}/{1}_image_{2}.png{3}",
                                            AppStaticData::Get().cdnPath(), folder, number, locale),
                                cellImage);
}
