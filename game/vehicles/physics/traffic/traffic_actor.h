#pragma once

#include "engine/base/object.h"
#include "game/vehicles/physics/traffic/traffic_body_bounds.h"

namespace engine {
class Node;
}

namespace vehicles {

// Something that a car in traffic watches: another car, a person, a crate.
struct TrafficActor {
  engine::Ref<engine::Node> Owner;  // empty: the collider is nothing to watch
  int OwnerId = 0;
  int Participant = 0;            // the same for all limbs of a ragdoll
  float ContactMass = 0;          // kg; infinite for vehicles and for what has no body
  bool EstimateVelocity = false;  // it tells none, so two looks are compared
  int Generation = 0;             // of a car's simulation
  TrafficBodyBounds Bounds;
  engine::Vec3 Velocity, AngularVelocity, Position;
  float Time = 0;  // on its observer's clock
};

}  // namespace vehicles
