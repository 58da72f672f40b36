#pragma once

namespace scene {
class DamageHandler;
class EffectsHandler;
class IAttackerProvider;
}  // namespace scene

namespace vehicles {

// A weapon on a mount of a vehicle: a component somewhere below the vehicle's node.
class IVehicleWeapon {
 public:
  // Types of secondary weapons: on a button of their own, and on the button of the primary ones.
  static constexpr int kOnOwnButton = 1, kOnPrimaryButton = 2;

  virtual ~IVehicleWeapon() = default;

  // `attacker` is credited with what it hits, and outlives the weapon's shots.
  virtual void Init(scene::DamageHandler* damageHandler, scene::IAttackerProvider* attacker,
                    scene::EffectsHandler* effectsHandler) = 0;
  virtual void Fire() = 0;    // nothing while it cools down or is not charged
  virtual void Charge() = 0;  // puts a projectile on the mount
  // Primary weapons take turns. Secondary ones of a type below 1 fire while their button is held.
  virtual bool IsSecondary() const = 0;
  virtual int GetTypeId() const = 0;
  virtual float CooldownLeft() const = 0;  // seconds
};

}  // namespace vehicles
