/*
 * Spawns boats with a seated skipper, sends them from one random trip to the next and releases
 * them again. Every few seconds UpdateFrame releases what is due and may start one spawn:
 * FindRoute, then a boat and an actor from their pools, then Seat, which adds the rider to
 * _riders. The rider's events lead on from there, OnReachedDestination to a new trip and OnLeftCar
 * to a person put in the actor's place. Much of this waits across frames, so after a wait the code
 * checks anew that the handler, the boat or the person is still there.
 */
#include "game/npc/traffic/boat_traffic_handler.h"

#include "game/core/base/selecting.h"
#include "game/core/catalogues/catalogues.h"
#include "game/core/config/service_container_data.h"
#include "game/core/start/provider_container.h"
#include "game/npc/spawning/loan.h"
#include "game/npc/spawning/pooled_choice.h"
#include "game/npc/spawning/spawn_manager.h"
#include "game/npc/spawning/spawn_tasks.h"
#include "game/npc/traffic/pedestrians_handler.h"
#include "game/npc/units/human_actor_unit.h"
#include "game/player/player_handler.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/water/water_level.h"
#include "game/vehicles/features/ai/car_driver_brain.h"
#include "game/vehicles/physics/boats/boat_controller.h"
#include "game/vehicles/physics/boats/boat_driver_hitbox.h"
#include "game/vehicles/physics/boats/boat_ejection.h"
#include "game/vehicles/physics/boats/boat_navigation.h"

