#pragma once
// The weapons and what they fire, as chunky toys. The middle of the grip is at the origin and the barrel points
// along z; what is thrown has its own middle there. The same model serves the player, people and stands:
//
//   node.AddComponent<MeshRenderer>(WeaponModelOf("pistol").whole);      // an item's key without "items/"

#include <optional>
#include <string>
#include <vector>

#include "engine/render/model.h"

namespace weapons {

// Where a hand closes round it.
struct Grip {
  engine::Vec3 at;
  engine::Vec3 thumb = engine::Vec3::Up();  // along the handle, towards the thumb's end
};

struct WeaponModel {
  struct Part {  // one that motions move by itself
    std::string name;
    engine::ModelRef model;  // around its pivot
    engine::Vec3 pivot;
  };
  engine::ModelRef whole;   // none for bare hands
  std::vector<Part> parts;  // none for what is thrown: the hand holds the projectile itself
  Grip right;
  std::optional<Grip> left;
  engine::Vec3 muzzle;  // where a shot starts, or a projectile waits
  engine::Vec3 sight;   // the rear end of the line of its sights
};

bool HasWeaponModel(const std::string& name);
const WeaponModel& WeaponModelOf(const std::string& name);  // made once; throws KeyNotFound

}  // namespace weapons
