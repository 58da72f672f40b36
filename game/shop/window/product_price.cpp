/*
 * Turns a product's currency and price into what the price button and the question before a dear
 * purchase need. Both functions share CurrencyOf, so button and question name the same currency.
 */
#include "game/shop/window/product_price.h"

#include "game/core/screens/pieces/price_button_view.h"
#include "game/core/screens/windows/dear_question.h"
#include "game/shop/catalogue/product_item_data.h"
#include "game/shop/catalogue/shop_provider.h"

namespace shop {

using Currency = core::PriceButtonView::Currency;

// Whatever is neither Hard nor Token falls back to Money, including currencies that cost nothing.
static Currency CurrencyOf(const ProductItemData& product) {
  return product.currency == core::CurrencyType::Hard    ? Currency::Gold
         : product.currency == core::CurrencyType::Token ? Currency::Tokens
                                                         : Currency::Money;
}

void ShowPrice(core::PriceButtonView& button, const ShopProvider& shop, const ProductItemData& product) {
  if (product.currency == core::CurrencyType::Advert) return button.SetAdverts(0, 1);
  const bool isReduced = product.showDiscountRaw || shop.IsOnSale(product);
  // An old price of 0 stands for no reduction.
  button.SetPrice(shop.GetPrice(product), CurrencyOf(product), isReduced ? shop.GetPriceBefore(product) : 0);
  button.SetAffordable(shop.IsAvailableByPrice(product));
}

void AskIfDear(const ShopProvider& shop, const ProductItemData& product, std::function<void()> buy) {
  const bool isPaid = product.currency == core::CurrencyType::Soft ||
                      product.currency == core::CurrencyType::Hard ||
                      product.currency == core::CurrencyType::Token;
  // A product paid by advert or by waiting asks with price 0, so its price figure cannot make it
  // count as dear.
  core::AskIfDear(isPaid ? shop.GetPrice(product) : 0, CurrencyOf(product), std::move(buy));
}

}  // namespace shop
