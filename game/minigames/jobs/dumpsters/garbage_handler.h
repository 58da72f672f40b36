/*
 * Declares the owner of the live garbage and of the coroutines that add and cull it. Its private
 * handlers are driven by the dumpsters' events, which AddListeners connects and RemoveListeners
 * cuts; Dispose stops the coroutines and returns the pieces, but leaves the subscriptions alone.
 */
#pragma once
// Strews garbage round each shown dumpster until its quota is met, takes what is recycled, and keeps the cycles.

#include <map>

#include "game/minigames/jobs/dumpsters/dumpsters_handler.h"
#include "game/minigames/jobs/dumpsters/dumpsters_storage.h"
#include "game/minigames/jobs/dumpsters/garbage_spawner.h"
#include "game/state/storage/storage.h"

namespace minigames {

class GarbageHandler : public engine::Tracked {
 public:
  // Holds references only, so everything named here must outlive the handler.
  struct Links {
    DumpstersHandler& dumpstersHandler;
    const npc::PathHandler& pathHandler;
    state::Storage<DumpstersStorage>& storage;
    state::EventMachine& eventMachine;
  };
  GarbageHandler(DumpstersWorld world, Links links, const GarbageConfig& config,
                 core::LayerSet garbageLayers);
  void Init();
  void AddListeners();
  void RemoveListeners() { _listening.Clear(); }
  void StartCheckingDistance();
  void Dispose();

  engine::Event<int /*pieces, maybe 0*/, engine::Node& /*bonus spawn point*/> OnGarbageRecycled;

  // This is the live list, changed by spawning, culling and recycling, so iterators into it must
  // not be kept across a wait.
  const std::vector<engine::Ref<Garbage>>& Spawned() const { return _spawned; }
  Garbage* TryGetNearestGarbage() const;

 private:
  void OnDumpsterEnabled(Dumpster& dumpster, engine::Vec3 position);
  void OnDumpsterDisabled(int id);
  DumpsterData* FindData(int id) const;
  DumpsterData& AddNewDumpsterData(int id);
  engine::Routine SpawnAround(engine::Ref<Dumpster> dumpster, engine::Vec3 position);
  float GetSpawnRadius(engine::Vec3 position) const;
  engine::Routine CheckDistance(float period);

  void OnGarbageCollected(Dumpster& dumpster);
  std::vector<engine::Node*> FindInside(const Dumpster& dumpster) const;
  void TurnOffCollectedGarbage(const std::vector<engine::Node*>& objects);
  void InvokeGarbageRecycled(engine::Node& bonusSpawnPoint);

  const DumpstersWorld _world;
  const Links _links;
  const GarbageConfig& _config;
  const core::LayerSet _garbageLayers;
  GarbageSpawner _spawner;
  // Pieces that are out now. One that leaves the list singly is also released to the spawner.
  std::vector<engine::Ref<Garbage>> _spawned;
  std::map<int, engine::RoutineHandle> _spawnJobs;  // by the dumpster's id
  engine::RoutineHandle _checkJob;
  float _spawnWait = 0;  // seconds
  // Size of the latest collection, overwritten by the next one.
  int _recycledCount = 0;
  core::Subscriptions _listening;
};

}  // namespace minigames
