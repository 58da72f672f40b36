#pragma once
// The tabs of some categories, with the number of new things behind each. A single category needs none.

#include <string>
#include <vector>

#include "engine/base/event.h"
#include "game/core/base/forward.h"

namespace core {
class TabBar;
}

namespace shop {

class UniteShopCategoryData;

class UniteSubcategoriesPresenter : public engine::Tracked {
 public:
  static constexpr float kTabHeight = 116;  // units
  enum class Place { Side, Top };
  UniteSubcategoriesPresenter(state::CountersProvider& counters, engine::Node& container, Place place);

  engine::Event<UniteShopCategoryData&> OnCategorySelected;  // by the player

  void Populate(const std::vector<UniteShopCategoryData*>& categories);
  void Select(const UniteShopCategoryData& category);  // or the one that it belongs to
  void DisposeView();

  static bool HasSubcategory(const UniteShopCategoryData& category, const UniteShopCategoryData& part);

 private:
  void OnTab(int index);
  void ShowCounts();
  void Watch(const UniteShopCategoryData& category);  // he has seen what is new there

  state::CountersProvider& _counters;
  engine::Ref<engine::Node> _container;
  Place _place;
  std::vector<UniteShopCategoryData*> _categories;
  engine::Ref<core::TabBar> _tabs;
  bool _isSelecting = false;
};

}  // namespace shop
