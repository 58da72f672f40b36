#pragma once
// Tells the ambulance driver what to do, and leads him to the patient and to the hospital.

#include "game/minigames/jobs/transport_target_handler.h"

namespace minigames {

class AmbulanceState;

class AmbulanceTargetHandler final : public TransportTargetHandler {
 public:
  AmbulanceTargetHandler(const JobWorld& world, float zoneRadius);
  void AddListeners();

 private:
  const Order& PresentDrive() const;
  void ShowDrive() override;
  void OnOrderEnded(const AmbulanceOrderPtr& order);

  AmbulanceState& _state;
};

}  // namespace minigames
