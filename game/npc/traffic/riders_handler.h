#pragma once
// Keeps the roads round the player busy. It starts cars with drivers on paths that lead past him, and lets go of those
// that have long been out of sight. RiderRoutes leads them on, TrafficRules makes them get along with each other. A
// driver who loses his car runs away on foot.

#include <optional>

#include "game/core/time/worker.h"
#include "game/npc/roles/rider_roles.h"
#include "game/npc/spawning/frame_spawn_queue.h"
#include "game/npc/spawning/releaser.h"
#include "game/npc/traffic/path_handler.h"
#include "game/npc/traffic/spawn_pace.h"
#include "game/scene/objects/updatable.h"

namespace player {
class PlayerHandler;
}
namespace world {
class Streets;
}

namespace npc {

class HumanBotUnit;
class PedestriansHandler;
class RiderRoutes;
class RidersManagerData;
class TrafficRules;

class RidersHandler : public engine::Tracked, public scene::IUpdatable {
 public:
  RidersHandler(core::ICoroutineHandler& coroutines, const RidersManagerData& data, FrameSpawnBudget& budget);
  ~RidersHandler() override;
  void Init(player::PlayerHandler& player, PathHandler& paths, PedestriansHandler& pedestrians,
            UnitManager<CarUnit>& cars, UnitManager<HumanActorUnit>& actors,
            UnitManager<HumanBotUnit>& people, const world::Streets& streets);
  void Starting() { _spawnWorker.Start(); }
  void UpdateFrame() override;

  void ReleaseRider(StreetRider& rider);
  // Takes all traffic off the roads; none comes for as long as the answer is kept.
  [[nodiscard]] std::shared_ptr<void> CloseRoads();

  const RoleList<StreetRider>& Riders() const { return _riders; }
  const core::SpawnSettings& SpawnSettings() const;
  int TotalSpawnCount() const { return SpawnPace::Limit(SpawnSettings()); }

 private:
  using Path = PathHandler::Path;

  bool IsFull(int coming = 0) const {
    return _closures.use_count() > 1 || DrivingCount() + coming >= TotalSpawnCount();
  }
  int DrivingCount() const;  // wrecks and cars that were left don't count
  void ReleaseStranded();
  void ReleaseSurplusWrecks();
  engine::Routine Spawner();
  void Spawn(bool isDriver, float speed);
  std::optional<engine::Vec3> FindStart(const engine::Node& camera, bool isDriver, float speed) const;
  engine::Task<> ProcessSpawnRequest(Path road);
  bool IsInTheWayOfTraffic(engine::Vec3 position) const;
  bool IsSomebodyAt(engine::Vec3 position) const;
  engine::Task<> SpawnRider(Path lane);
  bool Seat(CarUnit& car, HumanActorUnit& actor, Path lane);
  void UnsubscribeRider(StreetRider& rider);

  void OnReachedDestination(StreetRider& rider);
  void OnLeftCar(StreetRider& rider);
  engine::Task<> RunAwayFrom(engine::Ref<CarUnit> car, core::UnitSettings* driver);

  core::ICoroutineHandler& _coroutines;
  const RidersManagerData& _data;
  const RidersSettings& _settings;
  player::PlayerHandler* _player = nullptr;
  PathHandler* _paths = nullptr;
  PedestriansHandler* _pedestrians = nullptr;
  UnitManager<CarUnit>* _cars = nullptr;
  UnitManager<HumanActorUnit>* _actors = nullptr;
  UnitManager<HumanBotUnit>* _people = nullptr;

  RoleList<StreetRider> _riders, _driving;  // the second: a copy for the time of a frame
  FrameSpawnQueue<Path> _spawnQueue;
  core::Worker _spawnWorker;
  Releaser<StreetRider> _releaser;
  std::optional<ReleaseObserver<CarUnit, StreetRider>> _externalReleaseObserver;
  SpawnPace _pace;
  const std::shared_ptr<void> _closures = std::make_shared<char>();  // shared with who has closed the roads
  std::unique_ptr<TrafficRules> _rules;
  std::unique_ptr<RiderRoutes> _routes;
};

}  // namespace npc
