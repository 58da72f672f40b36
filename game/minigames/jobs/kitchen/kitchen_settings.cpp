/*
 * Reads the kitchen's menu and rules from data, checks them, and draws the random parts of an
 * order from them. The Fields methods pair each key with its member, and the Check methods report
 * what would break the game later, such as an empty list to draw from or a recipe that the pantry
 * cannot fill. A check goes down from the settings through the difficulties to every recipe. The
 * getters draw anew at each call, so a caller that needs the same recipe, price or time twice must
 * keep the first answer.
 */
#include "game/minigames/jobs/kitchen/kitchen_settings.h"

#include <algorithm>
#include <map>

#include "engine/base/rng.h"
#include "engine/data/archive.h"
#include "engine/engine.h"
#include "game/core/text/ln.h"
#include "game/core/time/worker_settings.h"
#include "game/minigames/jobs/kitchen/kitchen_items.h"

ENGINE_ASSET(minigames::KitchenIngredientData);
ENGINE_ASSET(minigames::KitchenSettings);
ENGINE_ASSET(minigames::KitchenManagerData);

namespace minigames {

namespace {

using Report = std::function<void(std::string)>;

// Picks an entry at random. On an empty list at() throws, which is why the checks below demand at
// least one entry. The result refers into the list, so it is void once the list is changed.
template <class T>
const T& OneOf(const std::vector<T>& list) {
  return list.at(size_t(engine::TheRandom().Range(0, int(list.size()))));
}

// The counter holds one of each ingredient for an order, and the pizza so many pieces of each type.
void CheckRecipe(const KitchenOrderRecipe& recipe, const KitchenSettings& settings, const Report& report) {
  // A wrong size is reported and the check goes on, so that one run can name several faults.
  if (recipe.ingredients.empty() || recipe.ingredients.size() > KitchenSettings::kLargestRecipe)
    report("recipes: each needs 1 to " + std::to_string(KitchenSettings::kLargestRecipe) + " ingredients");
  std::map<KitchenIngredientType, int> pieces;
  for (const KitchenIngredientData* ingredient : recipe.ingredients) {
    // A missing ingredient ends the check of this recipe, since the lines below read through the
    // pointer.
    if (!ingredient) return report("recipes: an ingredient is missing");
    // Entries are compared by pointer. A recipe that lists olives twice needs two olives in the
    // pantry; with one there, 2 > 1 is reported at both entries.
    if (std::ranges::count(recipe.ingredients, ingredient) > std::ranges::count(settings.pantry, ingredient))
      report("recipes: the pantry has too little of " + ingredient->Key());
    // The number of pieces is random, so the largest possible one is counted.
    pieces[ingredient->type] += ingredient->extrasCount.MaxInt();
  }
  // Ingredients of one type share the places of that type. Two toppings of up to 5 pieces each
  // need 10 topping places, even if either would fit alone.
  for (auto [type, count] : pieces) {
    if (count > std::ranges::count(KitchenMealView::Places(), type, &KitchenIngredientPlace::type))
      report("recipes: a pizza has no room for so many pieces of " + engine::NameOf(type));
  }
}

}  // namespace

// Drawn for each call, so the pieces of one ingredient can differ in looks.
const core::TemplateReference& KitchenIngredientData::GetExtraTemplate() const {
  return OneOf(extraTemplates);
}

void KitchenIngredientData::Fields(engine::Archive& a) {
  a("icon", icon)("mainTemplate", mainTemplate)("extraTemplates", extraTemplates)("extrasCount", extrasCount);
  a("type", type)("cookingTime", cookingTime)("price", price, engine::Price);
}

// GetExtraTemplate has nothing to draw from when this list is empty.
void KitchenIngredientData::Check(const Report& report) const {
  if (extraTemplates.empty()) report("extraTemplates: it needs at least one");
}

// Adds one draw per ingredient: draws of 10 and 15 give 25, and a recipe without ingredients gives
// 0.
int KitchenOrderRecipe::GetPrice() const {
  int price = 0;
  for (const KitchenIngredientData* ingredient : ingredients) price += ingredient->price.RandomInt();
  return price;
}

// This sum is the time that the recipe takes in the oven. The draws differ from call to call, so a
// pizza's readiness has to be measured against one kept value.
float KitchenOrderRecipe::GetCookingTime() const {
  float time = 0;
  for (const KitchenIngredientData* ingredient : ingredients) time += ingredient->cookingTime.Random();
  return time;
}

void KitchenOrderRecipe::Fields(engine::Archive& a) { a("title", title)("ingredients", ingredients); }

// The first title is the one in use. Without titles the answer is an empty string, because front()
// must not be called on an empty vector.
std::string KitchenOrderDifficulty::GetTitle() const {
  return titles.empty() ? std::string() : core::Ln::Get(titles.front());
}

const KitchenOrderRecipe& KitchenOrderDifficulty::GetRecipe() const { return OneOf(recipes); }

// Weight and tokens may be 0 but not negative. A weight of 0 keeps a difficulty out of the draw,
// whereas a negative one would upset the sum that a weighted draw needs.
void KitchenOrderDifficulty::Fields(engine::Archive& a) {
  a("titles", titles)("recipes", recipes)("timeMultiplier", timeMultiplier)("weight", weight,
                                                                            engine::AtLeast(0));
  a("color", color)("tokensReward", tokensReward, engine::AtLeast(0));
}

// A new setting needs its key here as well as its member in the class, or the data cannot reach
// it.
void KitchenSettings::Fields(engine::Archive& a) {
  a("mealTemplate", mealTemplate)("packageTemplate", packageTemplate)("pantry", pantry);
  a("waitingWorker", waitingWorker)("cookingWorker", cookingWorker);
  a("orderWorker", orderWorker)("leaveWorker", leaveWorker);
  a("orderWaitingDelay", orderWaitingDelay)("leaveTime", leaveTime)("stagesCount", stagesCount);
  a("secondsPerIngredient", secondsPerIngredient)("secondsPerStage", secondsPerStage);
  a("stageConstructionPercent", stageConstructionPercent)("stageCookingPercent", stageCookingPercent);
  a("stagePackingPercent", stagePackingPercent)("minCookingCompletionPercent", minCookingCompletionPercent);
  a("perfectCookingDeviationPercent", perfectCookingDeviationPercent);
  a("goodCookingDeviationPercent", goodCookingDeviationPercent);
  a("bonusMultiplierPerfect", bonusMultiplierPerfect)("bonusMultiplierGood", bonusMultiplierGood);
  a("bonusMultiplierWorse", bonusMultiplierWorse)("orderGoldReward", orderGoldReward);
  a("orderDifficulties", orderDifficulties)("orderBonuses", orderBonuses);
  a("ingredientScaleDownDuration", ingredientScaleDownDuration);
  a("extrasScaleUpDuration", extrasScaleUpDuration)("extrasMovingDuration", extrasMovingDuration);
  a("mealMovingCookingDuration", mealMovingCookingDuration);
  a("mealMovingPackagingDuration", mealMovingPackagingDuration);
  a("mealScaleDownPackagingDuration", mealScaleDownPackagingDuration);
  a("packageScaleUpDuration", packageScaleUpDuration)("releaseScaleDuration", releaseScaleDuration);
  a("packageToDeliveringStartDuration", packageToDeliveringStartDuration);
}

void KitchenSettings::Check(const Report& report) const {
  if (leaveTime <= 0) report("leaveTime: must be above 0");
  if (orderDifficulties.empty()) report("orderDifficulties: it needs at least one");
  // Every recipe is checked against this object's own pantry. A difficulty without recipes is
  // reported by itself, since the inner loop then has nothing to visit.
  for (const KitchenOrderDifficulty& difficulty : orderDifficulties) {
    if (difficulty.recipes.empty()) report("orderDifficulties: each needs at least one recipe");
    for (const KitchenOrderRecipe& recipe : difficulty.recipes) CheckRecipe(recipe, *this, report);
  }
}

void KitchenManagerData::Fields(engine::Archive& a) { a("settings", settings); }

}  // namespace minigames
