#pragma once
// What an adventure tells others about its course.

#include <string>

#include "engine/data/enum.h"

namespace adventures {

enum class AdventureStage : uint8_t { Tasks, Boss, Won };
ENGINE_ENUM(AdventureStep, Started, Exited, TaskStarted, TaskCompleted, BossAttemptStarted, BossAttemptLost,
            BossWon);
ENGINE_ENUM(AdventureExitReason, Guide, Border, Defeat, Switch);

struct AdventureStepData {
  AdventureStep Step = AdventureStep::Started;
  std::string BiomeId;
  AdventureStage Stage = AdventureStage::Tasks;  // after what has changed
  std::string TaskId;                            // empty: none
  int TaskNumber = 0;                            // from 1; 0: none
  std::string Reason;                            // empty: none
  int Attempt = 0;                               // at the boss, from 1
  int BossHealthPercent = 0;                     // that he had left
};

}  // namespace adventures
