#pragma once
// What all weapons in the player's hands have in common. Each stands on its item's node beside a WeaponStats;
// the item manager initialises it while that node is off, and switches the node on to draw it.

#include <string>

#include "engine/scene/component.h"
#include "game/core/base/forward.h"

namespace engine {
class MotionPlayer;
}
namespace scene {
class DamageHandler;
class IAttackerProvider;
}  // namespace scene

namespace weapons {

class FirstPersonAim;
class FPItemInfoUI;
class ItemManager;
class PlayerUIControlsStateManager;
class WeaponAnimatorEvents;
class WeaponStats;
struct WeaponLinks;

// The parameter by which a weapon chooses its motion, and its values.
struct WeaponStates {
  const char* parameter;
  int idle, fire, walk, run;
};
inline constexpr WeaponStates kGunStates{"state", 0, 1, 3, 4};
inline constexpr WeaponStates kHandStates{"State", 0, 2, 5, 1};

class HeldWeapon : public engine::Component {
 public:
  static constexpr float LandTimerDelay =
      0.2f;  // seconds after a landing in which it does not look like running

  virtual void Init(ItemManager& itemManager, const WeaponLinks& links);
  virtual void Subscribe();
  virtual void Unsubscribe();

 protected:
  explicit HeldWeapon(const WeaponStates& states) : _states(states) {}

  bool IsInitialized() const { return _itemManager != nullptr; }
  FPItemInfoUI& ItemFrame() const;
  void ShowInItemFrame(bool withAmmunition) const;
  void AllowAiming() const;
  void SetMovementHeadbob(bool plays) const;

  void PlayAttack() const;  // its sound and its motion
  // Once a frame, also during an attack, which keeps its own motion.
  void UpdateMovementMotion(bool isBusy);
  // Once a frame during an attack: false when it is over.
  bool RunCooldown() const;

  ItemManager* _itemManager = nullptr;
  PlayerUIControlsStateManager* _controlsStateManager = nullptr;
  WeaponStats* _weaponStats = nullptr;
  state::WeaponObject* _weaponItem = nullptr;
  scene::DamageHandler* _damage = nullptr;
  scene::IAttackerProvider* _attacker = nullptr;
  engine::MotionPlayer* _animator = nullptr;
  WeaponAnimatorEvents* _weaponAnimatorEvents = nullptr;  // may be missing
  FirstPersonAim* _firstPersonAim = nullptr;              // null for a weapon that cannot aim

 private:
  int MovementState() const;
  void ResetLandTimer() { _landTimer = LandTimerDelay; }

  const WeaponStates& _states;
  float _landTimer = 0;
};

}  // namespace weapons
