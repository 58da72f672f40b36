#pragma once
// All dumpsters of the city: it shows those near the player and passes on what happens at any of them.

#include <memory>
#include <vector>

#include "game/core/base/forward.h"
#include "game/minigames/jobs/dumpsters/dumpster.h"

namespace player {
class PlayerHandler;
}

namespace minigames {

class DumpsterTutorialHandler;
struct DumpstersRemoteConfig;

struct DumpsterBindings {
  engine::Ref<engine::Node> DumpstersMap;  // each child has a DumpsterSpawnPoint
};

// What all handlers of the dumpsters work with.
struct DumpstersWorld {
  const DumpstersRemoteConfig& rules;
  core::ICoroutineHandler& routines;
  player::PlayerHandler& player;

  float DistanceToPlayer(engine::Vec3 position) const;
};

class DumpstersSpawner {
 public:
  using Dumpsters = std::vector<std::unique_ptr<Dumpster>>;
  DumpstersSpawner(DumpsterBindings bindings, const DumpstersConfig& config, core::LayerSet garbageLayers)
      : _bindings(bindings), _config(config), _garbageLayers(garbageLayers) {}
  Dumpsters Spawn() const;  // all of them disabled

 private:
  const DumpsterBindings _bindings;
  const DumpstersConfig& _config;
  const core::LayerSet _garbageLayers;
};

class DumpstersHandler : public engine::Tracked {
 public:
  DumpstersHandler(DumpstersWorld world, DumpstersSpawner spawner)
      : _world(world), _spawner(std::move(spawner)) {}
  void Init(const DumpsterTutorialHandler& tutorialHandler, state::EventMachine& eventMachine);
  void AddListeners();
  void RemoveListeners();
  void StartCheckingDistance();
  void Stop();  // hides them all
  void Dispose();

  engine::Event<Dumpster&, engine::Vec3> OnDumpsterEnabled;
  engine::Event<int> OnDumpsterDisabled;
  engine::Event<> OnGarbagePut, OnButtonClicked;
  engine::Event<Dumpster&> OnGarbageCollected;
  engine::Event<engine::Node& /*bonus spawn point*/> OnGarbageRecycled;

  const DumpstersSpawner::Dumpsters& Dumpsters() const { return _dumpsters; }
  Dumpster* TryGetNearestDumpster() const;         // never a hidden one
  engine::Vec3 GetDumpsterPosition(int id) const;  // 0 when there is none

 private:
  engine::Routine CheckDistance(float period);
  void OnCloseCompleted(Dumpster& closed);

  const DumpstersWorld _world;
  const DumpstersSpawner _spawner;
  const DumpsterTutorialHandler* _tutorialHandler = nullptr;
  state::EventMachine* _eventMachine = nullptr;
  DumpstersSpawner::Dumpsters _dumpsters;
  engine::RoutineHandle _checkJob;
  core::Subscriptions _listening;
};

}  // namespace minigames
