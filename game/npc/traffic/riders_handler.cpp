#include "game/npc/traffic/riders_handler.h"

#include "engine/base/rng.h"
#include "engine/math/measures.h"
#include "engine/nav/nav_agent.h"
#include "engine/physics/collider.h"
#include "game/core/catalogues/catalogues.h"
#include "game/core/config/config.h"
#include "game/core/config/config_provider.h"
#include "game/core/config/service_container_data.h"
#include "game/core/start/provider_container.h"
#include "game/npc/spawning/pooled_choice.h"
#include "game/npc/spawning/spawn_manager.h"
#include "game/npc/spawning/spawn_tasks.h"
#include "game/npc/spawning/spawn_utils.h"
#include "game/npc/traffic/pedestrians_handler.h"
#include "game/npc/traffic/riders_manager_data.h"
#include "game/npc/traffic/rules/turn_round.h"
#include "game/npc/units/human_actor_unit.h"
#include "game/player/movement/player_controller.h"
#include "game/player/player_handler.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/vehicles/features/ai/traffic_car_driver_brain.h"
#include "game/vehicles/physics/traffic/traffic_vehicle_motor.h"
#include "game/world/city/city.h"
#include "game/world/city/pieces/city_view.h"

namespace npc {

using engine::Quat;
using engine::Ref;
using engine::Routine;
using engine::Task;
using engine::TheRandom;
using engine::Vec3;
using engine::Wait;

namespace {

constexpr float kSpawnStartDelay = 4;  // s
constexpr int kMaxSearchTryings = 5;
// While the player drives, cars appear only in the middle of his view, and the further ahead the faster he is.
constexpr float kDriverFovMultiplier = 0.5f;
constexpr float kPossibleMaxSpeed = 200, kPossibleMaxOffset = 300;
constexpr float kMinWanderShare = 0.7f;  // of the shortest trip that a destination must be away
constexpr float kRoomAround = 10, kRoomAhead = 45, kRoomAside = 3;  // m round each car where no other appears
constexpr float kRoomForPeople = 5;                                 // m round each person

Routine WaitForSpawnStart() { co_yield Wait::Seconds(kSpawnStartDelay); }

Routine FleeWhenAwake(Ref<HumanBotUnit> driver, Ref<CarUnit> car, int spawnVersion) {
  while (driver && driver->IsValid() && !driver->IsInitialized()) co_yield Wait::Frame();
  if (driver && driver->IsValid() && car && car->SpawnVersion() == spawnVersion)
    driver->FleeFromTarget(car->Transform());
}

bool WillPass(const vehicles::TrafficCarDriverBrain& driver, Vec3 place) {
  const vehicles::TrafficVehicleMotor* motor = driver.Motor();
  float there = 0;
  return motor && motor->Route() &&
         motor->Route()->TryProjectWindow(place, motor->Distance(), motor->Distance() + kRoomAhead,
                                          kRoomAside, there);
}

}  // namespace

RidersHandler::RidersHandler(core::ICoroutineHandler& coroutines, const RidersManagerData& data,
                             FrameSpawnBudget& budget)
    : _coroutines(coroutines),
      _data(data),
      _settings(*data.settings),
      _waypointSettings{_settings.waypointDeviationChance, _settings.maxWaypointDeviation,
                        _settings.simpleRoadHalfWidth},
      _spawnQueue(
          coroutines, [this](Path road) { return ProcessSpawnRequest(std::move(road)); }, budget),
      _spawnWorker(&coroutines, _settings.spawnWorker),
      _releaser(_settings.releaseSettings) {}

void RidersHandler::Init(player::PlayerHandler& player, PathHandler& paths, PedestriansHandler& pedestrians,
                         UnitManager<CarUnit>& cars, UnitManager<HumanActorUnit>& actors,
                         UnitManager<HumanBotUnit>& people, const world::Streets& streets) {
  _player = &player;
  _paths = &paths;
  _policeLines = PoliceLines(paths.Junctions());
  _rightOfWay = RightOfWay(paths.Junctions());
  _drawAside = DrawAside(paths.Junctions());
  _pedestrians = &pedestrians;
  _cars = &cars;
  _actors = &actors;
  _people = &people;
  _streets = &streets;
  _externalReleaseObserver.emplace(cars, _riders, [this](StreetRider& rider) { UnsubscribeRider(rider); });
  _spawnWorker.SetStartedCallback(WaitForSpawnStart);
  _spawnWorker.SetProcessCallback([this] { return Spawner(); });
}

const core::SpawnSettings& RidersHandler::SpawnSettings() const {
  return core::ConfigProvider::Config->SpawnConfig.vehicles;
}

void RidersHandler::UpdateFrame() {
  const float deltaTime = engine::TheClock().DeltaTime();
  UpdateRules(deltaTime);
  _kerbDrill.StepAside(deltaTime);
  _driving = _riders;  // a rider may leave the list in his own update
  for (const auto& rider : _driving) rider->Brain().UpdateFrame(deltaTime);
  _driving.clear();
}

void RidersHandler::UpdateRules(float deltaTime) {
  if ((_rulesTimer -= deltaTime) > 0) return;
  _rulesTimer = RightOfWay::kInterval;
  std::vector<Brain*> drivers;
  for (const auto& rider : _riders) drivers.push_back(&static_cast<Brain&>(rider->Brain()));
  const std::vector<Siren> sirens = FindSirens();
  _policeLines.Update(drivers, sirens);
  _rightOfWay.Update(drivers, sirens);
  _drawAside.Update(drivers, sirens);

  std::vector<HumanBotUnit*> all = _people->Spawned();
  std::erase_if(all, [](const HumanBotUnit* one) { return !one->IsValid(); });
  std::vector<HumanBotUnit*> onFoot = all;
  std::erase_if(onFoot, [](const HumanBotUnit* one) { return !one->IsVisible(); });
  std::vector<RoadManners::Person> people;
  for (const HumanBotUnit* one : onFoot) {
    people.push_back({one->Position(), one->IsAgentReady() ? one->Agent()->Velocity() : Vec3()});
  }
  // Whoever stands in a lane is seen by the cars themselves.
  constexpr float kStrolls = 0.8f;  // m/s
  const engine::Node* player = _player->IsDriver() ? nullptr : _player->GetMovingTransform();
  const player::PlayerController* rig = player ? _player->GetPlayerController() : nullptr;
  if (rig && rig->playerVelocity.Flat().Length() > kStrolls)
    people.push_back({player->Position(), rig->playerVelocity.Flat()});
  _manners.Update(drivers, people);
  _kerbDrill.ClearLanes(onFoot, _manners);

  _kerbDrill.WaitAtKerbs(all, *_streets, _manners);
  _wayRound.Update(drivers, FindThingsInTheWay(onFoot));
}

std::vector<Siren> RidersHandler::FindSirens() const {
  std::vector<Siren> sirens;
  for (const CarUnit* car : _cars->Spawned()) {
    const auto* vehicle = car->Transform() ? car->Transform()->GetComponent<vehicles::IVehicle>() : nullptr;
    if (vehicle && vehicle->IsSirenOn())
      sirens.push_back({car->ID(), car->Position(), vehicle->GetRigidBody()->Velocity()});
  }
  return sirens;
}

std::vector<WayRound::Thing> RidersHandler::FindThingsInTheWay(std::span<HumanBotUnit* const> onFoot) const {
  using vehicles::TrafficBodyBounds;
  constexpr Vec3 kPerson(0.35f, 0.9f, 0.35f);
  std::vector<WayRound::Thing> things;
  auto isNearTraffic = [this](Vec3 place) {
    return std::ranges::any_of(_riders, [&](const auto& rider) {
      return Vec3::Distance(rider->GetPosition(), place) < WayRound::kLookAhead;
    });
  };
  for (const CarUnit* car : _cars->Spawned()) {
    const auto* body = car->Transform() ? car->Transform()->GetComponent<engine::RigidBody>() : nullptr;
    if (!body || !isNearTraffic(car->Position())) continue;
    if (std::ranges::any_of(_riders, [&](const auto& rider) {
          return rider->CarUnit() == car && rider->HasBrainControl();
        })) {
      continue;
    }
    TrafficBodyBounds box(car->Position(), {}, car->Rotation().Forward());
    for (const engine::Collider* shape : body->Colliders()) {
      if (!shape->IsTrigger()) box = box.Encapsulate(TrafficBodyBounds::FromCollider(*shape));
    }
    things.push_back({car->ID(), box, body->Velocity()});
  }
  for (const HumanBotUnit* one : onFoot) {
    if (isNearTraffic(one->Position()))
      things.push_back({one->ID(), {one->Position() + Vec3::Up(), kPerson, Vec3::Forward()}, {}, true});
  }
  if (const engine::Node* player = _player->IsDriver() ? nullptr : _player->GetMovingTransform())
    things.push_back({0, {player->Position() + Vec3::Up(), kPerson, Vec3::Forward()}, {}, true});
  return things;
}

// --- coming ---

Routine RidersHandler::Spawner() {
  _releaser.TryRelease(_riders, _player->GetCameraTransform(),
                       [this](StreetRider& rider) { ReleaseRider(rider); });
  ReleaseStranded();
  SendBlockedElsewhere();
  co_yield Wait::Seconds(_settings.releaseDelay);

  const engine::Node* camera = _player->GetCameraTransform();
  if (!camera || IsFull()) co_return;
  const auto movement = _pace.TryBeginBurst(SpawnSettings(), camera->Position(), _riders.empty());
  if (!movement) co_return;
  const bool isDriver = _player->IsDriver();
  for (int left = SpawnPace::DrawBurstSize(SpawnSettings()); left > 0; --left) {
    Spawn(isDriver, movement->speed);
    co_yield Wait::Seconds(SpawnPace::DrawDelay(SpawnSettings()));
  }
}

std::optional<Vec3> RidersHandler::FindStart(const engine::Node& camera, bool isDriver, float speed) const {
  float front = TheRandom().Range(_settings.minSpawnForwardDistance, _settings.maxSpawnForwardDistance);
  if (isDriver) front += engine::Clamp01(speed / kPossibleMaxSpeed) * kPossibleMaxOffset;
  const float angleRange = isDriver ? _settings.fovAngle * kDriverFovMultiplier : SpawnUtils::HalfCircleAngle;
  for (int tries = 0; tries < kMaxSearchTryings; ++tries) {
    float aside = TheRandom().Range(_settings.minSpawnDistance, _settings.maxSpawnDistance);
    Vec3 point =
        SpawnUtils::GetSpawnPosition(camera, angleRange, _settings.fovAngle, aside, front, false).Position;
    std::optional<Vec3> node = _paths->GetNearestRoadNode(point);
    if (node && Vec3::Distance(*node, point) <= _settings.maxSpawnDistanceDeviation) return node;
  }
  return std::nullopt;
}

void RidersHandler::Spawn(bool isDriver, float speed) {
  const engine::Node* camera = _player->GetCameraTransform();
  const std::optional<Vec3> start = camera ? FindStart(*camera, isDriver, speed) : std::nullopt;
  if (!start) return;

  // Past the player, and off to one side.
  const float travel = TheRandom().Range(_settings.minTravelDistance, _settings.maxTravelDistance);
  const Vec3 towards = (camera->Position() - *start).Normalized();
  const Vec3 side = Quat::Yaw(TheRandom().Chance(0.5f) ? 90 : -90) * -towards;
  const std::optional<Vec3> end = _paths->GetNearestRoadNode(*start + towards * travel + side * (travel / 2));
  if (!end) return;
  _paths->CreateTrafficPath(*start, {}, *end, [self = Ref(this)](Path road) {
    if (self && !self->IsFull(self->_spawnQueue.Count())) self->_spawnQueue.Enqueue(std::move(road));
  });
}

Task<> RidersHandler::ProcessSpawnRequest(Path road) {
  if (IsFull()) co_return _spawnQueue.ClearPending();
  Path lane = PathHandler::ProcessRoadPath(road, _waypointSettings);
  if (lane.size() < 2 || _pace.IsNearRecentSpawn(lane[0], _settings.minDistanceBetweenSpawns)) co_return;
  if (IsInTheWayOfTraffic(lane[0]) || IsSomebodyAt(lane[0]) || _policeLines.IsClosed(lane)) co_return;
  Ref self(this);
  co_await SpawnRider(std::move(lane));
  if (self && IsFull()) _spawnQueue.ClearPending();
}

// A new car drops onto the road and takes a moment to pull away.
bool RidersHandler::IsInTheWayOfTraffic(Vec3 position) const {
  return std::ranges::any_of(_riders, [&](const auto& rider) {
    const engine::Node* car = rider->CarUnit() ? rider->CarUnit()->Transform() : nullptr;
    if (!car) return false;
    Vec3 seen = car->ToLocal(position);
    if (seen.Length() < kRoomAround || (seen.z > 0 && seen.z < kRoomAhead && std::fabs(seen.x) < kRoomAside))
      return true;
    // It may be about to turn into that street.
    return WillPass(static_cast<Brain&>(rider->Brain()), position);
  });
}

bool RidersHandler::IsSomebodyAt(Vec3 position) const {
  return std::ranges::any_of(_people->Spawned(), [&](const HumanBotUnit* one) {
    return Vec3::Distance(one->Position(), position) < kRoomForPeople;
  });
}

Task<> RidersHandler::SpawnRider(Path lane) {
  Ref self(this);
  const Vec3 position = lane[0] + Vec3::Up() * SpawnUtils::VehicleSpawnOffset;
  const Quat facing = Quat::LookRotation((lane[1] - lane[0]).Flat());
  Ref<CarUnit> car;
  Ref<HumanActorUnit> actor;
  int spawnVersion = 0;
  auto isStillOurs = [&] { return self && car && car->SpawnVersion() == spawnVersion; };
  try {
    const core::VehiclesCatalog& models = *_data.vehiclesCatalog;
    car = co_await _cars->PoolAmbientAsync(PreferPooled(models.GetRandom(), models.All(), *_cars), position,
                                           facing);
    if (!self || !car) co_return;
    spawnVersion = car->SpawnVersion();
    core::UnitSettings* kind = PreferPooled(_data.catalog->GetRandomActor(), _data.catalog->All(), *_actors,
                                            &core::CharacterInfo::actor);
    actor = co_await _actors->PoolAsync(kind, position, facing);
    if (isStillOurs() && Seat(*car, *actor, std::move(lane))) co_return;
  } catch (...) {
    core::CrashLogger::LogException(std::current_exception());
  }
  if (self) _actors->Release(actor.Get());
  if (isStillOurs()) _cars->Release(car.Get());
}

bool RidersHandler::Seat(CarUnit& car, HumanActorUnit& actor, Path lane) {
  auto brain = std::make_shared<Brain>(_data.driverSettings);
  if (car.DriverRig()) actor.SetRig(*car.DriverRig());
  if (!brain->EnterVehicle(car.EnterableVehicle())) return false;
  _pace.RememberSpawn(lane[0]);
  brain->SetWaypoints(std::move(lane), false, false);

  StreetRider& rider = *_riders.emplace_back(std::make_shared<StreetRider>(car, actor, brain));
  rider.OnReachedDestination.Add(this, &RidersHandler::OnReachedDestination);
  rider.OnLeftCar.Add(this, &RidersHandler::OnLeftCar);
  brain->NextPathRequested.Add(this, &RidersHandler::FindNextPath);
  return true;
}

// --- driving on ---

void RidersHandler::OnReachedDestination(StreetRider& rider) {
  FindNextPath(static_cast<Brain&>(rider.Brain()));
}

void RidersHandler::FindNextPath(Brain& brain) {
  vehicles::TrafficPathRequest request;
  if (!brain.TryBeginNextPath(request)) return;
  const std::optional<Vec3> destination = FindDestination(request.Position, request.Direction);
  if (!destination) return brain.RejectNextPath(request);
  auto handOver = [brain = Ref(brain), request, settings = _waypointSettings](const Path& road) {
    if (!brain || !brain->IsCurrent(request)) return;
    Path lane = PathHandler::ProcessRoadPath(road, settings);
    // In a bend the old lane's end and the new one's start lie a little apart, and no car could steer that kink.
    if (request.ExtendTraffic && !lane.empty() &&
        Vec3::Distance(lane[0], request.Position) < settings.SimpleRoadHalfWidth) {
      lane[0] = request.Position;
    }
    brain->TryAcceptNextPath(request, std::make_shared<const Path>(std::move(lane)));
  };
  _paths->CreateTrafficPath(request.Position, request.Direction, *destination, handOver);
}

// Straight on where there is a road, and back only where there is no other.
std::optional<Vec3> RidersHandler::FindDestination(Vec3 origin, Vec3 direction) const {
  const Vec3 heading = direction.Flat().Normalized();
  for (float turn : {0.0f, 45.0f, -45.0f, 90.0f, -90.0f, 135.0f, -135.0f, 180.0f}) {
    float distance = TheRandom().Range(_settings.minWanderDistance, _settings.maxWanderDistance);
    std::optional<Vec3> node = _paths->GetNearestRoadNode(origin + Quat::Yaw(turn) * heading * distance);
    if (node && Vec3::Distance(*node, origin) >= _settings.minWanderDistance * kMinWanderShare) return node;
  }
  return std::nullopt;
}

// Whoever has stood for long, before police or a car that was left on the crossing, turns off another way if there is
// one, or round.
void RidersHandler::SendBlockedElsewhere() {
  constexpr float kGivesUpAfter = 7;  // s
  std::vector<Brain*> blocked;
  for (const auto& rider : _riders) {
    auto& brain = static_cast<Brain&>(rider->Brain());
    if (rider->HasBrainControl() && brain.CanTakeDetour() && brain.StandingTime() > kGivesUpAfter &&
        !brain.WaitsForPerson()) {
      blocked.push_back(&brain);
    }
    if (brain.HasBackedOff()) return FindOtherWay(brain);  // now he may have the room
  }
  if (!blocked.empty()) FindOtherWay(*blocked[size_t(TheRandom().Range(0, int(blocked.size())))]);
}

void RidersHandler::FindOtherWay(Brain& brain) {
  constexpr float kTurns[] = {0, 90, -90, 180};
  constexpr float kAhead = 6, kTail = 5, kSamePlace = 0.5f, kTurn = 20;  // m
  constexpr float kBacksOffAfter = 14;  // s, in which he may find a way ahead
  const vehicles::VehicleMotionState motion = brain.Motion();
  const Vec3 place = motion.Position, forward = motion.Rotation.Forward().Flat().Normalized();
  const float distance = TheRandom().Range(_settings.minWanderDistance, _settings.maxWanderDistance);
  const float turn = brain.HasBackedOff() ? 180 : kTurns[TheRandom().Range(0, int(std::size(kTurns)))];
  const bool turnsRound = turn == 180;
  const auto destination = turnsRound
                               ? FindDestination(place, -forward)
                               : _paths->GetNearestRoadNode(place + Quat::Yaw(turn) * forward * distance);
  if (!destination) return;
  auto turnOff = [self = Ref(this), brain = Ref(brain), place, forward, turnsRound](const Path& road) {
    if (!self || !brain || !brain->CanTakeDetour()) return;
    if (Vec3::Distance(brain->Motion().Position, place) > kSamePlace) return;  // he has got through
    Path lane = PathHandler::ProcessRoadPath(road, self->_waypointSettings);
    if (turnsRound) {
      lane = FindTurnRound(*brain, lane);
      if (lane.empty() && brain->StandingTime() > kBacksOffAfter) return brain->BackOff();
      if (self->IsAnotherComing(*brain, lane)) return;
    } else {
      const auto isAhead = [&](Vec3 point) { return Vec3::Dot(point - place, forward) > kAhead; };
      lane.erase(lane.begin(), std::ranges::find_if(lane, isAhead));
      if (!lane.empty()) lane.insert(lane.begin(), {place - forward * kTail, place});
    }
    // Beside the police he may turn round: it leads away from them.
    const auto isAway = [&](Vec3 point) { return !turnsRound || Vec3::Distance(point, place) > kTurn; };
    if (lane.empty() || self->_policeLines.IsClosed({std::ranges::find_if(lane, isAway), lane.end()})) return;
    brain->TryTakeDetour(std::make_shared<const Path>(std::move(lane)));
  };
  _paths->CreateTrafficPath(place, turnsRound ? -forward : forward, *destination, turnOff);
}

// Whether somebody is about to drive where he would get into the other lane.
bool RidersHandler::IsAnotherComing(const Brain& brain, const Path& turn) const {
  constexpr float kOwnLane = 4, kTurn = 20;  // m
  const vehicles::VehicleMotionState motion = brain.Motion();
  return std::ranges::any_of(turn, [&](Vec3 point) {
    const Vec3 way = point - motion.Position;
    return way.Length() < kTurn && Vec3::Dot(way, motion.Rotation.Right()) < -kOwnLane &&
           std::ranges::any_of(_riders, [&](const auto& rider) {
             return &rider->Brain() != &brain && WillPass(static_cast<Brain&>(rider->Brain()), point);
           });
  });
}

// --- going ---

void RidersHandler::ReleaseRider(StreetRider& rider) {
  UnsubscribeRider(rider);
  _cars->Release(rider.GetUnit());
}

std::shared_ptr<void> RidersHandler::CloseRoads() {
  for (const auto& rider : RoleList<StreetRider>(_riders)) {
    if (!rider->HasBrainControl()) continue;  // the player may sit in it
    std::erase(_riders, rider);
    ReleaseRider(*rider);
  }
  return _closures;
}

void RidersHandler::UnsubscribeRider(StreetRider& rider) {
  rider.OnReachedDestination.Remove(this, &RidersHandler::OnReachedDestination);
  rider.OnLeftCar.Remove(this, &RidersHandler::OnLeftCar);
  static_cast<Brain&>(rider.Brain()).NextPathRequested.Remove(this, &RidersHandler::FindNextPath);
  rider.Release();
  if (rider.HasBrainControl()) _actors->Release(rider.ActorUnit());  // else he went when the driver got out
}

// Where a fight or a wreck blocks a street for long, the queue is gone when he looks again.
void RidersHandler::ReleaseStranded() {
  constexpr float kStrandedAfter = 20, kNear = 15, kFar = 100;  // s, m
  constexpr float kSight = 65;                                  // degrees to each side
  const engine::Node* camera = _player->GetCameraTransform();
  if (!camera) return;
  for (const auto& rider : RoleList<StreetRider>(_riders)) {
    if (!rider->HasBrainControl() || static_cast<Brain&>(rider->Brain()).StandingTime() < kStrandedAfter ||
        ReleaseHold::Contains(rider->GetUnit())) {
      continue;
    }
    const Vec3 place = rider->GetPosition();
    const float away = Vec3::Distance(camera->Position(), place);
    const bool isSeen = scene::View::IsFacingInAngle(camera->Position(), camera->Forward(), place, kSight);
    if (away < (isSeen ? kFar : kNear)) continue;
    std::erase(_riders, rider);
    ReleaseRider(*rider);
  }
}

// The rider stays in the list, so that his empty car is released in its time.
void RidersHandler::OnLeftCar(StreetRider& rider) {
  HumanActorUnit* actor = rider.ActorUnit();
  if (!actor) return;
  core::UnitSettings* driver = _data.catalog->GetNpcByActor(actor->Template());
  _actors->Release(actor);
  CarUnit* car = rider.CarUnit();
  if (car && car->IsSpawned() && car->Transform() && car->Transform()->IsActive()) {
    SpawnTasks::Observe(RunAwayFrom(car, driver));
  }
}

Task<> RidersHandler::RunAwayFrom(Ref<CarUnit> car, core::UnitSettings* driver) {
  const int spawnVersion = car->SpawnVersion();
  const Quat facing = Quat::Yaw(car->Rotation().Euler().y);
  HumanBotUnit* onFoot =
      co_await _pedestrians->SpawnWandererAsync(driver, car->EnterableVehicle()->GetExitPosition(), facing);
  if (onFoot) _coroutines.StartCoroutine(FleeWhenAwake(onFoot, car, spawnVersion));
}

static const scene::SceneObject<RidersHandler> row(
    "RidersHandler",
    [](scene::GamePlayHandler& game) {
      return std::make_unique<RidersHandler>(game, *game.ProviderContainer->Data->ridersManagerData,
                                             game.Find<SpawnManager>()->Budget);
    },
    [](scene::GamePlayHandler& game, RidersHandler& self) {
      SpawnManager& pools = *game.Find<SpawnManager>();
      self.Init(*game.PlayerHandler, *game.Find<PathHandler>(), *game.PedestriansHandler, pools.Car,
                pools.Actor, pools.Npc,
                scene::GameObjects::GetSceneObject<world::CityView>()->GetCity().Plan().streets);
    });

}  // namespace npc
