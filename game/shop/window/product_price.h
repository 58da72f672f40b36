#pragma once

#include <functional>

namespace core {
class PriceButtonView;
}

namespace shop {

class ProductItemData;
class ShopProvider;

// What the product costs now, what it cost before, and whether he can pay it. An advert's price is an advert.
void ShowPrice(core::PriceButtonView& button, const ShopProvider& shop, const ProductItemData& product);
// For tiles that sell at a tap: what is dear is asked once.
void AskIfDear(const ShopProvider& shop, const ProductItemData& product, std::function<void()> buy);

}  // namespace shop
