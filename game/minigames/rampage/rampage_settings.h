#pragma once

#include <string>
#include <vector>

#include "engine/content/asset.h"
#include "game/core/base/forward.h"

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
  int trigger = 0;  // comes when so many percent of the level's health are left
  int healths = 0;
  void Fields(engine::Archive& a);
};
// Not built yet: the level's reward.
struct RampageLevel {
  std::vector<RampageUnit> units;
  RampageBoss boss;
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
};

struct RampageRemoteUnit {
  std::string name;  // of the unit's asset
  int totalCount = 0, startCount = 0, healths = 0;
  void Fields(engine::Archive& a);
};
struct RampageRemoteBoss {
  std::string name;
  int trigger = 0, healths = 0;
  void Fields(engine::Archive& a);
};
struct RampageRemoteLevel {
  std::vector<RampageRemoteUnit> units;
  RampageRemoteBoss boss;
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

class RampageSettings : public engine::Asset {
 public:
  RampageData* Data = nullptr;
  core::CharactersCatalog* GangstersCatalog = nullptr;  // gangster unit templates, looked up by name
  core::CharactersCatalog* BossCatalog = nullptr;       // boss unit templates, looked up by name
  core::TemplateReference AuraPrefab;                   // the aura created at every aura place
  float SpawnRadiusAroundAura = 0;  // metres; radius of the circle on which aura gangsters are placed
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
  void Fields(engine::Archive& a) override;
};

}  // namespace minigames
