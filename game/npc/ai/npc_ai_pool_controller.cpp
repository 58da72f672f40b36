#include "game/npc/ai/npc_ai_pool_controller.h"

#include "game/npc/ai/npc_ai_pool_manager_data.h"
#include "game/npc/brain/npc_pool.h"
#include "game/npc/brain/npc_targets.h"
#include "game/player/health/player_ai_target.h"
#include "game/player/player_handler.h"
#include "game/scene/gameplay/game_manager_data.h"
#include "game/scene/gameplay/game_play_handler.h"

namespace npc {

NpcAiPoolController::NpcAiPoolController(core::ICoroutineHandler& coroutines,
                                         const NpcAiPoolManagerData& data)
    : _monitoring(&coroutines, data.monitoring), _data(data) {}

void NpcAiPoolController::Init(player::PlayerHandler& playerHandler) {
  _playerHandler = &playerHandler;
  _monitoring.SetProcessCallback([this] { return Monitor(); });
  if (auto* target = playerHandler.GetPlayerAiTarget()) NpcTargets::SetPlayer(&target->GetNode());
}

engine::Routine NpcAiPoolController::Monitor() {
  engine::Node* root = NpcPool::Root();
  if (!root) return {};
  engine::Vec3 player = _playerHandler->GetPosition();
  for (const auto& child : root->Children()) {
    if (child->IsActiveSelf() && engine::Vec3::Distance(child->Position(), player) >= _data.maxDistance) {
      NpcPool::Despawn(*child);
    }
  }
  return {};
}

static const scene::SceneObject<NpcAiPoolController> row(
    "NpcAiPoolController",
    [](scene::GamePlayHandler& game) {
      return std::make_unique<NpcAiPoolController>(game, *game.Data->npcAiPoolManagerData);
    },
    [](scene::GamePlayHandler& game, NpcAiPoolController& self) { self.Init(*game.PlayerHandler); });

}  // namespace npc
