#pragma once
// A giant that invades the city (content/rampage/invasions.json).

#include <vector>

#include "engine/content/asset.h"
#include "engine/data/enum.h"
#include "engine/math/vec.h"
#include "game/core/base/forward.h"

namespace shop {
class GiftPickupItem;
}

namespace minigames {

ENGINE_ENUM(KaijuTypes, Grumlo, Spider, Deer);

struct InvasionRules {
  KaijuTypes KaijuType = KaijuTypes::Grumlo;
  std::string Place;  // of the city: where it appears, and what it wanders around
  core::SpriteReference Icon;
  core::WordIDs Name = core::kEmptyWord, HazardLevel = core::kEmptyWord, Location = core::kEmptyWord;
  int Health = 0;
  int HealthChunk = 0;  // each loss of so much pays its share of the money and the tokens; a part of Health
  int SoftReward = 0, TokenReward = 0;
  float PatrolDistanceFromSpawn = 40;  // m; it fights nobody who is farther from its place
  float CloseAttackRange = 0, SpecialAttackRange = 0;
  float SpecialAttackCooldown = 0, SpecialAttackCastTime = 0;  // s
  core::UnitSettings* KaijuSettings = nullptr;
  shop::GiftPickupItem* PickUpItem = nullptr;  // in its box. Each has its own, or no second box drops

  int SoftChunk() const { return HealthChunk * SoftReward / Health; }
  int TokenChunk() const { return HealthChunk * TokenReward / Health; }
  void Fields(engine::Archive& a);
};

class InvasionData : public engine::Asset, public InvasionRules {
 public:
  void Fields(
      engine::Archive& a) override;  // "like" names another one, whose values hold where this gives none
  void Check(const std::function<void(std::string)>& report) const override;
};

struct Invasion {
  const InvasionData* data = nullptr;
  engine::Vec3 place;
};

// For the pop-up that announces it.
struct InvasionScreenData {
  static constexpr const char *PlacementGameplay = "gameplay", *PlacementAutoShow = "auto_show";
  const minigames::InvasionData* InvasionData = nullptr;
  engine::Vec3 TargetPosition;  // where it is, or died
  int CurrentHealth = 0;
  std::string PlacementId;
};

}  // namespace minigames
