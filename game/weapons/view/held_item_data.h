#pragma once
// How each weapon lies in the player's hands (content/weapons/held.json). Metres and degrees, as he sees them:
// x to the right, y up, z ahead.

#include <string>
#include <vector>

#include "engine/anim/curve.h"
#include "engine/content/asset.h"
#include "engine/data/enum.h"
#include "game/core/base/forward.h"
#include "game/weapons/view/first_person_sway.h"

namespace engine {
class MotionSet;
class Template;
}  // namespace engine

namespace weapons {

ENGINE_ENUM(HeldKind, Melee, Gun, Throwing, RemoteMineThrowing, CoinThrowing);

struct HeldItemData {
  state::WeaponObject* item = nullptr;
  HeldKind kind = HeldKind::Gun;
  std::string model;  // a name of game/weapons/model
  engine::MotionSet* motions = nullptr;
  engine::Vec3 position{0.17f, -0.2f, 0.42f}, rotation;  // of its grip, at rest
  engine::Template* projectile = nullptr;                // of what is thrown or launched
  engine::Template* muzzleFlash = nullptr;               // of a gun
  float aimFieldOfView = 50, aimSensitivityMultiplier = 0.6f;
  float aimDistance = 0.25f;  // from the eye to the rear sight
  void Fields(engine::Archive& a);
};

class HandsData : public engine::Asset {
 public:
  std::vector<HeldItemData> items;
  engine::Curve itemSwitchAnimation;
  float switchThreshhold = 0.5f;
  float narrowestView = 50;  // degrees
  engine::Vec3 rightElbow{0.33f, -0.42f, -0.05f}, leftElbow{-0.26f, -0.46f, 0};
  FirstPersonSway::Settings sway;
  engine::MotionSet* headbob = nullptr;
  engine::MotionSet* detonator = nullptr;

  void Fields(engine::Archive& a) override;
  void Check(const std::function<void(std::string)>& report) const override;
};

}  // namespace weapons
