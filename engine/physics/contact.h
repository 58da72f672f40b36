#pragma once
// What a component learns when something solid touches its object.

#include <span>

#include "engine/physics/physics.h"

namespace engine {

struct ContactPoint {
  Vec3 point;
  Vec3 normal;        // towards the object that is told
  float impulse = 0;  // in this step, in N s
};

struct Contact {
  Collider* collider = nullptr;  // the object's own
  Found other;
  std::span<const ContactPoint> points;  // at least one
  // Of the other one as seen from this one, before the impact: along the normal when they approach.
  Vec3 relativeVelocity;
  Vec3 impulse;  // what this object received in this step
};

}  // namespace engine
