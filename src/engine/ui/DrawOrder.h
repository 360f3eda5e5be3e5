#pragma once
#include <vector>

#include "engine/core/Object.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Graphic.h"

class Snapshot;

// Reads the tree of objects into the order in which it is drawn, with the place of each on the screen. What
// is hidden or off the screen is left out.
class DrawOrder {
 public:
  struct Step {
    enum class Kind : uint8_t { Draw, DrawSnapshot, BeginMask, EndMask } kind;
    bool clips;      // the mask is an upright rectangle
    bool touchable;  // by all groups around it
    Graphic* graphic;
    MaskArea* mask;
    Matrix transform;  // as in DrawContext
    float pixels, opacity;
  };

  // `toScreen` takes the object's own space, y up from its pivot, to pixels; `visible` is what can be seen of
  // them.
  void Read(Object& object, const Matrix& toScreen, float pixels, const Rect& visible);

  // The same for the picture that a snapshot keeps of its object: what lies round the object doesn't count.
  void ReadInside(Object& object, const Matrix& toPicture, float pixels);
  // All that is drawn, grown to whole pixels.
  const Rect& Drawn() const { return drawn; }
  // Some of it is drawn before or after its place in the tree.
  bool Layered() const { return sheetCount > 1; }

  void Record(DisplayList& list, bool still = false) const { RecordSome(list, still, 1e9); }
  // Leaves out what there is no time for; what was drawn once is fast the next time. True when all is there.
  bool RecordSome(DisplayList& list, bool still, double seconds) const;
  // What a finger on this pixel means: the topmost object there, or a small control that it just misses. Null
  // when there is none.
  Object* ObjectAt(Vec2 pixel) const;
  Object* TopmostAt(Vec2 pixel) const;

  static constexpr float fingerSize = 88;  // units; smaller controls are reached from beside them

  template <class Visitor>
  void Visit(Visitor&& visitor) const {
    for (const int index : sorted) {
      for (const Step& step : sheets[index].steps) visitor(step);
    }
  }

 private:
  // How an object's parent lies on the screen. Below an object that is turned in space, places are three-
  // dimensional and seen from an eye in front of that object's pivot.
  struct Space {
    Matrix flat;
    Placement inner;
    bool turned = false;
    float pixels = 1;

    Space Within(const RectTransform& rect) const;
    Matrix ToScreen() const;
  };
  struct Around {
    Rect visible;
    float opacity = 1;
    bool touchable = true;
    int sheet = 0;
  };
  // All that is drawn at one sorting order of a scene.
  struct Sheet {
    int scene = 0, layer = 0, order = 0;
    std::vector<Step> steps;
  };

  void Walk(Object& object, const Space& space, Around around);
  void AddGraphics(Object& object, const Step& step, const Around& around, const MaskArea* mask);
  void AddGraphic(Graphic& graphic, Step step, const Around& around);
  int OpenSheet(int layer, int order);
  Object* JustMissed(Vec2 pixel, const Object* hit) const;

  std::vector<Sheet> sheets;  // kept from frame to frame for their memory
  size_t sheetCount = 0;
  int scene = 0;  // that is being read
  std::vector<int> sorted;
  Rect screen, drawn;
  const Object* inside = nullptr;  // the object of the snapshot that is read
};
