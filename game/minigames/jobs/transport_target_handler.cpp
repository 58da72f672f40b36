/*
 * Turns the events of a driving job into what its guide shows the player. FollowVehicle subscribes
 * to the job and the player, and each event has the derived class show its goal through ShowDrive,
 * puts a call for repair in its place, or stops the leading. ShowEnd speaks the last word on an
 * order.
 */
#include "game/minigames/jobs/transport_target_handler.h"

#include "game/minigames/states/vehicle_job_state.h"
#include "game/player/player_handler.h"

namespace minigames {

TransportTargetHandler::TransportTargetHandler(const JobWorld& world, float zoneRadius)
    : _guide(world.events, world.navigator, &world.AddIcon("map/icons/job_destination"), zoneRadius),
      _playerHandler(world.player) {}

void TransportTargetHandler::FollowVehicle(TransportJobState& job, const char* fixId,
                                           core::WordIDs fixTitle) {
  // The lambda copies only the pointer fixId, so the text must live as long as the subscriptions.
  auto update = [=, this, &job](auto...) {
    if (!job.IsPlayerInVehicle()) return;
    if (job.KnownVehicleState() != VehicleState::Broken) return ShowDrive();
    _guide.StopLeading();
    _guide.Say(fixId, fixTitle);
  };
  _listening.Add(job.OnVehicleStateUpdatedEvent, update);
  _listening.Add(_playerHandler.OnPlayerVehicleEnterEvent, update);
  _listening.Add(_playerHandler.OnPlayerVehicleExitEvent, [this, &job](auto) {
    if (job.IsActive()) _guide.StopLeading();
  });
  _listening.Add(job.OnExitStateEvent, [this] { _guide.Leave(); });
}

void TransportTargetHandler::ShowEnd(const Order& drive, core::WordIDs hint, OrderCancelReason reason) {
  if (reason == OrderCancelReason::VehicleBroken) return;  // the call for a repair stays
  _guide.StopLeading();
  _guide.Say(drive, hint);
}

}  // namespace minigames
