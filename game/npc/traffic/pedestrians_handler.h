#pragma once
// Keeps the pavements round the player busy. Now and then it lets go of those who have long been out of sight, and
// starts new walkers on paths that lead to where the player is heading.

#include <optional>

#include "game/core/time/worker.h"
#include "game/npc/roles/simple_roles.h"
#include "game/npc/spawning/frame_spawn_queue.h"
#include "game/npc/spawning/releaser.h"
#include "game/npc/traffic/spawn_pace.h"

namespace player {
class PlayerHandler;
}

namespace npc {

class PathHandler;
class PedestriansManagerData;
class PedestrianStunHandler;

class PedestriansHandler : public engine::Tracked {
 public:
  PedestriansHandler(core::ICoroutineHandler& coroutines, const PedestriansManagerData& data,
                     FrameSpawnBudget& budget);
  void Init(player::PlayerHandler& player, PathHandler& paths, UnitManager<HumanBotUnit>& manager,
            PedestrianStunHandler& stun);
  void Starting() { _spawnWorker.Start(); }

  // Somebody who strolls about where he appears; the limit doesn't hold him back. Null when the place is reserved.
  engine::Task<HumanBotUnit*> SpawnWandererAsync(core::UnitSettings* settings, engine::Vec3 position,
                                                 engine::Quat rotation);
  // Up to so many of them, where the player doesn't look if that can be.
  void SpawnNearPlayer(int count);
  void ReleasePedestrian(Pedestrian& pedestrian) { _manager->Release(pedestrian.GetUnit()); }

  const RoleList<Pedestrian>& Pedestrians() const { return _pedestrians; }
  const core::SpawnSettings& SpawnSettings() const;
  int TotalSpawnCount() const { return SpawnPace::Limit(SpawnSettings()); }

 private:
  using Path = std::vector<engine::Vec3>;

  bool IsFull(int coming = 0) const { return int(_pedestrians.size()) + coming >= TotalSpawnCount(); }
  engine::Routine Spawner();
  void Spawn(engine::Vec3 direction, float speed);
  void OnPathComplete(Path waypoints, engine::Vec3 startPosition);
  engine::Task<> ProcessSpawnRequest(Path waypoints);
  Path Scatter(const Path& waypoints) const;
  engine::Task<HumanBotUnit*> AddPedestrian(core::UnitSettings* settings, engine::Vec3 position,
                                            engine::Quat rotation);
  std::optional<engine::Vec3> FindPositionNear(engine::Vec3 origin, engine::Vec3 cameraForward) const;

  core::ICoroutineHandler& _coroutines;
  const core::CharactersCatalog& _catalog;
  const PedestriansSettings& _settings;
  player::PlayerHandler* _player = nullptr;
  PathHandler* _paths = nullptr;
  UnitManager<HumanBotUnit>* _manager = nullptr;
  PedestrianStunHandler* _stun = nullptr;

  RoleList<Pedestrian> _pedestrians;
  FrameSpawnQueue<Path> _spawnQueue;
  core::Worker _spawnWorker;
  Releaser<Pedestrian> _releaser;
  std::optional<ReleaseObserver<HumanBotUnit, Pedestrian>> _externalReleaseObserver;
  SpawnPace _pace;
  float _pauseUntil = 0;  // game time
};

}  // namespace npc
