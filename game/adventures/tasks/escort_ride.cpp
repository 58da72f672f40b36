/*
 * Takes an escorted person into the player's vehicle and out again, as a small state machine.
 * TryBoard asks for a seat, OnEnterVehicle swaps the person for the actor, and the animator's
 * callbacks move the state on. OnExitVehicle either starts the way out or, when no usable spot is
 * found, goes to Landing, where TryLand keeps looking beside the player. Finish ends both ways and
 * raises OnLeftEvent. UpdateFrame has to keep running, as the timeout and the landing depend on
 * it.
 */
#include "game/adventures/tasks/escort_ride.h"

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/nav/nav_agent.h"
#include "engine/physics/collider.h"
#include "engine/scene/node.h"
#include "game/adventures/tasks/adventure_task_settings.h"
#include "game/core/base/tags_layers.h"
#include "game/npc/spawning/spawn_tasks.h"
#include "game/npc/units/human_actor_unit.h"
#include "game/npc/units/human_bot_unit.h"
#include "game/player/player_handler.h"
#include "game/player/rigs/rig_animator.h"
#include "game/scene/gameplay/game_play_handler.h"

namespace adventures {

using core::TagsLayers;
using engine::Node;
using engine::Pose;
using engine::Quat;
using engine::Vec3;
using vehicles::IEnterableVehicle;

namespace {

// What counts as ground for the exit check. Vehicles and characters are left out, so that the ray
// does not stop on the car he is leaving or on somebody beside it.
engine::LayerMask GroundMask() {
  return ~engine::LayerMask(
      TagsLayers::MaskOf({TagsLayers::Vehicles, TagsLayers::LayerPlayer, TagsLayers::LayerAICharacter,
                          TagsLayers::LayerIgnoreRaycast}));
}

Vec3 AheadOf(const Node& node) {
  // A node that looks almost straight up or down has next to no flat direction. Below a length of
  // 0.1 (0.01 squared) +Z stands in, as normalizing would give nonsense.
  Vec3 ahead = node.Forward().Flat();
  return ahead.SqrLength() > 0.01f ? ahead.Normalized() : Vec3(0, 0, 1);
}

}  // namespace

EscortRide::EscortRide(const EscortRideSettings& settings, npc::HumanBotUnit& npc, Node* destination,
                       player::PlayerHandler& player)
    : _settings(settings), _npc(npc), _player(player), _destination(destination) {
  scene::GamePlayHandler* game = scene::GamePlayHandler::Instance;
  if (game && settings.rigAnimation) {
    _animator = std::make_unique<player::RigAnimator>(*game, *settings.rigAnimation);
    _animator->Init(game->EffectsHandler);
  }
  // Runs in the background. Until the actor has come, and also without an animator, CanBoard
  // refuses and he goes on foot.
  if (settings.actor) npc::SpawnTasks::Observe(SpawnActor(this, settings.actor));
}

EscortRide::~EscortRide() { Release(); }

engine::Task<> EscortRide::SpawnActor(engine::Ref<EscortRide> self, core::UnitSettings* settings) {
  npc::HumanActorUnit* actor =
      co_await self->_actors.PoolAsync(settings, self->_npc->Position(), self->_npc->Rotation());
  if (!self) co_return;
  // Release has already run and will not do its work twice, so an actor that comes late is handed
  // back here.
  if (self->_isReleased) {
    self->_actors.Release(actor);
    co_return;
  }
  actor->Hide();
  self->_actor = actor;
}

Vec3 EscortRide::GetPosition() const {
  // While Landing he is out of the car but has no place yet, so the player's position stands for
  // his. In the other riding states the actor is the one that moves along.
  if (_state == State::Landing) return _player.GetMovingTransform()->Position();
  if (IsRiding() && _actor && _actor->IsSpawned()) return _actor->Position();
  return _npc ? _npc->Position() : Vec3();
}

// --- in ---

bool EscortRide::CanBoard(IEnterableVehicle* vehicle) const {
  return !_isReleased && _state == State::OnFoot && _animator && _actor && _actor->IsSpawned() && vehicle &&
         vehicle->GetVehicleGo() && vehicle->CanEnterPassenger();
}

bool EscortRide::TryBoard(IEnterableVehicle* vehicle) {
  if (!CanBoard(vehicle) ||
      Vec3::Distance(vehicle->GetVehicleGo()->Position(), _npc->Position()) > _settings.boardingDistance)
    return false;
  // Both are set before the call, because OnEnterVehicle may run inside EnterPassenger and its
  // callbacks test for Boarding. A refusal puts them back.
  _vehicle = vehicle;
  _state = State::Boarding;
  if (vehicle->EnterPassenger(*this)) return true;
  _vehicle.Clear();
  _state = State::OnFoot;
  return false;
}

void EscortRide::OnEnterVehicle(player::RigUniversal& seat) {
  _npc->Hide();
  _actor->Show();
  // Wraps each step with a Ref to this ride, so that a callback arriving after its destruction
  // does nothing.
  auto still = [self = engine::Ref(this)](auto step) {
    return [=] {
      if (self) step();
    };
  };
  _animator->VehicleBoarding(*_npc, *_actor, &seat, still([this] {
    if (_actor && _actor->Transform()) _actor->SetDrivingLoop();
  }),
                             still([this] {
                               // Only from Boarding: if he was made to leave while still climbing
                               // in, a late callback must not seat him again.
                               if (_state == State::Boarding) _state = State::Seated;
                             }),
                             still([this] { Leave(); }));
}

void EscortRide::UpdateFrame(IEnterableVehicle* playerVehicle) {
  float now = engine::TheClock().Time();
  if (_state == State::Leaving) {
    // The fallback for an animation that does not report its end: after 3 seconds he is put on his
    // feet anyway.
    if (now - _leaveTime > LeaveTimeout) Finish();
  } else if (_state == State::Landing) {
    if (!playerVehicle) TryLand();
  } else if (IsSeated() && (!playerVehicle || !(_vehicle == playerVehicle) || !_vehicle->GetVehicleGo())) {
    Leave();
  }
}

// --- out ---

void EscortRide::Leave() {
  if (!IsSeated()) return;
  if (_vehicle && _vehicle->GetVehicleGo()) {
    // A Ref of its own, because OnExitVehicle clears _vehicle and may run inside ExitPassenger.
    engine::Ref<IEnterableVehicle> vehicle = _vehicle;
    vehicle->ExitPassenger(*this);
    // It had no room for him to get out.
    auto* seats =
        IsSeated() ? vehicle->GetVehicleGo()->GetComponent<vehicles::IVehiclePassengers>() : nullptr;
    if (seats) seats->RemovePassenger(*this);
  }
  // If ExitPassenger has already led to this call, he is no longer seated and it returns at once.
  OnExitVehicle();
}

void EscortRide::OnExitVehicle() {
  if (!IsSeated()) return;
  Pose exit;
  // Has to come before _vehicle is cleared, as FindExitPose needs the vehicle to get clear of its
  // body.
  bool hasExit = FindExitPose(exit);
  _vehicle.Clear();
  bool hasActor = _actor && _actor->IsSpawned();
  if (!hasExit) {
    _state = State::Landing;
    if (hasActor) _actor->UnsetRig(), _actor->Hide();
    return;
  }
  _state = State::Leaving;
  _leaveTime = engine::TheClock().Time();
  _exit = exit;
  _npc->Teleport(exit.position, exit.rotation);
  if (!hasActor || !_actor->IsVisible()) return Finish();
  _actor->SetFallingLoop();
  _animator->VehicleUnBoarding(*_npc, *_actor, exit.position, exit.rotation, [self = engine::Ref(this)] {
    if (self) self->Finish();
  });
}

void EscortRide::Finish() {
  // The animation, its timeout and the landing all end here. The first to arrive changes the
  // state, so OnLeftEvent is raised once per exit, and its listeners already find him on foot.
  if (_state != State::Leaving) return;
  _state = State::OnFoot;
  if (_actor && _actor->IsSpawned()) _actor->Hide();
  if (_npc && _npc->IsSpawned()) {
    _npc->Show();
    _npc->Teleport(_exit.position, _exit.rotation);
  }
  OnLeftEvent();
}

bool EscortRide::FindExitPose(Pose& pose) {
  pose = {GetPosition(), _npc->Rotation()};
  if (Node* vehicle = _vehicle ? _vehicle->GetVehicleGo() : nullptr) MoveOutOf(*vehicle, pose);
  // For a spot at height 10 the ray runs from 11 down to 7, so ground more than 3 metres below the
  // spot does not count. After that the spot must also snap to the navigation mesh and have a way
  // to the destination.
  constexpr float kAbove = 1, kDeep = 4;  // metres
  return engine::ThePhysics().Raycast(pose.position + Vec3::Up() * kAbove, -Vec3::Up(), kDeep,
                                      GroundMask()) &&
         Sample(pose.position, GroundSearchRadius, pose.position) && LeadsOn(pose.position);
}

void EscortRide::MoveOutOf(Node& vehicle, Pose& exit) {
  Vec3 middle = vehicle.Position();
  exit.position = _vehicle->GetNearExitPosition(exit.position);
  Vec3 way = (exit.position - middle).Flat();
  if (way.SqrLength() < 0.01f) {  // on the side where the player is not
    way = vehicle.Right().Flat().Normalized();
    if (Vec3::Dot(way, _player.GetMovingTransform()->Position() - middle) > 0) way = -way;
  }
  float length = way.Length();
  way = length > 1e-5f ? way / length : Vec3();
  float surface = SurfaceDistance(vehicle, way);
  // With the side 1.2 m from the middle, a spot 0.5 m out is pushed to 1.2 m, and ExitOffset makes
  // it 2.2 m. A spot 2 m out is already clear and ends at 3 m.
  if (length < surface) {
    float height = exit.position.y;
    exit.position = middle + way * surface;
    exit.position.y = height;
  }
  exit.position += way * ExitOffset;
  Vec3 ahead = vehicle.Forward().Flat();
  if (ahead.SqrLength() > 0.01f) exit.rotation = Quat::LookRotation(ahead);
}

// From the vehicle's middle to its side.
float EscortRide::SurfaceDistance(const Node& vehicle, Vec3 direction) const {
  float farthest = 0;
  if (direction.SqrLength() == 0) return farthest;
  // The rays run inwards from 8 m out, at two heights because the body may be wider at one of
  // them. A hit after 6.5 m means a side 1.5 m from the middle, and the farthest one counts. Other
  // vehicles are skipped, and no hit at all gives 0.
  for (float height : {0.0f, 0.6f}) {
    Vec3 middle = vehicle.Position() + Vec3::Up() * height;
    engine::Hit hits[16];
    int count = engine::ThePhysics().RaycastAll(middle + direction * SurfaceProbeDistance, -direction,
                                                SurfaceProbeDistance, TagsLayers::VehiclesLayer, hits);
    for (int i = 0; i < count; ++i) {
      if (hits[i].collider->GetNode().IsBelow(vehicle))
        farthest = std::max(farthest, SurfaceProbeDistance - hits[i].distance);
    }
  }
  return farthest;
}

bool EscortRide::Sample(Vec3 at, float radius, Vec3& found) const {
  const engine::NavAgent* agent = _npc->Agent();
  engine::NavHit hit;
  if (!engine::TheNavigation().FindNearest(at, radius, agent ? agent->agentType : 0, engine::kAllAreas, &hit))
    return false;
  found = hit.position;
  return true;
}

// To where he is brought.
bool EscortRide::LeadsOn(Vec3 from) const {
  Vec3 camp;
  // With no destination to test against, every spot passes; otherwise he would stay in Landing for
  // good.
  if (!_destination || !Sample(_destination->Position(), DestinationSearchRadius, camp)) return true;
  static std::vector<Vec3> corners;
  const engine::NavAgent* agent = _npc->Agent();
  return engine::TheNavigation().FindPath(from, camp, agent ? agent->agentType : 0, engine::kAllAreas,
                                          corners) == engine::PathState::Complete;
}

// There was no safe place to get out. He is set down beside the player as soon as there is one.
void EscortRide::TryLand() {
  float now = engine::TheClock().Time();
  // At most one search every half second, as each may need two path queries.
  if (now < _nextLandingCheck) return;
  _nextLandingCheck = now + LandingCheckInterval;
  const Node& player = *_player.GetMovingTransform();
  Vec3 spot, behind;
  if (!Sample(player.Position(), LandingSearchRadius, spot) || !LeadsOn(spot)) return;
  Vec3 ahead = AheadOf(player);
  // Behind the player is preferred, but only if the camp can be reached from there too; if not,
  // the spot at the player's own position stays.
  if (Sample(spot - ahead * LandingDistance, LandingSearchRadius, behind) && LeadsOn(behind)) spot = behind;
  _exit = {spot, Quat::LookRotation(ahead)};
  _npc->Teleport(_exit.position, _exit.rotation);
  // Finish acts only on Leaving, so the state passes through it although no animation plays.
  _state = State::Leaving;
  Finish();
}

void EscortRide::Release() {
  // Both the owner and the destructor may call this. The flag makes the second call do nothing and
  // also tells a pending SpawnActor that its actor is no longer wanted.
  if (std::exchange(_isReleased, true)) return;
  Node* vehicle = IsSeated() && _vehicle ? _vehicle->GetVehicleGo() : nullptr;
  auto* seats = vehicle ? vehicle->GetComponent<vehicles::IVehiclePassengers>() : nullptr;
  // The vehicle was handed a reference to this ride, so the seat is freed before the ride can be
  // destroyed.
  if (seats) seats->RemovePassenger(*this);
  _vehicle.Clear();
  _state = State::OnFoot;
  if (_animator) _animator->Dispose();
  if (_actor) _actors.Release(_actor.Get());
  _actor.Clear();
}

}  // namespace adventures
