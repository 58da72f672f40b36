#pragma once
// Tells the police hunter what to do, and leads him to the zone in which the criminals are.

#include "game/core/screens/subscriptions.h"
#include "game/minigames/jobs/job_world.h"
#include "game/minigames/orders/job_guide.h"

namespace minigames {

class HunterState;

class PrisonersTargetHandler {
 public:
  PrisonersTargetHandler(const JobWorld& world, float zoneRadius);
  void AddListeners();
  void RemoveListeners() { _listening.Clear(); }

 private:
  void OnOrderEnded(const HunterOrderPtr& hunt);

  HunterState& _state;
  JobGuide _guide;
  core::Subscriptions _listening;
};

}  // namespace minigames
