#include "game/shop/window/product_price.h"

#include <cstdlib>

#include "game/core/screens/pieces/price_button_view.h"
#include "game/shop/catalogue/product_item_data.h"
#include "game/shop/catalogue/shop_provider.h"

namespace shop {

void ShowPrice(core::PriceButtonView& button, const ShopProvider& shop, const ProductItemData& product) {
  using Currency = core::PriceButtonView::Currency;
  if (product.currency == core::CurrencyType::Advert) return button.SetAdverts(0, 1);
  const Currency currency = product.currency == core::CurrencyType::Hard    ? Currency::Gold
                            : product.currency == core::CurrencyType::Token ? Currency::Tokens
                                                                            : Currency::Money;
  const bool isReduced = product.showDiscountRaw || shop.IsOnSale(product);
  button.SetPrice(shop.GetPrice(product), currency,
                  isReduced ? std::atoi(shop.GetOldPrice(product).c_str()) : 0);
  button.SetAffordable(shop.IsAvailableByPrice(product));
}

}  // namespace shop
