#pragma once
// How far the present order has come.

#include <optional>

#include "game/minigames/jobs/kitchen/kitchen_cooking_info.h"

namespace minigames {

class KitchenIngredientData;

class KitchenOrderMonitor {
 public:
  explicit KitchenOrderMonitor(const KitchenSettings& settings)
      : _settings(settings), _cookingInfo(settings) {}

  void StartNewOrder(const KitchenOrder& order);

  // --- putting it together ---
  int GetCurrentIngredient() const;  // its index; that of the last one when all are on
  const KitchenIngredientData& GetWantedIngredient() const;
  bool IsValidIngredient(const KitchenIngredientData* ingredient) const;
  void SetNextIngredient() { ++_currentIngredient; }
  bool IsConstructionComplete() const { return _currentIngredient >= int(_ingredients.size()); }

  // --- baking; the stays in the oven add up ---
  void CookingStart();
  void CookingStop();
  float GetCookingReadiness() const;
  bool IsCookingComplete() const;
  KitchenCookingState GetCookingState() const { return _cookingInfo.GetState(GetCookingReadiness()); }
  float GetCookingBonusMultiplier() const { return GetCookingState().Multiplier; }
  const KitchenCookingInfo& GetCookingInfo() const { return _cookingInfo; }

  void PackingStart();
  void DeliveryStart();

  // --- each from 0 to 1 ---
  float GetConstructionProgress() const;
  float GetCookingProgress() const;
  float GetPackingProgress() const;
  float GetDeliveryProgress() const;
  // Serving adds nothing, so it ends below 1.
  float GetTotalProgress() const;
  // The step for the time that is left, times what the baking has earned.
  std::optional<core::OrderBonus> CreateBonus(float remainingTime, float time) const;

 private:
  const KitchenSettings& _settings;
  const KitchenCookingInfo _cookingInfo;
  std::vector<KitchenIngredientData*> _ingredients;
  int _currentIngredient = 0;
  float _playerCookingTime = 0, _perfectCookingTime = 0;  // seconds
  std::optional<float> _cookingStartTime, _packingStartTime, _deliveryStartTime;
};

}  // namespace minigames
