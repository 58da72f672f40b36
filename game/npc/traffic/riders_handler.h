#pragma once
// Keeps the roads round the player busy. It starts cars with drivers on paths that lead past him, finds each a new
// destination before it arrives, and lets go of those that have long been out of sight. A driver who loses his car
// runs away on foot.

#include <optional>

#include "game/core/time/worker.h"
#include "game/npc/roles/rider_roles.h"
#include "game/npc/spawning/frame_spawn_queue.h"
#include "game/npc/spawning/releaser.h"
#include "game/npc/traffic/path_handler.h"
#include "game/npc/traffic/rules/draw_aside.h"
#include "game/npc/traffic/rules/kerb_drill.h"
#include "game/npc/traffic/rules/police_lines.h"
#include "game/npc/traffic/rules/right_of_way.h"
#include "game/npc/traffic/rules/road_manners.h"
#include "game/npc/traffic/rules/siren.h"
#include "game/npc/traffic/rules/way_round.h"
#include "game/npc/traffic/spawn_pace.h"
#include "game/scene/objects/updatable.h"

namespace player {
class PlayerHandler;
}
namespace vehicles {
class TrafficCarDriverBrain;
}

namespace npc {

class PedestriansHandler;
class RidersManagerData;

class RidersHandler : public engine::Tracked, public scene::IUpdatable {
 public:
  RidersHandler(core::ICoroutineHandler& coroutines, const RidersManagerData& data, FrameSpawnBudget& budget);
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
  using Brain = vehicles::TrafficCarDriverBrain;

  bool IsFull(int coming = 0) const {
    return _closures.use_count() > 1 || int(_riders.size()) + coming >= TotalSpawnCount();
  }
  void ReleaseStranded();
  void UpdateRules(float deltaTime);
  std::vector<Siren> FindSirens() const;
  std::vector<WayRound::Thing> FindThingsInTheWay(std::span<HumanBotUnit* const> onFoot) const;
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
  void FindNextPath(Brain& brain);
  void SendBlockedElsewhere();
  void FindOtherWay(Brain& brain);
  bool IsAnotherComing(const Brain& brain, const Path& turn) const;
  std::optional<engine::Vec3> FindDestination(engine::Vec3 origin, engine::Vec3 direction) const;
  void OnLeftCar(StreetRider& rider);
  engine::Task<> RunAwayFrom(engine::Ref<CarUnit> car, core::UnitSettings* driver);

  core::ICoroutineHandler& _coroutines;
  const RidersManagerData& _data;
  const RidersSettings& _settings;
  const WaypointSettings _waypointSettings;
  player::PlayerHandler* _player = nullptr;
  PathHandler* _paths = nullptr;
  PedestriansHandler* _pedestrians = nullptr;
  UnitManager<CarUnit>* _cars = nullptr;
  UnitManager<HumanActorUnit>* _actors = nullptr;
  UnitManager<HumanBotUnit>* _people = nullptr;
  const world::Streets* _streets = nullptr;

  RoleList<StreetRider> _riders, _driving;  // the second: a copy for the time of a frame
  FrameSpawnQueue<Path> _spawnQueue;
  core::Worker _spawnWorker;
  Releaser<StreetRider> _releaser;
  std::optional<ReleaseObserver<CarUnit, StreetRider>> _externalReleaseObserver;
  SpawnPace _pace;
  const std::shared_ptr<void> _closures = std::make_shared<char>();  // shared with who has closed the roads
  PoliceLines _policeLines;
  RightOfWay _rightOfWay;
  DrawAside _drawAside;
  RoadManners _manners;
  KerbDrill _kerbDrill;
  WayRound _wayRound;
  float _rulesTimer = 0;
};

}  // namespace npc
