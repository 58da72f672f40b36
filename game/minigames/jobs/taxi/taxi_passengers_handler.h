#pragma once
// The taxi's passengers. They appear on the pavement ahead and wave (taxi_spawning.cpp), hop in when the taxi is near,
// name their goal, and get out there.

#include "game/minigames/jobs/taxi/taxi_target_handler.h"
#include "game/minigames/jobs/transport_job_handler.h"
#include "game/minigames/orders/zone.h"

namespace minigames {

class TaxiPassengersHandler final : public TransportJobHandler<npc::TaxiPassenger> {
 public:
  static constexpr float DriverFOVMultiplier = 0.8f,
                         DefaultFOVMultiplier = 0.8f;  // narrow the angle of spawns
  static constexpr float MaxErrorDistance = 5;         // metres within which ground to stand on is looked for
  static constexpr int MaxDeviationTryings = 5;
  static constexpr float ExitPositionOffset = 1;  // metres further from the car than its driver gets out
  using Passenger = npc::TaxiPassenger;
  using PassengerPtr = ClientPtr;

  TaxiPassengersHandler(core::ICoroutineHandler& coroutines, const TaxiPassengersManagerData& data);
  void Init(const JobWorld& world);
  void AddListeners();
  void RemoveListeners();

  const npc::RoleList<Passenger>& Passengers() const { return _list; }

 private:
  // --- the job ---
  void OnExitTaxiState();
  void OnEnterSearching();
  void OnExitSearching();
  void SuggestPassenger();
  void Think();
  void TurnToTaxi();
  void AwaitTaxi(Passenger& passenger);
  void Ride(Passenger& passenger, float remaining);

  // --- in and out ---
  engine::Task<> OnEnterCarAsync(PassengerPtr passenger, Seat seat) override;
  OrderPtr CreateOrder(engine::Vec3 from) const;
  void OnExitCar(Passenger& passenger) override;
  void Pay(const PassengerPtr& passenger, engine::Vec3 where);
  void DoEmergencyExit(Passenger& passenger);
  void OnDead(Passenger& passenger) override;
  void Dismiss(Passenger& passenger, bool isHappy);

  // --- appearing ---
  engine::Routine SpawnPass();
  engine::Task<> SpawnNearCamera();
  std::optional<engine::Vec3> GetSpawnPosition(const engine::Node& camera) const;
  engine::Task<PassengerPtr> CreatePassenger(engine::Vec3 point);
  engine::Routine Greet(PassengerPtr passenger);
  bool TryStartAutoOrder();
  engine::Task<> SpawnAutoOrder(engine::Vec3 point);
  void ReleasePassenger(Passenger& passenger);
  static bool IsWaiting(const PassengerPtr& passenger);
  bool IsFull() const;

  static Zone& ZoneOf(const Passenger& passenger) {
    return passenger.GetZone()->GetTransform().Require<Zone>();
  }

  const TaxiPassengersManagerData& _data;
  const TaxiPassengersSettings& _settings;
  std::optional<TaxiTargetHandler> _targetHandler;
  TaxiState* _taxiState = nullptr;
  scene::PoolHandler<Zone> _pool;
  float _nextSpawnTime = 0, _lastPositionTime = 0;
  engine::Vec3 _lastPosition;  // of the camera at the last pass
  bool _isFirstOrderCreated = false;
  core::Worker _autoRotationWorker;
};

}  // namespace minigames
