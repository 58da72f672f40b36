#include "game/npc/traffic/riders_handler.h"

#include "engine/base/rng.h"
#include "engine/math/measures.h"
#include "game/core/catalogues/catalogues.h"
#include "game/core/config/config.h"
#include "game/core/config/config_provider.h"
#include "game/core/config/service_container_data.h"
#include "game/core/device/weak_profile.h"
#include "game/core/start/provider_container.h"
#include "game/npc/spawning/loan.h"
#include "game/npc/spawning/pooled_choice.h"
#include "game/npc/spawning/spawn_manager.h"
#include "game/npc/spawning/spawn_tasks.h"
#include "game/npc/spawning/spawn_utils.h"
#include "game/npc/traffic/pedestrians_handler.h"
#include "game/npc/traffic/rider_routes.h"
#include "game/npc/traffic/riders_manager_data.h"
#include "game/npc/traffic/rules/traffic_rules.h"
#include "game/npc/units/human_actor_unit.h"
#include "game/player/player_handler.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/vehicles/features/ai/traffic_car_driver_brain.h"
#include "game/vehicles/physics/i_vehicle.h"
#include "game/vehicles/physics/simulation/vehicle_simulation_controller.h"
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
constexpr float kRoomAround = 10, kRoomAhead = 45, kRoomAside = 3;  // m round each car where no other appears
constexpr float kRoomForPeople = 5;                                 // m round each person

vehicles::TrafficCarDriverBrain& BrainOf(const StreetRider& rider) {
  return static_cast<vehicles::TrafficCarDriverBrain&>(rider.Brain());
}

bool IsLent(const StreetRider& rider) { return rider.CarUnit() && rider.CarUnit()->IsLent(); }

// Into the road, before the player's eyes.
Task<> SinkAway(Loan<CarUnit> car) {
  constexpr float kSeconds = 2.5f, kMargin = 1;  // and m below the road
  if (car->EnterableVehicle()) car->EnterableVehicle()->Lock();
  car->Freeze();
  const Vec3 start = car->Position();
  const float depth = car->GetRoofOffset() + kMargin;
  for (float time = 0; time < kSeconds; time += engine::TheClock().DeltaTime()) {
    car->Transform()->SetPosition(start - Vec3::Up() * (depth * time / kSeconds));
    co_await engine::NextFrame();
    if (car.State() == LoanState::Gone) co_return;
  }
  car.GiveBack();
}

Routine WaitForSpawnStart() { co_yield Wait::Seconds(kSpawnStartDelay); }

Routine FleeWhenAwake(Ref<HumanBotUnit> driver, Ref<CarUnit> car, int spawnVersion) {
  while (driver && driver->IsValid() && !driver->IsInitialized()) co_yield Wait::Frame();
  if (driver && driver->IsValid() && car && car->SpawnVersion() == spawnVersion)
    driver->FleeFromTarget(car->Transform());
}

}  // namespace

RidersHandler::RidersHandler(core::ICoroutineHandler& coroutines, const RidersManagerData& data,
                             FrameSpawnBudget& budget)
    : _coroutines(coroutines),
      _data(data),
      _settings(*data.settings),
      _spawnQueue(
          coroutines, [this](Path road) { return ProcessSpawnRequest(std::move(road)); }, budget),
      _spawnWorker(&coroutines, _settings.spawnWorker),
      _releaser(_settings.releaseSettings) {}

RidersHandler::~RidersHandler() = default;

void RidersHandler::Init(player::PlayerHandler& player, PathHandler& paths, PedestriansHandler& pedestrians,
                         UnitManager<CarUnit>& cars, UnitManager<HumanActorUnit>& actors,
                         UnitManager<HumanBotUnit>& people, const world::Streets& streets) {
  _player = &player;
  _paths = &paths;
  _pedestrians = &pedestrians;
  _cars = &cars;
  _actors = &actors;
  _people = &people;
  _rules =
      std::make_unique<TrafficRules>(TrafficRules::Links{player, cars, people, streets}, paths.Junctions());
  _routes = std::make_unique<RiderRoutes>(paths, _settings, _riders, *_rules);
  _externalReleaseObserver.emplace(cars, _riders, [this](StreetRider& rider) { UnsubscribeRider(rider); });
  _spawnWorker.SetStartedCallback(WaitForSpawnStart);
  _spawnWorker.SetProcessCallback([this] { return Spawner(); });
}

