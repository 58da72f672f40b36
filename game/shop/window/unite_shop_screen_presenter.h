#pragma once
// The open window of the shop: it leads from tab to tab, has things paid for, and says when something is missing.

#include <memory>
#include <string>
#include <vector>

#include "engine/base/event.h"
#include "game/core/assets/icon_scope.h"
#include "game/core/screens/subscriptions.h"
#include "game/shop/window/shop_window_links.h"

namespace core {
enum class CurrencyType : int;
}

namespace shop {

class ProductItemData;
class UniteCatalogPresenter;
class UniteOffersPresenter;
class UnitePurchasesPresenter;
class UniteShopCategoryData;
class UniteShopScreen;
class UniteSkinCatalogPresenter;
class UniteSpecialsPresenter;
class UniteSubcategoriesPresenter;

class UniteShopScreenPresenter : public engine::Tracked {
 public:
  explicit UniteShopScreenPresenter(const ShopWindowLinks& links);
  ~UniteShopScreenPresenter();

  engine::Event<> OnCloseEvent, OnDestroyEvent;  // by the player; with its scene

  void Create();
  void SetSource(const std::string& source);
  void SelectDefaultCategory();
  void SelectCategory(UniteShopCategoryData& category);
  void SelectProduct(const ProductItemData& product);

 private:
  struct Place {
    UniteShopCategoryData* shown = nullptr;
    const std::vector<UniteShopCategoryData*>* tabs = nullptr;
  };
  bool Find(UniteShopCategoryData& category, const std::vector<UniteShopCategoryData*>& tabs,
            const ProductItemData& product, Place& place) const;
  void Open(const Place& place, const ProductItemData* product);
  void ShowPage(UniteShopCategoryData& category, const ProductItemData* product);
  UniteCatalogPresenter* PageFor(const UniteShopCategoryData& category) const;  // null: the specials
  void OnBuy(const ProductItemData& product);
  void OnWatch(const ProductItemData& product);
  void ShowLowBalance(core::CurrencyType currency);
  void ShowPacks(core::CurrencyType currency);

  ShopWindowLinks _links;
  engine::Ref<UniteShopScreen> _screen;
  std::unique_ptr<UniteSubcategoriesPresenter> _parentCategories, _subcategories;
  std::unique_ptr<UniteCatalogPresenter> _productsCatalog;
  std::unique_ptr<UniteSkinCatalogPresenter> _skinsCatalog;
  std::unique_ptr<UniteOffersPresenter> _offersCatalog;
  std::unique_ptr<UniteSpecialsPresenter> _specialsCatalog;
  std::unique_ptr<UnitePurchasesPresenter> _purchases;
  core::Subscriptions _listening;
  core::IconScope _icons;
  core::CurrencyType _missing{};  // of which he had too little
};

}  // namespace shop
