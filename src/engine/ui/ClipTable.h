#pragma once
#include "engine/core/Easing.h"
#include "engine/ui/AnimatedProperty.h"
#include "engine/ui/Markup.h"

// The states of an object's animation as a layout gives them; shared by all copies of the object.
struct ClipTable {
  struct Key {
    float time;
    AnimatedValue value;
    Easing easing;  // on the way to this key
  };
  struct Track {
    std::string part;  // a path or name below the object; empty: itself
    const AnimatedProperty* property;
    std::vector<Key> keys;

    AnimatedValue At(float time) const;
  };
  struct Call {
    float time;
    std::string action;
  };
  // Leads to another state when all its conditions are met.
  struct Way {
    struct Condition {
      std::string parameter;
      char comparison;  // '<' '>' '=' '!'
      double value;
    };
    std::string to;
    bool atEnd;
    std::vector<Condition> conditions;
  };
  struct Clip {
    std::string name;
    float length = 0, speed = 1;
    bool loop = false;
    std::vector<Track> tracks;
    std::vector<Call> calls;  // by time
    std::vector<Way> ways;
  };
  struct Parameter {
    bool isTrigger = false;
    double value = 0;
  };

  std::vector<Clip> clips;
  std::vector<Way> waysFromAny;
  std::map<std::string, Parameter, std::less<>> parameters;

  explicit ClipTable(const Markup& markup);  // errors name file and line
  const Clip* Find(std::string_view name) const;

 private:
  Clip ReadClip(const Markup& markup) const;
  Way ReadWay(const Markup& markup) const;
  void CheckWays(const Markup& markup, const std::vector<Way>& ways) const;
};
