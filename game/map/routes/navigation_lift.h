#pragma once
// A lift to where no stairs lead. Who wants up there is led to its door below, and who wants down to the one above.

#include <optional>
#include <vector>

#include "engine/math/vec.h"
#include "engine/scene/component.h"

namespace map {

class NavigationLift : public engine::Component {
 public:
  explicit NavigationLift(float travel) : _travel(travel) {}  // metres up from where its node is now

  // Of all that are active; none: the way needs no lift.
  static std::optional<engine::Vec3> DoorBetween(engine::Vec3 from, engine::Vec3 to);

  void OnCreated() override;
  void OnEnabled() override { _lifts.push_back(this); }
  void OnDisabled() override { std::erase(_lifts, this); }

 private:
  bool IsUpThere(engine::Vec3 place) const;

  static inline std::vector<NavigationLift*> _lifts;
  float _travel;
  engine::Vec3 _below, _above;
};

}  // namespace map
