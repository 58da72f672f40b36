#include "game/scene/gameplay/game_play_scenario_handler.h"

#include "game/player/health/player_respawn_point.h"
#include "game/player/player_handler.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/state/modes/game_machine.h"
#include "game/state/modes/player_machine.h"
#include "game/world/world_module.h"

namespace scene {

using engine::Wait;
using player::RespawnType;

void GamePlayScenarioHandler::AddListeners() {
  _game.PlayerMachine->HospitalState.OnEnterStateEvent.Add(this, &GamePlayScenarioHandler::OnHospital);
  _game.PlayerMachine->PrisonState.OnEnterStateEvent.Add(this, &GamePlayScenarioHandler::OnPrison);
}
void GamePlayScenarioHandler::RemoveListeners() {
  _game.PlayerMachine->HospitalState.OnEnterStateEvent.Remove(this, &GamePlayScenarioHandler::OnHospital);
  _game.PlayerMachine->PrisonState.OnEnterStateEvent.Remove(this, &GamePlayScenarioHandler::OnPrison);
}

void GamePlayScenarioHandler::OnHospital() { _game.StartCoroutine(Leave(RespawnType::Hospital)); }
void GamePlayScenarioHandler::OnPrison() { _game.StartCoroutine(Leave(RespawnType::Prison)); }

engine::Routine GamePlayScenarioHandler::Leave(RespawnType from) {
  co_yield Wait::Frame();
  if (player::PlayerRespawnPoint* point = _game.PlayerHandler->FindRespawnPoint(from)) {
    co_yield Wait::For(_game.WorldModule->Preload(point->GetNode().Position()));
  }
  if (from == RespawnType::Hospital) {
    _game.Machine->Heal();
  } else {
    _game.Machine->Release();
  }
}

static const SceneObject<GamePlayScenarioHandler> row(
    "GamePlayScenarioHandler",
    [](GamePlayHandler& game) { return std::make_unique<GamePlayScenarioHandler>(game); }, nullptr,
    &GamePlayHandler::GamePlayScenarioHandler);

}  // namespace scene
