#pragma once

#include <vector>

#include "engine/content/asset.h"
#include "game/core/base/enums.h"
#include "game/core/base/forward.h"
#include "game/core/base/min_max_value.h"
#include "game/core/catalogues/catalogues.h"

namespace minigames {

// Taxi customers. Metres and seconds.
class TaxiPassengersSettings : public engine::Asset {
 public:
  core::WorkerSettings* autoRotationWorker = nullptr;  // rate of the waiting passengers' turning loop
  core::WorkerSettings* brainsWorker = nullptr;        // rate of the passenger logic loop
  float autoRotationMaxDistance = 60;  // passengers farther than this from the player do not turn to face him
  // the damage handler ignores collisions of a taxi with job clients when set
  bool isImmortalPassengers = false;
  bool canBringDown = false;   // choice of boarding rule (below)
  float orderCancelTime = 10;  // seconds the player may stay out of the car during a ride
  int orderGoldReward = 1;     // Order.Gold of every order
  int orderMinPrice = 20;      // bounds of the fare before the level multiplier
  int orderMaxPrice = 20;      // bounds of the fare before the level multiplier
  float orderStartTime = 5;    // seconds added to every time limit
  std::vector<core::OrderDifficulty> orderDifficulties;  // weighted difficulties
  std::vector<core::OrderBonus> orderBonuses;            // time bonuses, best first
  std::vector<core::OrderDistance> orderDistances;       // weighted distance bands
  float followRadius = 10;     // radius of arriving at the destination; also the inner limit of turning
  float boardingDistance = 3;  // distance at which a passenger boards
  float boardingTime = 3;      // seconds the player must wait near a passenger (with canBringDown)
  float stopTime = 0.1f;       // argument of the car stop at the destination
  float unBoardingTime = 1;    // seconds stopped at the destination before the passenger gets out
  // scale of a pickup zone; radius of the navigation target; limit of a passenger's drift for turning
  float waitingZoneRadius = 8;
  float zoneReleaseDelay = 1;  // delay before a zone shrinks away
  // the car counts as stopped when it moved at most this far since the previous logic tick
  float stoppingMoveDistance = 2;
  float zoneShrinkDuration = 0.5f;                                           // duration of the zone shrink
  core::EffectName moneyExplosionEffect = core::EffectName::MoneyExplosion;  // effect at a paid drop-off
  float moneyExplosionHeightOffset = 1;     // height of that effect above the exit point
  float brokenVehicleHealthPercent = 0.2f;  // 0 to 1: below it the taxi must be repaired
  void Fields(engine::Archive& a) override;
};
class TaxiPassengersManagerData : public engine::Asset {
 public:
  core::CharactersCatalog* charactersCatalog = nullptr;
  npc::PedestriansSettings* spawnSettings = nullptr;
  TaxiPassengersSettings* settings = nullptr;
  void Fields(engine::Archive& a) override;
};

class AmbulancePatientsSettings : public engine::Asset {
 public:
  core::WorkerSettings* brainsWorker = nullptr;  // loop of the brain pass
  std::vector<core::WordIDs> callTitles;         // titles of a call; one is drawn uniformly per order
  // metres; scale of the zone ring, search radius of the patient's standing point, navigation radius
  float waitingZoneRadius = 8;
  float zoneReleaseDelay = 1;  // seconds; delay before the zone ring shrinks
  // metres; most the vehicle may move between two brain passes for the patient to get out
  float stoppingMoveDistance = 2;
  float incomeCallExpireTime = 10;  // seconds; life of an unanswered call
  float extraRejectTimeDelay = 30;  // seconds; extra wait before the next call per rejected call
  bool isImmortalPatients = false;  // stored only; nothing in this Part reads it
  float orderCancelTime = 10;       // seconds; grace time after the player left the ambulance during an order
  int orderGoldReward = 1;          // gold of every order
  int orderMinPrice = 20;           // least price before the mastery multiplier
  int orderMaxPrice = 150;          // greatest price before the mastery multiplier
  float orderStartTime = 5;         // seconds; base time of every order
  std::vector<core::OrderDifficulty> orderDifficulties;  // weighted difficulties
  std::vector<core::OrderBonus> orderBonuses;            // time bonus steps, highest threshold first
  std::vector<core::OrderDistance> orderDistances;       // weighted distance ranges of the pick-up place
  float boardingDistance = 3;  // metres; distance within which boarding and leaving happen
  float boardingTime = 3;      // seconds; time from the start of boarding until the patient gets in
  float stopTime = 0.1f;       // seconds; argument of the vehicle stop at the hospital
  // seconds; time the ambulance must stand at the hospital before the patient gets out
  float unBoardingTime = 1;
  float zoneShrinkDuration = 0.5f;  // seconds; duration of the zone ring's shrink
  // effect played at a successful delivery
  core::EffectName healingEffect = core::EffectName::MoneyExplosion;
  float healingEffectHeightOffset = 1;      // metres; height of that effect above the exit point
  float brokenVehicleHealthPercent = 0.2f;  // 0 to 1
  void Fields(engine::Archive& a) override;
};
class AmbulancePatientsManagerData : public engine::Asset {
 public:
  core::CharactersCatalog* charactersCatalog = nullptr;
  npc::PedestriansSettings* spawnSettings = nullptr;
  AmbulancePatientsSettings* settings = nullptr;
  void Fields(engine::Archive& a) override;
};

// Not built yet: whom the police hunter hunts.
class HunterSettings : public engine::Asset {
 public:
  core::WorkerSettings* huntingWorker = nullptr;        // loop that reports distance and time during an order
  std::vector<core::WordIDs> callTitles;                // titles of a call; one is drawn uniformly per order
  float searchingRadius = 50;                           // metres; radius of the search zone
  float playerDetectionRadius = 20;                     // metres; detection radius given to each prisoner
  float incomeCallExpireTime = 10;                      // seconds; life of an undecided call
  float zoneReleaseDelay = 0.5f;                        // seconds; delay before the zone shrinks
  core::WorkerSettings* spawnWorker = nullptr;          // loop of the order pass
  npc::UnitReleaseSettings* releaseSettings = nullptr;  // release rule of finished prisoners
  float releaseDelay = 0;              // seconds; wait inside each order pass after the release
  float extraRejectTimeDelay = 30;     // seconds; extra wait before the next call per reject
  core::MinMaxValue spawnDelay;        // random wait before a call
  float minDistanceBetweenSpawns = 0;  // metres; least distance of a new search centre from the last five
  core::PedestrianSpeed* pedestrianSpeed = nullptr;  // walking and running speed ranges of prisoners
  int orderGoldReward = 1;                           // gold of every order
  int orderMinPrice = 20;                            // least price before the mastery multiplier
  int orderMaxPrice = 150;                           // greatest price before the mastery multiplier
  float orderStartTime = 5;                          // seconds; base time of every order
  std::vector<core::OrderBonus> orderBonuses;        // time bonus steps, highest threshold first
  std::vector<core::OrderDistance> orderDistances;   // weighted distance ranges of the destination
  float zoneShrinkDuration = 0.5f;                   // seconds; duration of the zone's shrink
  float brokenVehicleHealthPercent = 0.2f;           // 0 to 1
  void Fields(engine::Archive& a) override;
};
class PrisonersManagerData : public engine::Asset {
 public:
  HunterSettings* settings = nullptr;
  void Fields(engine::Archive& a) override;
};

// Not built yet: recipes and the stages of baking.
class KitchenSettings : public engine::Asset {
 public:
  core::WorkerSettings* waitingWorker = nullptr;
  core::WorkerSettings* cookingWorker = nullptr;
  core::WorkerSettings* orderWorker = nullptr;
  core::WorkerSettings* leaveWorker = nullptr;
  void Fields(engine::Archive& a) override;
};
class KitchenManagerData : public engine::Asset {
 public:
  KitchenSettings* settings = nullptr;
  void Fields(engine::Archive& a) override;
};

}  // namespace minigames
