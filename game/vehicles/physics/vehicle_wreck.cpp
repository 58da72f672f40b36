// Every vehicle drives through what breaks, smokes when it is badly hurt, and burns out when it is destroyed.

#include "engine/engine.h"
#include "game/core/catalogues/catalogues.h"
#include "game/scene/damage/destructible.h"
#include "game/scene/damage/explosion_observer.h"
#include "game/scene/effects/pooled_effect_socket.h"
#include "game/vehicles/physics/vehicle_part.h"

namespace vehicles {
namespace {

const VehiclePart part("Wreck", [](VehicleBuild& build) {
  engine::Content& content = engine::TheContent();
  auto socket = [&](const char* name, const char* effect) {
    return &build.Add(name, build.shape.motor)
                .AddComponent<scene::PooledEffectSocket>(content.Find<engine::Template>(effect));
  };
  build.root.AddComponent<scene::Destructor>();
  auto& wreck = build.root.AddComponent<scene::ExplosionObserver>();
  wreck.smokeSocket = socket("Smoke", "particles/vehicle_smoke");
  wreck.fireSocket = socket("Fire", "particles/vehicle_fire");
  wreck.applyBurnedMaterial = true;
  wreck.burnedMaterialsMap = content.Find<core::MaterialPairsCatalog>("materials/burnt_pairs");
});

}  // namespace
}  // namespace vehicles
