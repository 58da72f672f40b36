#include "game/scene/scenarios/performance_handler.h"

#include "game/core/loading/loading_priority_provider.h"
#include "game/core/start/provider_container.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/state/modes/player_machine.h"
#include "game/world/world_module.h"

namespace scene {

void PerformanceHandler::Init(state::PlayerMachine& playerMachine, world::WorldModule& worldModule,
                              core::LoadingPriorityProvider& priority) {
  _playerMachine = &playerMachine;
  _worldModule = &worldModule;
  _priority = priority;
}

void PerformanceHandler::AddListeners() {
  _listening.Add(_worldModule->OnPreloadStartedEvent, this, &PerformanceHandler::Request);
  _listening.Add(_worldModule->OnPreloadFinishedEvent, this, &PerformanceHandler::GiveBack);
  _listening.Add(_playerMachine->CutSceneState.OnCinematicEnterEvent, this,
                 &PerformanceHandler::OnCinematicEnter);
  _listening.Add(_playerMachine->CutSceneState.OnCinematicExitEvent, this,
                 &PerformanceHandler::OnCinematicExit);
}

// The service outlives the scene, and would go on counting what is open now.
void PerformanceHandler::RemoveListeners() {
  _listening.Clear();
  while (_priority && _requests > 0) GiveBack();
}

void PerformanceHandler::Request() {
  ++_requests;
  _priority->Fast();
}

void PerformanceHandler::GiveBack() {
  if (_requests == 0) return;
  --_requests;
  _priority->Performance();
}

void PerformanceHandler::OnCinematicEnter(core::Cinematic kind) {
  if (kind != core::Cinematic::Intro && kind != core::Cinematic::Outro) return;
  _isCutscene = true;
  Request();
}

void PerformanceHandler::OnCinematicExit() {
  if (std::exchange(_isCutscene, false)) GiveBack();
}

static const SceneObject<PerformanceHandler> row(
    "PerformanceHandler", [](GamePlayHandler&) { return std::make_unique<PerformanceHandler>(); },
    [](GamePlayHandler& game, PerformanceHandler& self) {
      self.Init(*game.PlayerMachine, *game.WorldModule, *game.ProviderContainer->LoadingPriorityProvider);
    });

}  // namespace scene
