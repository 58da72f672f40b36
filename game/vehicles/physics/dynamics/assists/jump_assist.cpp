/*
 * Casts a ray along the course in each grounded step and, if it meets a slope, pushes the body
 * away from it at the point of impact. Speed sets both how far it looks and how hard it pushes, so
 * a slow vehicle climbs unaided.
 */
#include "game/vehicles/physics/dynamics/assists/jump_assist.h"

#include "engine/data/archive.h"
#include "engine/engine.h"
#include "game/core/base/easing.h"
#include "game/vehicles/physics/dynamics/global_control.h"

namespace vehicles {

using engine::Clamp01;
using engine::Vec3;

ENGINE_ASSET(JumpAssistData);

void JumpAssistData::Fields(engine::Archive& a) {
  a("force", force)("distance", distance)("maxSpeed", maxSpeed);
  a("minDotAssist", minDotAssist)("minDotDifference", minDotDifference);
}

void JumpAssist::OnFixedUpdate() {
  if (rb->IsKinematic() || vp->groundedWheels == 0) return;
  Vec3 course = rb->Velocity().Normalized();
  // The y axis of this frame is the heading; reversing or sliding more than 60 degrees off it gets
  // no help.
  if (Vec3::Dot(vp->norm.rotation.Up(), course) < MinForwardVelocity) return;
  float pace = Clamp01(vp->velMag / _data.MaxSpeed()), reach = _data.ObstacleDistance() * pace;
  engine::Hit hit;
  // A reach of 0 has to leave here, as it is divided by below.
  if (reach <= 0 || !engine::ThePhysics().Raycast(vp->norm.position, course, reach,
                                                  GlobalControl::groundMaskStatic, &hit)) {
    return;
  }
  // 1 is ground parallel to that under the wheels, 0 a wall square to it.
  float level = Vec3::Dot(hit.normal, vp->norm.rotation.Forward());
  if (level < 0 || level >= _data.MinDotDifference()) return;
  // At half of full speed, with a level of 0.5 and the hit 1 m into a reach of 2.5 m, this is 0.8
  // * 0.5 * 0.6 = 0.24.
  float need = Clamp01(1 - level + _data.MinDotAssist()) * pace * Clamp01(1 - hit.distance / reach);
  rb->AddForceAtPosition(hit.normal * (core::EasingFunctions::OutExpo(need) * _data.MaxForce()), hit.point,
                         engine::ForceMode::VelocityChange);
}

}  // namespace vehicles
