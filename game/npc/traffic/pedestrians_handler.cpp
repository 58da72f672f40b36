/*
 * Fills the pavements in rounds. The worker's routine lets go of walkers, then draws a burst and
 * asks for a pavement path for each newcomer. The answer comes in a later frame and is queued;
 * ProcessSpawnRequest then scatters the path, has AddPedestrian fetch a unit and sets it walking.
 * Since the number of walkers can change between these stages, the limit is tested again at each.
 * Init must come before the worker starts, as the routine uses the pointers set there.
 */
#include "game/npc/traffic/pedestrians_handler.h"

#include "engine/base/rng.h"
#include "game/core/catalogues/catalogues.h"
#include "game/core/config/config.h"
#include "game/core/config/config_provider.h"
#include "game/core/config/service_container_data.h"
#include "game/core/start/provider_container.h"
#include "game/npc/brain/npc_brain.h"
#include "game/npc/spawning/pooled_choice.h"
#include "game/npc/spawning/spawn_manager.h"
#include "game/npc/spawning/spawn_tasks.h"
#include "game/npc/spawning/spawn_utils.h"
#include "game/npc/stun/pedestrian_stun_handler.h"
#include "game/npc/traffic/path_handler.h"
#include "game/npc/traffic/pedestrians_manager_data.h"
#include "game/player/player_handler.h"
#include "game/scene/gameplay/game_play_handler.h"

