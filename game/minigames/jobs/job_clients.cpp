/*
 * Takes a client from the pavement into the player's vehicle and out again. Two bodies stand for
 * him: the bot unit, which waits and walks, and an actor pooled for the ride, which Board puts in
 * the bot's place and GetOut takes away again. During the drive MeasureMovement stores how far the
 * player came since the last pass, and HasArrived reads that number, so the measuring has to come
 * first in a pass. Release gives both bodies back to their pools.
 */
#include "game/minigames/jobs/job_clients.h"

#include "engine/base/rng.h"
#include "engine/engine.h"
#include "game/map/targets/map_entity.h"
#include "game/minigames/jobs/client_marker.h"
#include "game/minigames/jobs/job_manager_data.h"
#include "game/minigames/states/vehicle_job_state.h"
#include "game/npc/brain/npc_brain.h"
#include "game/npc/roles/scripted/job_customers.h"
#include "game/npc/spawning/spawn_settings.h"
#include "game/npc/spawning/unit_manager.h"
#include "game/npc/stun/pedestrian_stun_handler.h"
#include "game/npc/traffic/path_handler.h"
#include "game/npc/units/human_actor_unit.h"
#include "game/npc/units/human_bot_unit.h"
#include "game/player/player_handler.h"
#include "game/player/rigs/rig_animator.h"
#include "game/vehicles/physics/dynamics/vehicle_parent.h"

