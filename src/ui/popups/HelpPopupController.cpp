#include "ui/popups/HelpPopupController.h"

#include "app/LocalisationManager.h"
#include "engine/core/Binder.h"
#include "engine/data/Files.h"
#include "engine/data/Log.h"
#include "engine/data/Records.h"
#include "engine/ui/Assets.h"
#include "engine/ui/ComponentTypes.h"
#include "ui/overlay/CanvasOverlay.h"
#include "ui/popups/HelpCell.h"
#include "ui/widgets/PageCarousel.h"

namespace {

Registered<HelpPopupController> registered;
constexpr const char* sections[] = {"",           "Collection", "Trading", "Decks",
                                    "Challenges", "Friends",    "Crafting"};

std::vector<HelpInfo> ReadTexts(const std::string& section) {
  const auto* file = Assets::Find("help", section);
  return file ? FromJson<std::vector<HelpInfo>>(ParseJson(ReadFile(*file))) : std::vector<HelpInfo>();
}

}  // namespace

std::string HelpInfo::Text() const {
  const std::string translated = LocalisationManager::GetLocalisation(localisationKey);
  return translated.empty() ? flavourText : translated;
}

void HelpPopupController::Bind(Binder& bind) {
  bind("scroller", scroller)("pages", pages)("waiting", waiting);
}

void HelpPopupController::Open(int section) {
  CanvasOverlay::Instance()->Open<HelpPopupController>("HelpPopupController").helpImagesFolder =
      sections[section];
}

void HelpPopupController::Awake() { scroller->SetSource(*this); }

void HelpPopupController::Opened() {
  helpInfo = ReadTexts(helpImagesFolder);
  request.MakeFirebaseGetRequestForPath(this, "help_cards_v2/" + helpImagesFolder, [this](bool exists) {
    if (!exists) {
      LogError("Error getting images count");
      return Loaded(static_cast<int>(helpInfo.size()));  // the texts help by themselves
    }
    const Json& count = request.returnedFirebaseData.value;
    Loaded(count.is_number() ? count.get<int>() : 0);
  });
}

void HelpPopupController::Loaded(int count) {
  waiting->SetActive(false);
  imagesCount = std::clamp(count, 0, 100);
  pages->Show(imagesCount);
}

float HelpPopupController::GetCellViewSize(ListView& list, int) { return list.object().rect.Width(); }

CellView* HelpPopupController::GetCellView(ListView& list, int dataIndex, int) {
  auto& cell = list.TakeCell<HelpCell>("HelpCell");
  const bool known = dataIndex < static_cast<int>(helpInfo.size());
  cell.SetData(known ? helpInfo[dataIndex] : HelpInfo(), helpImagesFolder, dataIndex + 1);
  return &cell;
}
