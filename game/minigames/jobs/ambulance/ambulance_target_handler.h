#pragma once
// Tells the ambulance driver what to do, and leads him to the patient and to the hospital.

#include "game/core/screens/subscriptions.h"
#include "game/minigames/jobs/job_world.h"
#include "game/minigames/orders/job_guide.h"

namespace minigames {

class AmbulanceState;

class AmbulanceTargetHandler {
 public:
  AmbulanceTargetHandler(const JobWorld& world, float zoneRadius);
  void AddListeners();
  void RemoveListeners() { _listening.Clear(); }

 private:
  const Order& PresentDrive() const;
  void ShowDrive();
  void OnOrderEnded(const AmbulanceOrderPtr& order);
  void OnVehicleStateUpdated();

  AmbulanceState& _state;
  player::PlayerHandler& _playerHandler;
  JobGuide _guide;
  core::Subscriptions _listening;
};

}  // namespace minigames
