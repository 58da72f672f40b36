#pragma once
// What a designer tunes of the gang fights. The game plays by the names and numbers of RampageRemoteConfig, which is made
// of the data once at the start.

#include <string>
#include <vector>

#include "engine/content/asset.h"
#include "engine/scene/node.h"
#include "game/core/base/forward.h"

namespace map {
class RadarPlaceIconData;
}
namespace shop {
class GiftDayItem;
class GiftPickupItem;
class UniteShopCategoryData;
}  // namespace shop

namespace minigames {

struct RampageFirstLevelData {
  int gangsterHealth = 0, bossHealth = 0;
  float damageMultiplier = 0;
  void Fields(engine::Archive& a);
};
struct RampageUnit {
  core::UnitSettings* unit = nullptr;
  int totalCount = 0;
  int startCount = 0;
  int healths = 0;  // of each
  void Fields(engine::Archive& a);
};
struct RampageBoss {
  core::UnitSettings* unit = nullptr;
  int trigger = 0;  // comes when so many percent of the level's health are done
  int healths = 0;
  void Fields(engine::Archive& a);
};
struct RampageReward {
  shop::GiftPickupItem* skin = nullptr;   // the outfit that the boss leaves
  shop::GiftPickupItem* money = nullptr;  // in its place; the amount is written into it
  void Fields(engine::Archive& a);
};
struct RampageLevel {
  std::vector<RampageUnit> units;
  RampageBoss boss;
  RampageReward reward;
  void Fields(engine::Archive& a);
};
class RampageData : public engine::Asset {
 public:
  std::vector<RampageLevel> Levels;
  RampageFirstLevelData FirstLevel;
  float Multiplier = 0;  // growth with each round of all levels
  bool Enabled = false;
  int UnitsCountPerTime = 0;
  bool GiftSkinWear = false;
  int LevelStartIntervalSeconds = 180;
  void Fields(engine::Archive& a) override;
  void Check(const std::function<void(std::string)>& report) const override;
};

struct RampageRemoteUnit {
  std::string unit;  // the name of its asset
  int totalCount = 0, startCount = 0, healths = 0;
  void Fields(engine::Archive& a);
};
struct RampageRemoteBoss {
  std::string unit;
  int trigger = 0, healths = 0;
  void Fields(engine::Archive& a);
};
struct RampageRemoteReward {
  std::string skin;
  int money = 0;
  void Fields(engine::Archive& a);
};
struct RampageRemoteLevel {
  std::vector<RampageRemoteUnit> units;
  RampageRemoteBoss boss;
  RampageRemoteReward reward;
  static RampageRemoteLevel Create(const RampageLevel& level);
  void Fields(engine::Archive& a);
};
struct RampageRemoteConfig {
  std::vector<RampageRemoteLevel> levels;
  RampageFirstLevelData firstLevel;
  float multiplier = 0;
  bool enabled = false;
  int unitsCountPerTime = 0;
  bool giftSkinWear = false;
  int levelStartIntervalSeconds = 0;
  static RampageRemoteConfig Create(const RampageData& data);
  void Fields(engine::Archive& a);
};

// The outfits that bosses leave.
class RampageSkinsCatalog : public engine::Asset {
 public:
  std::vector<shop::GiftPickupItem*> Skins;
  shop::GiftPickupItem* GetByName(const std::string& name) const;  // null when there is none
  bool Contains(const shop::GiftDayItem* gift) const;
  void Fields(engine::Archive& a) override;
};

struct RampageBossItem {
  core::UnitSettings* boss = nullptr;
  core::SpriteReference icon;
  core::WordIDs wordID = core::kEmptyWord;
  void Fields(engine::Archive& a);
};
class RampageBossMapperData : public engine::Asset {
 public:
  std::vector<RampageBossItem> BossMap;
  const RampageBossItem* Find(const core::UnitSettings* boss) const;
  void Fields(engine::Archive& a) override;
};

class RampageRewardsScreenSettings : public engine::Asset {
 public:
  RampageBossMapperData* BossMapperData = nullptr;
  float ScreenOpeningDelay = 2;   // seconds from a boss's death
  float AnimationStartDelay = 1;  // seconds
  float SliderAnimationDuration = 1.5f;
  float RewardAnimationDuration = 0.7f;
  core::WordIDs ContinueId = core::kEmptyWord;  // after a win
  core::WordIDs CloseId = core::kEmptyWord;     // when he has opened it
  void Fields(engine::Archive& a) override;
};

class RampageWeaponsScreenSettings : public engine::Asset {
 public:
  shop::UniteShopCategoryData* SoftProductsData = nullptr;  // packs of money
  void Fields(engine::Archive& a) override;
};

class RampageSettings : public engine::Asset {
 public:
  RampageData* Data = nullptr;
  core::CharactersCatalog* GangstersCatalog = nullptr;  // gangster unit templates, looked up by name
  core::CharactersCatalog* BossCatalog = nullptr;       // boss unit templates, looked up by name
  RampageSkinsCatalog* SkinsCatalog = nullptr;
  RampageRewardsScreenSettings* RewardsScreenSettings = nullptr;
  RampageWeaponsScreenSettings* WeaponsScreenSettings = nullptr;
  core::TemplateReference AuraPrefab;  // the aura created at every aura place
  float SpawnRadiusAroundAura = 0;     // metres; radius of the circle on which aura gangsters are placed
  // metres; radius of the circle on which fight gangsters and the boss are placed
  float SpawnRadiusAroundPlayer = 0;
  core::TemplateReference LootBoxPrefab;  // the box dropped for a skin reward
  // metres; the fight ends as escaped when the nearest living gangster is farther from the player's camera
  float DistanceExitBattle = 0;
  float DistanceCheckIntervalExitBattle = 0;     // seconds; period of the escape check
  int WanderRadius = 0;                          // metres; wander radius given to gangsters
  bool HasDontAttackBehind = false;              // gangsters do not attack from behind
  core::TemplateReference EnemyIconTemplate;     // the icon above each gangster's head
  float DistanceCheckIntervalEnableObjects = 0;  // seconds; period of the aura distance check
  float DistancePlayerEnableObjects = 0;  // metres; auras nearer than this to the player are switched on
  map::RadarPlaceIconData *GangsterRadarIcon = nullptr, *BossRadarIcon = nullptr;
  void Fields(engine::Archive& a) override;
  void Check(const std::function<void(std::string)>& report) const override;
};

// Its children are the places of the glows.
struct RampageBindings {
  engine::Ref<engine::Node> TriggersMap;
};

}  // namespace minigames
