#pragma once
// Holds the player still while he changes his looks.

#include "game/core/screens/subscriptions.h"
#include "game/scene/scenarios/game_play_scenario_handler.h"
#include "game/state/modes/player_machine.h"

namespace story {

// The wardrobe owns and drives it.
class CustomizationScenario : public engine::Tracked {
 public:
  void Init(state::PlayerMachine& playerMachine, scene::GamePlayScenarioHandler& scenario) {
    _playerMachine = &playerMachine;
    _scenario = &scenario;
  }
  void AddListeners() {
    _listening.Add(_playerMachine->CutSceneState.OnCinematicEnterEvent, [this](core::Cinematic cinematic) {
      if (cinematic == core::Cinematic::Customization) SetupScene();
    });
  }
  void RemoveListeners() { _listening.Clear(); }

  void SetupScene() { _scenario->StartCutScene(); }
  void RestoreScene() {
    // An arrest or a death has ended it already.
    if (_playerMachine->GetCurrentState() == state::PlayerState::CutScene) _playerMachine->FinishCinematic();
    _scenario->FinishCutScene();
  }

 private:
  state::PlayerMachine* _playerMachine = nullptr;
  scene::GamePlayScenarioHandler* _scenario = nullptr;
  core::Subscriptions _listening;
};

}  // namespace story
