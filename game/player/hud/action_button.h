#pragma once
// The round buttons of the HUD, each with the input it gives.

#include "engine/scene/component.h"
#include "game/player/input/player_input_manager.h"

namespace engine {
class HoldButton;
}

namespace player {

// Stands beside a HoldButton.
class AbstractActionButton : public engine::Component {
 public:
  void Init(player::InputManager& inputManager);
  virtual void Subscribe() = 0;
  virtual void Unsubscribe() = 0;

 protected:
  using Input = void (player::InputManager::*)();
  void Add(Input down, Input up);
  void Remove(Input down, Input up);

  engine::HoldButton* Button = nullptr;
  engine::Ref<player::InputManager> InputManager;
};

template <void (InputManager::*down)(), void (InputManager::*up)()>
class InputButton : public AbstractActionButton {
 public:
  void Subscribe() override { Add(down, up); }
  void Unsubscribe() override { Remove(down, up); }
};

using JumpButton = InputButton<&InputManager::JumpInputDown, &InputManager::JumpInputUp>;
using CrouchButton = InputButton<&InputManager::CrouchInputDown, &InputManager::CrouchInputUp>;
using VehicleEnterButton =
    InputButton<&InputManager::EnterVehicleInputDown, &InputManager::EnterVehicleInputUp>;
using InteractButton = InputButton<&InputManager::InteractInputDown, &InputManager::InteracInputUp>;
using ThrowButton = InputButton<&InputManager::ThrowBodyInputDown, &InputManager::ThrowBodyInputUp>;
using PhoneButton = InputButton<&InputManager::TriggerPhoneDown, &InputManager::TriggerPhoneUp>;
using FireButton = InputButton<&InputManager::FireInputDown, &InputManager::FireInputUp>;
using ADSButton = InputButton<&InputManager::ADSInputDown, &InputManager::ADSInputUp>;
using ReloadButton = InputButton<&InputManager::ReloadInputDown, &InputManager::ReloadInputUp>;

}  // namespace player
