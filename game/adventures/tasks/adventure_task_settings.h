#pragma once
// What there is to do on an island. Each task is an asset of its own kind, listed by its BiomeSettings.

#include <string>
#include <vector>

#include "engine/math/vec.h"
#include "game/adventures/biome_settings.h"
#include "game/core/base/enums.h"
#include "game/core/text/word_ids.h"

namespace adventures {

class AdventureTaskSettings : public engine::Asset {
 public:
  std::string Id;                         // saves hold it
  core::WordIDs Goal = core::kEmptyWord;  // may hold {0}, how many are done, and {1}, of how many
  std::string TargetPointId;              // where he is led; empty: nowhere
  std::string RespawnPointId;             // where he goes on when he has fallen; empty: a camp

  void Fields(engine::Archive& a) override;
};

// What the guide says when it is done.
class IAdventureDoneLine {
 public:
  virtual ~IAdventureDoneLine() = default;
  core::WordIDs DoneLine = core::kEmptyWord;
};

class KillCountTaskSettings : public AdventureTaskSettings {
 public:
  std::vector<EnemySpawn> Enemies;
  std::string ApproachPointId;  // where he is led as long as he is off the island; empty: straight to them
  void Fields(engine::Archive& a) override;
};

struct EnemyWave {
  std::vector<EnemySpawn> enemies;
  void Fields(engine::Archive& a);
};

class WavesTaskSettings : public AdventureTaskSettings, public IAdventureDoneLine {
 public:
  std::string StartPointId;                      // of the switch that calls them
  core::WordIDs StartAction = core::kEmptyWord;  // on its button, and the goal until it is used
  core::EffectName StartSound = core::EffectName::None;
  std::vector<EnemyWave> Waves;
  std::string GatePointId;  // near the gate that opens at the end
  void Fields(engine::Archive& a) override;
};

// What stands out when he comes near.
struct PartHighlight {
  engine::Color profile{0, 0, 0, 0};  // of the rim; see-through: none
  float distance = 15;                // metres
  void Fields(engine::Archive& a);
};

struct PartSpawn {
  std::string id;  // saves hold it
  core::WordIDs name = core::kEmptyWord;
  core::SpriteReference icon;
  core::TemplateReference model;  // none: only its button
  std::string pointId;
  std::vector<EnemySpawn> guards;
  void Fields(engine::Archive& a);
};

class CollectPartsTaskSettings : public AdventureTaskSettings, public IAdventureDoneLine {
 public:
  std::vector<PartSpawn> Parts;
  PartHighlight Highlight;
  void Fields(engine::Archive& a) override;
};

struct EscortFollowSettings {
  float startDistance = 4;     // metres: so near he must come
  float runSpeed = 7;          // m/s; 0: the unit's own
  float catchUpDistance = 30;  // metres beyond which the freed one is brought along unseen
  void Fields(engine::Archive& a);
};

struct EscortRideSettings {
  core::UnitSettings* actor = nullptr;                  // who sits in the car; none: nobody rides along
  player::RigAnimatorSettings* rigAnimation = nullptr;  // the same
  float boardingDistance = 8;                           // metres
  void Fields(engine::Archive& a);
};

struct EscortArrowSettings {
  core::TemplateReference prefab;
  float height = 2.4f;  // metres
  void Fields(engine::Archive& a);
};

// Somebody to free and to bring to the camp, where he stays.
class EscortTaskSettings : public AdventureTaskSettings, public IAdventureDoneLine {
 public:
  core::UnitSettings* Npc = nullptr;
  std::string NpcPointId;
  std::vector<EnemySpawn> Guards;
  std::string CampPointId;
  core::WordIDs BringGoal = core::kEmptyWord;  // while he follows
  float LagDistance = 6;                       // metres
  EscortFollowSettings Follow;
  EscortRideSettings Ride;
  EscortArrowSettings Arrow;
  void Fields(engine::Archive& a) override;
};

struct InstallSlot {
  std::string partId, pointId;
  core::WordIDs action = core::kEmptyWord;
  core::TemplateReference model;  // what the machine shows there when it is built in
  void Fields(engine::Archive& a);
};

class InstallPartsTaskSettings : public AdventureTaskSettings, public IAdventureDoneLine {
 public:
  std::vector<InstallSlot> Slots;
  core::TemplateReference EmptySlotModel;
  PartHighlight Highlight;
  core::EffectName InstallSound = core::EffectName::None;
  void Fields(engine::Archive& a) override;
};

}  // namespace adventures
