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
  bool IsUsed(const engine::Component& item) const;
  void Use(const engine::Component& item);
  void UseMeal(KitchenMealView& meal);  // with all that lies on it
  void TryUnGrab(const engine::Node& item);
  void ReleaseAllGroups();

 private:
  struct KitchenUnit {
    engine::Ref<scene::PooledObject> wrapper;
    engine::Ref<engine::Component> item;
    bool isUsed = false;
  };

  template <class T>
  T& Spawn(scene::PoolHandler<T>& pool, const core::TemplateReference& kind, const engine::Node& at,
           float scale);
  void Release(const KitchenUnit& unit);

  const KitchenSettings& _settings;
  const KitchenBindings& _bindings;
  scene::PoolHandler<KitchenIngredientView> _ingredientsPool;
  scene::PoolHandler<KitchenExtraView> _extrasPool;
  scene::PoolHandler<KitchenMealView> _mealPool;
  scene::PoolHandler<KitchenPackageView> _packagePool;
  std::vector<KitchenUnit> _units;  // in the order of their spawning
  engine::Ref<player::Grabber> _grabber;
  engine::Ref<player::PlayerHandler> _playerHandler;
  engine::Ref<player::Hint> _ingredientHint;
  engine::Ref<engine::Node> _activeTransform;
  core::Subscriptions _listening;
};

}  // namespace minigames
