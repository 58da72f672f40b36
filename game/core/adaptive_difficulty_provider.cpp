/*
 * Picks the time multiplier for an order from the player's saved count of such jobs.
 */
#include "game/core/adaptive_difficulty_provider.h"

#include "game/core/service_data.h"
#include "game/state/game_service_data.h"
#include "game/state/storage.h"

namespace core {

float AdaptiveDifficultyProvider::GetOrderTimeMultiplier(state::AchievementCounterType counter) const {
  int count = _storage.GetData().GetCount(counter);
  float multiplier = 1;
  for (const AdaptiveOrderDifficulty& order : _data->orders) {
    // The last match wins, so the orders must be sorted by rising orderNum: with entries at 0 and
    // 10, a count of 12 takes the second. With no match it stays 1.
    if (order.orderNum <= count) multiplier = order.timeMultiplier;
  }
  return multiplier;
}

}  // namespace core