namespace npc {

using engine::Quat;
using engine::Routine;
using engine::Task;
using engine::TheRandom;
using engine::Vec3;
using engine::Wait;

namespace {

constexpr float kSpawnStartDelay = 2;  // s
constexpr float kViewShare = 0.8f;     // of the view angle in which those in front appear
// Who appears in front aims at a nearer point of the player's way, and so comes towards him.
constexpr float kInterestFrontMultiplier = 0.2f;
constexpr int kMaxDeviationTryings = 5;
constexpr float kWaypointReach = 2;  // m from a scattered waypoint to the mesh

constexpr int kNearPlayerTries = 8;
constexpr float kNearPlayerMinDistance = 8, kNearPlayerMaxDistance = 15, kNearPlayerMaxError = 3;
// Between unit vectors 0.3 is about 72.5 degrees, so a point further than that to the side of the
// view counts as unseen.
constexpr float kNearPlayerViewDot = 0.3f;

Vec3 InsideDisc() {
  engine::Vec2 point = TheRandom().InsideCircle();
  return {point.x, 0, point.y};
}

Vec3 AboveGround(Vec3 position) { return position + Vec3::Up() * SpawnUtils::FootHeightOffset; }

Routine WaitForSpawnStart() { co_yield Wait::Seconds(kSpawnStartDelay); }

// He stands on his first waypoint.
Routine SetOff(engine::Ref<HumanBotUnit> unit) {
  while (unit && unit->IsSpawned() && !unit->IsInitialized()) co_yield Wait::Frame();
  // Asked again, since the loop also ends when the unit has gone during the wait.
  if (unit && unit->IsSpawned()) unit->Brain()->walk.NextWaypoint();
}

}  // namespace

// Catalogue and settings are kept as references into the data, so both must be set there and
// outlive the handler.
PedestriansHandler::PedestriansHandler(core::ICoroutineHandler& coroutines,
                                       const PedestriansManagerData& data, FrameSpawnBudget& budget)
    : _coroutines(coroutines),
      _catalog(*data.charactersCatalog),
      _settings(*data.settings),
      _spawnQueue(
          coroutines, [this](Path waypoints) { return ProcessSpawnRequest(std::move(waypoints)); }, budget),
      _spawnWorker(&coroutines, _settings.spawnWorker),
      _releaser(_settings.releaseSettings) {}

void PedestriansHandler::Init(player::PlayerHandler& player, PathHandler& paths,
                              UnitManager<HumanBotUnit>& manager, PedestrianStunHandler& stun) {
  _player = &player;
  _paths = &paths;
  _manager = &manager;
  _stun = &stun;
  // Can't be built in the constructor, which isn't given the manager.
  _externalReleaseObserver.emplace(manager, _pedestrians);
  _spawnWorker.SetStartedCallback(WaitForSpawnStart);
  _spawnWorker.SetProcessCallback([this] { return Spawner(); });
}

const core::SpawnSettings& PedestriansHandler::SpawnSettings() const {
  return core::ConfigProvider::Config->SpawnConfig.pedestrians;
}

// One round. Releasing comes before the checks, so it goes on while spawning is paused or the
// limit is reached.
Routine PedestriansHandler::Spawner() {
  _releaser.TryRelease(_pedestrians, _player->GetCameraTransform(),
                       [this](Pedestrian& one) { ReleasePedestrian(one); });
  co_yield Wait::Seconds(_settings.releaseDelay);

  // Fetched after the wait, because the camera may have changed in the meantime.
  const engine::Node* camera = _player->GetCameraTransform();
  if (!camera || engine::TheClock().Time() < _pauseUntil || IsFull()) co_return;
  auto movement = _pace.TryBeginBurst(SpawnSettings(), camera->Position(), _pedestrians.empty());
  if (!movement) co_return;
  // A way of almost no length has no direction to normalize, so the view and a default speed stand
  // in for it.
  if (movement->way.Length() <= 0.001f) movement = {camera->Forward(), _settings.defaultPlayerSpeed};

  for (int left = SpawnPace::DrawBurstSize(SpawnSettings()); left > 0; --left) {
    // Spreads the burst over time. The limit isn't tested in this loop; OnPathComplete drops what
    // is too many.
    co_yield Wait::Seconds(TheRandom().Range(_settings.minEachNpcSpawnDelay, _settings.maxEachNpcSpanDelay));
    Spawn(movement->way.Flat().Normalized(), movement->speed);
  }
}

void PedestriansHandler::Spawn(Vec3 direction, float speed) {
  const engine::Node *camera = _player->GetCameraTransform(), *mover = _player->GetMovingTransform();
  if (!camera || !mover) return;
  const float distance = TheRandom().Range(_settings.minSpawnDistance, _settings.maxSpawnDistance);
  const float travel = TheRandom().Range(_settings.minTravelDistance, _settings.maxTravelDistance);
  // For a driver it is ahead whatever the chance says. Ahead narrows the first angle: a spawnAngle
  // of 60 gives 48.
  const bool ahead = TheRandom().Chance(_settings.spawnInFrontChance) ||
                     _player->GetPlayerMode() == player::PlayerMode::Driver;
  const SpawnPoint start = SpawnUtils::GetSpawnPosition(
      *camera, ahead ? _settings.spawnAngle * kViewShare : SpawnUtils::HalfCircleAngle, _settings.spawnAngle,
      distance, distance + _settings.frontSpawnOffset, false);

  // With 10 s ahead at 2 m/s the point of interest lies 20 m along the player's way, but only 4 m
  // for somebody who starts in front.
  float lead = _settings.pathAheadTime * speed * (start.InFront ? kInterestFrontMultiplier : 1);
  Vec3 interest = mover->Position() + direction * lead;
  // The interest gives only the direction; the length is that of travel. If it is 30 m away and
  // travel is 80, the walker goes 50 m past it.
  Vec3 target = start.Position + (interest - start.Position).Normalized() * travel;
  // The handler may be gone when the answer comes, hence the reference that is tested; the start
  // is captured by value, as this call is over by then.
  _paths->CreatePavementPath(start.Position, target, [self = engine::Ref(this), start](Path waypoints) {
    if (self) self->OnPathComplete(std::move(waypoints), start.Position);
  });
}

void PedestriansHandler::OnPathComplete(Path waypoints, Vec3 startPosition) {
  // Those in the queue count as well: with a limit of 20, 17 walkers and 3 waiting leave no room.
  // A path that begins too far from the chosen start is dropped, since the distance and angle
  // drawn for it no longer hold.
  if (waypoints.empty() || IsFull(_spawnQueue.Count()) ||
      Vec3::Distance(waypoints.front(), startPosition) > _settings.minDistanceFromStartPositionToPath) {
    return;
  }
  _spawnQueue.Enqueue(std::move(waypoints));
}

// So that people don't walk in single file.
PedestriansHandler::Path PedestriansHandler::Scatter(const Path& waypoints) const {
  Path scattered;
  for (Vec3 waypoint : waypoints) {
    Vec3 onMesh;
    // A waypoint for which each try misses the mesh is left out, so the result can be shorter than
    // the path, or even empty.
    for (int tries = 0; tries < kMaxDeviationTryings; ++tries) {
      Vec3 beside = waypoint + InsideDisc() * _settings.maxWaypointDeviation;
      if (!_paths->GetNearestPedestrianPosition(beside, onMesh, kWaypointReach)) continue;
      scattered.push_back(onMesh);
      break;
    }
  }
  return scattered;
}

Task<> PedestriansHandler::ProcessSpawnRequest(Path waypoints) {
  if (IsFull()) co_return _spawnQueue.ClearPending();
  Path path = Scatter(waypoints);
  // The second point is needed for the heading and as the first goal.
  if (path.size() < 2 || _pace.IsNearRecentSpawn(path[0], _settings.minDistanceBetweenSpawns)) co_return;
  // Noted before the unit is awaited, so that a request handled meanwhile already keeps its
  // distance. It stays noted if no unit comes.
  _pace.RememberSpawn(path[0]);
  // Holds back the next burst in Spawner, not the paths already asked for or queued.
  _pauseUntil = engine::TheClock().Time() + SpawnPace::DrawDelay(SpawnSettings());

  core::UnitSettings* kind =
      PreferPooled(_catalog.GetRandomNpc(), _catalog.All(), *_manager, &core::CharacterInfo::npc);
  // The heading is flattened so that a slope doesn't tilt him.
  HumanBotUnit* unit =
      co_await AddPedestrian(kind, AboveGround(path[0]), Quat::LookRotation((path[1] - path[0]).Flat()));
  // Null can also mean that the handler is gone, so none of its members may be touched before this
  // check.
  if (!unit) co_return;
  // AddPedestrian has just raised the count; if that reached the limit, the waiting paths have no
  // room left.
  if (IsFull()) _spawnQueue.ClearPending();

  NpcBrain& brain = *unit->Brain();
  brain.walk.Waypoints() = std::move(path);
  brain.walk.waypointIndex = 0;
  brain.walk.waypointType = WaypointType::Reverse;
  brain.walk.ChangeWanderType(WanderType::Waypoints);
  brain.ClearTarget();
  // The unit may not be initialized yet, so a routine waits for that before sending him from
  // waypoint 0 to the next.
  _coroutines.StartCoroutine(SetOff(unit));
}

Task<HumanBotUnit*> PedestriansHandler::AddPedestrian(core::UnitSettings* settings, Vec3 position,
                                                      Quat rotation) {
  // The handler can be destroyed during the await; this is tested before a member is used again.
  engine::Ref self(this);
  HumanBotUnit* unit = co_await _manager->PoolAmbientAsync(settings, position, rotation);
  if (!self || !unit) co_return nullptr;  // without the handler there is no pool either
  // From here on he counts towards the limit, wanderers included.
  _pedestrians.push_back(std::make_shared<Pedestrian>(*unit));
  _stun->Register(*unit, true, StunPose::Sitting);
  unit->Brain()->isAtLiberty = unit->Brain()->heedsTraffic = true;
  unit->SetWalkSpeed(TheRandom().Range(_settings.minWalkSpeed, _settings.maxWalkSpeed));
  unit->SetRunSpeed(TheRandom().Range(_settings.minRunSpeed, _settings.maxRunSpeed));
  co_return unit;
}

Task<HumanBotUnit*> PedestriansHandler::SpawnWandererAsync(core::UnitSettings* settings, Vec3 position,
                                                           Quat rotation) {
  HumanBotUnit* unit = co_await AddPedestrian(settings, position, rotation);
  if (unit) unit->SetWanderType(WanderType::Dynamic);
  co_return unit;
}

void PedestriansHandler::SpawnNearPlayer(int count) {
  // Before Init there is no player, and the call does nothing.
  const engine::Node* mover = _player ? _player->GetMovingTransform() : nullptr;
  for (int i = 0; mover && i < count; ++i) {
    std::optional<Vec3> position = FindPositionNear(mover->Position(), _player->GetDirection());
    // A miss isn't made up for, so fewer than count may appear.
    if (!position) continue;
    SpawnTasks::Observe(SpawnWandererAsync(_catalog.GetRandomNpc(), AboveGround(*position),
                                           Quat::Yaw(TheRandom().Range(0.0f, 360.0f))));
  }
}

std::optional<Vec3> PedestriansHandler::FindPositionNear(Vec3 origin, Vec3 cameraForward) const {
  std::optional<Vec3> found;
  // Stops at the first point on the mesh that is out of view. Straight ahead the dot is 1 and the
  // search goes on; at right angles it is 0 and the point is taken. If all are in view the last
  // one found serves, and only when no try met the mesh is the result empty.
  for (int tries = 0; tries < kNearPlayerTries; ++tries) {
    Vec3 direction = InsideDisc().Normalized(), onMesh;
    Vec3 point = origin + direction * TheRandom().Range(kNearPlayerMinDistance, kNearPlayerMaxDistance);
    if (!_paths->GetNearestPedestrianPosition(point, onMesh, kNearPlayerMaxError)) continue;
    found = onMesh;
    if (Vec3::Dot(cameraForward, direction) < kNearPlayerViewDot) break;
  }
  return found;
}

// Construction needs just the data and the spawn budget; the player, paths and units are handed
// over in the second step, through Init.
static const scene::SceneObject<PedestriansHandler> row(
    "PedestriansHandler",
    [](scene::GamePlayHandler& game) {
      return std::make_unique<PedestriansHandler>(game, *game.ProviderContainer->Data->pedestriansManagerData,
                                                  game.Find<SpawnManager>()->Budget);
    },
    [](scene::GamePlayHandler& game, PedestriansHandler& self) {
      self.Init(*game.PlayerHandler, *game.Find<PathHandler>(), game.Find<SpawnManager>()->Npc,
                *game.PedestrianStunHandler);
    },
    &scene::GamePlayHandler::PedestriansHandler);

}  // namespace npc