const core::SpawnSettings& RidersHandler::SpawnSettings() const {
  return core::ConfigProvider::Config->SpawnConfig.vehicles;
}

void RidersHandler::UpdateFrame() {
  const float deltaTime = engine::TheClock().DeltaTime();
  _rules->Update(_riders, deltaTime);
  _driving = _riders;  // a rider may leave the list in his own update
  for (const auto& rider : _driving) rider->Brain().UpdateFrame(deltaTime);
  _driving.clear();
}

// --- coming ---

Routine RidersHandler::Spawner() {
  _releaser.TryRelease(_riders, _player->GetCameraTransform(),
                       [this](StreetRider& rider) { ReleaseRider(rider); });
  ReleaseStranded();
  ReleaseSurplusWrecks();
  _routes->SendBlockedElsewhere();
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
  Path lane = PathHandler::ProcessRoadPath(road, _routes->lane);
  if (lane.size() < 2 || _pace.IsNearRecentSpawn(lane[0], _settings.minDistanceBetweenSpawns)) co_return;
  if (IsInTheWayOfTraffic(lane[0]) || IsSomebodyAt(lane[0]) || _rules->IsClosedByPolice(lane)) co_return;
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
    return RiderRoutes::WillPass(BrainOf(*rider), position);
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
  auto brain = std::make_shared<vehicles::TrafficCarDriverBrain>(_data.driverSettings);
  if (car.DriverRig()) actor.SetRig(*car.DriverRig());
  if (!brain->EnterVehicle(car.EnterableVehicle())) return false;
  _pace.RememberSpawn(lane[0]);
  brain->SetWaypoints(std::move(lane), false, false);

  StreetRider& rider = *_riders.emplace_back(std::make_shared<StreetRider>(car, actor, brain));
  rider.OnReachedDestination.Add(this, &RidersHandler::OnReachedDestination);
  rider.OnLeftCar.Add(this, &RidersHandler::OnLeftCar);
  brain->NextPathRequested.Add(_routes.get(), &RiderRoutes::FindNext);
  return true;
}

void RidersHandler::OnReachedDestination(StreetRider& rider) { _routes->FindNext(BrainOf(rider)); }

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
  BrainOf(rider).NextPathRequested.Remove(_routes.get(), &RiderRoutes::FindNext);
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
    if (!rider->HasBrainControl() || BrainOf(*rider).StandingTime() < kStrandedAfter || IsLent(*rider)) {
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

int RidersHandler::DrivingCount() const {
  return int(std::ranges::count_if(_riders, [](const auto& rider) { return rider->HasBrainControl(); }));
}

// Near the player nothing is ever out of sight for long, so wrecks would pile up as long as he looks. Whose they are
// makes no difference: everybody hears of the release.
void RidersHandler::ReleaseSurplusWrecks() {
  const engine::Node* camera = _player->GetCameraTransform();
  if (!camera) return;
  std::vector<CarUnit*> empty = _cars->Spawned();
  std::erase_if(empty, [](const CarUnit* car) {
    return !car->IsDead() || !core::UnitCategoryExtensions::IsCarGroup(car->Template()->UnitCategory());
  });
  for (const auto& rider : _riders) {
    CarUnit* car = rider->CarUnit();
    const bool isLeft = car && !car->IsDead() && !rider->HasBrainControl();
    if (isLeft && !car->EnterableVehicle()->HasDriver()) empty.push_back(car);
  }
  std::erase_if(empty, [](const CarUnit* car) { return car->IsLent() || car->IsReleaseLocked(); });

  const int most = core::WeakProfile::IsActive() ? _settings.maxEmptyCarsWeak : _settings.maxEmptyCars;
  if (int(empty.size()) <= most) return;
  std::ranges::sort(empty, std::greater(), [camera](const CarUnit* car) {
    return Vec3::Distance(camera->Position(), car->Position());
  });
  empty.resize(empty.size() - size_t(most));
  for (CarUnit* car : empty) {
    const engine::RigidBody* body = car->Vehicle() ? car->Vehicle()->GetRigidBody() : nullptr;
    if (!scene::View::IsNoticed(*camera, car->Position())) {
      _cars->Release(car);
    } else if (!body ||
               vehicles::VehicleSimulationController::CanPark(*body)) {  // else it flies through the air
      SpawnTasks::Observe(SinkAway(Loan(*car)));
    }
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
