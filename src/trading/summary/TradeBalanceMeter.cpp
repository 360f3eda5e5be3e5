#include "trading/summary/TradeBalanceMeter.h"

#include "app/Localised.h"
#include "engine/core/Binder.h"
#include "engine/core/Tweens.h"
#include "engine/ui/ComponentTypes.h"
#include "trading/TradeRequests.h"
#include "ui/effects/ImageGreyscaler.h"

namespace {

Registered<TradeBalanceMeter> registered;

constexpr int64_t middle = 3;
struct Zone {
  float angle;
  const char* verdict;
};
constexpr std::array<Zone, 7> zones{{{-77, "A one-sided trade"},
                                     {-51, "A very good trade"},
                                     {-26, "A good trade"},
                                     {0, "A fair trade"},
                                     {26, "A modest trade"},
                                     {51, "A bad trade"},
                                     {77, "A one-sided trade"}}};
const Zone& ZoneAt(int64_t zone) {
  return zones[static_cast<size_t>(std::clamp<int64_t>(zone, 0, zones.size() - 1))];
}

}  // namespace

void TradeBalanceMeter::Bind(Binder& bind) { bind("dial", dial)("scale", greyscaler); }

void TradeBalanceMeter::Awake() { greyscaler->Set(true); }

void TradeBalanceMeter::GetTradeBalance(const TradeCards& get, const TradeCards& give) {
  constexpr double atOnce = 0.25;  // a verdict that comes within so many seconds doesn't let it flash
  const std::pair question(get, give);
  if (question == asked && (index || weighing)) return;
  asked = question;
  index.reset();
  weighing = !get.empty() && !give.empty();
  if (!weighing) return ShowNone();
  After(atOnce, [this, question] {
    if (question == asked && weighing) ShowNone();
  });
  Send<TradeIndexRequest>(give, get).Then(this, [this, question](const auto& request) {
    if (question != asked || index) return;
    weighing = false;
    request->succeeded ? SwingTo(request->answer) : ShowNone();
  });
}

void TradeBalanceMeter::ShowNone() {
  greyscaler->Set(true);
  Point(middle);
  weighed();
}

void TradeBalanceMeter::SwingTo(const TradeIndex& known) {
  weighing = false;
  index = known;
  greyscaler->Set(false);
  Point(known.zone);
  weighed();
}

void TradeBalanceMeter::Show(const TradeIndex& known) {
  SwingTo(known);
  KillTweens(dial);
  dial->rect.SetAngle(ZoneAt(known.zone).angle);
}

void TradeBalanceMeter::Point(int64_t zone) {
  KillTweens(dial);
  TweenTo(dial, Property::Rotation, Vec3{0, 0, ZoneAt(zone).angle}, 0.4).Ease(Easing::OutBack);
}

std::string TradeBalanceMeter::Verdict() const {
  return index ? Localised::Of(ZoneAt(index->zone).verdict) : weighing ? Localised::Of("Loading") : "";
}
