#pragma once
#include <span>

// Where a lead puts the shield of the tug-of-war: small leads move it far, great ones only a little more.
struct ScorePath {
  struct Waypoint {
    int targetScore;
    float pos;  // along the path, 0 to 1
  };
  static constexpr Waypoint waypoints[] = {{-1000, 0},    {-500, 0.12f}, {-250, 0.24f},
                                           {-100, 0.36f}, {0, 0.5f},     {100, 0.64f},
                                           {250, 0.76f},  {500, 0.88f},  {1000, 1}};

  static float PlaceOf(int scoreDifference);
};
