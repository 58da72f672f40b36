#pragma once
// How widgets hear of fingers and the mouse: derive a component from PointerHandler beside Component. The
// nearest one above the touched box hears it.

#include "engine/math/vec.h"

namespace engine {

struct Pointer {
  int id = -1;                  // of the touch; -1: the mouse without a button
  Vec2 position, delta, start;  // pixels from the lower left corner
  bool isMouse = false;
};

class PointerHandler {
 public:
  virtual ~PointerHandler() = default;
  virtual void OnPointerDown(const Pointer&) {}
  virtual void OnPointerUp(const Pointer&) {}  // wherever it is let go, also when something else took it over
  virtual void OnPointerClick(const Pointer&) {}  // let go where it was pressed, and not dragged meanwhile
  virtual void OnPointerEnter(const Pointer&) {}  // the mouse without a button, or the finger that pressed it
  virtual void OnPointerExit(const Pointer&) {}
  // Drags go to the nearest one that follows them that way; whatever else was pressed is let go then.
  static constexpr Vec2 kAllWays{1, 1};
  virtual Vec2 DragWays() const { return {}; }
  virtual void OnDragBegin(const Pointer&) {}
  virtual void OnDrag(const Pointer&) {}
  virtual void OnDragEnd(const Pointer&) {}
  virtual void OnWheel(float steps) { (void)steps; }  // to the nearest one that follows drags
};

}  // namespace engine
