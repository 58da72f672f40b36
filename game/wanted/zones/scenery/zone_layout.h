#pragma once
// What defends a guarded zone, written beside its district in content/city. Its box is the place of the kind
// GuardedZone; the guard posts and parked vehicles in that box are its own. Points are [x, z] on the ground.

#include <string>
#include <vector>

#include "engine/content/content.h"
#include "game/core/base/forward.h"
#include "game/wanted/zones/zone_step.h"

namespace engine {
class AudioClip;
}

namespace wanted {

class ZoneLayout : public engine::Asset {
 public:
  ZoneType type = ZoneType::Unknown;
  state::ItemObject* item = nullptr;  // who has it owns the zone
  float height = 40;                  // m, of its box
  std::string box, gate;              // places; the map's marker goes to the gate
  std::vector<std::string> untilOwned,
      onceOwned;  // things to use that are there only so long, or from then on

  std::vector<engine::Vec2> turrets, horns, lamps;
  state::WeaponObject* turretWeapon = nullptr;
  engine::Template* turretBullet = nullptr;
  engine::AudioClip *turretSound = nullptr, *alarmSound = nullptr;

  void Fields(engine::Archive& a) override;
  void Check(const std::function<void(std::string)>& report) const override;
};

}  // namespace wanted
