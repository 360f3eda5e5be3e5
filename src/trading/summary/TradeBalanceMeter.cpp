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

void TradeBalanceMeter::GetTradeBalance(const TradeCards& get, const TradeCards& give) {
  ++asked;  // answers about other cards are late
  index.reset();
  const bool complete = !get.empty() && !give.empty();
  weighing = complete;
  greyscaler->Set(!complete);
  if (!complete) {
    Point(middle);
    return weighed();
  }
  Send<TradeIndexRequest>(give, get).Then(this, [this, question = asked](const auto& request) {
    if (question != asked) return;
    weighing = false;
    if (!request->succeeded) return;
    index = request->answer;
    Point(index->zone);
    weighed();
  });
}

void TradeBalanceMeter::Show(const TradeIndex& known) {
  ++asked;
  weighing = false;
  index = known;
  KillTweens(dial);
  dial->rect.SetAngle(ZoneAt(known.zone).angle);
  weighed();
}

void TradeBalanceMeter::Point(int64_t zone) {
  KillTweens(dial);
  TweenTo(dial, Property::Rotation, Vec3{0, 0, ZoneAt(zone).angle}, 0.4).Ease(Easing::OutBack);
}

std::string TradeBalanceMeter::Verdict() const {
  return index ? Localised::Of(ZoneAt(index->zone).verdict) : "";
}
