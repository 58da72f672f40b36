#pragma once
// The pizzeria's menu and the rules of its kitchen (content/jobs/kitchen.json). Times are seconds.

#include <string>
#include <vector>

#include "engine/content/asset.h"
#include "engine/data/enum.h"
#include "game/core/base/forward.h"
#include "game/core/base/min_max_value.h"
#include "game/core/catalogues/catalogues.h"

namespace minigames {

ENGINE_ENUM(KitchenIngredientType, None, PizzaBase, PizzaTopping, PizzaSauce);

class KitchenIngredientData : public engine::Asset {
 public:
  core::SpriteReference icon;
  core::TemplateReference mainTemplate;                 // what the player carries
  std::vector<core::TemplateReference> extraTemplates;  // the pieces that it becomes on the pizza
  core::MinMaxValue extrasCount{1, 1};
  KitchenIngredientType type = KitchenIngredientType::None;
  core::MinMaxValue cookingTime, price;  // what it adds to the pizza's

  int GetExtrasCount() const { return extrasCount.RandomInt(); }
  const core::TemplateReference& GetExtraTemplate() const;  // one of them
  void Fields(engine::Archive& a) override;
  void Check(const std::function<void(std::string)>& report) const override;
};

struct KitchenOrderRecipe {
  core::WordIDs title = core::kEmptyWord;
  std::vector<KitchenIngredientData*> ingredients;  // in the order in which they go on; each at most once

  // Both draw anew at every call.
  int GetPrice() const;
  float GetCookingTime() const;
  void Fields(engine::Archive& a);
};

struct KitchenOrderDifficulty {
  std::vector<core::WordIDs> titles;
  std::vector<KitchenOrderRecipe> recipes;
  core::MinMaxValue timeMultiplier{1, 1};
  float weight = 1;  // how often it comes, against the others
  core::ColorValue* color = nullptr;
  int tokensReward = 0;

  float GetWeight() const { return weight; }
  std::string GetTitle() const;
  float GetTimeMultiplier() const { return timeMultiplier.Random(); }
  const KitchenOrderRecipe& GetRecipe() const;  // one of them
  void Fields(engine::Archive& a);
};

class KitchenSettings : public engine::Asset {
 public:
  static constexpr size_t kLargestRecipe = 6;  // ingredients that the display has room for

  core::TemplateReference mealTemplate, packageTemplate;
  core::WorkerSettings* waitingWorker = nullptr;  // makes the orders
  core::WorkerSettings* cookingWorker = nullptr;  // reports how far the pizza in the oven is
  core::WorkerSettings* orderWorker = nullptr;    // counts an order's time down
  core::WorkerSettings* leaveWorker = nullptr;    // counts the time out of the room
  std::vector<KitchenIngredientData*> pantry;     // what lies on the counter, from left to right

  core::MinMaxValue orderWaitingDelay;
  float leaveTime = 10;  // he may stay out of the room
  core::MinMaxValue secondsPerIngredient, secondsPerStage;
  int stagesCount = 4;
  // Shares of an order's completion.
  float stageConstructionPercent = 0.3f, stageCookingPercent = 0.3f, stagePackingPercent = 0.2f;

  // Readiness is the time in the oven over the recipe's perfect time.
  float minCookingCompletionPercent = 0.8f;  // below it the pizza must go back
  float perfectCookingDeviationPercent = 0.05f, goodCookingDeviationPercent = 0.15f;  // to both sides of 1
  float bonusMultiplierPerfect = 1.4f, bonusMultiplierGood = 1.1f, bonusMultiplierWorse = 0.5f;

  int orderGoldReward = 1;
  std::vector<KitchenOrderDifficulty> orderDifficulties;
  std::vector<core::OrderBonus> orderBonuses = {
      {{}, 0.3f, 0.15f}, {{}, 0.25f, 0.1f}, {{}, 0.15f, 0.05f}, {{}, 0.1f, 0.01f}};  // the best first

  float ingredientScaleDownDuration = 0.3f, extrasScaleUpDuration = 0.1f, extrasMovingDuration = 0.4f;
  float mealMovingCookingDuration = 0.3f;
  float mealMovingPackagingDuration = 0.3f, mealScaleDownPackagingDuration = 0.5f;
  float packageScaleUpDuration = 0.3f, packageToDeliveringStartDuration = 0.3f;
  float releaseScaleDuration = 0.3f;

  // These three draw anew at every call.
  float OrderWaitingDelay() const { return orderWaitingDelay.Random(); }
  float SecondsPerIngredient() const { return secondsPerIngredient.Random(); }
  float SecondsPerStage() const { return secondsPerStage.Random(); }

  float PackingTime() const {
    return mealMovingPackagingDuration + mealScaleDownPackagingDuration + packageScaleUpDuration;
  }
  float DeliveryTime() const { return packageToDeliveringStartDuration; }
  void Fields(engine::Archive& a) override;
  void Check(const std::function<void(std::string)>& report) const override;
};

class KitchenManagerData : public engine::Asset {
 public:
  KitchenSettings* settings = nullptr;
  void Fields(engine::Archive& a) override;
};

}  // namespace minigames
