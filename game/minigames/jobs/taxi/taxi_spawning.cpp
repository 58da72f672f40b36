// How the taxi's passengers appear, and go again.

#include "engine/base/rng.h"
#include "game/minigames/jobs/job_manager_data.h"
#include "game/minigames/jobs/taxi/taxi_passengers_handler.h"
#include "game/minigames/mini_game_machine.h"
#include "game/minigames/rewards/mini_game_handler.h"
#include "game/npc/spawning/spawn_tasks.h"
#include "game/npc/spawning/spawn_utils.h"
#include "game/npc/traffic/path_handler.h"
#include "game/npc/units/human_bot_unit.h"
#include "game/player/player_handler.h"
#include "game/player/rigs/rig_universal.h"

namespace minigames {

using engine::Routine;
using engine::TheRandom;
using engine::Vec3;
using engine::Wait;
using Self = TaxiPassengersHandler;

// Counts everybody in the list, so a passenger who is riding takes up a place too.
bool Self::IsFull() const { return int(_list.size()) >= _data.spawnSettings->totalSpawnLimit; }

// One pass of the spawn worker. Releasing is done whatever the job is doing; new passengers come
// only during a search.
Routine Self::SpawnPass() {
  const npc::PedestriansSettings& rules = *_data.spawnSettings;
  size_t before = _list.size();
  npc::Releaser<Passenger>(rules.releaseSettings)
      .TryRelease(_list, _world->player.GetCameraTransform(),
                  [this](Passenger& passenger) { ReleasePassenger(passenger); });
  if (_list.size() < before) SuggestPassenger();  // the route may have led to one of them
  co_yield Wait::Seconds(rules.releaseDelay);

  // Asked after the wait, since the search may have ended or the rewards may have opened
  // meanwhile.
  if (!_taxiState->IsSearching() || _world->rewards.IsRewardsScreenOpened()) co_return;
  float now = JobWorld::Now();
  // CreatePassenger sets the next time, so a pass that found no spot does not put off the
  // following one.
  if (now < _nextSpawnTime || IsFull()) co_return;
  Vec3 position = _world->player.GetPosition();
  bool isStanding = Vec3::Distance(position, _lastPosition) < rules.playerDistanceDelta;
  // A standing player gets no more passengers until the holding time is over: with 30 seconds set,
  // a pass at 100 blocks the next until 130. An empty list lifts this.
  if (!_list.empty() && isStanding && now < _lastPositionTime + rules.playerMaxHoldingTime) co_return;

  _lastPosition = position, _lastPositionTime = now;
  for (int count = TheRandom().Range(rules.minSpawnCount, rules.maxSpawnCount + 1); count > 0; --count) {
    co_yield Wait::Seconds(TheRandom().Range(rules.minEachNpcSpawnDelay, rules.MaxEachNpcSpawnDelay()));
    // Each spawn is waited for before the next begins, and SpawnNearCamera asks again whether
    // there is still a search and room.
    co_yield npc::SpawnTasks::Wait(SpawnNearCamera());
  }
}

engine::Task<> Self::SpawnNearCamera() {
  const engine::Node* camera = _world->player.GetCameraTransform();
  if (!camera || !_taxiState->IsSearching() || IsFull()) co_return;
  std::optional<Vec3> point = GetSpawnPosition(*camera);
  if (!point) co_return;
  if (PassengerPtr passenger = co_await CreatePassenger(*point))
    engine::TheRoutines().Start(Greet(passenger), this);
}

std::optional<Vec3> Self::GetSpawnPosition(const engine::Node& camera) const {
  const npc::PedestriansSettings& rules = *_data.spawnSettings;
  float distance = TheRandom().Range(rules.minSpawnDistance, rules.maxSpawnDistance);
  // Both factors narrow the angle: 100 degrees become 100 * 0.8 * 0.8 = 64.
  float range = rules.spawnAngle * DriverFOVMultiplier * DefaultFOVMultiplier;
  npc::SpawnPoint ahead = npc::SpawnUtils::GetSpawnPosition(camera, range, rules.spawnAngle, distance,
                                                            rules.frontSpawnOffset + distance, false);
  std::optional<Vec3> pavement = _world->paths.GetNearestPavementNode(ahead.Position);
  // Tries random shifts around the same pavement node. A shift without ground near it costs one
  // try; a point too close to a recent spawn ends the search for this time.
  for (int attempt = 0; pavement && attempt < MaxDeviationTryings; ++attempt) {
    engine::Vec2 shift = TheRandom().InsideCircle() * rules.maxWaypointDeviation;
    Vec3 point;
    if (!_world->paths.GetNearestPedestrianPosition(*pavement + Vec3(shift.x, 0, shift.y), point,
                                                    MaxErrorDistance)) {
      continue;
    }
    // While nobody waits, an old spot will do: a cab that stands before the last ones would never get a fare.
    if (std::ranges::any_of(_list, IsWaiting) &&
        _lastSpawnPositions.IsNear(point, rules.minDistanceBetweenSpawns))
      break;
    return point;
  }
  return std::nullopt;
}

// Null when he is no longer wanted by the time he is there.
engine::Task<Self::PassengerPtr> Self::CreatePassenger(Vec3 point) {
  const npc::PedestriansSettings& rules = *_data.spawnSettings;
  // Remembered before the wait, so that a request made meanwhile already keeps away from this
  // spot.
  _lastSpawnPositions.Remember(point);
  _nextSpawnTime = JobWorld::Now() + TheRandom().Range(rules.minSpawnDelay, rules.maxSpawnDelay);
  engine::Ref self(this);
  int version = _spawning.Version;
  npc::HumanBotUnit* unit = co_await _world->PoolPerson(_data.charactersCatalog->GetRandomNpc(), point, 0);
  if (!self) co_return nullptr;
  // The version also catches a search that ended and began again during the wait: asked for at 3,
  // it is 4 by now. The person goes back to the pool, as nobody else holds him.
  if (!_taxiState->IsSearching() || version != _spawning.Version || IsFull()) {
    _world->people.Release(unit);
    co_return nullptr;
  }

  scene::PooledItem<Zone>& zone = _pool.Pool(std::string(Zone::kClientTemplate));
  zone.GetItem().ShowAt(point, _settings.waitingZoneRadius);
  auto passenger = std::make_shared<Passenger>(*unit, &zone);
  Enlist(passenger);
  co_return passenger;
}

Routine Self::Greet(PassengerPtr passenger) {
  auto isWanted = [&] {
    return _taxiState->IsSearching() && JobClients::IsThere(*passenger) &&
           passenger->GetState() == State::Waiting;
  };
  co_yield Wait::Frame();
  // Unlike isWanted this does not ask for a search: if it has ended he still waves, and is only
  // left off the map.
  if (!JobClients::IsThere(*passenger) || passenger->GetState() != State::Waiting) co_return;
  passenger->UpdateStartingPosition();
  if (isWanted()) passenger->ShowOnMap();
  passenger->SetWavingIdle();
  passenger->RotateTowards(_world->player.GetCameraTransform());
  co_yield Wait::Seconds(_data.spawnSettings->navigateCustomerDelay);
  // Checked once more, because he may have boarded or died during the delay.
  if (isWanted() && !passenger->IsDead()) _world->machine.TaxiSuggestPassenger(passenger.get());
}

// The first passenger of a shift stands at the door.
bool Self::TryStartAutoOrder() {
  vehicles::IEnterableVehicle* taxi = _taxiState->GetVehicle();
  Vec3 point;
  // False sends OnEnterSearching on to suggest somebody who already waits.
  if (_isFirstOrderCreated || !taxi || IsFull() ||
      !_world->paths.GetNearestPedestrianPosition(taxi->GetExitPosition(), point, MaxErrorDistance)) {
    return false;
  }
  // A request still under way is not doubled, yet counts as started.
  if (!_spawning.RequestPending) npc::SpawnTasks::Observe(SpawnAutoOrder(point));
  return true;
}

engine::Task<> Self::SpawnAutoOrder(Vec3 point) {
  PendingRequest pending(*this, _spawning);
  PassengerPtr passenger = co_await CreatePassenger(point);
  // Null may also mean that the handler is gone, so no member may be touched before this check.
  if (!passenger) co_return;
  if (_taxiState->IsPlayerInVehicle()) {
    Vec3 taxi = _world->PlayerPosition();
    // The zone is centred on the taxi and keeps the height of the pavement point.
    passenger->GetZone()->GetTransform().SetPosition({taxi.x, point.y, taxi.z});
    _isFirstOrderCreated = true;
  } else {
    // The player got out during the wait, so the passenger is taken back. The flag stays false,
    // and a later search may try again.
    std::erase(_list, passenger);
    ReleasePassenger(*passenger);
  }
}

void Self::ReleasePassenger(Passenger& passenger) {
  // Has to come before the zone is released, because getting out still uses it.
  if (passenger.GetState() == State::Boarding) DoEmergencyExit(passenger);
  if (scene::PooledObject* zone = passenger.GetZone()) zone->Release();
  _clients->Release(passenger);
}

}  // namespace minigames
