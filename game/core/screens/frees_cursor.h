#pragma once
// While one of these is active the mouse is a pointer and does not turn the view. Put it on what must be
// clicked while the game goes on; a pause frees the mouse by itself.

#include "engine/scene/component.h"

namespace core {

class FreesCursor : public engine::Component {
 public:
  static bool IsWanted() { return _active > 0; }
  void OnEnabled() override { Hold(); }
  void OnDisabled() override { LetGo(); }
  // For what is no component. Pair them.
  static void Hold() { ++_active; }
  static void LetGo() { --_active; }

 private:
  static inline int _active = 0;
};

}  // namespace core
