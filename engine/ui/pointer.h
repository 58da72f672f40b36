#pragma once
// How widgets hear of fingers and the mouse. Derive a component from PointerHandler beside Component.

#include "engine/math/vec.h"

namespace engine {

struct Pointer {
  int id = -1;  // of the touch
  Vec2 position, delta, start;  // pixels from the lower left corner
  bool isMouse = false;
};

class PointerHandler {
 public:
  virtual ~PointerHandler() = default;
  virtual void OnPointerDown(const Pointer&) {}
  virtual void OnPointerUp(const Pointer&) {}     // wherever it is let go, also when it is cancelled
  virtual void OnPointerClick(const Pointer&) {}  // let go where it was pressed, and not dragged meanwhile
  virtual void OnPointerEnter(const Pointer&) {}  // also the mouse without a button
  virtual void OnPointerExit(const Pointer&) {}
  // Drags go to the nearest one above the finger that wants them.
  virtual bool WantsDrag() const { return false; }
  virtual void OnDragBegin(const Pointer&) {}
  virtual void OnDrag(const Pointer&) {}
  virtual void OnDragEnd(const Pointer&) {}
  virtual void OnWheel(float steps) { (void)steps; }  // goes with WantsDrag
};

}  // namespace engine