namespace minigames {

using engine::Vec3;
using npc::HumanBotUnit;
using npc::JobCustomer;

// World, data and settings are kept as references, so all three must outlive this object.
JobClients::JobClients(const JobWorld& world, const JobClientsData& data,
                       const TransportJobSettings& settings)
    : _world(world), _data(data), _settings(settings) {}

// --- on the pavement ---

void JobClients::Enlist(JobCustomer& client) const {
  // Unit and brain are used untested from here on, so IsThere must hold for the client before he
  // is enlisted.
  HumanBotUnit& unit = *client.HumanBotUnit();
  engine::Node& body = unit.Brain()->GetNode();
  Mark(client);
  // A body that already has a map entity keeps it, so enlisting the same body again adds no second
  // icon.
  if (!body.GetComponent<map::MapEntityVisibility>()) map::AddMapEntity(body, "map/icons/client");
  _world.stuns.Register(unit);
  client.AddListeners();

  const npc::PedestriansSettings& gait = *_data.spawnSettings;
  // Both speeds are drawn anew for each client. The walking speed comes into play later, when
  // SetFree changes him from Run to Walk.
  unit.SetWalkSpeed(engine::TheRandom().Range(gait.minWalkSpeed, gait.maxWalkSpeed));
  unit.SetRunSpeed(engine::TheRandom().Range(gait.minRunSpeed, gait.maxRunSpeed));
  unit.ClearWaypoints();
  unit.SetWanderStationary();
  unit.SetDefaultMovementType(npc::MovementState::Run);
  unit.SetMovementType(npc::MovementState::Run);
}

// The order counts: the pointer is tested before anything is asked of the unit. Mark needs this to
// be true, while Unmark copes with a missing unit or brain.
bool JobClients::IsThere(const JobCustomer& client) {
  const HumanBotUnit* unit = client.HumanBotUnit();
  return unit && unit->IsSpawned() && unit->Brain();
}

void JobClients::Mark(JobCustomer& client) {
  engine::Node& body = client.HumanBotUnit()->Brain()->GetNode();
  if (!body.GetComponent<MiniGameClientMarker>()) body.AddComponent<MiniGameClientMarker>();
}

void JobClients::Unmark(JobCustomer& client) {
  npc::NpcBrain* brain = client.HumanBotUnit() ? client.HumanBotUnit()->Brain() : nullptr;
  auto* marker = brain ? brain->GetNode().GetComponent<MiniGameClientMarker>() : nullptr;
  if (marker) brain->GetNode().RemoveComponent(*marker);
}

// Listeners and marker go while the client still has his unit, before the pools take the bodies
// back; a pooled body that kept its marker would still pass for a client.
void JobClients::Release(JobCustomer& client) const {
  client.RemoveListeners();
  Unmark(client);
  if (client.HumanBotUnit()) client.HideOnMap();
  _world.people.Release(client.HumanBotUnit());
  _world.actors.Release(client.HumanActorUnit());
}

// --- getting in ---

engine::Task<npc::HumanActorUnit*> JobClients::PoolActor(const JobCustomer& client) const {
  // The actor is chosen by the unit's template and put where the unit stands. He arrives only
  // after a wait, in which the client may die or the player may change vehicles; CanBoard tells
  // whether boarding is still possible.
  const HumanBotUnit& unit = *client.HumanBotUnit();
  return _world.actors.PoolAsync(_data.charactersCatalog->GetActorByNpc(unit.Template()), unit.Position(),
                                 unit.Rotation(), _world.root.DestroyToken());
}

void JobClients::ReleaseActor(npc::HumanActorUnit* actor) const { _world.actors.Release(actor); }

// The client's vehicle is tested for null before the comparison, as two null vehicles would
// otherwise count as the same one.
bool JobClients::CanBoard(const JobCustomer& client) const {
  return IsThere(client) && !client.IsDead() && client.GetVehicle() &&
         client.GetVehicle() == _world.player.GetCurrentVehicle();
}

void JobClients::Board(JobCustomer& client, npc::HumanActorUnit& actor, player::RigUniversal& seat,
                       std::function<void()> onSeated, std::function<void()> onCancelled) const {
  // The client gets his actor before the animation starts, so that GetOut and Release can find it
  // through him. The looping callback refers to the actor itself, who must therefore stay in being
  // until the boarding has ended.
  client.SetHumanActorUnit(&actor);
  client.HideNpc();
  _world.rigAnimator.VehicleBoarding(
      *client.HumanBotUnit(), actor, &seat, [&actor] { actor.SetDrivingLoop(); }, std::move(onSeated),
      std::move(onCancelled));
}

// --- the drive ---

void JobClients::MeasureMovement() {
  Vec3 position = _world.PlayerPosition();
  // The exchange hands back the old position while it stores the new one. From x = 10 to x = 13
  // gives 3, which is above the default stoppingMoveDistance of 2 and counts as driving. The
  // result is a distance for each pass, not a speed, so it depends on how often the worker runs.
  _movingDistance = Vec3::Distance(std::exchange(_lastWaitingPosition, position), position);
}

// Without a started countdown the job goes on, even with no time remaining. With the default of 10
// s and a start at 100, the player at 104 has 6 s left, which are passed on to the job; at 110
// nothing is left, the timer is stopped and the job is lost. It is lost as well when there is no
// order or the order's own time has run out.
bool JobClients::KeepsJob(TransportJobState& job, float remainingTime) const {
  if (!job.IsCancelOrderStarted()) return true;
  float grace = _settings.orderCancelTime - (JobWorld::Now() - job.CancelOrderStartTime());
  if (job.IsOrder() && grace > 0 && remainingTime > 0) {
    job.UpdateOrderCancelTime(grace);
    return true;
  }
  job.StopOrderCancelTimer();
  return false;
}

bool JobClients::HasArrived(JobCustomer& client, float reach) const {
  bool isNear = Vec3::Distance(client.GetPosition(), client.GetDestination()->Position()) <= reach;
  auto* car = client.GetVehicle()
                  ? client.GetVehicle()->GetVehicleGo()->GetComponent<vehicles::VehicleParent>()
                  : nullptr;
  // Braking starts as soon as the vehicle is near, even if it still moves too fast to count as
  // standing. The pass that brakes may thus return false, and a later one finds it at rest.
  if (isNear && car) car->StopCar(_settings.stopTime);
  // Driving on or leaving the reach cancels the wait, so short stops don't add up.
  if (!isNear || _movingDistance > _settings.stoppingMoveDistance) {
    client.CancelUnBoarding();
    return false;
  }
  client.StartUnBoarding(JobWorld::Now());
  return client.GetUnBoardingDuration(JobWorld::Now()) > _settings.unBoardingTime;
}

// --- getting out ---

void JobClients::GetOut(JobCustomer& client, Vec3 exit, std::function<void(Vec3)> onLanded) const {
  constexpr float kSearch = 3;  // metres: exits lie at half a man's height
  // When no pedestrian ground is found within the search distance, the exit stays as the caller
  // gave it.
  if (Vec3 ground; _world.paths.GetNearestPedestrianPosition(exit, ground, kSearch)) exit = ground;
  engine::Quat ahead = engine::Quat::LookRotation(client.GetVehicle()->GetVehicleGo()->Forward().Flat());
  HumanBotUnit& unit = *client.HumanBotUnit();
  unit.Teleport(exit, ahead);
  client.HumanActorUnit()->SetFallingLoop();
  Unmark(client);

  // This may run long after GetOut has returned, so it holds a reference to the client and copies
  // of place and direction. The unit is teleported once more because it is shown only now.
  auto appear = [client = engine::Ref(client), exit, ahead] {
    client->HumanActorUnit()->UnsetRig();
    client->HideActor();
    client->ShowNpc();
    client->HumanBotUnit()->Teleport(exit, ahead);
  };
  // An emergency exit takes the short way even at the goal. onLanded is not called here, so a
  // caller must not wait for it.
  if (client.IsEmergencyExit() || !client.IsOnGoal()) {
    appear();
    return _world.rigAnimator.PlaySeatEffect(exit);
  }
  _world.rigAnimator.VehicleUnBoarding(unit, *client.HumanActorUnit(), exit, ahead, [=] {
    appear();
    onLanded(exit);
  });
}

// Reverses what Enlist set: dynamic wandering for stationary, Walk for Run. His positions are
// renewed before the wandering begins, since he now stands where he got out. The unit stays with
// the client until Release.
void JobClients::SetFree(JobCustomer& client) {
  HumanBotUnit& unit = *client.HumanBotUnit();
  client.UpdateStartingPosition();
  unit.UpdateDynamicWanderPosition();
  unit.SetWanderDynamic();
  unit.SetDefaultMovementType(npc::MovementState::Walk);
  unit.SetMovementType(npc::MovementState::Walk);
  client.SetSimpleIdle();
  client.HideOnMap();
}

}  // namespace minigames
