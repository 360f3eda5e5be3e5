#pragma once
#include "engine/core/Object.h"
#include "engine/ui/TimedText.h"

class Customer;

// A button of the home screen or of its menu, by its name in the layout.
struct HomePlace {
  const char* button;
  const char* scene = nullptr;                  // where it leads; without that scene the button is hidden
  void (*open)() = nullptr;                     // does something else instead
  int (*waiting)(Customer&) = nullptr;          // the number on its badge; asked each second
  TimedText (*caption)(Customer&) = nullptr;    // in place of its name; asked each second
  TimedText (*endsIn)(Customer&) = nullptr;     // shown on its picture; asked each second
  std::string (*picture)(Customer&) = nullptr;  // a file key, in place of its own; asked each second
  bool (*shown)(Customer&) = nullptr;           // whether it is there, also asked each second
  bool (*shines)(Customer&) = nullptr;          // lights up for what mustn't be missed, instead of a number
};

// Joins the buttons below it to where they lead. A feature adds its line to the table in HomePlaces.cpp:
//
//   {.button = "shopButton", .scene = "ShopScene", .waiting = [](Customer& player) { return ...; }},
class HomePlaces : public Component {
 public:
  void Awake() override;

 private:
  struct Joined {
    const HomePlace* place;
    Ref<Object> button;
    std::string picture;  // shown in place of its own
  };
  std::vector<Joined> joined;

  void Join(const HomePlace& place, Object& button);
  void Count();
  void Nod();
  size_t lastNod = 0;
};
