#pragma once
// Aiming down the sights: lifts the weapon before the eye, narrows the view, slows the look and the walk.

#include "engine/scene/component.h"
#include "game/core/base/forward.h"

namespace weapons {

class FirstPersonSway;
class ItemManager;

// Stands on an item's node, before its weapon.
class FirstPersonAim : public engine::Component {
 public:
  float aimFieldOfView = 50;           // degrees
  float aimTransitionDuration = 0.2f;  // seconds; crosshair and walk follow after half of it
  float aimSensitivityMultiplier = 0.6f;
  engine::Vec3 aimPosition;  // of its node while aiming
  bool canAim = true, isAiming = false;
  bool holdAim = false;  // does not listen to the aim button

  bool IsReady() const;
  void SwitchAiming(bool aim);  // with its sound
  void ChangeAimingState(bool aim);

  void OnCreated() override;
  void OnDisabled() override;
  void OnUpdate() override;

 private:
  void ToggleAiming() { SwitchAiming(!isAiming); }
  void UpdateCrosshairAndWalk() const;

  engine::Ref<ItemManager> _itemManager;
  FirstPersonSway* _firstPersonSway = nullptr;
  const state::WeaponObject* _weaponItem = nullptr;
  engine::Vec3 _initialPosition;
  float _aimTransitionTimer = 0;
};

}  // namespace weapons