namespace npc {

using engine::Node;
using engine::Quat;
using engine::Ref;
using engine::Task;
using engine::Vec3;
using scene::WaterLevel;
using vehicles::BoatEjection;
using vehicles::BoatNavigation;
using Self = BoatTrafficHandler;

constexpr float kLongestSwim = 180;  // s; there may be no way out of the water

// The data may be null. Starting then leaves _isStarted false, and UpdateFrame turns back before
// it reads any settings.
Self::BoatTrafficHandler(const BoatsManagerData* data)
    : _data(data), _releaser(data ? data->releaseSettings : nullptr) {}

void Self::Init(player::PlayerHandler& player, PedestriansHandler& pedestrians, UnitManager<CarUnit>& boats,
                UnitManager<HumanActorUnit>& actors) {
  _player = &player;
  _pedestrians = &pedestrians;
  _boats = &boats;
  _actors = &actors;
  // The callback only gives up the rider. It must not be ReleaseRider, which releases the boat as
  // well.
  _externalReleaseObserver.emplace(boats, _riders, [this](StreetRider& rider) { UnsubscribeRider(rider); });
}

void Self::UpdateFrame() {
  if (!_isStarted) return;
  const float deltaTime = engine::TheClock().DeltaTime();
  // A brain's update can raise events that change _riders, so the loop runs over a copy. The
  // shared pointers in it also keep each rider alive until the loop is done.
  _driving = _riders;
  for (const auto& rider : _driving) rider->Brain().UpdateFrame(deltaTime);
  _driving.clear();

  _spawnTimer -= deltaTime;
  if (_spawnTimer > 0) return;
  _spawnTimer = Settings().spawnInterval;
  const Node *camera = _player->GetCameraTransform(), *player = _player->GetMovingTransform();
  // Before the count below, so that a place given up now can be filled in the same look.
  _releaser.TryRelease(_riders, camera, [this](StreetRider& rider) { ReleaseRider(rider); });
  // A rider is counted only once he is seated. Without _isSpawning a slow spawn could overlap the
  // next one and go over the limit.
  if (_isSpawning || int(_riders.size()) >= Settings().totalSpawnLimit || !camera || !player) return;
  if (BoatNavigation::IsNearOpenWater(player->Position(), Settings().shoreDistance)) {
    SpawnTasks::Observe(TrySpawnAsync(camera->Position()));
  }
}

// --- coming ---

Task<> Self::TrySpawnAsync(Vec3 center) {
  // Becomes null if the handler is destroyed during the wait; members may be touched afterwards
  // only when it is still set.
  Ref self(this);
  _isSpawning = true;
  try {
    if (Route route = FindRoute(center); !route.empty()) co_await SpawnRiderAsync(std::move(route));
  } catch (...) {
    // Caught here so that the flag below is reset after a failure too; left set, it would stop all
    // further spawns.
    core::CrashLogger::LogException(std::current_exception());
  }
  if (self) _isSpawning = false;
}

Self::Route Self::FindRoute(Vec3 center) const {
  const BoatTrafficSettings& traffic = Settings();
  Vec3 start;
  if (!BoatNavigation::TryGetRandomPoint(center, traffic.minSpawnDistance, traffic.maxSpawnDistance,
                                         traffic.sampleDistance, start)) {
    return {};
  }
  // Without riders there is nobody to keep away from, and the last position says nothing.
  if (!_riders.empty() && Vec3::Distance(start, _lastSpawnPosition) < traffic.minDistanceBetweenSpawns)
    return {};
  return FindTripFrom(start);
}

Self::Route Self::FindTripFrom(Vec3 start) const {
  const BoatTrafficSettings& traffic = Settings();
  Vec3 end;
  if (!BoatNavigation::TryGetRandomPoint(start, traffic.minTravelDistance, traffic.maxTravelDistance,
                                         traffic.sampleDistance, end)) {
    return {};
  }
  Route route = BoatNavigation::CreatePath(start, end, traffic.sampleDistance);
  // A route has at least two points or none: SpawnRiderAsync takes the direction of the boat from
  // the first two.
  return route.size() > 1 ? route : Route();
}

Task<> Self::SpawnRiderAsync(Route route) {
  Ref self(this);
  Vec3 position = route[0];
  // The route's own height serves only where no water level is known. With the default of 0.5 the
  // boat starts half a metre up.
  position.y = (WaterLevel::IsKnown() ? WaterLevel::Height() : position.y) + Settings().spawnHeight;
  const Quat facing = Quat::LookRotation((route[1] - route[0]).Flat());
  Ref<CarUnit> boat =
      co_await _boats->PoolAsync(core::Selecting::SelectOneByWeights(_data->boats).unit, position, facing);
  if (!self || !boat) co_return;
  // Boats are pooled, so a living reference is not enough. While the actor is awaited the boat can
  // be released and lent out again, and then its version differs.
  const int spawnVersion = boat->SpawnVersion();
  auto isStillOurs = [&] { return self && boat && boat->SpawnVersion() == spawnVersion; };
  Ref<HumanActorUnit> actor;
  try {
    const core::CharactersCatalog& people = *_data->characters;
    core::UnitSettings* kind =
        PreferPooled(people.GetRandomActor(), people.All(), *_actors, &core::CharacterInfo::actor);
    actor = co_await _actors->PoolAsync(kind, position, facing);
    // On success both stay out on loan to the rider; every other way leads to the releases below.
    if (isStillOurs() && Seat(*boat, *actor, std::move(route))) co_return;
  } catch (...) {
    core::CrashLogger::LogException(std::current_exception());
  }
  if (self) _actors->Release(actor.Get());
  // A boat with another version belongs to somebody else by now and must be left alone.
  if (isStillOurs()) _boats->Release(boat.Get());
}

bool Self::Seat(CarUnit& boat, HumanActorUnit& actor, Route route) {
  auto brain = std::make_shared<vehicles::CarDriverBrain>(_data->driverSettings);
  if (boat.DriverRig()) actor.SetRig(*boat.DriverRig());
  // Nothing has been stored or subscribed up to here, so the caller need only give back the boat
  // and the actor.
  if (!brain->EnterVehicle(boat.EnterableVehicle())) return false;
  // Read before the route is moved away in the next line.
  _lastSpawnPosition = route[0];
  brain->SetWaypoints(std::move(route), false, false);
  // The two subscriptions below have their counterparts in UnsubscribeRider; one added here must
  // be removed there.
  StreetRider& rider = *_riders.emplace_back(std::make_shared<StreetRider>(boat, actor, brain));
  rider.OnReachedDestination.Add(this, &Self::OnReachedDestination);
  rider.OnLeftCar.Add(this, &Self::OnLeftCar);
  return true;
}

void Self::OnReachedDestination(StreetRider& rider) {
  // The new trip starts where the last one ended. If none is found he gets no new waypoints.
  Route route = FindTripFrom(rider.GetPosition());
  if (!route.empty()) rider.Brain().SetWaypoints(std::move(route), false, false);
}

// --- going ---

void Self::ReleaseRider(StreetRider& rider) {
  // First, so that giving back the boat cannot reach OnLeftCar and put a skipper in the water.
  UnsubscribeRider(rider);
  _boats->Release(rider.GetUnit());
}

void Self::UnsubscribeRider(StreetRider& rider) {
  rider.OnReachedDestination.Remove(this, &Self::OnReachedDestination);
  rider.OnLeftCar.Remove(this, &Self::OnLeftCar);
  rider.Release();
  if (rider.HasBrainControl()) _actors->Release(rider.ActorUnit());  // else he went when the skipper got out
}

// The rider stays in the list, so that his empty boat is released in its time.
void Self::OnLeftCar(StreetRider& rider) {
  HumanActorUnit* actor = rider.ActorUnit();
  if (!actor) return;
  // His place and his kind are read before the release, since after it the actor is the pool's
  // again.
  const engine::Pose seat{actor->Position(), actor->Rotation()};
  core::UnitSettings* skipper = _data->characters->GetNpcByActor(actor->Template());
  _actors->Release(actor);
  CarUnit* boat = rider.CarUnit();
  // When the boat itself is gone or switched off, nobody is put out in its stead.
  if (!boat || !boat->IsSpawned() || !boat->Transform() || !boat->Transform()->IsActive()) return;
  SpawnTasks::Observe(
      PutSkipperOut(boat->Transform(), BoatEjection::IsTakenOver(boat->EnterableVehicle()), skipper, seat));
}

Task<> Self::PutSkipperOut(Ref<Node> boat, bool isTakenOver, core::UnitSettings* skipper, engine::Pose seat) {
  // Asked first: a skipper who was shot stays dead in his seat even if somebody takes the boat at
  // once.
  if (Node* shooter = nullptr; vehicles::BoatDriverHitbox::WasDriverKilled(boat.Get(), shooter)) {
    // The shooter may vanish while the victim is being spawned, which a plain pointer would not
    // show.
    Ref<Node> killer = shooter;
    HumanBotUnit* victim = co_await _pedestrians->SpawnWandererAsync(skipper, seat.position, seat.rotation);
    if (victim) victim->Kill(killer.Get());
  } else if (isTakenOver) {
    Vec3 side;
    // Also fills `side`, the direction in which he is thrown below.
    const engine::Pose overboard = BoatEjection::GetOverboardPose(*boat, seat.position, side);
    HumanBotUnit* thrown =
        co_await _pedestrians->SpawnWandererAsync(skipper, overboard.position, overboard.rotation);
    BoatEjection::Throw(thrown, boat.Get(), side);
    co_await KeepWhileHeSwims(thrown);
  } else {
    const Vec3 beside = boat->Require<vehicles::BoatController>().GetWaterExitPosition();
    // Only the heading is taken over, so that a boat rolling in the waves does not put him in at a
    // slant.
    const Quat facing = Quat::Yaw(boat->Rotation().Euler().y);
    HumanBotUnit* swimmer = co_await _pedestrians->SpawnWandererAsync(skipper, beside, facing);
    co_await KeepWhileHeSwims(swimmer);
  }
}

// In the street nobody misses a walker who goes behind the player's back. On open water he would.
Task<> Self::KeepWhileHeSwims(Ref<HumanBotUnit> skipper) {
  // Without release settings there is no distance to measure him by, so he is not kept at all.
  if (!skipper || !_data->releaseSettings) co_return;
  const Ref self(this);
  // Held by this function's scope, so each way out of it ends the loan.
  const Loan loan(*skipper);
  for (bool isKept = true; isKept;) {
    co_await engine::Delay(1);
    if (!self || !skipper) co_return;
    const Node* camera = _player->GetCameraTransform();
    const bool isAshore = skipper->IsAgentReady() && !skipper->IsSwimming();
    // Kept until he stands ashore, has lived 180 s, or is farther from the camera than the view
    // distance; without a camera he is let go at the next check.
    isKept = !isAshore && skipper->Lifetime() < kLongestSwim && camera &&
             Vec3::Distance(camera->Position(), skipper->Position()) <
                 _data->releaseSettings->frontOutOfViewDistance;
  }
}

// Registers the handler with the scene. It is made from the data alone and gets its pools in the
// second step, through Init.
static const scene::SceneObject<BoatTrafficHandler> row(
    "BoatTrafficHandler",
    [](scene::GamePlayHandler& game) {
      return std::make_unique<BoatTrafficHandler>(game.ProviderContainer->Data->boatsManagerData);
    },
    [](scene::GamePlayHandler& game, Self& self) {
      SpawnManager& pools = *game.Find<SpawnManager>();
      self.Init(*game.PlayerHandler, *game.PedestriansHandler, pools.Car, pools.Actor);
    });

}  // namespace npc
