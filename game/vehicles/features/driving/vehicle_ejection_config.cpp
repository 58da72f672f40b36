#include "game/vehicles/features/driving/vehicle_ejection_config.h"

#include "engine/data/archive.h"

ENGINE_ASSET(vehicles::VehicleEjectionConfig);

namespace vehicles {

void VehicleEjectionEffectsData::Fields(engine::Archive& a) {
  a("GlassBreakFx", GlassBreakFx)("GlassBreakClips", GlassBreakClips)("ScreamClips", ScreamClips);
}
void VehicleEjectionConfig::Fields(engine::Archive& a) {
  a("BaseForce", BaseForce)("SpeedForceMultiplier", SpeedForceMultiplier)("UpForce", UpForce)(
      "DefaultForwardOffset", DefaultForwardOffset)("DefaultUpOffset", DefaultUpOffset)(
      "RagdollReviveOffset", RagdollReviveOffset)("Effects", Effects);
}

}  // namespace vehicles
