#pragma once
// The small records that missions and their controllers share.

#include <vector>

#include "engine/content/asset.h"
#include "engine/data/enum.h"
#include "game/core/base/forward.h"
#include "game/npc/brain/brain_types.h"

namespace engine {
class AudioClip;
}

namespace story {

class AbstractMissionData;

ENGINE_ENUM(MissionCharacterId, None = -1, Trainer, Friend);
ENGINE_ENUM(MissionIconType, Exclamation, Skull, Explosion, Question, Killer, Token);
ENGINE_ENUM(MissionLifetimeActionType, Show, Hide);
ENGINE_ENUM(MissionLifetimeActionOrder, Before, During, After);

struct MissionCharacterData {
  MissionCharacterId id = MissionCharacterId::Trainer;
  core::UnitSettings* npc = nullptr;    // who walks and talks
  core::UnitSettings* actor = nullptr;  // the same person on a passenger's seat
  engine::AudioClip* voice = nullptr;   // loops while he talks
  void Fields(engine::Archive& a);
};

// A guard, or somebody to defeat.
struct BotSpawnSettings {
  core::UnitSettings* npc = nullptr;
  core::UnitSettings* actor = nullptr;
  core::WorldId* placeId = nullptr;  // its children are his waypoints
  int health = 200;
  npc::Behaviour behavior = npc::Behaviour::Cautious;
  npc::Confidence confidence = npc::Confidence::Brave;
  npc::WanderType wanderType = npc::WanderType::Stationary;
  npc::WaypointType waypointType = npc::WaypointType::Loop;
  void Fields(engine::Archive& a);
};

struct VehicleSpawnSettings {
  core::UnitSettings* vehicle = nullptr;
  core::WorldId* placeId = nullptr;
  void Fields(engine::Archive& a);
};

struct VehicleStealSettings {
  VehicleSpawnSettings vehicle;
  core::WorldId* parkingPlace = nullptr;
  void Fields(engine::Archive& a);
};

// The marker goes when the item is taken.
struct MapMarkerItemObject {
  core::WorldId* marker = nullptr;
  state::ItemObject* item = nullptr;
  void Fields(engine::Archive& a);
};

// Switches places on or off when a mission starts (During) or is completed (After).
struct MissionLifeTimeAction {
  AbstractMissionData* mission = nullptr;
  std::vector<core::WorldId*> items;
  MissionLifetimeActionType type = MissionLifetimeActionType::Show;
  MissionLifetimeActionOrder order = MissionLifetimeActionOrder::Before;
  void Fields(engine::Archive& a);
};

class MissionsLifetimeActionsData : public engine::Asset {
 public:
  std::vector<MissionLifeTimeAction> actions;
  void Fields(engine::Archive& a) override;
};

}  // namespace story
