/*
 * Runs an escort from the guarded wait to the arrival at the camp. Start spawns the guards and the
 * person; UpdateFrame then goes through UpdateWaiting until the guards are dead and the player is
 * near, and through UpdateFollowing from there on. An EscortRide, made anew for each spawned
 * person, handles the car, and its OnLeftEvent sets him following on foot again. _attempt ties
 * every asynchronous spawn to the run that asked for it.
 */
#include "game/adventures/tasks/escort_task.h"

#include "engine/base/clock.h"
#include "engine/content/content.h"
#include "engine/engine.h"
#include "engine/nav/nav_agent.h"
#include "engine/render/cameras/camera.h"
#include "engine/scene/node.h"
#include "game/adventures/tasks/adventure_camp_npc.h"
#include "game/adventures/tasks/escort_ride.h"
#include "game/adventures/world/biome_root.h"
#include "game/core/assets/instantiate.h"
#include "game/core/text/word_ids.h"
#include "game/npc/spawning/spawn_tasks.h"
#include "game/npc/spawning/unit_manager.h"
#include "game/npc/units/human_bot_unit.h"
#include "game/player/player_handler.h"
#include "game/scene/characters/follower.h"

namespace adventures {

using engine::Node;
using engine::Vec3;
using npc::HumanBotUnit;

EscortTask::EscortTask(const EscortTaskSettings& settings, const AdventureTaskContext& context)
    : AdventureTask(settings, context), _settings(settings), _guards(context, true, false) {}

EscortTask::~EscortTask() = default;

void EscortTask::Start() {
  Stop();
  _guards.Spawn(_settings.Guards);
  TellOfGuards();
  SpawnNpc();
}

// First they have to go.
void EscortTask::TellOfGuards() {
  const bool isGuarded = !_guards.AllDead();
  // This is called every frame while he waits, so progress and goal are set only when they differ.
  if (isGuarded && (_guards.Dead() != Current() || _guards.Total() != Total()))
    SetProgress(_guards.Dead(), _guards.Total());
  const core::WordIDs goal = isGuarded ? core::WordIDs::adventure_beat_guards : _settings.Goal;
  if (Goal() != goal) SetGoal(goal);
}

void EscortTask::Stop() {
  // Makes a spawn that is still under way stale: when it resumes, it finds another number and
  // gives the person back.
  ++_attempt;
  _guards.Release();
  _isFollowing = _isArrivedByVehicle = _isSpawning = false;
  RemoveArrow();
  // The ride works on the person, so it goes first and frees its seat and actor before he is
  // released.
  _ride.reset();
  engine::Ref<HumanBotUnit> npc = std::exchange(_npc, {});
  if (!npc) return;
  AdventureCampNpc::Restore(*npc);
  Context.NpcManager->Release(npc.Get());
}

// Hands him over to the caller: with _npc empty, Stop no longer restores or releases him.
HumanBotUnit* EscortTask::TakeNpc() { return std::exchange(_npc, {}).Get(); }

// --- he waits ---

void EscortTask::SpawnNpc() {
  // UpdateFrame calls this again as long as he is missing, so an early return only puts the
  // attempt off. That covers a person of the same settings who is still leaving, as well as a
  // missing point.
  if (_isSpawning || !_settings.Npc || Context.NpcManager->IsAnyLeaving(_settings.Npc)) return;
  _camp = Context.Biome->GetPoint(_settings.CampPointId);
  if (!_camp || !Context.Biome->GetPoint(_settings.NpcPointId)) return;
  _isSpawning = true;
  npc::SpawnTasks::Observe(Spawn(this, Context, _attempt));
}

// The context is taken by value, so that the person can still be given back when the task is gone
// after the wait.
engine::Task<> EscortTask::Spawn(engine::Ref<EscortTask> self, AdventureTaskContext context, int attempt) {
  const Node& point = *context.Biome->GetPoint(self->_settings.NpcPointId);
  HumanBotUnit* npc = nullptr;
  std::exception_ptr error;
  try {
    npc = co_await context.NpcManager->PoolAsync(self->_settings.Npc, point.Position(), point.Rotation());
  } catch (...) {
    // Kept for later, so that the retry delay and the flag below are still dealt with; co_await is
    // not allowed inside a handler.
    error = std::current_exception();
  }
  bool isWanted = self && self->_attempt == attempt && !self->IsCompleted();
  if (npc && isWanted) self->Welcome(*npc);
  if (npc && !isWanted) context.NpcManager->Release(npc);
  // _isSpawning stays set during the delay, which keeps UpdateFrame from asking the pool again
  // every frame.
  if (!npc && isWanted) co_await engine::Delay(AdventureEnemyGroup::RetryDelay);
  // After a restart the flag belongs to the newer spawn, and an old one must not clear it.
  if (self && self->_attempt == attempt) self->_isSpawning = false;
  if (error) std::rethrow_exception(error);
}

void EscortTask::Welcome(HumanBotUnit& npc) {
  AdventureCampNpc::Prepare(npc);
  _npc = npc;
  _ride = std::make_unique<EscortRide>(_settings.Ride, npc, _camp.Get(), *Context.PlayerHandler);
  _ride->OnLeftEvent.Add(this, &EscortTask::OnLeftVehicle);
  CreateArrow();
}

void EscortTask::CreateArrow() {
  _isGuarded = !_guards.AllDead();
  const std::string& key = _settings.Arrow.prefab.key;
  auto* looks = key.empty() ? nullptr : engine::TheContent().Find<engine::Template>(key);
  if (!looks) return;
  _arrowHolder = Node::Build("EscortArrow", &Context.Biome->GetNode(), [&](Node& holder) {
    auto& follower = holder.AddComponent<scene::Follower>();
    follower.SetTarget(_npc->Model());
    follower.SetOffset(_settings.Arrow.height);
    holder.SetPosition(_npc->Position() + Vec3::Up() * _settings.Arrow.height);
    core::Instantiate(*looks, {.parent = &holder});
  });
  SetArrowShown(!_isGuarded);
}

void EscortTask::SetArrowShown(bool shown) {
  if (_arrowHolder) _arrowHolder->SetActive(shown);
}

void EscortTask::RemoveArrow() {
  if (_arrowHolder) _arrowHolder->Destroy();
  _arrowHolder.Clear();
}

void EscortTask::UpdateFrame() {
  _guards.UpdateArrows();
  if (IsCompleted()) return;
  if (!_npc || !_npc->IsSpawned()) {
    if (_isSpawning) return;
    // The pool had nobody, or took him back: without him the task would never end.
    RemoveArrow();
    _ride.reset();
    _npc.Clear();
    // The next person appears at his first point again, so the task falls back to waiting, with
    // the goal that goes with it.
    if (std::exchange(_isFollowing, false)) SetGoal(_settings.Goal);
    return SpawnNpc();
  }
  // Not an else: UpdateWaiting may just have started the following, which then begins in the same
  // frame.
  if (!_isFollowing) UpdateWaiting();
  if (_isFollowing) UpdateFollowing();
}

void EscortTask::UpdateWaiting() {
  TellOfGuards();
  bool isGuarded = !_guards.AllDead();
  if (isGuarded != _isGuarded) {
    _isGuarded = isGuarded;
    SetArrowShown(!isGuarded);
  }
  const Node* player = Context.PlayerHandler->GetAttacker();
  if (!isGuarded && player &&
      Vec3::Distance(player->Position(), _npc->Position()) <= _settings.Follow.startDistance)
    StartFollowing();
}

// --- he follows ---

void EscortTask::StartFollowing() {
  _isFollowing = true;
  _npc->StopReactionsOnPlayer();
  if (_settings.Follow.runSpeed > 0) _npc->SetRunSpeed(_settings.Follow.runSpeed);
  _npc->StartFollowCompanion(Context.PlayerHandler->GetAttacker());
  _lagTime = 0;
  SetGoal(_settings.BringGoal);
}

void EscortTask::UpdateFollowing() {
  // Only a vehicle that the player drives counts. If he is a mere passenger this is null, and a
  // seated companion gets out.
  vehicles::IEnterableVehicle* vehicle =
      Context.PlayerHandler->IsDriver() ? Context.PlayerHandler->GetCurrentVehicle() : nullptr;
  _ride->UpdateFrame(vehicle);
  // A camp that is gone gives 0, which counts as arrived.
  float distance = _camp ? Vec3::Distance(_ride->GetPosition(), _camp->Position()) : 0;
  if (_ride->IsRiding()) {
    _lagTime = 0;
    if (distance > ArrivalDistance || !_ride->IsSeated()) return;
    // He may be set down more than 8 m from the camp. With the flag he finishes once on foot,
    // instead of boarding again.
    _isArrivedByVehicle = true;
    return _ride->Leave();
  }
  if (distance <= ArrivalDistance || _isArrivedByVehicle) return Finish();
  if (_ride->TryBoard(vehicle)) return SetArrowShown(false);
  UpdateOnFoot();
}

void EscortTask::UpdateOnFoot() {
  const Node* player = Context.PlayerHandler->GetAttacker();
  if (!player) return;
  float distance = Vec3::Distance(_ride->GetPosition(), player->Position());
  // With the default settings, someone 35 m away and out of view is brought along at once, while
  // someone 10 m away has 3 seconds to come back within 6 m. Being in view does not spare him the
  // second rule.
  if (distance > _settings.Follow.catchUpDistance && !IsOnScreen()) {
    BringToPlayer();
    distance = Vec3::Distance(_ride->GetPosition(), player->Position());
  }
  if (distance <= _settings.LagDistance) {
    _lagTime = 0;
  } else if ((_lagTime += engine::TheClock().DeltaTime()) >= LagTime) {
    BringToPlayer();
  }
}

bool EscortTask::IsOnScreen() const {
  const engine::Camera* camera = Context.PlayerHandler->GetCurrentCamera();
  if (!camera) return false;
  Vec3 seen = camera->ViewMatrix().Point(_npc->Position() + Vec3::Up());
  engine::Matrix projection = camera->Projection();
  // The projection test without its division: x times the scale, over depth, must lie between -1
  // and 1. With a scale of 1, a point 5 m ahead is in view 3 m to the side but not 6 m. Depth must
  // be positive, or points behind the camera would pass.
  return seen.z > 0 && std::fabs(seen.x * projection.At(0, 0)) < seen.z &&
         std::fabs(seen.y * projection.At(1, 1)) < seen.z;
}

void EscortTask::BringToPlayer() {
  const Node& player = *Context.PlayerHandler->GetMovingTransform();
  Vec3 ahead = player.Forward().Flat();
  ahead = ahead.SqrLength() > 0.01f ? ahead.Normalized() : Vec3(0, 0, 1);
  float behind = Context.PlayerHandler->IsDriver() ? BringBehindDriver : BringBehindWalker;
  const engine::NavAgent* agent = _npc->Agent();
  engine::NavHit spot;
  // If no spot is found he stays put and _lagTime is not reset, so the next frame tries again if
  // he still lags.
  if (!engine::TheNavigation().FindNearest(player.Position() - ahead * behind, BringSearchRadius,
                                           agent ? agent->agentType : 0, engine::kAllAreas, &spot))
    return;
  _npc->Teleport(spot.position, engine::Quat::LookRotation(ahead));
  _lagTime = 0;
}

void EscortTask::OnLeftVehicle() {
  if (!_npc || !_isFollowing) return;
  _npc->StartFollowCompanion(Context.PlayerHandler->GetAttacker());
  SetArrowShown(true);
}

// Ends the following but keeps _npc, so that TakeNpc can pass him on or Stop can release him.
void EscortTask::Finish() {
  _npc->StopFollowCompanion(npc::Behaviour::Passive);
  _npc->StartReactionsOnPlayer();
  RemoveArrow();
  Complete();
}

}  // namespace adventures
