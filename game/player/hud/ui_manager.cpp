#include "game/player/hud/ui_manager.h"

#include "engine/engine.h"
#include "engine/input/input.h"
#include "engine/ui/canvas.h"
#include "game/core/loading/scene_provider.h"
#include "game/core/screens/takes_menu_key.h"
#include "game/core/start/provider_container.h"
#include "game/core/time/time_scale_provider.h"
#include "game/player/hud/action_button.h"
#include "game/player/input/tarvik_joystick_proxy.h"
#include "game/state/events/event_machine.h"
#include "game/state/events/event_payloads.h"
#include "game/state/modes/player_machine.h"

namespace player {

void UIManager::Init(InputManager& inputManager, state::PlayerMachine& playerMachine,
                     state::EventMachine& eventMachine) {
  _playerMachine = playerMachine;
  _eventMachine = &eventMachine;
  joystick->Init(inputManager);
  for (auto& action : actions) action->Init(inputManager);
}

void UIManager::Subscribe() {
  for (auto& action : actions) action->Subscribe();
  joystick->AddListeners();
  _playerMachine->WalkingNormalState.OnEnterStateEvent.Add(this, &UIManager::EnterNormalWalkingState);
  _playerMachine->WalkingSelfieState.OnEnterStateEvent.Add(this, &UIManager::EnterSelfieWalkingState);
  _playerMachine->WalkingMakePhotoState.OnEnterStateEvent.Add(this, &UIManager::EnterEmptyState);
  _playerMachine->TutorialState.OnEnterStateEvent.Add(this, &UIManager::EnterEmptyState);
  _playerMachine->RagdollState.OnEnterStateEvent.Add(this, &UIManager::EnterRagdollState);
}

void UIManager::Unsubscribe() {
  for (auto& action : actions) {
    if (action) action->Unsubscribe();
  }
  if (joystick) joystick->RemoveListeners();
  if (!_playerMachine) return;
  _playerMachine->WalkingNormalState.OnEnterStateEvent.Remove(this, &UIManager::EnterNormalWalkingState);
  _playerMachine->WalkingSelfieState.OnEnterStateEvent.Remove(this, &UIManager::EnterSelfieWalkingState);
  _playerMachine->WalkingMakePhotoState.OnEnterStateEvent.Remove(this, &UIManager::EnterEmptyState);
  _playerMachine->TutorialState.OnEnterStateEvent.Remove(this, &UIManager::EnterEmptyState);
  _playerMachine->RagdollState.OnEnterStateEvent.Remove(this, &UIManager::EnterRagdollState);
}

void UIManager::EnterNormalWalkingState() {
  EnterState(normalWalking);
  OnEnterNormalWalkingStateEvent();
}
void UIManager::EnterSelfieWalkingState() {
  EnterState(selfieWalking);
  OnEnterSelfieWalkingStateEvent();
}
void UIManager::EnterEmptyState() {
  EnterState(emptyState);
  OnEnterEmptyStateEvent();
}
void UIManager::EnterRagdollState() { EnterState(ragdollState); }

void UIManager::EnterState(const core::ElementsState& elements) {
  core::ElementsState::EnterState(all, elements);
  OnElementsStateEntered();
}

void UIManager::OpenSettings() {
  if (_eventMachine) _eventMachine->FireSettingsShow(state::SettingsShowContext::Gameplay);
}

void UIManager::OnUpdate() {
  touchControls->alpha = engine::TheInput().IsMouseCaptured() ? 0 : 1;
  // What covers the game, a screen or the loader, has the key for itself, also in the frame in which it closes by it.
  auto* container = core::ProviderContainer::Instance;
  bool covered =
      container && (container->TimeScaleProvider->Paused() || container->SceneProvider->IsLoading());
  if (!covered && !_wasCovered && !core::TakesMenuKey::IsTaken() && engine::TheInput().WentDown("Menu"))
    OpenSettings();
  _wasCovered = covered;
}

}  // namespace player
