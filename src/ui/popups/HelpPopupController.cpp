#include "ui/popups/HelpPopupController.h"

#include "app/LocalisationManager.h"
#include "engine/core/Binder.h"
#include "engine/data/Files.h"
#include "engine/data/Log.h"
#include "engine/data/Records.h"
#include "engine/ui/Assets.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Image.h"
#include "engine/ui/Templates.h"
#include "ui/popups/HelpCell.h"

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
  bind("scroller", scroller)("indexMarkerContainer", indexMarkerContainer);
  bind.Value("helpValue", helpValue).Value("helpImagesFolder", helpImagesFolder);
  bind.Action("Hide", &HelpPopupController::Hide);
}

void HelpPopupController::Awake() {
  scroller->SetSource(*this);
  scroller->snapped.Add(this, &HelpPopupController::MarkPage);
  scroller->dragBegan.Add(this, [this] { dragStart = scroller->ListPosition(); });
  scroller->dragEnded.Add(this, &HelpPopupController::TurnPage);
}

// On to the next card, or back to the one before, however short the swipe was.
void HelpPopupController::TurnPage() {
  const float moved = scroller->ListPosition() - dragStart;
  if (moved == 0) return;
  auto& snap = scroller->snap;
  snap.watchOffset = snap.jumpToOffset = snap.cellCenterOffset = moved > 0 ? 1 : 0;
  scroller->SnapNow();
}

void HelpPopupController::Hidden() {
  imagesCount = 0;
  ClearMarkers();
  scroller->ClearAll();
}

void HelpPopupController::Show() {
  object().SetAsLastSibling();
  object().SetActive(true);
}

void HelpPopupController::Hide() { object().SetActive(false); }

void HelpPopupController::Setup() {
  if (helpValue > 0 && helpValue < static_cast<int>(std::size(sections)))
    helpImagesFolder = sections[helpValue];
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
  imagesCount = std::clamp(count, 0, 100);
  ClearMarkers();
  for (int i = 0; i < imagesCount; ++i) {
    indexMarkersList.push_back(Templates::Create("Parts/PageDot", *indexMarkerContainer).Get<Image>());
  }
  MarkPage(0);
  scroller->ReloadData();
}

void HelpPopupController::MarkPage(int page) {
  for (int i = 0; i < static_cast<int>(indexMarkersList.size()); ++i) {
    indexMarkersList[i]->SetSprite(i == page ? "Game/CircleMask" : "Filtering/sortMenuCircle");
  }
}

void HelpPopupController::ClearMarkers() {
  for (auto& marker : indexMarkersList) {
    if (marker) marker->object().Destroy();
  }
  indexMarkersList.clear();
}

float HelpPopupController::GetCellViewSize(ListView& list, int) { return list.object().rect.Width(); }

CellView* HelpPopupController::GetCellView(ListView& list, int dataIndex, int) {
  auto& cell = list.TakeCell<HelpCell>("HelpCell");
  const bool known = dataIndex < static_cast<int>(helpInfo.size());
  cell.SetData(known ? helpInfo[dataIndex] : HelpInfo(), helpImagesFolder, dataIndex + 1);
  return &cell;
}
