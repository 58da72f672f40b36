#pragma once

#include <vector>

#include "engine/content/asset.h"
#include "game/core/base/enums.h"
#include "game/core/base/forward.h"

namespace wanted {

// Police units that take part together.
struct WantedResource {
  std::vector<core::UnitSettings*> units;           // officers or vehicles; one is drawn
  std::vector<core::UnitSettings*> secondaryUnits;  // drivers of the vehicles
  int count = 0;
  core::UnitSettings* GetUnit() const;
  core::UnitSettings* GetSecondaryUnit() const;
  const std::vector<core::UnitSettings*>& GetUnits() const { return units; }
  void Fields(engine::Archive& a);
};

// The rule of one wanted level.
struct WantedRule {
  float expireTime = 0;      // seconds; kills farther apart than this do not add up in the running score
  int score = 0;             // running kill score that raises the level
  int totalScore = 0;        // total kill score at this level that raises the level
  float vanishDistance = 0;  // metres; break-contact distance at levels 3+; radius of the search ring
  float vanishTime = 0;      // seconds; time in the vanish zone until the player escapes
  // metres; how far police can see the player; 0 or less: police never see the player
  float pursuitRadius = 0;
  float arrestDistance = 0;             // metres; distance at which a seeing unit can arrest
  float arrestTime = 0;                 // seconds; time in the arrest zone until arrest
  float dynamicRespawnTime = 0;         // seconds; window after a level-up in which far vehicles are released
  int vanishMinReward = 0;              // least money paid for escaping
  int vanishMaxReward = 0;              // most money paid for escaping
  std::vector<WantedResource> npcList;  // officers on foot wanted at this level
  std::vector<WantedResource> vehiclesList;  // police vehicles wanted at this level
  void Fields(engine::Archive& a);
};

struct PoliceBoatSettings {
  // police boat template that replaces a car or tank resource while boats should spawn
  core::UnitSettings* unit = nullptr;
  vehicles::DriverSettings* driverSettings = nullptr;  // police boat drivers
  // seconds; boats are released once the player has been off the water this long
  float landDespawnDelay = 10;
  float playerWaterDistance = 50;  // metres; radius within which open water counts as near the player
  float sampleDistance = 30;       // metres; sample spacing of boat routes
  // metres; tolerance when a crew leaving a vehicle below the water line looks for walkable ground
  float shoreExitDistance = 30;
  WantedResource waterResource;  // vehicle resource used on water when the rule has no vehicle resources
  float viewAngle = 360;         // degrees; view cone of police on a boat
  float pursuitRadiusMultiplier = 1.5f;  // factor on the rule's pursuitRadius for police on a boat
  void Fields(engine::Archive& a);
};

// What changes for a player who races away with so many stars: else he would only have to drive straight on. It ends
// when he gets out.
struct PoliceCarChaseSettings {
  int level = 5;
  float minSpeed = 70;        // km/h
  float duration = 30;        // seconds; it lasts so long after he was last that fast
  float reachMultiplier = 2;  // factor on pursuitRadius and vanishDistance
  void Fields(engine::Archive& a);
};

struct UnitScore {
  core::UnitType type = core::UnitType::Civilian;
  int score = 0;
  void Fields(engine::Archive& a);
};

class WantedSettings : public engine::Asset {
 public:
  static constexpr int DefaultScore = 1;
  static const WantedRule DefaultRule;
  core::WorkerSettings* backgroundWorker = nullptr;  // loop of the registry's background pass
  // loop of the police-vehicle brains and chase paths
  core::WorkerSettings* ridersLifeCycleWorker = nullptr;
  // loop of pursuit, arrest, vanish and police numbers while wanted
  core::WorkerSettings* wantedLifeCycleWorker = nullptr;
  // officer templates and their driver actors, looked up by name
  core::CharactersCatalog* characters = nullptr;
  core::VehiclesCatalog* vehicles = nullptr;  // police vehicle templates, looked up by name
  float wantedChance = 0.8f;  // chance that a kill makes the player wanted once the forced kills are used up
  int wantedForceKillsCount = 3;  // number of times a kill always makes the player wanted
  // seconds; after a level change the running kill score restarts with each kill for this long
  float levelUpdateDelay = 3;
  float resourcesUpdateRate = 1;     // seconds; period of the police-number update
  float unitsUpdateRate = 1;         // seconds; period of the officers' behaviour step
  float updateDistancesRate = 0.5f;  // seconds; period of the visibility and zone pass
  float minSpawnDistance = 20;       // metres; nearest officer spawn distance
  float maxSpawnDistance = 30;       // metres; farthest officer spawn distance
  float frontSpawnOffset = 80;  // metres; extra distance for a spawn point inside the view cone, officers
  float minVehicleSpawnDistance = 40;  // metres; nearest vehicle spawn distance
  float maxVehicleSpawnDistance = 60;  // metres; farthest vehicle spawn distance
  // metres; extra distance for a spawn point inside the view cone, vehicles
  float frontVehicleSpawnOffset = 80;
  vehicles::DriverSettings* driverSettings = nullptr;            // chasing car drivers
  vehicles::DriverSettings* surroundDriverSettings = nullptr;    // the same, around a car that has stopped
  vehicles::DriverSettings* wanderDriverSettings = nullptr;      // neutral patrol drivers
  vehicles::DriverSettings* tankDriverSettings = nullptr;        // tank drivers
  vehicles::DriverSettings* helicopterDriverSettings = nullptr;  // helicopter pilots
  float minStartingRunSpeed = 7.5f;                              // officers' run speed range at spawn
  float maxStartingRunSpeed = 8;
  float minStandardRunSpeed = 5.2f;  // officers' run speed range once near the target
  float maxStandardRunSpeed = 6.7f;
  float minDecreasingRunSpeedDistance = 5;  // metres; range of the distance at which an officer slows down
  float maxDecreasingRunSpeedDistance = 8;  // metres
  int maxSpawnRetries = 5;                  // spawn point tries per officer, vehicle or boat path
  float defaultFov = 80;                    // degrees; view cone used for spawning while the player walks
  float driverFov = 60;  // degrees; view cone used for spawning while the player drives; boat spawns always
  float maxHumanSpawnDistanceError = 2;  // metres; tolerance when snapping officers to the walkable mesh
  // metres; tolerance between a vehicle spawn point and its road node
  float maxVehicleSpawnDistanceError = 5;
  // seconds; copied to the remote record: earliest vanish zone after the wanted state starts, levels 3+
  float vanishStartDelayTime = 10;
  // seconds; copied to the remote record: earliest arrest zone after the wanted state starts
  float arrestStartDelayTime = 10;
  float frontDeadDistanceClear = 80;  // metres; view test for releasing dead units, ahead
  float backDeadDistanceClear = 40;   // metres; same, behind
  // metres; both for a vehicle that the player has taken: as far as the town's own
  float frontTakenDistanceClear = 200, backTakenDistanceClear = 90;
  float minDeadDuration = 10;         // seconds; least time a dead unit stays
  float reserveRestoreDistance = 15;  // metres; reserved units this close to the camera rejoin a pursuit
  float frontDirtyDistance = 100;     // metres; view test for releasing reserved units, ahead
  float backDirtyDistance = 60;       // metres; same, behind
  float minDirtyDuration = 5;  // seconds; least time a reserved unit must be out of view before release
  float vehicleHalfRoadWidth = 2.5f;                  // metres; road lane half width for police routes
  float vehicleMaxWaypointDeviation = 0.5f;           // metres; waypoint deviation
  float vehicleWaypointDeviationChance = 0.1f;        // chance of deviating a waypoint
  float vehicleRepathRate = 0.3f;                     // seconds; period of chase re-routing
  float vehicleTargetPositionDeviation = 4;           // metres; random offset of a chase target
  float vehicleTargetPositionDeviationChance = 0.8f;  // chance of that offset
  float vehicleLifeTimeBeforeChasing = 5;      // seconds; a new vehicle keeps its spawn route this long
  float vehicleMinDistanceBeforeChasing = 20;  // metres; unless it is this close to the target
  float vehicleMinPredictionTime = 5;          // seconds; range of the player-position prediction
  float vehicleMaxPredictionTime = 10;         // seconds
  float minDynamicRespawnDistance = 110;       // metres; vehicles this far are released after a level-up
  float maxHeightDistance = 3.5f;              // metres; largest height difference for an arrest
  float vehicleLeftChance = 0.35f;             // chance that a crew leaves its car near a walking player
  float vehicleLeftPlayerWalkDuration = 15;    // seconds; the player must have walked this long
  float vehicleLeftMaxPlayerDistance = 30;     // metres; the car must be this close
  float vehicleLeftLifeTime = 30;              // seconds; the car must have lived this long
  float vehicleLeftFeatureChance = 0.2f;       // chance that a spawned car may ever let its crew out
  float vehicleMinWanderDistance = 80;         // metres; patrol and search route distances
  float vehicleMaxWanderDistance = 100;        // metres
  // a patrol target must be at least this share of the minimum distance away
  float vehicleMinWanderErrorPercent = 0.8f;
  // metres; beyond this from the road a patrol first drives to the road
  float vehicleWanderRoadDistance = 20;
  float vehicleMaxSamplePathError = 40;  // metres; tolerance of the chase reachability test
  std::vector<WantedRule> rules;         // by wanted level, from 0
  std::vector<UnitScore> scores;         // who is missing counts 1
  PoliceBoatSettings boats;
  PoliceCarChaseSettings carChase;

  const WantedRule& GetRule(int level) const;
  int GetScore(core::UnitType type) const;
  // By its key, in `vehicles` or in `characters`; null when it is not listed there.
  core::UnitSettings* FindUnit(const std::string& key, bool isVehicle) const;
  void Fields(engine::Archive& a) override;
  void Check(const std::function<void(std::string)>& report) const override;
};

class WantedManagerData : public engine::Asset {
 public:
  WantedSettings* settings = nullptr;
  WantedSettings* Settings() const { return settings; }
  void Fields(engine::Archive& a) override;
};

}  // namespace wanted
