/*
 * Measures how far one order has come, from assembly through baking and packing to delivery.
 * StartNewOrder loads the recipe and clears the counters and start times, and later calls only
 * record a time or advance the index. The getters work out readiness and progress from these and
 * the play clock when asked, so nothing here needs a per-frame update.
 */
#include "game/minigames/jobs/kitchen/kitchen_order_monitor.h"

#include "game/minigames/jobs/kitchen/kitchen_settings.h"
#include "game/minigames/orders/order_rules.h"
#include "game/state/modes/play_time.h"

namespace minigames {

using engine::Clamp01;
using Self = KitchenOrderMonitor;

static float Now() { return state::PlayTime(); }

// A stage that has not started, or that lasts no time, counts as 0. Started 3 seconds ago with a
// duration of 4, it gives 0.75.
static float ShareSince(std::optional<float> start, float duration) {
  return start && duration > 0 ? Clamp01((Now() - *start) / duration) : 0;
}

void Self::StartNewOrder(const KitchenOrder& order) {
  _ingredients = order.Recipe->ingredients;
  _currentIngredient = 0;
  _playerCookingTime = 0;
  _perfectCookingTime = order.Recipe->GetCookingTime();
  _cookingStartTime.reset();
  _packingStartTime.reset();
  _deliveryStartTime.reset();
}

int Self::GetCurrentIngredient() const { return std::min(_currentIngredient, int(_ingredients.size()) - 1); }

const KitchenIngredientData& Self::GetWantedIngredient() const {
  return *_ingredients.at(size_t(GetCurrentIngredient()));
}

// Completeness is checked first: after the last piece GetWantedIngredient still returns that
// piece, which would otherwise be accepted again.
bool Self::IsValidIngredient(const KitchenIngredientData* ingredient) const {
  return !IsConstructionComplete() && ingredient == &GetWantedIngredient();
}

void Self::CookingStart() { _cookingStartTime = Now(); }

void Self::CookingStop() {
  if (_cookingStartTime) _playerCookingTime += Now() - *_cookingStartTime;
  _cookingStartTime.reset();
}

// Not capped at 1: stays of 10 and 20 seconds against a perfect 20 give 1.5. A stay still running
// is counted but not stored.
float Self::GetCookingReadiness() const {
  if (_perfectCookingTime <= 0) return 0;
  float stay = _cookingStartTime ? Now() - *_cookingStartTime : 0;
  return (_playerCookingTime + stay) / _perfectCookingTime;
}

bool Self::IsCookingComplete() const {
  return GetCookingReadiness() >= _settings.minCookingCompletionPercent;
}

void Self::PackingStart() { _packingStartTime = Now(); }
void Self::DeliveryStart() { _deliveryStartTime = Now(); }

float Self::GetConstructionProgress() const {
  return Clamp01(float(_currentIngredient) / float(_ingredients.size()));
}
float Self::GetCookingProgress() const { return _cookingInfo.GetProgress(GetCookingReadiness()); }
float Self::GetPackingProgress() const { return ShareSince(_packingStartTime, _settings.PackingTime()); }
float Self::GetDeliveryProgress() const { return ShareSince(_deliveryStartTime, _settings.DeliveryTime()); }

float Self::GetTotalProgress() const {
  // Baking counts as full from the minimum on: with a minimum of 0.8, a progress of 0.4 gives 0.5.
  float cooking = Clamp01(GetCookingProgress() / _settings.minCookingCompletionPercent);
  return GetConstructionProgress() * _settings.stageConstructionPercent +
         cooking * _settings.stageCookingPercent + GetPackingProgress() * _settings.stagePackingPercent;
}

std::optional<core::OrderBonus> Self::CreateBonus(float remainingTime, float time) const {
  std::optional<core::OrderBonus> bonus = ChooseBonus(_settings.orderBonuses, remainingTime, time);
  if (bonus) bonus->multiplier *= GetCookingBonusMultiplier();
  return bonus;
}

}  // namespace minigames
