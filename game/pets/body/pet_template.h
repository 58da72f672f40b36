#pragma once
// What a pet is made of (content/pets/templates.json): a beast with a view, and whatever its kind has besides.
//
//   "npc/biscuit": { "body": "beasts/biscuit", "mind": "minds/pet", "type": "Dog", "sounds": "pets/dog" }
//
// Unlike other beasts it has no ragdoll: cars knock it back, and it lies down when it dies.

#include <optional>

#include "game/npc/beasts/beast_template.h"
#include "game/pets/body/pet_charge_attack.h"
#include "game/pets/body/pet_mount.h"
#include "game/pets/pet_type.h"
#include "game/vehicles/features/weapons/vehicle_weapon_view.h"

namespace pets {

class PetTemplate : public npc::BeastTemplate {
 public:
  PetType type = PetType::None;
  bool canAttack = true;
  bool flies = false;
  bool charges = false;  // dashes at its enemies in place of biting
  PetChargeAttack::ChargeSettings charge;
  bool isMount = false;
  PetMountSettings mount;
  bool isArmed = false;  // a mount spits it, others carry it on their back
  vehicles::VehicleWeaponSettings weapon;

  void Fields(engine::Archive& a) override;
  void Check(const std::function<void(std::string)>& report) const override;

 protected:
  void AddBody(engine::Node& root, npc::NpcBrain& brain, const npc::MadeBody& made) const override;

 private:
  void AddHitBox(engine::Node& model, npc::NpcBrain& brain, engine::Vec3 size) const;
  void AddMount(engine::Node& model, engine::Vec3 size, vehicles::VehicleWeaponView* breath) const;
  vehicles::VehicleWeaponView* AddWeapon(engine::Node& model, engine::Vec3 size) const;
};

}  // namespace pets
