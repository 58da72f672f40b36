#pragma once
// Steps about cars that appear for them. They count as started once every car is there.

#include "game/story/missions/abstract_mission.h"
#include "game/story/missions/places/mission_item_pools.h"

namespace npc {
class MissionVehicle;
}

namespace story {

class MissionExplodeVehicleData : public AbstractMissionData {
 public:
  std::vector<VehicleSpawnSettings> vehicles;
  void Fields(engine::Archive& a) override;
  void Check(const Report& report) const override;
};

// Destroy them all. A hit on one calls the guards near it.
class MissionExplodeVehicle : public AbstractMission<MissionExplodeVehicleData> {
  std::string GetTitle() const override {
    return GetTitleWithCounter(_explodedCount, Data().vehicles.size());
  }
  void StartMission() override;
  void CleanUp() override;
  static engine::Task<> Load(engine::Ref<MissionExplodeVehicle> self);
  void OnDamaged(npc::MissionVehicle& vehicle);
  void OnDead(npc::MissionVehicle& vehicle);

  int _explodedCount = 0;
};

class MissionStealVehicleData : public AbstractMissionData {
 public:
  std::vector<VehicleStealSettings> vehicles;
  map::MarkerSettings vehicleMarkers, destinationMarkers;
  void Fields(engine::Archive& a) override;
  void Check(const Report& report) const override;
};

// Bring each to its parking place and get out. Taking one calls the police; losing one, to fire or to water, fails the
// mission.
class MissionStealVehicle : public AbstractMission<MissionStealVehicleData> {
  static constexpr const char* Vehicle = "vehicle";  // the tag of the cars' targets
  static constexpr int kStars = 2;                   // for each car

  struct Loot {
    std::shared_ptr<npc::MissionVehicle> vehicle;
    engine::Ref<engine::Node> car, parkingPlace;
  };

  std::string GetTitle() const override;
  void StartMission() override { FailIfLost(Load(this)); }
  void CleanUp() override;
  static engine::Task<> Load(engine::Ref<MissionStealVehicle> self);
  void Add(const Loot& loot);
  void OnEnter(const Loot& loot);
  void OnExit(const Loot& loot);
  void CheckParking();
  void FailIfSunk();
  void LookOutForPolice();
  void ShowWay();
  void PutBack();

  std::vector<Loot> _parking;
  engine::Ref<MissionItemPools::Particle> _checkpoint;
  int _parkedCount = 0;
  bool _isDriven = false;                  // one of them, by the player
  engine::Ref<engine::Node> _destination;  // of that one
  bool _isChased = false;                  // in it, by the police
};

}  // namespace story
