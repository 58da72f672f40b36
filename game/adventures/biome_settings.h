#pragma once
// One island's adventure: its guide, the tasks in the order of play, the boss and what he guards. Places are named by the
// ids of the BiomePoints that stand on the island.

#include <string>
#include <vector>

#include "engine/content/asset.h"
#include "game/core/base/forward.h"

namespace map {
class RadarPlaceIconData;
}

namespace adventures {

class AdventureTaskSettings;

// The points that every island has.
struct BiomePoints {
  static constexpr const char* Guide = "guide";
  static constexpr const char* WorldExit = "world_exit";  // where whoever gives up leaves the island
  static constexpr const char* Boss = "boss";
  static constexpr const char* Egg = "egg";                 // where its nest stands
  static constexpr const char* ArenaExit = "arena_exit";    // outside the arena's door
  static constexpr const char* BattleExit = "battle_exit";  // where one may leave a fight that has begun
  static constexpr const char* IslandCenter = "island_center";
};

// Somebody hostile, and where he appears.
struct EnemySpawn {
  core::UnitSettings* unit = nullptr;  // none: nobody comes
  std::string pointId;
  void Fields(engine::Archive& a);
};

struct BiomeGuideSettings {
  core::UnitSettings* unit = nullptr;  // he is known by it, so nobody else may have it
  std::string pointId = BiomePoints::Guide;
  core::SpriteReference portrait;
  core::WordIDs name = core::kEmptyWord;
  core::WordIDs intro = core::kEmptyWord;  // to whoever has not begun
  core::WordIDs continueLine = core::kEmptyWord;
  core::WordIDs winLine = core::kEmptyWord;
  void Fields(engine::Archive& a);
};

struct BossExitSettings {
  std::string pointId = BiomePoints::BattleExit;
  core::WordIDs action = core::kEmptyWord;
  void Fields(engine::Archive& a);
};

struct BiomeBossSettings {
  core::UnitSettings* unit = nullptr;
  int money = 0;  // his prize; he is beaten once
  std::string pointId = BiomePoints::Boss;
  std::string respawnPointId;
  core::WordIDs goal = core::kEmptyWord;
  core::WordIDs gateOpenLine = core::kEmptyWord;
  core::WordIDs takeEggGoal = core::kEmptyWord;
  core::WordIDs defeatedLine = core::kEmptyWord;
  std::vector<EnemySpawn> summon;
  BossExitSettings exit;
  core::SoundReference music;
  float musicVolume = 1;
  float musicFade = 1.5f;  // seconds, in and out
  void Fields(engine::Archive& a);
};

// Those who roam the island while no task runs.
struct BiomeRoamSettings {
  std::vector<EnemySpawn> spawns;
  float respawnDelay = 90;  // seconds
  void Fields(engine::Archive& a);
};

struct BiomeMapSettings {
  map::RadarPlaceIconData *guide = nullptr, *target = nullptr, *island = nullptr;
  std::string islandPointId = BiomePoints::IslandCenter;
  void Fields(engine::Archive& a);
};

// Where a fallen player goes on.
struct BiomeCampSettings {
  std::string pointId;
  std::string openedByTaskId;  // empty: open from the start
  void Fields(engine::Archive& a);
};

class BiomeSettings : public engine::Asset {
 public:
  std::string Id;  // saves hold it
  core::WordIDs Title = core::kEmptyWord;
  BiomeGuideSettings Guide;
  std::vector<AdventureTaskSettings*> Tasks;
  BiomeBossSettings Boss;
  state::PetObject* Egg = nullptr;  // whose egg waits behind the boss
  float NestScale = 1;
  std::vector<BiomeCampSettings> Camps;
  BiomeRoamSettings Roam;
  BiomeMapSettings Map;

  AdventureTaskSettings* GetTask(const std::string& id) const;  // null when there is none
  void Fields(engine::Archive& a) override;
  void Check(const std::function<void(std::string)>& report) const override;
};

}  // namespace adventures
