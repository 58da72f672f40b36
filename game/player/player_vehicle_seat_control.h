#pragma once
// Decides on the player's wishes to get into and out of vehicles: in the middle of an order he is asked first.

#include <functional>

#include "engine/base/event.h"
#include "game/core/base/forward.h"
#include "game/state/modes/vehicle_exit_reason.h"

namespace vehicles {
class IEnterableVehicle;
}

namespace player {

class PlayerVehicleSeatControl : public engine::Tracked {
 public:
  engine::Event<vehicles::IEnterableVehicle*> OnEnterEvent;
  engine::Event<state::VehicleExitReason> OnExitEvent;

  void Init(state::PlayerMachine& playerMachine, state::EventMachine& eventMachine,
            std::function<bool()> isOrderActive);
  void AddListeners();
  void RemoveListeners();

  bool IsOrderActive() const { return _isOrderActive(); }
  void RequestExit();
  void AcceptExit(state::VehicleExitReason reason) { OnExitEvent(reason); }

 private:
  void OnInputEnterVehicle(vehicles::IEnterableVehicle* vehicle) { OnEnterEvent(vehicle); }
  void OnInputExitVehicle(state::VehicleExitReason reason);
  void OnOrderQuitAccepted() { AcceptExit(state::VehicleExitReason::OrderQuitAccept); }

  state::PlayerMachine* _playerMachine = nullptr;
  state::EventMachine* _eventMachine = nullptr;
  std::function<bool()> _isOrderActive;
};

}  // namespace player
