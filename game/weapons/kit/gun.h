#pragma once
// A firearm: fires while the trigger is held, and hits at once whatever the crosshair rests on.

#include <vector>

#include "game/weapons/kit/held_weapon.h"

namespace engine {
class ParticleSystem;
}
namespace scene {
class EffectsHandler;
}

namespace weapons {

class TrailFaide;

// Its node stands at the muzzle.
class Gun : public HeldWeapon {
 public:
  static constexpr int MaxTrails = 3;

  Gun() : HeldWeapon(kGunStates) {}
  engine::Ref<engine::ParticleSystem> MuzzleFlash;
  std::vector<engine::Ref<TrailFaide>> trailsFade;
  bool reload = false;  // one is under way

  void Init(ItemManager& itemManager, const WeaponLinks& links) override;
  void Subscribe() override;
  void Unsubscribe() override;
  void TryReloadWeapon();

  void OnEnabled() override;
  void OnUpdate() override;
  // After the camera has looked: what its ray has found holds for that frame only.
  int UpdateOrder() const override { return 1001; }

 private:
  void CreateTrails();
  void UpdateAmmunitionText();
  void UpdateFiring();
  void RememberPress() { _wentDown = true; }
  void UpdateReload();
  void Fire();
  void DrawTrail();

  scene::EffectsHandler* _effectsHandler = nullptr;
  size_t _trailCycle = 0;
  int _currentWeaponAmmo = -1, _currentInventoryAmmo = -1;  // as the HUD shows them
  bool _wentDown = false;                                   // the trigger, since the last frame
  bool _wasPressed = false;                                 // by hand
};

}  // namespace weapons
