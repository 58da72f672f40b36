#pragma once
// The rules of the three driving jobs (content/jobs). Metres and seconds.

#include <vector>

#include "engine/content/asset.h"
#include "game/core/base/enums.h"
#include "game/core/base/forward.h"
#include "game/core/base/min_max_value.h"
#include "game/core/catalogues/catalogues.h"

namespace minigames {

// What all three have.
class DrivingJobSettings : public engine::Asset {
 public:
  float brokenVehicleHealthPercent = 0.2f;  // 0 to 1: below it the vehicle must be repaired
  int orderGoldReward = 1;
  int orderMinPrice = 20, orderMaxPrice = 150;      // money, before the level's multiplier
  float orderStartTime = 5;                         // added to the time of every order
  std::vector<core::OrderBonus> orderBonuses;       // the best first
  std::vector<core::OrderDistance> orderDistances;  // how far an order leads
  float zoneReleaseDelay = 1,
        zoneShrinkDuration = 0.5f;  // until a ring begins to shrink away, and how long it takes
  void Fields(engine::Archive& a) override;
  void Check(const std::function<void(std::string)>& report) const override;
};

// Of the jobs whose orders come as calls.
struct CallSettings {
  std::vector<core::WordIDs> callTitles;
  float incomeCallExpireTime = 10;  // life of a call that nobody answers
  float extraRejectTimeDelay = 30;  // more until the next, for each rejected one but the first
  std::string CallTitle() const;    // one of them
  void Fields(engine::Archive& a);
};

// Of the jobs that carry somebody.
class TransportJobSettings : public DrivingJobSettings {
 public:
  core::WorkerSettings* brainsWorker = nullptr;  // looks after the clients
  std::vector<core::OrderDifficulty> orderDifficulties;
  float orderCancelTime = 10;      // he may stay out of the vehicle during an order
  float waitingZoneRadius = 8;     // size of a ring, and of the route's goal
  float boardingDistance = 3;      // from the client to the vehicle's middle
  float boardingTime = 3;          // the client takes to make up his mind
  float stopTime = 0.1f;           // in which the vehicle is stopped at the goal
  float stoppingMoveDistance = 2;  // it stands when it has moved no more since the worker last looked
  float unBoardingTime = 1;        // it must stand before he gets out
  void Fields(engine::Archive& a) override;
  void Check(const std::function<void(std::string)>& report) const override;
};

class TaxiPassengersSettings : public TransportJobSettings {
 public:
  core::WorkerSettings* autoRotationWorker = nullptr;  // turns those who wait towards the taxi
  float autoRotationMaxDistance = 60;
  float followRadius = 10;            // within it the taxi has arrived; nearer ones don't turn
  bool isImmortalPassengers = false;  // the taxi cannot hurt them
  bool canBringDown =
      false;  // they take their boardingTime, and go back to their spot when they were pushed off it
  core::EffectName moneyExplosionEffect = core::EffectName::MoneyExplosion;
  float moneyExplosionHeightOffset = 1;
  void Fields(engine::Archive& a) override;
};

class AmbulancePatientsSettings : public TransportJobSettings, public CallSettings {
 public:
  bool isImmortalPatients = false;  // the ambulance cannot hurt them
  core::EffectName healingEffect = core::EffectName::MoneyExplosion;
  float healingEffectHeightOffset = 1;
  void Fields(engine::Archive& a) override;
};

// Who the clients are, and where and when they appear.
struct JobClientsData {
  core::CharactersCatalog* charactersCatalog = nullptr;
  npc::PedestriansSettings* spawnSettings = nullptr;
};

class TaxiPassengersManagerData : public engine::Asset, public JobClientsData {
 public:
  TaxiPassengersSettings* settings = nullptr;
  void Fields(engine::Archive& a) override;
};

class AmbulancePatientsManagerData : public engine::Asset, public JobClientsData {
 public:
  AmbulancePatientsSettings* settings = nullptr;
  void Fields(engine::Archive& a) override;
};

// One criminal of a hunt, and what he adds to its time and its price.
struct HunterOrderTarget {
  core::UnitSettings* unitTemplate = nullptr;  // "template"
  float killTime = 0;
  core::MinMaxValue killPrice;
  void Fields(engine::Archive& a);
};

struct HunterOrderTargetGroup {
  std::vector<HunterOrderTarget> targets;
  float weight = 1;
  float GetWeight() const { return weight; }
  void Fields(engine::Archive& a);
};

struct HunterOrderDifficulty : core::OrderDifficulty {
  std::vector<HunterOrderTargetGroup> groups;
  void Fields(engine::Archive& a);
};

class HunterSettings : public DrivingJobSettings, public CallSettings {
 public:
  HunterSettings() { zoneReleaseDelay = 0.5f; }
  core::WorkerSettings* spawnWorker = nullptr;    // makes the calls
  core::WorkerSettings* huntingWorker = nullptr;  // reports distance and time during a hunt
  std::vector<HunterOrderDifficulty> orderDifficulties;
  float searchingRadius = 50;
  float playerDetectionRadius = 20;  // within it the criminals notice him
  core::PedestrianSpeed* pedestrianSpeed = nullptr;
  core::MinMaxValue spawnDelay;        // until the next call
  float minDistanceBetweenSpawns = 0;  // of a hunt from the last five
  npc::UnitReleaseSettings* releaseSettings = nullptr;
  float releaseDelay = 0;

  float SpawnRadius() const { return searchingRadius * 0.5f; }
  float SpawnErrorDistance() const { return SpawnRadius() * 0.1f; }
  void Fields(engine::Archive& a) override;
  void Check(const std::function<void(std::string)>& report) const override;
};

class PrisonersManagerData : public engine::Asset {
 public:
  HunterSettings* settings = nullptr;
  void Fields(engine::Archive& a) override;
};

}  // namespace minigames
