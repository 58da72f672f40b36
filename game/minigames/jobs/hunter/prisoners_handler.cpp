#include "game/minigames/jobs/hunter/prisoners_handler.h"

#include "game/core/base/selecting.h"
#include "game/map/targets/map_entity.h"
#include "game/minigames/jobs/job_manager_data.h"
#include "game/minigames/mini_game_machine.h"
#include "game/minigames/orders/job_places.h"
#include "game/minigames/orders/zone.h"
#include "game/minigames/rewards/mini_game_handler.h"
#include "game/npc/brain/npc_brain.h"
#include "game/npc/spawning/spawn_tasks.h"
#include "game/npc/traffic/path_handler.h"
#include "game/npc/units/human_bot_unit.h"
#include "game/player/player_handler.h"
#include "game/scene/gameplay/game_manager_data.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/screens/dynamic_world_ui_handler.h"

namespace minigames {

namespace {

using engine::Routine;
using engine::TheRandom;
using engine::Vec3;
using npc::Prisoner;
using Self = PrisonersHandler;

constexpr auto kJob = core::MiniGameType::Hunter;

void StopWatching(Prisoner& prisoner) {
  if (prisoner.HumanBotUnit()) prisoner.HideOnMap();
  prisoner.RemoveListeners();
}

}  // namespace

Self::PrisonersHandler(core::ICoroutineHandler& coroutines, const HunterSettings& settings)
    : _settings(settings),
      _calls(settings),
      _spawnWorker(&coroutines, settings.spawnWorker),
      _huntingWorker(&coroutines, settings.huntingWorker) {}

void Self::Init(const JobWorld& world) {
  _world.emplace(world);
  _targetHandler.emplace(world, _settings.searchingRadius);
  _hunterState = &world.machine.HunterState;
  _zone = Zone::Create(Zone::kSearchTemplate, world.root);
  _spawnWorker.SetProcessCallback([this] { return OrderProcess(); });
  _huntingWorker.SetProcessCallback([this] { return HuntingProcess(), Routine(); });
}

void Self::AddListeners() {
  HunterState& job = *_hunterState;
  _listening.Add(job.OnEnterStateEvent,
                 [this] { _calls.rejectCount = 0, _calls.isFirstOrderCreated = false; });
  _listening.Add(job.OnExitStateEvent, this, &Self::EndHunt);
  _listening.Add(job.OnEnterWaitingCallEvent, this, &Self::UpdateOrderDelay);
  _listening.Add(job.OnExitWaitingDecisionEvent, [this](bool withReject) {
    _calls.rejectCount += withReject;
    if (withReject) CancelPrisoners();
  });
  _listening.Add(job.OnEnterOrderEvent, [this](const HunterOrderPtr& hunt) {
    _zone->ShowAt(hunt->Order->Destination.Transform->Position(), _settings.searchingRadius);
    _huntingWorker.Start();
  });
  _listening.Add(job.OnEnterSearchingZoneEvent, [this] {
    for (const PrisonerPtr& prisoner : _currentGroup) prisoner->ShowOnMap();
  });
  _listening.Add(job.OnCompleteOrderEvent, [this](auto&) {
    EndHunt();
    _calls.rejectCount = 0;
  });
  _listening.Add(job.OnCancelOrderEvent, [this](auto&) { EndHunt(); });
  _targetHandler->AddListeners();
}

void Self::RemoveListeners() {
  ++_spawning.Version;
  _listening.Clear();
  if (_targetHandler) _targetHandler->RemoveListeners();
}

// --- calls ---

void Self::UpdateOrderDelay() { _calls.Restart(_world->HasAutoOrder(kJob), _settings.spawnDelay.Random()); }

Routine Self::OrderProcess() {
  npc::Releaser<Prisoner>(_settings.releaseSettings)
      .TryRelease(_prisoners, _world->player.GetCameraTransform(),
                  [this](Prisoner& prisoner) { ReleasePrisoner(prisoner); });
  co_yield engine::Wait::Seconds(_settings.releaseDelay);

  if (_world->rewards.IsRewardsScreenOpened()) co_return;
  // The police have no work for whom they chase, and their call would hide the road from him.
  if (_world->player.IsWanted()) {
    if (_hunterState->IsWaitingDecision()) {
      _world->machine.HunterCancelDecision(false);
      CancelPrisoners();
    }
    co_return;
  }
  if (_hunterState->IsWaitingDecision()) {
    if (_calls.IsCallExpired()) _world->machine.HunterCancelDecision();
  } else if (_hunterState->IsWaitingCall() && _calls.IsCallDue() && !_spawning.RequestPending) {
    npc::SpawnTasks::Observe(RequestOrderAsync());
  }
}

engine::Task<> Self::RequestOrderAsync() {
  engine::Ref self(this);
  PendingRequest pending(*this, _spawning);
  CancelPrisoners();
  HunterOrderPtr order = CreateOrder(_world->player.GetPosition());
  bool isWhole = false;
  try {
    isWhole = co_await SpawnAsync(order);
  } catch (...) {
    if (self) DropGroup();
    throw;
  }
  if (!self) co_return;
  if (!isWhole) co_return DropGroup();
  UpdateOrderDelay();
  _calls.isFirstOrderCreated = true;
  _world->machine.HunterRequestDecision(order);
}

HunterOrderPtr Self::CreateOrder(Vec3 from) const {
  const auto& difficulty = core::Selecting::SelectOneByWeights(_settings.orderDifficulties);
  const auto& band = core::Selecting::SelectOneByWeights(_settings.orderDistances);
  const OrderDestination& scene = ChooseDestination(_world->places.inTheLane, from, band);
  auto hunt = std::make_shared<HunterOrder>();
  OrderWork work{Vec3::Distance(from, scene.Transform->Position())};
  for (const HunterOrderTarget& target : core::Selecting::SelectOneByWeights(difficulty.groups).targets) {
    hunt->Targets.push_back(&target);
    work.extraPrice += target.killPrice.RandomInt();
    work.extraTime += target.killTime;
  }
  hunt->Title = _settings.CallTitle();
  hunt->Order = std::make_shared<Order>(QuoteOrder("hunter_order", _settings, difficulty, work,
                                                   _world->RatesOf(kJob, difficulty.tokensReward)));
  hunt->Order->Destination = scene;
  return hunt;
}

// Most of the zone is houses and their closed yards. With one try for each man, big groups would hardly ever come.
std::optional<Vec3> Self::FindSpot(Vec3 centre) const {
  constexpr int kAttempts = 8;
  float error = _settings.SpawnErrorDistance();
  for (int attempt = 0; attempt < kAttempts; ++attempt) {
    engine::Vec2 shift = TheRandom().InsideCircle() * _settings.SpawnRadius();
    Vec3 spot;
    npc::PathHandler::Path way;
    if (_world->paths.GetNearestPedestrianPosition(centre + Vec3(shift.x, 0, shift.y), spot, error) &&
        _world->paths.IsReachableByPedestrian(centre, spot, way, error) && !way.empty() &&
        Vec3::Distance(way.back(), spot) < error) {
      return spot;
    }
  }
  return std::nullopt;
}

engine::Task<bool> Self::SpawnAsync(HunterOrderPtr order) {
  engine::Ref self(this);
  int version = _spawning.Version;
  Vec3 address = order->Order->Destination.Transform->Position(), centre;
  if (!_world->paths.GetNearestPedestrianPosition(address, centre, _settings.searchingRadius) ||
      _lastSpawnPositions.IsNear(centre, _settings.minDistanceBetweenSpawns)) {
    co_return false;
  }
  _lastSpawnPositions.Remember(centre);

  for (size_t i = 0; i < order->Targets.size(); ++i) {
    std::optional<Vec3> spot = FindSpot(centre);
    if (!spot) co_return false;
    npc::HumanBotUnit* unit =
        co_await _world->PoolPerson(order->Targets[i]->unitTemplate, *spot, TheRandom().Range(0.0f, 360.0f));
    if (!self) co_return false;
    if (version != _spawning.Version || !_hunterState->IsWaitingCall()) {
      _world->people.Release(unit);
      co_return false;
    }
    AddPrisoner(int(i), *unit, centre);
  }
  co_return true;
}

void Self::AddPrisoner(int id, npc::HumanBotUnit& unit, Vec3 centre) {
  auto prisoner = std::make_shared<Prisoner>(id, unit, &_world->worldUI.PoolHealthSlider());
  engine::Node& body = unit.Brain()->GetNode();
  if (!body.GetComponent<map::MapEntityVisibility>()) map::AddMapEntity(body, "map/icons/enemy");
  prisoner->AddListeners();
  prisoner->OnDeadEvent.Add(this, &Self::OnDead);
  prisoner->OnDamagedEvent.Add(
      this, [this](Prisoner& who) { _world->machine.HunterUpdateTargetHealth(who.ID, who.Health()); });
  _prisoners.push_back(prisoner);
  _currentGroup.push_back(prisoner);
  engine::TheRoutines().Start(ExtraInitialDelayed(prisoner, centre), this);
}

Routine Self::ExtraInitialDelayed(PrisonerPtr prisoner, Vec3 centre) {
  npc::HumanBotUnit& unit = *prisoner->HumanBotUnit();
  npc::NpcBrain& brain = *unit.Brain();
  unit.SetWalkSpeed(_settings.pedestrianSpeed->walkingSpeed.Random());
  unit.SetRunSpeed(_settings.pedestrianSpeed->runningSpeed.Random());
  brain.senses.detectionRadius = std::trunc(_settings.playerDetectionRadius);
  brain.walk.minWaitTime = 0, brain.walk.maxWaitTime = 1;
  unit.SetWanderRadius(_settings.SpawnRadius());
  unit.ClearWaypoints();
  unit.SetBehaviour(npc::Behaviour::Aggressive);
  unit.SetConfidence(npc::Confidence::Foolhardy);
  unit.SetPlayerRelation(npc::Relation::Enemy);
  unit.SetDefaultMovementType(npc::MovementState::Run);
  unit.SetMovementType(npc::MovementState::Run);
  unit.SetWanderDynamic();
  co_yield engine::Wait::Frame();

  if (std::ranges::count(_currentGroup, prisoner) == 0) co_return;
  prisoner->HumanBotUnit()->SetDynamicWanderPosition(centre);
  prisoner->HideOnMap();
}

// --- the hunt ---

void Self::HuntingProcess() {
  const Order& order = *_hunterState->Order()->Order;
  float distance = Vec3::Distance(_world->PlayerPosition(), order.Destination.Transform->Position());
  _world->machine.HunterUpdateRemainingDistance(std::max(distance - _settings.searchingRadius, 0.0f));
  _world->machine.HunterUpdateRemainingTime(order.Time - (JobWorld::Now() - _hunterState->OrderStartTime()));
}

void Self::OnDead(Prisoner& prisoner) {
  StopWatching(prisoner);
  if (std::erase_if(_currentGroup, [&](auto& member) { return member.get() == &prisoner; }) == 0) return;
  MiniGameMachine& machine = _world->machine;
  machine.HunterUpdateTargetHealth(prisoner.ID, 0);
  if (!_currentGroup.empty()) return;
  if (!_hunterState->IsOrder()) return machine.HunterCancelDecision(false);  // nobody is left to be hunted
  machine.HunterCompleteOrder(
      ChooseBonus(_settings.orderBonuses, _hunterState->RemainingTime(), _hunterState->Order()->Order->Time));
}

void Self::EndHunt() {
  CancelPrisoners();
  _huntingWorker.Stop();
}

// They stay in the world, and hostile, until nobody has seen them for a while.
void Self::CancelPrisoners() {
  ++_spawning.Version;
  _zone->ShrinkAway(_settings);
  for (const PrisonerPtr& prisoner : std::exchange(_currentGroup, {})) {
    prisoner->SetState(npc::PrisonerState::Canceled);
    StopWatching(*prisoner);
  }
}

void Self::DropGroup() {
  for (const PrisonerPtr& prisoner : std::exchange(_currentGroup, {})) {
    std::erase(_prisoners, prisoner);
    ReleasePrisoner(*prisoner);
  }
}

// One who is taken from the world during a hunt counts as caught.
void Self::ReleasePrisoner(Prisoner& prisoner) {
  OnDead(prisoner);
  _world->people.Release(prisoner.HumanBotUnit());
}

static const scene::SceneObject<PrisonersHandler> row(
    "PrisonersHandler",
    [](scene::GamePlayHandler& game) {
      return std::make_unique<Self>(game, *game.Data->prisonersManagerData->settings);
    },
    [](scene::GamePlayHandler& game, Self& self) { self.Init(JobWorld::Of(game)); });

}  // namespace minigames
