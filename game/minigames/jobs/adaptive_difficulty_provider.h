#pragma once

#include "game/core/base/forward.h"
#include "game/state/storage/storage.h"

namespace profile {
enum class AchievementCounterType : int;
}

namespace profile {
struct GameServiceData;
}  // namespace profile

namespace minigames {

// Gives beginners more time for an order than those who have done many.
class AdaptiveDifficultyProvider {
 public:
  AdaptiveDifficultyProvider(state::Storage<profile::GameServiceData>& storage,
                             core::AdaptiveDifficultyData* data)
      : _storage(storage), _data(data) {}
  // By how often the player has done this job.
  float GetOrderTimeMultiplier(profile::AchievementCounterType counter) const;

 private:
  state::Storage<profile::GameServiceData>& _storage;
  core::AdaptiveDifficultyData* _data;
};

}  // namespace minigames
