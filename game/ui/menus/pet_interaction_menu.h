#pragma once
// The menu of the player's pet: revive it, feed it, or open the wheel of what it can do. It always speaks of the
// active pet, and stays for a while after the player has looked away.

#include <optional>

#include "game/core/base/forward.h"
#include "game/pets/i_pet_commands.h"
#include "game/ui/menus/panel_menu.h"

namespace ui {

class WheelSlice;

class PetInteractionMenu : public PanelMenu {
 public:
  static constexpr float CooldownRefreshInterval = 0.1f, WheelHideDelay = 5, ButtonHideDelay = 2;  // seconds

  static PetInteractionMenu& Build(engine::Node& node);
  // Until then it has nothing to show.
  void Init(pets::IPetCommands& pet, state::EventMachine& eventMachine);

  world::MenuType GetMenuType() const override { return world::MenuType::PetInteraction; }
  bool TrySetInteraction(world::IMenuInteractable& interactable) override;
  float HideDelay() const override { return IsWheelShown() ? WheelHideDelay : ButtonHideDelay; }
  void ShowHideCountdown(float remaining) override;
  void StopHideCountdown() override;

  void OnEnabled() override;
  void OnUpdate() override;

 private:
  enum class Choice { Ride, Dig, Pet, Poop, Bank, Moving, Aggression };
  struct Slice {
    Choice choice;
    engine::Ref<WheelSlice> graphic;
  };
  engine::make::Element Wheel(const char* name, std::vector<Choice> choices);

  bool IsWheelShown() const { return _petTypeContainer->IsActiveSelf(); }
  void Reevaluate();
  void OnStateChanged();
  void OnCommand();
  void OnChosen(Choice choice);
  void OnCare(pets::PetAction action, const char* clickTitle);
  void CloseByPlayer();
  std::optional<pets::PetAction> ActionOf(Choice choice) const;  // none for riding
  void RefreshPresentation();
  void RefreshCooldowns();

  engine::Ref<engine::Button> _reviveButton, _feedButton, _commandButton;
  engine::Ref<engine::Node> _petTypeContainer, _dogMenu, _rideMenu, _defaultPetMenu;
  engine::Ref<engine::Slider> _wheelHideTimer;
  std::vector<Slice> _slices;  // of all three wheels
  engine::Ref<pets::IPetCommands> _pet;
  state::EventMachine* _eventMachine = nullptr;
  float _nextCooldownRefreshTime = 0;
  bool _isClosed = false;
};

}  // namespace ui
