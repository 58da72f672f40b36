#pragma once

#include "engine/scene/component.h"
#include "engine/scene/node.h"

namespace world {

// A platform between two floors. It takes up and down whoever steps on it, comes to where somebody waits, and never
// comes down on anybody's head.
class Lift : public engine::Component {
 public:
  explicit Lift(float travel) : travel(travel) {}
  float travel;       // metres up
  float speed = 2;    // m/s
  float waiting = 2;  // seconds before it leaves

  void OnCreated() override;
  void OnUpdate() override;
  int UpdateOrder() const override;

 private:
  void Decide();
  void Ride(float time);
  bool IsSomebodyAt(float height, float reach) const;
  bool IsBlocked() const;

  engine::Vec3 _bottom;
  float _height = 0, _target = 0;  // metres above the bottom
  float _speed = 0;                // m/s, up
  float _waited = 0;               // seconds at an end
};

}  // namespace world
