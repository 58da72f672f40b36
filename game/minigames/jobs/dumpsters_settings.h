#pragma once

#include "engine/content/asset.h"
#include "game/core/base/forward.h"

namespace minigames {

// Not built yet: the views of dumpsters and garbage.
class DumpstersData : public engine::Asset {
 public:
  bool Enabled = false;      // the system runs at all
  int GarbageCostCoins = 5;  // money paid per recycled piece
  // tokens paid per recycled piece before the daily token cap of the progression system
  int GarbageCostTokens = 5;
  int GarbageSpawnCount = 10;        // quota: pieces per dumpster per cycle
  float GarbageUpdateCooldown = 20;  // seconds; pause between two garbage spawn attempts at one dumpster
  // minutes; age of a dumpster's cycle after which its counts start again
  int GarbageCollectionIntervalInMinutes = 24;
  // dumpsters nearer than this to the player are shown, farther ones hidden; garbage at this distance
  // or farther is removed
  float DumpsterCullingDistance = 100;
  // seconds; period of the three distance checks (dumpsters, garbage, tutorial)
  float DumpsterCheckDistanceInterval = 3;
  bool TutorialEnabled = true;  // the guided tutorial may run
  // tutorial: at this distance or more the player is teleported to the dumpster at the start; beyond it
  // during the run the tutorial is abandoned
  float TutorialDisablingDistance = 50;
  void Fields(engine::Archive& a) override;
};
struct DumpstersRemoteConfig {
  bool enabled = false;
  int garbageCostCoins = 0, garbageCostTokens = 0;
  int garbageSpawnCount = 0;
  float garbageUpdateCooldown = 0;  // seconds
  int garbageCollectionIntervalInMinutes = 0;
  float dumpsterCullingDistance = 0;        // metres
  float dumpsterCheckDistanceInterval = 0;  // seconds
  bool tutorialEnabled = false;
  float tutorialDisablingDistance = 0;  // metres
  static DumpstersRemoteConfig Create(const DumpstersData& data);
  void Fields(engine::Archive& a);
};
class DumpstersSettings : public engine::Asset {
 public:
  DumpstersData* Data = nullptr;
  void Fields(engine::Archive& a) override;
};

}  // namespace minigames
