#pragma once

#include <string>
#include <vector>

#include "engine/content/asset.h"
#include "game/core/forward.h"

namespace npc {

// So many people of one kind of behaviour.
struct NpcRemoteSpawn {
  std::string type;
  int count = 0;
  void Fields(engine::Archive& a);
};
// People who act on their own towards the player. Seconds, metres.
struct NpcRemoteConfig {  // no fields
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
};

class NpcInfoServiceData;

// Not built yet: their looks and weapons, and the names over their heads.
class NpcServiceData : public engine::Asset {
 public:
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
  float closeSpawnDistance = 90;
  NpcInfoServiceData* npcInfoServiceData = nullptr;  // the names
  void Fields(engine::Archive& a) override;
};

}  // namespace npc
