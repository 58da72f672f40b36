#include "game/minigames/jobs/adaptive_difficulty_provider.h"

#include "game/core/device/service_data.h"
#include "game/profile/game_service_data.h"
#include "game/state/storage/storage.h"

namespace minigames {

float AdaptiveDifficultyProvider::GetOrderTimeMultiplier(profile::AchievementCounterType counter) const {
  int count = _storage.GetData().GetCount(counter);
  float multiplier = 1;
  for (const core::AdaptiveOrderDifficulty& order : _data->orders) {
    if (order.orderNum <= count) multiplier = order.timeMultiplier;
  }
  return multiplier;
}

}  // namespace minigames
