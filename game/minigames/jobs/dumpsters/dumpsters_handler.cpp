#include "game/minigames/jobs/dumpsters/dumpsters_handler.h"

#include "game/core/assets/instantiate.h"
#include "game/core/time/coroutine_handler.h"
#include "game/minigames/jobs/dumpsters/dumpsters_settings.h"
#include "game/minigames/jobs/dumpsters/tutorial/dumpster_tutorial_handler.h"
#include "game/player/player_handler.h"
#include "game/scene/objects/pool_handler.h"
#include "game/state/events/event_machine.h"

namespace minigames {

using engine::Node;
using engine::Vec3;

float DumpstersWorld::DistanceToPlayer(Vec3 position) const {
  return Vec3::Distance(player.GetPosition(), position);
}

DumpstersSpawner::Dumpsters DumpstersSpawner::Spawn() const {
  Dumpsters dumpsters;
  for (const std::unique_ptr<Node>& place : _bindings.DumpstersMap->Children()) {
    const auto& point = place->Require<DumpsterSpawnPoint>();
    engine::Pose pose{place->Position() + Vec3::Up() * _config.DumpsterSpawnHeight, place->Rotation()};
    auto& view = core::Instantiate<DumpsterView>(
        scene::ObjectPool::TemplateOf(_config.DumpstersCatalog.Draw().key), {.pose = pose});
    view.Init(point.IsEaster, _garbageLayers);
    dumpsters.emplace_back(std::make_unique<Dumpster>(point.Id, view, _config))->Disable();
  }
  return dumpsters;
}

void DumpstersHandler::Init(const DumpsterTutorialHandler& tutorialHandler,
                            state::EventMachine& eventMachine) {
  _tutorialHandler = &tutorialHandler;
  _eventMachine = &eventMachine;
  _dumpsters = _spawner.Spawn();
}

void DumpstersHandler::AddListeners() {
  for (const auto& dumpster : _dumpsters) {
    _listening.Add(dumpster->OnEnabled, std::ref(OnDumpsterEnabled));
    _listening.Add(dumpster->OnDisabled, std::ref(OnDumpsterDisabled));
    _listening.Add(dumpster->OnGarbagePut, std::ref(OnGarbagePut));
    _listening.Add(dumpster->OnGarbageCollected, std::ref(OnGarbageCollected));
    _listening.Add(dumpster->OnGarbageRecycled, std::ref(OnGarbageRecycled));
    _listening.Add(dumpster->OnButtonClickedEvent, std::ref(OnButtonClicked));
    _listening.Add(dumpster->OnCloseCompletedEvent, this, &DumpstersHandler::OnCloseCompleted);
    dumpster->AddListeners();
  }
}

void DumpstersHandler::RemoveListeners() {
  _listening.Clear();
  for (const auto& dumpster : _dumpsters) dumpster->RemoveListeners();
}

void DumpstersHandler::StartCheckingDistance() {
  _world.routines.StopCoroutine(_checkJob);
  _checkJob = _world.routines.StartCoroutine(CheckDistance(_world.rules.dumpsterCheckDistanceInterval));
}

void DumpstersHandler::Stop() {
  _world.routines.StopCoroutine(_checkJob);
  for (const auto& dumpster : _dumpsters) dumpster->Disable();
}

void DumpstersHandler::Dispose() {
  _world.routines.StopCoroutine(_checkJob);
  _dumpsters.clear();
}

engine::Routine DumpstersHandler::CheckDistance(float period) {
  while (true) {
    for (const auto& dumpster : _dumpsters) {
      float distance = _world.DistanceToPlayer(dumpster->Position());
      bool teaches = _tutorialHandler->IsActive() && _tutorialHandler->DumpsterId() == dumpster->Id;
      if (distance < _world.rules.dumpsterCullingDistance) dumpster->Enable();
      if (distance > _world.rules.dumpsterCullingDistance && !teaches) dumpster->Disable();
    }
    co_yield engine::Wait::Seconds(period);
  }
}

Dumpster* DumpstersHandler::TryGetNearestDumpster() const {
  Dumpster* nearest = nullptr;
  for (const auto& dumpster : _dumpsters) {
    if (dumpster->IsEaster()) continue;
    if (!nearest ||
        _world.DistanceToPlayer(dumpster->Position()) < _world.DistanceToPlayer(nearest->Position()))
      nearest = dumpster.get();
  }
  return nearest;
}

Vec3 DumpstersHandler::GetDumpsterPosition(int id) const {
  auto found = std::ranges::find(_dumpsters, id, &Dumpster::Id);
  return found == _dumpsters.end() ? Vec3() : (*found)->Position();
}

// Whoever is shut in comes out at the first hidden dumpster.
void DumpstersHandler::OnCloseCompleted(Dumpster& closed) {
  constexpr float kClearance = 0.1f;  // metres
  Vec3 eyes = _world.player.GetPosition();
  if (closed.IsEaster() || !closed.Contains(eyes)) return;
  auto found = std::ranges::find_if(_dumpsters, &Dumpster::IsEaster);
  if (found == _dumpsters.end()) return;
  Dumpster& hidden = **found;
  hidden.Enable();
  float height = eyes.y - _world.player.GetGroundPosition().y + kClearance;
  _eventMachine->FirePlayerFastTravel(hidden.Position() + Vec3::Up() * height, hidden.Transform().Rotation(),
                                      "garbage");
}

}  // namespace minigames
