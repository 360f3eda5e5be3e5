#include "app/Localised.h"
#include "app/Numbers.h"
#include "cards/views/CardManagerView.h"
#include "cards/views/CardPreloader.h"
#include "engine/core/Binder.h"
#include "engine/core/Tweens.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Clips.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "ui/effects/SpeechBubble.h"

// Small movements that introductions are put together from.
namespace {

// The parts below it come one after another.
struct ActivateChildrenInOrderOnShow : Component {
  double timeBetweenObjects = 1;
  void Bind(Binder& bind) override { bind.Value("timeBetweenObjects", timeBetweenObjects); }
  void OnEnable() override { StartRoutine(ShowObjects()); }
  Routine ShowObjects() {
    for (const auto& part : object().Children()) part->SetActive(false);
    co_await Seconds(0.1);
    for (size_t i = 0; i < object().ChildCount(); ++i) {
      object().Child(i).SetActive(true);
      co_await Seconds(timeBetweenObjects);
    }
  }
};
Registered<ActivateChildrenInOrderOnShow> inOrder;

// A bubble that grows out of the side on which its tail is.
struct AnimatedSpeechBubbleView : Component {
  struct Tail {
    const char* name;
    Vec2 pivot;
    float angle;  // of the picture, whose tip looks down
  };
  static constexpr Tail tails[] = {
      {"Top", {0.5f, 1}, 180},    {"TopRight", {1, 1}, 180}, {"Right", {1, 0.5f}, 90},
      {"BottomRight", {1, 0}, 0}, {"Bottom", {0.5f, 0}, 0},  {"BottomLeft", {0, 0}, 0},
      {"Left", {0, 0.5f}, -90},   {"TopLeft", {0, 1}, 180},
  };
  Ref<Object> speechBubbleContainer, tail;
  Ref<SpeechBubbleColorSweep> textSweep;
  Ref<Text> displayText;
  size_t tailDirection = 0;

  void Bind(Binder& bind) override {
    bind("speechBubbleContainer", speechBubbleContainer)("tail", tail)("displayText", displayText);
    bind("displayText", textSweep);
    bind.Action("NextTail", [this](Object&) { PopInSpeechBubble((tailDirection + 1) % std::size(tails)); });
  }
  void Start() override { PopInSpeechBubble(0); }
  void PopInSpeechBubble(size_t direction) {
    const auto& [name, pivot, angle] = tails[tailDirection = direction];
    const Vec2 inside{std::clamp(pivot.x, 0.15f, 0.85f), pivot.y};
    displayText->SetText(name);
    tail->rect.SetAnchors(inside, inside);
    tail->rect.SetAngle(angle);
    speechBubbleContainer->rect.SetPivot(pivot);
    speechBubbleContainer->rect.SetScale(0);
    TweenTo(speechBubbleContainer, Property::Scale, 1, 0.5).Ease(Easing::OutBounce);
    textSweep->StartColorSweep();
  }
};
Registered<AnimatedSpeechBubbleView> bubbles;

// Turns over when it is touched; edge-on it takes its next face.
struct CardSpriteSwapDuringSpin : Component {
  std::vector<std::string> targetCardSprites;
  size_t targetIndex = 0;
  void Bind(Binder& bind) override {
    bind.Value("faces", targetCardSprites);
    bind.Action("NextTargetCard", [this](Object&) { NextTargetCard(); });
    bind.Action("SwapTargetCard",
                [this](Object&) { object().Get<Image>()->SetSprite(targetCardSprites[targetIndex]); });
  }
  void NextTargetCard() {
    targetIndex = (targetIndex + 1) % targetCardSprites.size();
    object().Get<Clips>()->SetTrigger("Spin");
  }
};
Registered<CardSpriteSwapDuringSpin> spinning;

// Begins one of its animations as soon as it is seen.
struct SetAnimationTriggerOnShow : Component {
  std::string triggerToSet;
  void Bind(Binder& bind) override { bind.Value("triggerToSet", triggerToSet); }
  void Start() override { object().Get<Clips>()->SetTrigger(triggerToSet); }
};
Registered<SetAnimationTriggerOnShow> triggers;

// Says how far the bar beside it is.
struct LoadingPercentageTextMatchXMaxAnchor : Component {
  Ref<Object> loadingFill;
  Ref<Text> textMesh;
  void Bind(Binder& bind) override { bind("loadingFill", loadingFill)("textMesh", textMesh); }
  void Update() override {
    const int percent = static_cast<int>(std::ceil(loadingFill->rect.AnchorMax().x * 100));
    textMesh->SetText(Localised::Of("LOADING [NUMBER]%", Numbers::Percent(percent)));
  }
};
Registered<LoadingPercentageTextMatchXMaxAnchor> percentages;

// A card to look at between two that turn.
struct NewOnboardingIntroSwapCards : Component {
  Ref<CardManagerView> tapCard;
  std::string tapCode;
  void Bind(Binder& bind) override { bind("tapCard", tapCard).Value("tapCode", tapCode); }
  void OnEnable() override {
    CardPreloader::PreloadCard(nullptr, tapCode);
    After(0, [this] { tapCard->LoadCardModel(DatabaseManager::GetCardModelWithCode(tapCode)); });
  }
};
Registered<NewOnboardingIntroSwapCards> swapping;

// A drawing that is sketched while its text is swept in.
struct NewOnboardingBlueprintView : Component {
  Ref<SpeechBubbleColorSweep> descriptionTextSweep;
  void Bind(Binder& bind) override { bind("description", descriptionTextSweep); }
  void OnEnable() override {
    object().GetInChildren<Clips>()->SetTrigger("SketchImage");
    descriptionTextSweep->StartColorSweep();
  }
};
Registered<NewOnboardingBlueprintView> blueprints;

// Views that take turns: the new one fades in, the one before grows and fades away.
struct ViewsToTween : Component {
  Ref<Object> previousView;
  size_t index = 0;
  void Bind(Binder& bind) override {
    bind.Action("TweenViews", [this](Object&) { TweenViews(); });
  }
  void Start() override {
    for (const auto& view : object().Children()) view->GetOrAdd<CanvasGroup>().opacity = 0;
    TweenViews();
  }
  void TweenViews() {
    constexpr double seconds = 0.6;
    Object& view = object().Child(index);
    TweenTo(view.Get<CanvasGroup>(), Property::Opacity, 1, seconds);
    if (previousView) {
      TweenTo(previousView->Get<CanvasGroup>(), Property::Opacity, 0, seconds);
      TweenTo(previousView, Property::Scale, 1.5f, seconds).OnComplete([last = previousView] {
        last->rect.SetScale(1);
      });
    }
    previousView = view;
    index = (index + 1) % object().ChildCount();
  }
};
Registered<ViewsToTween> views;

}  // namespace
