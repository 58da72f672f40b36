#pragma once
// What hangs in the wardrobe: a tab for each category, and the chosen one's things on a shelf. It has no rules of its own:
// its owner says what state each thing is in, and what a tap does.

#include <functional>
#include <string>
#include <vector>

#include "engine/ui/make.h"
#include "game/core/assets/icon_scope.h"
#include "game/skins/wardrobe/category_data_provider.h"

namespace core {
class ItemCardView;
}

namespace skins {

class CategoryView;
class ItemView;

// Those that are empty are left out.
struct ShopEventHandler {
  std::function<void()> OnCloseShop;
  std::function<void(CategoryView&)> OnSelectCategory;  // before its things are listed
  std::function<void(ItemView&)> OnPutOnItem;           // it was tapped, and is the only one selected now
  std::function<void(ItemView&)> OnUpdateItem;          // it was just listed
  std::function<void(ItemView&)> OnBuyItem;
  std::function<void(const engine::Asset&)> OnGoToShop;  // which sells the one that he looks at
};

class CategoryView : public engine::Component {
 public:
  engine::Event<CategoryView&> OnClicked;
  void Init(CategoryDataProvider category);
  const CategoryDataProvider& GetData() const { return _category.front(); }
  void SetSelected(bool selected);
  void OnItemClicked() { OnClicked(*this); }

 private:
  std::vector<CategoryDataProvider> _category;  // one
};

class ItemView : public engine::Component {
 public:
  engine::Event<ItemView&> OnClicked;
  void Init(ShopItemData data);
  const ShopItemData& GetData() const { return _data; }
  void SetSelected(bool selected);
  bool IsSelected() const { return _isSelected; }
  bool IsWorn() const { return _isWorn; }
  void SetWorn(bool worn);
  // `name`: shown when the catalogue keeps it.
  void SetState(bool locked, bool secret, bool catalogLocked, const std::string& name);
  void SetRewardsCount(int watched);  // adverts
  void OnItemClicked() { OnClicked(*this); }

 private:
  core::ItemCardView& Card();
  std::string Price() const;

  ShopItemData _data;
  core::IconScope _icons;
  int _watched = 0;
  bool _isSelected = false, _isWorn = false;
};

class ShopView : public engine::Component {
 public:
  // Both stand where the page wants them.
  engine::make::Element Tabs(float cell);
  engine::make::Element Shelf();

  void Init(const std::vector<CategoryDataProvider>& categories, ShopEventHandler& handler);
  // To the next tab or thing, for the keys.
  void StepCategory(int by);
  void StepItem(int by);
  ItemView* Find(const engine::Asset* content) const;  // of the chosen tab
  void MarkWorn(ItemView& item);                       // and no other

 private:
  void Select(CategoryView& category);
  void Select(ItemView& item);
  void List(const CategoryDataProvider& category);

  ShopEventHandler* _handler = nullptr;
  engine::Ref<engine::Node> _tabs, _items;
  engine::Ref<engine::ScrollView> _scroll;
  std::vector<engine::Ref<CategoryView>> _categories;
  std::vector<engine::Ref<ItemView>> _views;
  int _category = 0;
};

}  // namespace skins
