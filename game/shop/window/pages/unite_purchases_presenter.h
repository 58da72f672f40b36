#pragma once
// Shows what a purchase has brought, as soon as it is his.

#include <functional>
#include <vector>

#include "engine/base/event.h"
#include "game/core/base/forward.h"
#include "game/core/screens/subscriptions.h"
#include "game/shop/catalogue/presentable_product.h"

namespace shop {

class IInteractionFeedbacks;
class ProductItemData;

void ShowGot(const PresentableProductFactory::List& contents, std::function<void()> onTaken = {});

class UnitePurchasesPresenter : public engine::Tracked {
 public:
  // Only of these products; none: of all.
  UnitePurchasesPresenter(ShopProvider& shop, IInteractionFeedbacks& interactions,
                          std::vector<const ProductItemData*> observedProducts = {});

  engine::Event<> OnTakeEvent;

 private:
  void OnAccepted(const ProductItemData& product);

  ShopProvider& _shop;
  IInteractionFeedbacks& _interactions;
  std::vector<const ProductItemData*> _observedProducts;
  core::Subscriptions _listening;
};

}  // namespace shop
