#pragma once

#include "engine/scene/component.h"
#include "engine/scene/node.h"

namespace world {

// A platform that goes up and down by itself and waits at both ends. It never comes down on anybody.
class Lift : public engine::Component {
 public:
  explicit Lift(float travel) : travel(travel) {}
  float travel;          // metres up
  float speed = 1.5f;    // m/s at most
  float waiting = 4;     // seconds at each end

  void OnCreated() override;
  void OnUpdate() override;
  int UpdateOrder() const override;

 private:
  bool IsSomebodyBelow() const;

  engine::Vec3 _bottom;
  float _way = 0;      // seconds of the ride so far, from below
  float _waited = 0;
  bool _goesUp = true;
};

}  // namespace world
