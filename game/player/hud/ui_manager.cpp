/*
 * Switches the walking player's HUD by what he is doing, opens and closes the menus of the things
 * he looks at, and shows or fades the touch controls by input device. State events lead to
 * EnterState, which applies a set of elements and then ApplySwimVisibility; the swimming events
 * call the latter by themselves. The menus go their own way: SetInteractionMenu compares the id
 * seen now with the one before. Init has to come before Subscribe, which uses the player machine
 * and the swimming unchecked.
 */
#include "game/player/hud/ui_manager.h"

#include <algorithm>
#include <utility>

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/input/input.h"
#include "engine/ui/canvas.h"
#include "game/passes/window/pass_buttons.h"
#include "game/player/hud/action_button.h"
#include "game/player/input/mouse_camera_input.h"
#include "game/player/input/player_input_manager.h"
#include "game/player/input/tarvik_joystick_proxy.h"
#include "game/player/swimming/player_swimming.h"
#include "game/services/adverts/adverts_placements.h"
#include "game/services/adverts/adverts_provider.h"
#include "game/state/counters/counter_presenter.h"
#include "game/state/counters/counter_widget.h"
#include "game/state/counters/counters_handler.h"
#include "game/state/counters/counters_provider.h"
#include "game/state/events/event_machine.h"
#include "game/state/events/event_payloads.h"
#include "game/state/modes/player_machine.h"
#include "game/ui/menus/abstract_interaction_menu_ui.h"

