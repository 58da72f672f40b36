#pragma once
// A gate at which a course begins. Ways of drivers come in through its back, so that they already face the course.

#include <optional>
#include <vector>

#include "engine/math/vec.h"
#include "engine/scene/component.h"

namespace map {

class NavigationGate : public engine::Component {
 public:
  // Where to turn towards the gate at this place, if there is one and he isn't already driving up to it.
  static std::optional<engine::Vec3> LeadInTo(engine::Vec3 gate, engine::Vec3 from);

  void OnEnabled() override { _gates.push_back(this); }
  void OnDisabled() override { std::erase(_gates, this); }

 private:
  static inline std::vector<NavigationGate*> _gates;
};

}  // namespace map
