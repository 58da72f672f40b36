#pragma once

#include "game/passes/quests/tracking/daily_quests_controller.h"

namespace passes {

// The one of the starter pass.
class SbpDqController : public DailyQuestsController {
 public:
  using DailyQuestsController::DailyQuestsController;
};

}  // namespace passes
