#include "game/npc/brain/npc_effects.h"

#include "game/scene/effects/effects_handler.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/markers/view.h"

namespace npc {

void PlayEffect(core::EffectName name, engine::Vec3 position) {
  auto* game = scene::GamePlayHandler::Instance;
  if (game && game->EffectsHandler && name != core::EffectName::None)
    game->EffectsHandler->PlayEffect(name, position);
}

bool IsCoverBetween(engine::Vec3 from, engine::Vec3 to) {
  return scene::View::IsViewBlocked(from, to, core::TagsLayers::GetEyeContactObstaclesLayers());
}

}  // namespace npc
