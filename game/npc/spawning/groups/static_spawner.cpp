#include "game/npc/spawning/groups/static_spawner.h"

#include "engine/scene/node.h"
#include "game/core/catalogues/catalogues.h"
#include "game/core/time/worker_settings.h"
#include "game/npc/roles/static_roles.h"
#include "game/npc/spawning/spawn_settings.h"
#include "game/npc/units/car_unit.h"
#include "game/npc/units/human_bot_unit.h"
#include "game/scene/markers/world_id_binder.h"

namespace npc {

using engine::Node;
using engine::Routine;
using engine::Vec3;

template <class Unit, class Role>
StaticSpawner<Unit, Role>::StaticSpawner(SpawnerSetup<Unit> setup, StaticSpawnerBindings bindings)
    : _setup(std::move(setup)),
      _bindings(std::move(bindings)),
      _observeWorker(&_setup.coroutines, _setup.settings.observeWorker) {}

template <class Unit, class Role>
StaticSpawner<Unit, Role>::~StaticSpawner() = default;

template <class Unit, class Role>
void StaticSpawner<Unit, Role>::Init(SpawnerSignals signals, SpawnConditions conditions) {
  _signals.emplace(std::move(signals));
  _setup.conditions = std::move(conditions);
  for (const engine::Ref<Node>& container : _bindings.containers) {
    for (IGroup* group : container->GetBelow<IGroup>()) AddObserver(*group);
  }
  _signals->featureUnlocked.Add(this, &StaticSpawner::OnFeatureUnlocked);

  _observeWorker.SetStartedCallback([this] { return FillAtStart(); });
  _observeWorker.SetPreProcessCallback([this] {
    if (const Node* player = _signals->movingTransform()) _lastPosition = player->Position();
    return Routine();
  });
  _observeWorker.SetProcessCallback([this] {
    if (const Node* player = _signals->movingTransform()) {
      Vec3 current = player->Position(), future = PredictFrom(current);
      if (IsCrowded()) ForEachObserver([&](auto& observer) { observer.ThinOut(current, future); });
      ForEachObserver([&](auto& observer) { observer.Update(current, future); });
    }
    return Routine();
  });
}

template <class Unit, class Role>
void StaticSpawner<Unit, Role>::AddObserver(IGroup& group) {
  _observers.push_back(std::make_unique<Observer<Unit, Role>>(group, _setup));
  _observers.back()->Init();
}

template <class Unit, class Role>
void StaticSpawner<Unit, Role>::AddListeners() {
  _signals->playerTeleported.Add(this, &StaticSpawner::OnPlayerTeleported);
  _signals->dayPeriodChanged.Add(this, &StaticSpawner::OnDayPeriodChanged);
  _signals->configUpdated.Add(this, &StaticSpawner::RefreshSettings);
}

template <class Unit, class Role>
void StaticSpawner<Unit, Role>::RemoveListeners() {
  _started = false;
  _observeWorker.Stop();
  if (!_signals) return;
  _signals->playerTeleported.Remove(this, &StaticSpawner::OnPlayerTeleported);
  _signals->dayPeriodChanged.Remove(this, &StaticSpawner::OnDayPeriodChanged);
  _signals->configUpdated.Remove(this, &StaticSpawner::RefreshSettings);
}

template <class Unit, class Role>
void StaticSpawner<Unit, Role>::Starting() {
  if (std::exchange(_started, true)) return;
  ForEachObserver([](auto& observer) { observer.Starting(); });
  OnStartedEvent();
  _observeWorker.Start();
}

template <class Unit, class Role>
void StaticSpawner<Unit, Role>::Dispose() {
  _started = false;
  _observeWorker.Stop();
  ForEachObserver([](auto& observer) { observer.Dispose(); });
  _observers.clear();
}

// One group a frame. Those that are too far off to spawn anything cost no frame, or the far side of a big map would
// keep the player's own street waiting.
template <class Unit, class Role>
Routine StaticSpawner<Unit, Role>::FillAtStart() {
  co_yield engine::Wait::Frame();
  for (size_t i = 0; _started && i < _observers.size(); ++i) {
    const Node* player = _signals->movingTransform();
    if (!player) co_return;
    bool isNear =
        Vec3::Distance(player->Position(), _observers[i]->Position()) <= _setup.settings.maxDistance;
    _observers[i]->OnPlayerTeleported(player->Position());
    if (isNear) co_yield engine::Wait::Frame();
  }
}

template <class Unit, class Role>
bool StaticSpawner<Unit, Role>::IsCrowded() const {
  if (_setup.settings.crowdedFrom <= 0) return false;
  size_t count = 0;
  for (auto& observer : _observers) count += observer->GetSpawnedUnits().size();
  return int(count) >= _setup.settings.crowdedFrom;
}

template <class Unit, class Role>
Vec3 StaticSpawner<Unit, Role>::PredictFrom(Vec3 current) const {
  const core::WorkerSettings* worker = _setup.settings.observeWorker;
  if (!worker || worker->rate <= 0) return current;
  Vec3 velocity = (current - _lastPosition).Flat() / worker->rate;
  return current + velocity * _setup.settings.predictionTime;
}

template <class Unit, class Role>
void StaticSpawner<Unit, Role>::OnPlayerTeleported(Vec3 position) {
  if (_started) ForEachObserver([&](auto& observer) { observer.OnPlayerTeleported(position); });
}

template <class Unit, class Role>
void StaticSpawner<Unit, Role>::OnDayPeriodChanged(core::DayPeriod) {
  const Node* player = _started ? _signals->movingTransform() : nullptr;
  if (!player) return;
  Vec3 current = player->Position(), future = PredictFrom(current);
  ForEachObserver([&](auto& observer) { observer.OnDayPeriodChanged(current, future); });
}

template <class Unit, class Role>
void StaticSpawner<Unit, Role>::OnFeatureUnlocked(core::ProfileLevelingUnlockableFeature feature) {
  ForEachObserver([&](auto& observer) { observer.OnFeatureUnlocked(feature); });
}

template <class Unit, class Role>
void StaticSpawner<Unit, Role>::SpawnAround(Vec3 position, float radius, Vec3 playerPosition) {
  if (!_started) return;
  ForEachObserver([&](auto& observer) {
    if (Vec3::Distance(observer.Position(), position) <= radius) observer.OnPlayerTeleported(playerPosition);
  });
}

template <class Unit, class Role>
std::vector<Unit*> StaticSpawner<Unit, Role>::GetSpawnedUnits(const IGroup& group) const {
  for (auto& observer : _observers) {
    if (observer->Group() == &group) return observer->GetSpawnedUnits();
  }
  return {};
}

template <class Unit, class Role>
void StaticSpawner<Unit, Role>::RefreshSettings() {
  ForEachObserver([](auto& observer) { observer.RefreshSettings(); });
}

template <class Unit, class Role>
void StaticSpawner<Unit, Role>::ReplaceTemplate(core::UnitSettings* old, core::UnitSettings* replacement) {
  ForEachObserver([&](auto& observer) { observer.ReplaceTemplate(old, replacement); });
}

template <class Unit, class Role>
void StaticSpawner<Unit, Role>::ReplaceTemplateWithRespawn(core::UnitSettings* old,
                                                           core::UnitSettings* replacement) {
  ForEachObserver([&](auto& observer) { observer.ReplaceTemplateWithRespawn(old, replacement); });
}

template <class Unit, class Role>
Node* StaticSpawner<Unit, Role>::ActivateGroup(const core::WorldId& groupId) {
  for (const engine::Ref<Node>& container : _bindings.containers) {
    for (scene::WorldIdBinder* binder : container->GetBelow<scene::WorldIdBinder>(true)) {
      if (!binder->worldId || binder->worldId->id != groupId.id) continue;
      Node& node = binder->GetNode();
      if (!binder->IsActive()) {
        node.SetActive(true);
        AddObserver(node.Require<IGroup>());
      }
      return &node;
    }
  }
  return nullptr;
}

template class StaticSpawner<CarUnit, StaticVehicle>;
template class StaticSpawner<HumanBotUnit, StaticPedestrian>;
template class StaticSpawner<HumanBotUnit, StaticGangster>;

}  // namespace npc
