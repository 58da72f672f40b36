#include "game/scene/damage/destruction_settings.h"

#include "engine/data/archive.h"

ENGINE_ASSET(scene::EffectEventChannel);
ENGINE_ASSET(scene::DestructibleMaterial);
ENGINE_ASSET(scene::ExplosionParameters);

namespace scene {

void DestructibleMaterial::Fields(engine::Archive& a) {
  a("breakingForce", breakingForce)("effectName", effectName)("effectEvent", effectEvent);
}
void ExplosionParameters::Fields(engine::Archive& a) {
  a("damage", damage)("radius", radius)("force", force);
}

}  // namespace scene
