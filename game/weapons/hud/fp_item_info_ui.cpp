#include "game/weapons/hud/fp_item_info_ui.h"

#include <utility>

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/input/input.h"
#include "engine/ui/graphic.h"
#include "game/core/screens/pressed_by_key.h"
#include "game/weapons/picker/weapon_picker_view.h"

namespace weapons {

void FPItemInfoUI::SetIcon(const core::IconSource& source) {
  core::IconSource previous = std::exchange(_current, source);
  if (!IsActive()) return;
  _icons.Bind(itemIcon, _current);
  if (!previous.IsEmpty()) _icons.Release(previous);
}

void FPItemInfoUI::OnEnabled() {
  if (!_current.IsEmpty()) _icons.Bind(itemIcon, _current);
}

void FPItemInfoUI::OnUpdate() {
  if (engine::TheClock().TimeScale() == 0) return;  // a screen covers the game and has the keys
  const engine::Input& input = engine::TheInput();
  // Behind the map the keys are not for the weapons.
  if (!(picker && picker->IsOpen()) && !core::IsUncovered(*itemIcon->GetNode().Parent())) return;
  float wheel = input.IsMouseCaptured() ? input.Wheel() : 0;
  if (wheel < 0 || input.WentDown("NextWeapon")) NextWeaponClick();
  if (wheel > 0 || input.WentDown("PreviousWeapon")) PreviousWeaponClick();
  if (input.WentDown("Weapons")) ItemIconClick();
}

}  // namespace weapons
