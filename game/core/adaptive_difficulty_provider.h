#pragma once

#include "game/core/forward.h"
#include "game/state/save_machine.h"

namespace state {
enum class AchievementCounterType : int;
}

namespace core {

// Gives beginners more time for an order than those who have done many.
class AdaptiveDifficultyProvider {
 public:
  AdaptiveDifficultyProvider(state::Storage<state::GameServiceData>& storage, AdaptiveDifficultyData* data)
      : _storage(storage), _data(data) {}
  // By how often the player has done this job.
  float GetOrderTimeMultiplier(state::AchievementCounterType counter) const;

 private:
  state::Storage<state::GameServiceData>& _storage;
  AdaptiveDifficultyData* _data;
};

}  // namespace core
