#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/Templates.h"
#include "engine/ui/Text.h"

// A button by that name for something to try out.
template <class Owner>
void Offer(Object& names, const std::string& name, Owner* owner, std::function<void()> pressed) {
  Object& button = Templates::Create("Battle/CheatButton", names);
  button.name = name;
  button.Child("label")->Get<Text>()->SetText(name);
  button.Get<Button>()->clicked.Add(owner, std::move(pressed));
}
