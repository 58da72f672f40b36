#pragma once

#include <vector>

#include "engine/content/asset.h"
#include "engine/math/vec.h"
#include "game/core/base/forward.h"

namespace vehicles {

struct VehicleEjectionEffectsData {
  core::TemplateReference GlassBreakFx;
  std::vector<core::SoundReference> GlassBreakClips, ScreamClips;
  void Fields(engine::Archive& a);
};
// How the player flies out of a vehicle. Forces, and metres from the vehicle's origin.
class VehicleEjectionConfig : public engine::Asset {
 public:
  float BaseForce = 50;
  float SpeedForceMultiplier = 10;  // for each metre a second
  float UpForce = 25;
  float DefaultForwardOffset = 1.5f, DefaultUpOffset = 1.5f;
  engine::Vec3 RagdollReviveOffset;
  VehicleEjectionEffectsData Effects;
  void Fields(engine::Archive& a) override;
};

}  // namespace vehicles