namespace player {

UIManager::UIManager() = default;
UIManager::~UIManager() = default;

void UIManager::Init(InputManager& inputManager, state::PlayerMachine& playerMachine,
                     state::EventMachine& eventMachine, PlayerSwimming& playerSwimming,
                     services::AdvertsProvider& advertsProvider) {
  _playerSwimming = playerSwimming;
  _advertsProvider = &advertsProvider;
  _playerMachine = playerMachine;
  _eventMachine = &eventMachine;
  _mouse = inputManager.GetNode().GetFirstBelow<MouseCameraInput>(true);
  joystick->Init(inputManager);
  for (auto& action : actions) action->Init(inputManager);
}

void UIManager::InitPhoneBadge(state::CountersProvider& counters, passes::PassProvider& pass) {
  _phoneCounter = std::make_unique<passes::PassCounterPresenter>(
      pass, counters.CreateCounter(*counterWidget, state::CountersHandler::PhoneCounters()));
}

void UIManager::Dispose() {
  if (_phoneCounter) _phoneCounter->Dispose();
}

// Subscribe and Unsubscribe share this list, so what one adds the other removes. It dereferences
// _playerSwimming, which therefore has to be set.
std::array<engine::Event<>*, 4> UIManager::SwimEvents() const {
  PlayerSwimming& swimming = *_playerSwimming;
  return {&swimming.OnEnterSwimEvent, &swimming.OnExitSwimEvent, &swimming.OnEnterUnderwaterEvent,
          &swimming.OnExitUnderwaterEvent};
}

void UIManager::Subscribe() {
  for (auto& action : actions) action->Subscribe();
  joystick->AddListeners();
  for (auto* event : SwimEvents()) event->Add(this, &UIManager::ApplySwimVisibility);
  _playerMachine->WalkingNormalState.OnEnterStateEvent.Add(this, &UIManager::EnterNormalWalkingState);
  _playerMachine->WalkingSelfieState.OnEnterStateEvent.Add(this, &UIManager::EnterSelfieWalkingState);
  _playerMachine->WalkingMakePhotoState.OnEnterStateEvent.Add(this, &UIManager::EnterEmptyState);
  _playerMachine->TutorialState.OnEnterStateEvent.Add(this, &UIManager::EnterEmptyState);
  _playerMachine->RagdollState.OnEnterStateEvent.Add(this, &UIManager::EnterRagdollState);
}

// The mirror of Subscribe: an event added there needs its line here, or it would go on calling
// this object. The checks let it run without Init before it.
void UIManager::Unsubscribe() {
  for (auto& action : actions) {
    if (action) action->Unsubscribe();
  }
  if (joystick) joystick->RemoveListeners();
  if (_playerSwimming) {
    for (auto* event : SwimEvents()) event->Remove(this, &UIManager::ApplySwimVisibility);
  }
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
  // The other states do not call this; there the menus close through SetInteractionMenu.
  HideAllMenus();
  EnterState(selfieWalking);
  OnEnterSelfieWalkingStateEvent();
}
void UIManager::EnterEmptyState() {
  EnterState(emptyState);
  OnEnterEmptyStateEvent();
}
void UIManager::EnterRagdollState() { EnterState(ragdollState); }

void UIManager::EnterState(const core::ElementsState& elements) {
  // Only the address is kept, so the set has to live on after the call, as the members of this
  // class do. ApplySwimVisibility reads it below.
  _currentState = &elements;
  core::ElementsState::EnterState(all, elements);
  ApplySwimVisibility();
  OnElementsStateEntered();
}

// A node of the two lists is shown if the water does not hide it and the present state has it;
// before the first state the water alone decides. A node of normalWalking that is hidden while
// swimming goes off in the water and comes back on land, but in emptyState it stays off on land
// too.
void UIManager::ApplySwimVisibility() {
  auto has = [](const core::ElementsState& set, const engine::Node* node) {
    return std::ranges::any_of(set.group, [&](const auto& member) { return member.Get() == node; });
  };
  bool swimming = _playerSwimming && _playerSwimming->IsSwimming();
  bool underwater = swimming && _playerSwimming->IsUnderwater();
  for (const core::ElementsState* list : {&hiddenWhileSwimming, &hiddenWhileUnderwater}) {
    for (const auto& node : list->group) {
      if (!node) continue;
      // For a node in both lists swimming decides in both passes. Otherwise, while he swims at the
      // surface, the second pass would switch on again what the first has hidden.
      bool hidden = has(hiddenWhileSwimming, node.Get()) ? swimming : underwater;
      node->SetActive(!hidden && (!_currentState || has(*_currentState, node.Get())));
    }
  }
}

void UIManager::SetInteractionMenu(world::IMenuInteractable* detectedMenuItem) {
  int id = detectedMenuItem ? detectedMenuItem->GetId() : 0;
  // Stored before any return, so that the next frame compares with this one.
  int before = std::exchange(_lastMenuInteractableId, id);
  if (!detectedMenuItem) {
    // Only in the first frame without a thing: later ones find 0 in before and leave the time
    // alone, so the countdown can run.
    if (before) _lookedAwayTime = engine::TheClock().Time();
    return HideExpiredMenus();
  }
  // Looking back at the same thing gets past this, since the id was 0 in between, and so its
  // countdown is stopped below.
  if (id == before) return;
  for (auto& menu : menus) {
    core::MenuType type = menu->GetMenuType();
    if (type == detectedMenuItem->GetMenuType()) {
      if (!menu->TrySetInteraction(*detectedMenuItem)) {
        if (menu->IsVisible()) menu->Hide();  // it would go on offering the thing before
      } else if (menu->IsVisible()) {
        menu->StopHideCountdown();
      } else {
        menu->Show();
        OnShowInteractableMenu(*detectedMenuItem);
      }
    } else if (menu->IsVisible()) {
      // Only when he turns straight from one thing to another: after a look at nothing before is
      // 0, and the menu closes without an advert. The empty callback means that hiding does not
      // wait for it.
      if (before && type != core::MenuType::None && type != core::MenuType::SimpleInteraction)
        _advertsProvider->ShowInterstitial(
            services::AdvertsPlacements::MenuPlacement(type), [] {}, core::InterStyle::Gift);
      menu->Hide();
    }
  }
}

void UIManager::HideExpiredMenus() {
  float elapsed = engine::TheClock().Time() - _lookedAwayTime;
  for (auto& menu : menus) {
    if (!menu->IsVisible()) continue;
    if (elapsed >= menu->HideDelay()) {
      menu->Hide();
    } else {
      // The share of time left: with a delay of 2 seconds and 0.5 gone it is 0.75. A delay of 0
      // never gets here, as the menu is hidden above, so nothing is divided by zero.
      menu->ShowHideCountdown(1 - elapsed / menu->HideDelay());
    }
  }
}

void UIManager::HideAllMenus() {
  // Forgetting the id makes the same thing count as new, so its menu can open again while he still
  // looks at it.
  _lastMenuInteractableId = 0;
  for (auto& menu : menus) menu->Hide();
}

void UIManager::OpenSettings() {
  if (_eventMachine) _eventMachine->FireSettingsShow(state::SettingsShowContext::Gameplay);
}

void UIManager::OnUpdate() {
  using enum engine::InputDevice;
  const engine::InputDevice device = engine::TheInput().Device();
  // With the keys in use and the mouse free, the buttons have to be seen to be clicked. Once the
  // mouse is held, or lent to a screen, they fade; only the alpha changes, the nodes stay as they
  // are.
  const bool clicksButtons = device == Keys && !(_mouse && _mouse->HoldsMouse());
  touchControls->alpha = device == Touch || clicksButtons ? 1 : 0;
}

}  // namespace player
