#pragma once
#include <functional>

class Component;

// Tells a screen on the way into an event's match, once, that the event is over: by the operator's word,
// since this device's clock may be wrong.
void WhenEventIsOver(Component& screen, std::function<void()> tell);
