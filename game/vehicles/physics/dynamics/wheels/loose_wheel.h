#pragma once

#include "engine/physics/collider.h"

namespace vehicles {

// The copy of a wheel that rolls away when the wheel is knocked off. It lasts until the wheel is put back.
class LooseWheel {
 public:
  struct Build {
    float radius = 0, width = 0;  // m; the axle runs along the wheel's z
    float mass = 0;
    engine::PhysicMaterial material;
  };

  // Takes the looks, place and speed of the wheel, which is hidden, and its mass from the vehicle.
  void Release(engine::Node& wheel, engine::RigidBody& vehicle, const Build& build);
  void PutBack(engine::Node& wheel, engine::RigidBody& vehicle);
  void Destroy();

 private:
  engine::Ref<engine::Node> _node;
  float _mass = 0;
};

}  // namespace vehicles
