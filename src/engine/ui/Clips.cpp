#include "engine/ui/Clips.h"

#include "engine/core/World.h"
#include "engine/data/Log.h"

namespace {
std::string EventOf(const std::string& action) { return "clip " + action; }
}  // namespace

void Clips::Read(const Markup& markup) {
  table = std::make_shared<const ClipTable>(markup);
  for (const auto& one : table->clips) {
    for (const auto& call : one.calls) {
      const bool known = std::ranges::any_of(
          object().actions, [&](auto& action) { return action.event == EventOf(call.action); });
      if (!known) object().actions.push_back({EventOf(call.action), call.action, {}});
    }
  }
}

void Clips::Awake() {
  if (table) parameters = table->parameters;
}

void Clips::OnEnable() {
  if (table) Play(table->clips.front().name);
}

void Clips::Play(std::string_view name, float normalizedTime) {
  const ClipTable::Clip* next = table ? table->Find(name) : nullptr;
  if (!next) {
    LogError("'{}' has no clip '{}'", object().name, name);
    return;
  }
  ++plays;
  clip = next;
  time = normalizedTime * static_cast<double>(clip->length);
  starting = true;
  hasEnded = false;
  parts.clear();
  for (const auto& track : clip->tracks) {
    Object* part = &object();
    if (!track.part.empty()) part = object().Child(track.part);
    if (!part) part = object().Find(track.part);
    if (!part) LogError("'{}' animates '{}', which it doesn't have", object().name, track.part);
    parts.push_back(part);
  }
  Pose();
}

float Clips::NormalizedTime() const {
  if (!clip) return 0;
  return clip->length > 0 ? static_cast<float>(time / clip->length) : 1;
}

void Clips::Pose() {
  const float length = clip->length;
  float at = static_cast<float>(time);
  if (at >= length) at = clip->loop && length > 0 ? std::fmod(at, length) : length;
  // A part may be hidden or shown by this, and that may start another clip.
  const int playing = plays;
  for (size_t i = 0; i < parts.size() && playing == plays; ++i) {
    const auto& track = clip->tracks[i];
    if (parts[i]) track.property->set(*parts[i], track.At(at));
  }
}

void Clips::Update() {
  if (!clip) return;
  const int playing = plays;
  const double from = time;
  time = std::max(0.0, time + world().clock.delta * speed * clip->speed);
  if (!clip->loop) time = std::min<double>(time, clip->length);
  Pose();
  if (playing == plays && speed != 0) CallBetween(from, time);
  if (playing == plays && !clip->loop && time >= clip->length && !std::exchange(hasEnded, true))
    ended(clip->name);
  if (playing == plays && !TakeWay(table->waysFromAny)) TakeWay(clip->ways);
}

void Clips::CallBetween(double from, double to) {
  const int playing = plays;
  const bool alsoAtStart = std::exchange(starting, false);
  const double length = clip->length;
  const double lastRound = clip->loop && length > 0 ? std::floor(to / length) : 0;
  for (double round = clip->loop && length > 0 ? std::floor(from / length) : 0; round <= lastRound; ++round) {
    for (const auto& call : clip->calls) {
      const double at = round * length + call.time;
      if (at > to || at < from || (at == from && !alsoAtStart)) continue;
      object().Fire(EventOf(call.action));
      if (playing != plays) return;
    }
  }
}

bool Clips::TakeWay(const std::vector<ClipTable::Way>& ways) {
  const auto met = [this](const ClipTable::Way::Condition& condition) {
    const double value = Get(condition.parameter);
    switch (condition.comparison) {
      case '<':
        return value < condition.value;
      case '>':
        return value > condition.value;
      case '=':
        return value == condition.value;
      default:
        return value != condition.value;
    }
  };
  for (const auto& way : ways) {
    if ((way.atEnd && time < clip->length) || !std::ranges::all_of(way.conditions, met)) continue;
    for (const auto& condition : way.conditions) {
      auto& parameter = parameters[condition.parameter];
      if (parameter.isTrigger) parameter.value = 0;
    }
    Play(way.to);
    return true;
  }
  return false;
}

void Clips::Set(std::string_view name, double value) {
  const auto found = parameters.find(name);
  if (found == parameters.end()) {
    LogWarning("'{}' has no animation parameter '{}'", object().name, name);
  } else {
    found->second.value = value;
  }
}

double Clips::Get(std::string_view name) const {
  const auto found = parameters.find(name);
  return found == parameters.end() ? 0 : found->second.value;
}
