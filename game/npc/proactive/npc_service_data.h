#pragma once

#include <string>
#include <vector>

#include "engine/content/asset.h"
#include "engine/data/enum.h"
#include "game/core/base/forward.h"

namespace npc {

class NpcProactiveServiceData;

ENGINE_ENUM(BehaviorType, Universal, Aggressive, Passive, Friendly);

// So many people of one kind of behaviour.
struct NpcRemoteSpawn {
  std::string type;
  int count = 0;
  BehaviorType GetBehaviorType() const;  // Passive for a name that is none
  void Fields(engine::Archive& a);
};
// People who act on their own towards the player. Seconds, metres.
struct NpcRemoteConfig {
  int health = 100;
  int ignoreStartSeconds = 60;
  float safeZoneRadius = 40;
  float wanderRadius = 100;
  bool showHeadInfoStandard = false;
  bool showHeadInfoAdvanced = true;
  int minAttackSession = 0;
  int disableCloseSpawnSessions = 1;
  float minRespawnCooldown = 10;
  float maxRespawnCooldown = 20;
  int minAttackPlaytimeMinutes = 0;
  int minPlayerHealthToAttack = 15;
  int maxPlayerHealthToAttack = 25;
  float followCooldown = 40;
  float attackCooldown = 50;
  std::vector<NpcRemoteSpawn> spawnCounts = {{"Aggressive", 1}, {"Passive", 2}, {"Friendly", 2}};
  void Fields(engine::Archive& a);
};

// The names over people's heads, and the flags beside them.
class NpcInfoServiceData : public engine::Asset {
 public:
  std::vector<std::string> names;  // one is drawn
  std::vector<core::SpriteReference> countriesReferences;
  core::SpriteReference defaultFlag;
  core::TemplateReference infoViewTemplate;
  void Fields(engine::Archive& a) override;
  void Check(const std::function<void(std::string)>& report) const override;
};

class NpcServiceData : public engine::Asset, public NpcRemoteConfig {
 public:
  NpcInfoServiceData* npcInfoServiceData = nullptr;
  NpcProactiveServiceData* npcProactiveServiceData = nullptr;
  float closeSpawnDistance = 90;  // metres from the player's spawn points, in the first sessions
  void Fields(engine::Archive& a) override;
};

}  // namespace npc
