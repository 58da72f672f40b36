#pragma once

#include "engine/data/enum.h"
#include "engine/math/vec.h"

namespace scene {

ENGINE_ENUM(ExplosionType, None, Grenade, Rocket, ZombieCapsule, Ice, Aeo, RobotRocket, PetsRocket, Laser,
            GrumloBall, SpiderChild, DeerTongue, Pumpkin, Mine, PetSludge, GuardSludge, JetRocket);

// Something has exploded. Force and damage are those in the middle.
struct ExplosionEvent {
  engine::Vec3 Position;
  float Radius = 0;  // metres
  float MaxForce = 0, MaxDamage = 0;
};

// What is left of a blast at this distance: 1 in the middle, 0 from the radius on.
inline float ExplosionFalloff(float distance, float radius) {
  return radius > 0 ? 1 - std::min(distance / radius, 1.0f) : 0;
}

}  // namespace scene
