/*
 * Works out a limb's velocity for one physics step: lift and drag below the surface, gravity added
 * by hand above it.
 */
#include "game/scene/water/ragdoll_buoyancy.h"

#include "engine/engine.h"
#include "engine/physics/rigid_body.h"
#include "game/scene/water/water_level.h"

namespace scene {

void RagdollBuoyancy::Apply(engine::RigidBody& body, const RagdollBuoyancySettings& settings,
                            float deltaTime) {
  engine::Vec3 velocity = body.Velocity();
  if (float depth = WaterLevel::SurfaceHeight() - body.Position().y; depth > 0) {
    // Grows with depth up to fullBuoyancyDepth: by default 1.5 m/s² at half a metre.
    velocity.y +=
        settings.buoyancyAcceleration * std::min(depth / settings.fullBuoyancyDepth, 1.0f) * deltaTime;
    velocity *= 1 - engine::Clamp01(settings.waterDrag * deltaTime);
    velocity.y = std::max(velocity.y, -settings.floatUpSpeed);
    body.SetAngularVelocity(body.AngularVelocity() *
                            (1 - engine::Clamp01(settings.waterAngularDrag * deltaTime)));
  } else {
    velocity.y += engine::ThePhysics().Gravity().y * deltaTime;
  }
  // Holds in the air too, so a limb cannot shoot out of the water; falling there stays unlimited.
  velocity.y = std::min(velocity.y, settings.floatUpSpeed);
  body.SetVelocity(velocity);
}

}  // namespace scene
