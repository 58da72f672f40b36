#pragma once

#include <vector>

#include "engine/content/asset.h"
#include "game/core/base/forward.h"
#include "game/core/base/tags_layers.h"

namespace minigames {

class DumpstersData : public engine::Asset {
 public:
  bool Enabled = false;      // the system runs at all
  int GarbageCostCoins = 5;  // money paid per recycled piece
  // tokens paid per recycled piece before the daily token cap of the progression system
  int GarbageCostTokens = 1;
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

// Each new object takes one of them by chance.
struct TemplateCatalog {
  std::vector<core::TemplateReference> Templates;
  const core::TemplateReference& Draw() const;
  void Fields(engine::Archive& a);
};

struct DumpstersConfig {
  TemplateCatalog DumpstersCatalog;
  float DumpsterSpawnHeight = 0;         // metres above its place
  float DumpsterShakeDuration = 2;       // seconds
  float DumpsterShakeMagnitude = 0.07f;  // metres
  void Fields(engine::Archive& a);
};

struct GarbageConfig {
  TemplateCatalog Catalog;
  float SpawnHeight = 2;                         // metres that a new piece falls
  float MinSpawnRadius = 4, MaxSpawnRadius = 8;  // metres from the dumpster while the player is near, and far
  float MaxSpawnErrorDistance = 5;               // metres from there to the pavement
  float PlayerNearDistance = 8;                  // metres
  void Fields(engine::Archive& a);
};

struct DumpstersBonusConfig {
  float MinForwardForce = 20, MaxForwardForce = 50;  // m/s at which a pickup leaves
  float CoinsSpawnInterval = 0.1f;                   // seconds after each pickup
  float CurrencySpawnInterval = 0.3f;                // seconds after the last one of a currency
  int CostDenominator = 2;                           // the most that one pickup is worth
  void Fields(engine::Archive& a);
};

class DumpstersSettings : public engine::Asset {
 public:
  DumpstersData* Data = nullptr;
  minigames::DumpstersConfig DumpstersConfig;
  minigames::GarbageConfig GarbageConfig;
  DumpstersBonusConfig BonusConfig;
  core::LayerSet GarbageLayers;  // whatever lies on them is recycled
  void Check(const std::function<void(std::string)>& report) const override;
  void Fields(engine::Archive& a) override;
};

}  // namespace minigames
