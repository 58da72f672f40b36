#pragma once
// A guard with wings: it floats above the player and shoots from its back, where the others dash at him.
//
//   "npc/egg_gull": { "body": "beasts/gull", "mind": "minds/egg_guard", "weapon": { "bulletTemplate": "projectiles/..." } }

#include "game/npc/beasts/beast_template.h"
#include "game/vehicles/features/weapons/vehicle_weapon_view.h"

namespace adventures {

class FlyingGuardTemplate : public npc::BeastTemplate {
 public:
  vehicles::VehicleWeaponSettings weapon;
  float range = 18;            // metres
  float projectileSpeed = 20;  // m/s, by which it aims ahead

  void Fields(engine::Archive& a) override;
  void Check(const std::function<void(std::string)>& report) const override;

 protected:
  void AddBody(engine::Node& root, npc::NpcBrain& brain, const npc::MadeBody& made) const override;
};

}  // namespace adventures
