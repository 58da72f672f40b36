#pragma once
// Tells the cook what to do next.

#include "game/core/screens/subscriptions.h"
#include "game/minigames/jobs/job_world.h"
#include "game/minigames/orders/job_guide.h"

namespace minigames {

class KitchenState;

class KitchenTargetHandler {
 public:
  explicit KitchenTargetHandler(const JobWorld& world);
  void AddListeners();
  void RemoveListeners() { _listening.Clear(); }

 private:
  KitchenState& _state;
  JobGuide _guide;
  core::Subscriptions _listening;
};

}  // namespace minigames
