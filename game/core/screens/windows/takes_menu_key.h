#pragma once
// While one of these is active the menu key belongs to its screen, which closes by it, and opens no settings.

#include "engine/scene/component.h"

namespace core {

class TakesMenuKey : public engine::Component {
 public:
  static bool IsTaken() { return _active > 0; }
  void OnEnabled() override { ++_active; }
  void OnDisabled() override { --_active; }

 private:
  static inline int _active = 0;
};

}  // namespace core
