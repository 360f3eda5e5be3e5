#pragma once

// How often the window shows a new picture. A slower pace spares the battery.
struct FramePace {
  int framesPerSecond = 60;
};
