#pragma once
// What brains and their shots need of the scene. Outside the gameplay scene nothing is played.

#include "engine/math/vec.h"
#include "game/core/base/enums.h"

namespace npc {

void PlayEffect(core::EffectName name, engine::Vec3 position);
// Whether a wall or a prop stands between the two.
bool IsCoverBetween(engine::Vec3 from, engine::Vec3 to);

}  // namespace npc
