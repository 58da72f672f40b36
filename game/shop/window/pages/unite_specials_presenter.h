/*
 * Declares a presenter that fills one row with the cards of a category, a variant that holds its
 * cards back for a condition, and the owner that joins three such rows into one section. The owner
 * calls Populate on the pages and receives their OnClickEvent, which it sends on as OnBuyEvent;
 * nothing here carries out the purchase.
 */
#pragma once
// Packs of money and tokens, and what is free once in a while. Each card counts down to its next time.

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/base/event.h"
#include "game/core/assets/icon_scope.h"
#include "game/core/screens/subscriptions.h"
#include "game/shop/window/shop_window_links.h"

namespace shop {

class ProductItemData;
class UniteShopCategoryData;
class UniteSpecialItem;

// The cards of one category.
class UniteCurrencyPagePresenter : public engine::Tracked {
 public:
  UniteCurrencyPagePresenter(const ShopWindowLinks& links, engine::Node& container,
                             const UniteShopCategoryData* category);
  virtual ~UniteCurrencyPagePresenter();

  engine::Event<const ProductItemData&> OnClickEvent;
  virtual void Populate();
  engine::Node& Page() const { return *_container; }

 protected:
  // Subclasses call it to empty the page when they decide not to fill it.
  void Clear();

  ShopWindowLinks _links;
  engine::Ref<engine::Node> _container;
  // May be null; Populate then leaves the page empty.
  const UniteShopCategoryData* _category;
  core::IconScope _icons{"ShopCurrency"};

 private:
  void Refresh(UniteSpecialItem& item);
  void ShowWait(UniteSpecialItem& item) const;
  void RefreshTimer(const std::string& id);
  void OnReady(const std::string& id);

  std::vector<engine::Ref<UniteSpecialItem>> _items;
  // Timer id to card, for the cards whose product has a timer. It points at the same cards as
  // _items and is cleared together with it.
  std::map<std::string, engine::Ref<UniteSpecialItem>> _timers;
  // Declared last, so it is destroyed first, before the cards and the map that its handlers use.
  core::Subscriptions _listening;
};

// They come after the last of the daily gifts.
class UniteDailyDropPresenter : public UniteCurrencyPagePresenter {
 public:
  using UniteCurrencyPagePresenter::UniteCurrencyPagePresenter;
  void Populate() override;
};

class UniteSpecialsPresenter : public engine::Tracked {
 public:
  UniteSpecialsPresenter(const ShopWindowLinks& links, engine::Node& view);

  engine::Event<const ProductItemData&> OnBuyEvent;
  void Populate();
  void Show();
  void Hide();
  void Select(const UniteShopCategoryData& category);

 private:
  struct Page {
    // Serves as the key for Select, by address.
    const UniteShopCategoryData* category;
    engine::Ref<engine::Node> page;
  };
  engine::Ref<engine::Node> _view;
  std::vector<Page> _pages;
  std::unique_ptr<UniteCurrencyPagePresenter> _softCurrencyPage, _tokenCurrencyPage;
  std::unique_ptr<UniteDailyDropPresenter> _dailyDrop;
};

}  // namespace shop
