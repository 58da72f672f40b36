#pragma once

#include "engine/base/event.h"
#include "engine/scene/component.h"
#include "game/core/assets/icon_scope.h"

namespace engine {
class Label;
}

namespace weapons {

class WeaponPickerView;

// The panel of the HUD that shows what the player holds.
class FPItemInfoUI : public engine::Component {
 public:
  engine::Ref<engine::Label> totalAmmunition;  // written by the weapon
  engine::Ref<engine::Image> itemIcon;
  engine::Ref<WeaponPickerView> picker;  // lies over the panel, and closes by its key
  engine::Event<> onNextWeapon, onPreviousWeapon, onItemIconClick;

  void SetIcon(const core::IconSource& source);
  void NextWeaponClick() { onNextWeapon(); }
  void PreviousWeaponClick() { onPreviousWeapon(); }
  void ItemIconClick() { onItemIconClick(); }

  void OnEnabled() override;
  void OnDisabled() override { _icons.Dispose(); }
  void OnUpdate() override;  // its keys

 private:
  core::IconScope _icons{"WeaponHud"};
  core::IconSource _current;
};

}  // namespace weapons
