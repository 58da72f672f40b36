#pragma once
// The HUD of the walking player: which of its elements are there, by what he is doing, and its buttons.

#include <array>
#include <memory>
#include <vector>

#include "engine/base/event.h"
#include "engine/scene/component.h"
#include "engine/scene/node.h"
#include "game/core/screens/elements_state.h"

namespace engine {
class CanvasGroup;
}
namespace services {
class AdvertsProvider;
}
namespace world {
class IMenuInteractable;
}
namespace passes {
class PassCounterPresenter;
class PassProvider;
}  // namespace passes
namespace state {
class CountersProvider;
class CounterWidget;
class EventMachine;
class PlayerMachine;
}  // namespace state
namespace ui {
class AbstractInteractionMenuUi;
class AmmoRechargeWidget;
}  // namespace ui
namespace weapons {
class FPItemInfoUI;
class WeaponPickerHintView;
class WeaponPickerView;
}  // namespace weapons

namespace player {

class AbstractActionButton;
class InputManager;
class MouseCameraInput;
class PlayerSwimming;
class TarvikJoystickProxy;

class UIManager : public engine::Component {
 public:
  core::ElementsState all, normalWalking, selfieWalking, emptyState, ragdollState;
  core::ElementsState hiddenWhileSwimming, hiddenWhileUnderwater;
  std::vector<engine::Ref<ui::AbstractInteractionMenuUi>> menus;
  std::vector<engine::Ref<AbstractActionButton>> actions;
  engine::Ref<TarvikJoystickProxy> joystick;
  engine::Ref<engine::CanvasGroup> touchControls;  // not seen by those who play with keys and mouse
  // Shown by the camera's ray while he looks at something of that kind, so in none of the lists above.
  engine::Ref<engine::Node> interactUI, throwBodyUI, lockedSign;
  std::vector<engine::Ref<engine::Node>> vehicleUIs;
  engine::Ref<state::CounterWidget> counterWidget;  // on the phone's button
  // For his weapons, which show and hide them (game/weapons/hud).
  engine::Ref<engine::Node> crosshair, aimUI, ammoReloadUI;
  engine::Ref<ui::AmmoRechargeWidget> ammoWidget;
  engine::Ref<weapons::FPItemInfoUI> FPItemInfoUI;
  engine::Ref<weapons::WeaponPickerView> WeaponPicker;
  engine::Ref<weapons::WeaponPickerHintView> WeaponPickerHint;

  engine::Event<> OnEnterNormalWalkingStateEvent, OnEnterSelfieWalkingStateEvent, OnEnterEmptyStateEvent;
  engine::Event<> OnElementsStateEntered;
  engine::Event<world::IMenuInteractable&> OnShowInteractableMenu;

  UIManager();
  ~UIManager() override;
  void Init(InputManager& inputManager, state::PlayerMachine& playerMachine,
            state::EventMachine& eventMachine, PlayerSwimming& playerSwimming,
            services::AdvertsProvider& advertsProvider);
  void InitPhoneBadge(state::CountersProvider& counters, passes::PassProvider& pass);
  void Subscribe();
  void Unsubscribe();

  void EnterNormalWalkingState();
  void EnterSelfieWalkingState();
  void EnterEmptyState();
  void EnterRagdollState();
  void EnterState(const core::ElementsState& elements);
  void ApplySwimVisibility();

  // In every frame: what he looks at, or null.
  void SetInteractionMenu(world::IMenuInteractable* detectedMenuItem);
  void HideAllMenus();

  void OpenSettings();
  void OnUpdate() override;
  void Dispose();

 private:
  void HideExpiredMenus();
  std::array<engine::Event<>*, 4> SwimEvents() const;

  engine::Ref<MouseCameraInput> _mouse;
  engine::Ref<PlayerSwimming> _playerSwimming;
  services::AdvertsProvider* _advertsProvider = nullptr;
  const core::ElementsState* _currentState = nullptr;
  int _lastMenuInteractableId = 0;  // 0: he looks at nothing that has a menu
  float _lookedAwayTime = 0;
  engine::Ref<state::PlayerMachine> _playerMachine;
  state::EventMachine* _eventMachine = nullptr;
  std::unique_ptr<passes::PassCounterPresenter> _phoneCounter;
};

}  // namespace player
