#include "engine/ui/Widgets.h"

#include "engine/ui/Backdrop.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Clips.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/FlowLayout.h"
#include "engine/ui/HoldButton.h"
#include "engine/ui/Image.h"
#include "engine/ui/LayoutGroups.h"
#include "engine/ui/Line.h"
#include "engine/ui/ListView.h"
#include "engine/ui/Panel.h"
#include "engine/ui/Particles.h"
#include "engine/ui/RangeSlider.h"
#include "engine/ui/SizeFitters.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Snapshot.h"
#include "engine/ui/TextField.h"
#include "engine/ui/TextLinks.h"
#include "engine/ui/Toggle.h"
#include "engine/ui/ToggleGroup.h"
#include "engine/ui/TouchBlocker.h"
#include "engine/ui/TriggerVolume.h"
#include "engine/ui/TweenPlayer.h"

// Each of these is an element for layouts, or a word in their components="...".
void AddWidgets() {
  ComponentTypes::Add<Image>();
  ComponentTypes::Add<Panel>();
  ComponentTypes::Add<Backdrop>();
  ComponentTypes::Add<Line>();
  ComponentTypes::Add<Particles>();

  ComponentTypes::Add<Canvas>();
  ComponentTypes::Add<CanvasGroup>();
  ComponentTypes::Add<MaskArea>("Mask");
  ComponentTypes::Add<Snapshot>();

  ComponentTypes::Add<LayoutElement>();
  ComponentTypes::Add<RowLayout>();
  ComponentTypes::Add<ColumnLayout>();
  ComponentTypes::Add<GridLayout>();
  ComponentTypes::Add<FlowLayout>();
  ComponentTypes::Add<ContentSizeFitter>();
  ComponentTypes::Add<AspectRatioFitter>();
  ComponentTypes::Add<SafeArea>();

  ComponentTypes::Add<ScrollView>();
  ComponentTypes::Add<ListView>();
  ComponentTypes::Add<TweenPlayer>();
  ComponentTypes::Add<Clips>();
  ComponentTypes::Add<Text>();
  ComponentTypes::Add<TextLinks>();
  ComponentTypes::Add<TextField>();
  ComponentTypes::Add<Button>();
  ComponentTypes::Add<HoldButton>();
  ComponentTypes::Add<Toggle>();
  ComponentTypes::Add<ToggleGroup>();
  ComponentTypes::Add<Slider>();
  ComponentTypes::Add<RangeSlider>();
  ComponentTypes::Add<TouchBlocker>();
  ComponentTypes::Add<TriggerVolume>();
}
