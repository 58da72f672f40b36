#pragma once
// Says what the chosen thing is, what it can do, and what it costs.

#include <string>

#include "game/core/assets/icon_scope.h"
#include "game/shop/window/unite_shop_screen.h"

namespace core {
class PriceButtonView;
}

namespace shop {

class IPresentableProduct;
class ProductItemData;
class ShopProvider;
struct ProductLotData;

class UniteDescriptionPresenter {
 public:
  UniteDescriptionPresenter(UniteCatalogComponent& view, ShopProvider& shop) : _view(view), _shop(shop) {}

  void SetProduct(const ProductItemData& product);  // price, state and adverts
  void SetLot(const ProductLotData& lot);
  void SetPresentable(const IPresentableProduct& product);
  void ShowIcon(const core::IconSource& icon);  // an empty one hides it
  void HideDescription();
  void HideActions();
  void DisposeView();

  static std::string PriceText(const ShopProvider& shop, const ProductItemData& product);

 private:
  void Describe(const std::string& title, const engine::Asset* mainItem, int count, int rounds);
  void AddParameter(const char* icon, const std::string& value, float share);

  UniteCatalogComponent& _view;
  ShopProvider& _shop;
  core::IconScope _icons{"ShopDescription"};
  core::IconSource _icon;
};

}  // namespace shop
