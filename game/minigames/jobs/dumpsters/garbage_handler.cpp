/*
 * Keeps garbage lying round enabled dumpsters and counts what is recycled against a quota for each
 * cycle. Enabling a dumpster finds or adds its stored record, opens a new cycle if the interval
 * has run out, and starts a coroutine that adds pieces to _spawned; disabling stops it. A second
 * coroutine takes away pieces far from the player. A collection reads the dumpster's trigger box,
 * removes what lies there and adds the number to the record, leaving it in _recycledCount for the
 * later recycled event. Init has to run before the first spawn, since the wait is 0 until then.
 */
#include "game/minigames/jobs/dumpsters/garbage_handler.h"

#include "engine/engine.h"
#include "engine/physics/collider.h"
#include "game/core/time/coroutine_handler.h"
#include "game/core/time/date_time.h"
#include "game/core/time/deadline.h"
#include "game/minigames/jobs/dumpsters/dumpsters_settings.h"
#include "game/state/events/event_machine.h"

namespace minigames {

using core::DateTime;
using engine::Node;
using engine::Ref;
using engine::Vec3;

GarbageHandler::GarbageHandler(DumpstersWorld world, Links links, const GarbageConfig& config,
                               core::LayerSet garbageLayers)
    : _world(world),
      _links(links),
      _config(config),
      _garbageLayers(garbageLayers),
      _spawner(config, links.pathHandler) {}

void GarbageHandler::Init() { _spawnWait = _world.rules.garbageUpdateCooldown; }

void GarbageHandler::AddListeners() {
  DumpstersHandler& dumpsters = _links.dumpstersHandler;
  _listening.Add(dumpsters.OnDumpsterEnabled, this, &GarbageHandler::OnDumpsterEnabled);
  _listening.Add(dumpsters.OnDumpsterDisabled, this, &GarbageHandler::OnDumpsterDisabled);
  _listening.Add(dumpsters.OnGarbageCollected, this, &GarbageHandler::OnGarbageCollected);
  _listening.Add(dumpsters.OnGarbageRecycled, this, &GarbageHandler::InvokeGarbageRecycled);
}

void GarbageHandler::Dispose() {
  for (auto& [id, job] : std::exchange(_spawnJobs, {})) _world.routines.StopCoroutine(job);
  _world.routines.StopCoroutine(_checkJob);
  _spawned.clear();
  _spawner.Dispose();
}

Garbage* GarbageHandler::TryGetNearestGarbage() const {
  auto distance = [&](const Ref<Garbage>& garbage) {
    return _world.DistanceToPlayer(garbage->GetTransform().Position());
  };
  // The empty case is split off because min_element would return the end, which must not be
  // dereferenced.
  return _spawned.empty() ? nullptr : std::ranges::min_element(_spawned, {}, distance)->Get();
}

// --- cycles ---

DumpsterData* GarbageHandler::FindData(int id) const {
  std::vector<DumpsterData>& all = _links.storage.GetData().dumpstersData;
  auto found = std::ranges::find(all, id, &DumpsterData::id);
  // Points into the stored vector, so adding a record may invalidate it.
  return found == all.end() ? nullptr : &*found;
}

DumpsterData& GarbageHandler::AddNewDumpsterData(int id) {
  return _links.storage.GetData().dumpstersData.emplace_back(DumpsterData{.id = id});
}

void GarbageHandler::OnDumpsterEnabled(Dumpster& dumpster, Vec3 position) {
  DumpsterData* known = FindData(dumpster.Id);
  DumpsterData& data = known ? *known : AddNewDumpsterData(dumpster.Id);
  const int64_t now = DateTime::Now().ticks;
  if (core::MendDeadline(data.lastResetDate, now)) _links.storage.RequestFlush();
  // With an interval of 60 minutes, a cycle begun at 11:00 is over at 12:00 exactly, while one
  // begun at 11:01 keeps its count.
  if (data.lastResetDate <= now - _world.rules.garbageCollectionIntervalInMinutes * core::TimeSpan::kMinute) {
    data.countGarbageRecycled = 0;
    data.lastResetDate = now;
    dumpster.Reset();
    _links.storage.Flush();
  }
  // Once the quota is met, no job starts until a later enabling finds the interval over.
  if (data.countGarbageRecycled < _world.rules.garbageSpawnCount)
    _spawnJobs[dumpster.Id] = _world.routines.StartCoroutine(SpawnAround(dumpster, position));
}

void GarbageHandler::OnDumpsterDisabled(int id) {
  // Extracting an unknown id gives an empty handle, so a dumpster that never got a job passes
  // through here without effect.
  if (auto job = _spawnJobs.extract(id)) _world.routines.StopCoroutine(job.mapped());
}

// --- coming and going ---

engine::Routine GarbageHandler::SpawnAround(Ref<Dumpster> dumpster, Vec3 position) {
  // Both counts are read again on each pass: with a quota of 5 and 2 recycled, the loop ends at 3
  // spawned, and sooner if more is recycled meanwhile.
  while (dumpster->SpawnedGarbageCount < _world.rules.garbageSpawnCount - dumpster->CountGarbageRecycled) {
    // A failed try is not counted, but it costs a full wait as well.
    if (Garbage* garbage = _spawner.TrySpawn(position, GetSpawnRadius(position))) {
      _spawned.emplace_back(*garbage);
      dumpster->AddSpawnedGarbage();
    }
    co_yield engine::Wait::Seconds(_spawnWait);
  }
}

float GarbageHandler::GetSpawnRadius(Vec3 position) const {
  // Measured anew for each try, so the radius can change during one job. A player exactly at the
  // near distance counts as near.
  bool isFar = _world.DistanceToPlayer(position) > _config.PlayerNearDistance;
  return isFar ? _config.MaxSpawnRadius : _config.MinSpawnRadius;
}

void GarbageHandler::StartCheckingDistance() {
  // Ending the former loop first keeps a second call from leaving two running.
  _world.routines.StopCoroutine(_checkJob);
  _checkJob = _world.routines.StartCoroutine(CheckDistance(_world.rules.dumpsterCheckDistanceInterval));
}

engine::Routine GarbageHandler::CheckDistance(float period) {
  while (true) {
    // The predicate runs once for each piece, so it can release as it decides. A piece exactly at
    // the culling distance goes too.
    std::erase_if(_spawned, [&](const Ref<Garbage>& garbage) {
      float distance = _world.DistanceToPlayer(garbage->GetTransform().Position());
      if (distance < _world.rules.dumpsterCullingDistance) return false;
      _spawner.Release(*garbage);
      return true;
    });
    co_yield engine::Wait::Seconds(period);
  }
}

// --- recycling ---

void GarbageHandler::OnGarbageCollected(Dumpster& dumpster) {
  std::vector<Node*> objects = FindInside(dumpster);
  // Set before the record is looked up, so the recycled event has its number even when there is no
  // record.
  _recycledCount = int(objects.size());
  TurnOffCollectedGarbage(objects);

  DumpsterData* data = FindData(dumpster.Id);
  if (!data) return;
  data->countGarbageRecycled += _recycledCount;
  // Takes the cycle's total, not this haul: 2 from before and 3 now give 5.
  dumpster.SetRecycledGarbage(data->countGarbageRecycled);
  // The wait for the next cycle counts from the last piece.
  if (data->countGarbageRecycled >= _world.rules.garbageSpawnCount)
    data->lastResetDate = DateTime::Now().ticks;
}

std::vector<Node*> GarbageHandler::FindInside(const Dumpster& dumpster) const {
  constexpr size_t kMostColliders = 32;
  const engine::BoxCollider& box = dumpster.TriggerCollider();
  const Node& place = dumpster.Transform();
  engine::Found hits[kMostColliders];
  // The query wants half extents, hence the division by 2.
  int count = engine::ThePhysics().OverlapBox(place.ToWorld(box.Center()), box.Size() / 2, place.Rotation(),
                                              _garbageLayers.mask, hits);
  std::vector<Node*> objects;
  for (const engine::Found& hit : std::span(hits, size_t(count))) {
    // A node with several colliders can be hit more than once, but must count as one piece.
    if (hit.node && DumpsterTriggerObserver::IsGarbage(*hit.node) && !std::ranges::count(objects, hit.node))
      objects.push_back(hit.node);
  }
  return objects;
}

void GarbageHandler::TurnOffCollectedGarbage(const std::vector<Node*>& objects) {
  for (Node* object : objects) {
    auto own =
        std::ranges::find(_spawned, object, [](const Ref<Garbage>& one) { return &one->GetTransform(); });
    if (own == _spawned.end()) {
      object->SetActive(false);  // it is somebody else's
    } else {
      // Release comes before erase, which destroys the entry and invalidates the iterator.
      _spawner.Release(**own);
      _spawned.erase(own);
    }
  }
}

void GarbageHandler::InvokeGarbageRecycled(Node& bonusSpawnPoint) {
  OnGarbageRecycled(_recycledCount, bonusSpawnPoint);
  _links.eventMachine.FireGarbageRecycled(_recycledCount);
}

}  // namespace minigames
