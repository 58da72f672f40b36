#pragma once
// Tells the taxi driver what to do, and leads him to his passenger and to the passenger's goal.

#include "game/core/screens/subscriptions.h"
#include "game/minigames/jobs/job_world.h"
#include "game/minigames/orders/job_guide.h"

namespace minigames {

class TaxiState;

class TaxiTargetHandler {
 public:
  TaxiTargetHandler(const JobWorld& world, float zoneRadius);
  void AddListeners();
  void RemoveListeners() { _listening.Clear(); }

 private:
  void ShowOrder();
  void OnOrderEnded(const OrderPtr& order);
  void OnVehicleStateUpdated();

  TaxiState& _state;
  player::PlayerHandler& _playerHandler;
  JobGuide _guide;
  OrderPtr _lastOrder;  // its route comes back when he gets in again
  core::Subscriptions _listening;
};

}  // namespace minigames
