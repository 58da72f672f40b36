#pragma once
// Keeps units on their fixed spots around the player: parked cars, sellers, people who stand about, gangs. It has an
// observer for each group below its containers and tells them, every now and then, where the player is and will be.

#include <memory>
#include <vector>

#include "game/core/time/worker.h"
#include "game/npc/spawning/groups/observer.h"

namespace npc {

struct StaticSpawnerBindings {
  std::vector<engine::Ref<engine::Node>> containers;
};

// What a spawner listens to.
struct SpawnerSignals {
  std::function<engine::Node*()> movingTransform;  // the player, or what he drives
  engine::Event<engine::Vec3>& playerTeleported;
  engine::Event<core::DayPeriod>& dayPeriodChanged;
  engine::Event<core::ProfileLevelingUnlockableFeature>& featureUnlocked;
  engine::Event<>& configUpdated;
};

template <class Unit, class Role>
class StaticSpawner : public engine::Tracked {
 public:
  StaticSpawner(SpawnerSetup<Unit> setup, StaticSpawnerBindings bindings);
  ~StaticSpawner();
  void Init(SpawnerSignals signals, SpawnConditions conditions);
  void AddListeners();
  void Starting();
  void RemoveListeners();
  void Dispose();

  engine::Event<> OnStartedEvent;

  std::vector<Unit*> GetSpawnedUnits(const IGroup& group) const;
  void RefreshSettings();
  void ReplaceTemplate(core::UnitSettings* old, core::UnitSettings* replacement);
  void ReplaceTemplateWithRespawn(core::UnitSettings* old, core::UnitSettings* replacement);
  // Switches on the group whose WorldIdBinder has this id. Its node, or null when there is none.
  engine::Node* ActivateGroup(const core::WorldId& groupId);
  // Fills the groups near a place at once, however near the player is.
  void SpawnAround(engine::Vec3 position, float radius, engine::Vec3 playerPosition);

 private:
  void AddObserver(IGroup& group);
  engine::Routine FillAtStart();
  bool IsCrowded() const;
  engine::Vec3 PredictFrom(engine::Vec3 current) const;
  void OnPlayerTeleported(engine::Vec3 position);
  void OnDayPeriodChanged(core::DayPeriod);
  void OnFeatureUnlocked(core::ProfileLevelingUnlockableFeature feature);
  // By index: a spawn's listeners may switch on another group.
  template <class Work>
  void ForEachObserver(Work work) {
    for (size_t i = 0; i < _observers.size(); ++i) work(*_observers[i]);
  }

  SpawnerSetup<Unit> _setup;
  const StaticSpawnerBindings _bindings;
  std::optional<SpawnerSignals> _signals;
  std::vector<std::unique_ptr<Observer<Unit, Role>>> _observers;
  core::Worker _observeWorker;
  engine::Vec3 _lastPosition;
  bool _started = false;
};

}  // namespace npc
