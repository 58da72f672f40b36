#include "game/core/destruction_settings.h"

#include "engine/data/archive.h"

ENGINE_ASSET(core::EffectEventChannel);
ENGINE_ASSET(core::DestructibleMaterial);
ENGINE_ASSET(core::ExplosionParameters);

namespace core {

void DestructibleMaterial::Fields(engine::Archive& a) {
  a("breakingForce", breakingForce)("effectName", effectName)("effectEvent", effectEvent);
}
void ExplosionParameters::Fields(engine::Archive& a) {
  a("damage", damage)("radius", radius)("force", force);
}

}  // namespace core
