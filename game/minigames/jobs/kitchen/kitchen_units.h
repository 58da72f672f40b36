#pragma once
// Lends an order its items, knows which of them have been used, and takes them all back at its end.

#include "game/core/screens/subscriptions.h"
#include "game/minigames/jobs/kitchen/kitchen_places.h"
#include "game/scene/objects/pool_handler.h"

namespace player {
class Grabber;
class Hint;
}  // namespace player

namespace minigames {

// An item that is on loan from its pool.
template <class T>
struct KitchenUnit {
  engine::Ref<scene::PooledObject> wrapper;
  engine::Ref<T> item;
  engine::Pose home;  // where it was lent
  bool isUsed = false;

  bool ContainsItem(const T& other) const { return item.Get() == &other; }
};

class KitchenUnits {
 public:
  KitchenUnits(const KitchenSettings& settings, const KitchenBindings& bindings);
  void Init(player::Grabber& grabber, player::PlayerHandler& playerHandler);
  void AddListeners();
  void RemoveListeners() { _listening.Clear(); }

  void SpawnIngredients();  // one at each spawner
  KitchenMealView& SpawnMeal();
  // Still unseen, where the ingredient is. Pieces for which the pizza has no slot are left out.
  std::vector<KitchenExtraPlace> SpawnExtras(KitchenMealView& meal, const KitchenIngredientView& ingredient);
  KitchenPackageView& SpawnPackage();  // still unseen

  void MakeActive(const KitchenIngredientData& data);  // the arrow points at it until he takes it
  bool IsUsedIngredient(const KitchenIngredientView& ingredient) const;
  bool IsUsedMeal(const KitchenMealView& meal) const;
  bool IsUsedPackage(const KitchenPackageView& package) const;
  void UseIngredient(const KitchenIngredientView& ingredient);
  void UseMeal(KitchenMealView& meal);  // with all that lies on it
  void UsePackage(const KitchenPackageView& package);
  void TryUnGrab(const engine::Node& item);
  void BringBackFallen();  // what has gone through the floor, or the order could not be finished
  void ReleaseAllGroups();

 private:
  void SetHintArrow(engine::Node& item);
  template <class T>
  void BringBackFallen(const std::vector<KitchenUnit<T>>& units);
  template <class T>
  void ReleaseGroup(std::vector<KitchenUnit<T>>& units);
  void Release(engine::Node& node, engine::Ref<scene::PooledObject> wrapper);

  const KitchenSettings& _settings;
  const KitchenBindings& _bindings;
  scene::PoolHandler<KitchenIngredientView> _ingredientsPool;
  scene::PoolHandler<KitchenExtraView> _extrasPool;
  scene::PoolHandler<KitchenMealView> _mealPool;
  scene::PoolHandler<KitchenPackageView> _packagePool;
  // Each in the order of their spawning.
  std::vector<KitchenUnit<KitchenIngredientView>> _ingredients;
  std::vector<KitchenUnit<KitchenExtraView>> _extras;
  std::vector<KitchenUnit<KitchenMealView>> _meals;
  std::vector<KitchenUnit<KitchenPackageView>> _packages;
  engine::Ref<player::Grabber> _grabber;
  engine::Ref<player::PlayerHandler> _playerHandler;
  engine::Ref<player::Hint> _ingredientHint;
  engine::Ref<engine::Node> _activeTransform;
  core::Subscriptions _listening;
};

}  // namespace minigames
