/*
 * Each late update lays the mask flat over the hull, and switches it off while the boat lists, is
 * not grounded or sits too deep.
 */
#include "game/vehicles/physics/boats/boat_water_mask.h"

#include "engine/render/scenery/sea_mask.h"
#include "game/scene/water/water_level.h"
#include "game/vehicles/physics/boats/boat_controller.h"

namespace vehicles {

using scene::WaterLevel;

void BoatWaterMask::OnLateUpdate() {
  constexpr float kMinUpright = 0.85f;
  const engine::Node& boat = _controller.GetNode();
  auto heightOf = [&](float local) { return boat.ToWorld({0, local, 0}).y; };
  const float level = WaterLevel::SurfaceHeight() + surfaceOffset;
  _mask.SetEnabled(WaterLevel::IsKnown() && _controller.IsGrounded() && boat.Up().y > kMinUpright &&
                   level < heightOf(rimHeight));
  if (!_mask.IsEnabled()) return;
  // Only the heading is taken over, so the mask stays level; it never sinks below sectionHeight.
  GetNode().SetPose({boat.Position().x, std::max(level, heightOf(sectionHeight)), boat.Position().z},
                    engine::Quat::Yaw(boat.Rotation().Euler().y));
}

}  // namespace vehicles
