/*
 * Stands between the wish to get in or out of a vehicle and the act: the exploration state's
 * events arrive here, and leaving during an order first goes through the event machine as a
 * request to quit.
 */
#include "game/player/player_vehicle_seat_control.h"

#include "game/scene/gameplay/current_job.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/state/events/event_machine.h"
#include "game/state/modes/player_machine.h"

namespace player {

using state::VehicleExitReason;
using Self = PlayerVehicleSeatControl;

// Must come before AddListeners, which uses both machines unchecked.
void PlayerVehicleSeatControl::Init(state::PlayerMachine& playerMachine, state::EventMachine& eventMachine,
                                    std::function<bool()> isOrderActive) {
  _playerMachine = &playerMachine;
  _eventMachine = &eventMachine;
  _isOrderActive = std::move(isOrderActive);
}

void PlayerVehicleSeatControl::AddListeners() {
  _playerMachine->ExplorationState.OnTryLeaveVehicleEvent.Add(this, &Self::OnInputExitVehicle);
  _playerMachine->ExplorationState.OnTryEnterVehicleEvent.Add(this, &Self::OnInputEnterVehicle);
  _eventMachine->OnOrderQuitAccepted.Add(this, &Self::OnOrderQuitAccepted);
}

void PlayerVehicleSeatControl::RemoveListeners() {
  // Before Init there are no machines, and so no listeners to take away.
  if (!_playerMachine) return;
  _playerMachine->ExplorationState.OnTryLeaveVehicleEvent.Remove(this, &Self::OnInputExitVehicle);
  _playerMachine->ExplorationState.OnTryEnterVehicleEvent.Remove(this, &Self::OnInputEnterVehicle);
  _eventMachine->OnOrderQuitAccepted.Remove(this, &Self::OnOrderQuitAccepted);
}

void PlayerVehicleSeatControl::RequestExit() { _eventMachine->FireOrderRequestQuit(); }

void PlayerVehicleSeatControl::OnInputExitVehicle(VehicleExitReason reason) {
  // Only his own wish to get out is held back by an order. Any other reason, such as an arrest,
  // goes through at once.
  if (reason == VehicleExitReason::PlayerInput && IsOrderActive()) return RequestExit();
  AcceptExit(reason);
}

static const scene::SceneObject<PlayerVehicleSeatControl> row(
    "PlayerVehicleSeatControl", [](scene::GamePlayHandler&) { return std::make_unique<Self>(); },
    [](scene::GamePlayHandler& game, Self& self) {
      // The order is asked for anew at each exit, through a reference to the game, which must
      // therefore outlive this object.
      self.Init(*game.PlayerMachine, *game.EventMachine, [&game] { return scene::IsOnTheWay(game); });
    });

}  // namespace player
