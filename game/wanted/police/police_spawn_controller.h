/*
 * Declares the spawner that the police count gives its orders to, through the IPoliceSpawner
 * overrides. Those orders may take several frames, so the steps that suspend are static and hold
 * the controller by Ref, while the order itself travels along by value. IsOpen tells them whether
 * to go on. The crew methods share the same references and the same disposed flag.
 */
#pragma once
// Brings officers and police vehicles to places where the player does not look, and turns a driver who leaves his
// seat into an officer on foot. Whatever finds no place gives up; the next count asks again.

#include "game/wanted/police/police_resource_controller.h"

namespace state {
class GameMachine;
}

namespace vehicles {
class PoliceBoat;
}

namespace wanted {

class PolicePedestrianController;
class PoliceRiderController;

class PoliceSpawnController : public engine::Tracked, public IPoliceSpawner {
 public:
  PoliceSpawnController(const WantedSettings& settings, const WantedRuntimeState& state,
                        PoliceUnitRegistry& units, PolicePedestrianController& pedestrians,
                        PoliceRiderController& riders, state::GameMachine& gameMachine,
                        const PoliceWorld& world);
  void Dispose();  // spawns that are under way give their units back

  engine::Task<bool> TrySpawnPedestrianAsync(WantedResource resource, CanSpawn canSpawn) override;
  // canSpawn is kept and asked again during the spawn, so whatever it captures must stay valid
  // until onComplete has run.
  bool TrySpawnVehicle(const WantedResource& resource, CanSpawn canSpawn,
                       std::function<void()> onComplete) override;
  bool IsPlayerOnWater() const override;
  bool ShouldSpawnBoats() override;

 private:
  using Path = npc::PathHandler::Path;
  using Self = engine::Ref<PoliceSpawnController>;
  struct CrewExit;
  // Copied into callbacks and coroutines, so that an order outlives the call that made it.
  struct VehicleOrder {
    WantedResource resource;
    CanSpawn canSpawn;
    std::function<void()> onComplete;
  };

  // Static, because the Ref may be empty by the time it is asked.
  static bool IsOpen(const Self& self) { return self && !self->_disposed; }
  // Not const: it renews the cached answer and the time of the next check.
  bool IsPlayerNearWater();
  std::function<bool()> IsPlayerSeen();

  // --- where ---
  float GetSpawnDistance(float least, float most) const;
  float GetSpawnFieldOfView() const;
  engine::Vec3 GetVehicleDestination() const;
  engine::Vec3 DrawVehiclePoint(float distance, float fieldOfView) const;
  std::optional<engine::Vec3> FindOfficerPlace() const;
  bool IsInPlayerView(engine::Vec3 point) const;
  bool IsRoadNodeFree(engine::Vec3 point) const;
  Path CalculateBoatPath() const;

  // --- vehicles ---
  bool TrySpawnBoat(core::UnitSettings* boat, const VehicleOrder& order);
  bool TryCalculateVehiclePath(const VehicleOrder& order);
  bool TrySpawnFromNearestRoad(VehicleOrder order);
  // Static with parameters by value: a coroutine keeps these in its own frame, whereas a plain
  // this or a reference to the caller's route could dangle after the first suspension.
  static engine::Task<> SpawnVehicleAsync(Self self, core::UnitSettings* vehicle, Path route,
                                          VehicleOrder order);
  static engine::Task<> CreateVehicleAsync(Self self, core::UnitSettings* vehicle, Path route,
                                           VehicleOrder order);

  // --- crews (police_crews.cpp) ---
  void OnRiderLeftCar(const Rider& rider);
  static engine::Task<> OnRiderLeftCarAsync(Self self, Rider rider);
  std::optional<CrewExit> FindExit(npc::CarUnit& vehicle, engine::Vec3 seat) const;
  std::optional<CrewExit> FindExitFromBoat(npc::CarUnit& vehicle, engine::Vec3 seat) const;
  void BlameFor(const Rider& rider) const;
  void AddCrew(const Rider& rider, npc::HumanBotUnit& unit, const CrewExit& exit);
  static engine::Task<> ReturnToWheelAsync(Self self, Rider rider, engine::Ref<npc::HumanBotUnit> officer,
                                           engine::Ref<vehicles::PoliceBoat> boat);

  // These are references, so the objects behind them must outlive the controller.
  const WantedSettings& _settings;
  const WantedRuntimeState& _runtimeState;
  PoliceUnitRegistry& _unitRegistry;
  PolicePedestrianController& _pedestrianController;
  PoliceRiderController& _riderController;
  state::GameMachine& _gameMachine;
  const PoliceWorld& _world;
  bool _disposed = false, _isRoadNodeSpawnPending = false, _isPlayerNearWater = false;
  // Starts at 0, so the first check is due at once.
  float _nextWaterCheckTime = 0;  // game time
};

}  // namespace wanted
