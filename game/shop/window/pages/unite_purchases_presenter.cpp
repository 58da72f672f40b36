/*
 * Listens for accepted products and shows their contents as a list of gift cards, then plays the
 * purchase feedback. OnAccepted filters by the observed products, has the shop turn the lots into
 * presentable contents and hands them to ShowGot, whose callback raises OnTakeEvent.
 */
#include "game/shop/window/pages/unite_purchases_presenter.h"

#include <algorithm>

#include "game/core/text/strings.h"
#include "game/shop/catalogue/product_item_data.h"
#include "game/shop/catalogue/shop_provider.h"
#include "game/shop/window/unite_shop_screen.h"
#include "game/state/inventory/items.h"
#include "game/ui/toasts/got_this.h"

namespace shop {

UnitePurchasesPresenter::UnitePurchasesPresenter(ShopProvider& shop, IInteractionFeedbacks& interactions,
                                                 std::vector<const ProductItemData*> observedProducts)
    : _shop(shop), _interactions(interactions), _observedProducts(std::move(observedProducts)) {
  _listening.Add(shop.OnAfterProductAcceptedEvent, this, &UnitePurchasesPresenter::OnAccepted);
}

void ShowGot(const PresentableProductFactory::List& contents, std::function<void()> onTaken) {
  ui::GotThis::List list;
  auto amount = [](int count) { return count > 1 ? core::Strings::GetPositiveSignedCount(count) : ""; };
  for (const auto& content : contents) {
    if (content->IsHiddenContent()) continue;
    // What comes on top has a card of its own, or he would read of 200 helicopters.
    const auto* extra = dynamic_cast<const state::ItemObject*>(content->GetExtraItem());
    // GetCount includes the extra items, so they are taken off the first card. A count of 201 with
    // 200 extras gives 1, shown without a number, and a second card for the 200.
    const int extras = extra ? content->GetExtraItemCount() : 0;
    list.gifts.push_back({.icon = content->GetIcon(),
                          .amount = amount(content->GetCount() - extras),
                          .name = content->GetTitle(),
                          .rarity = core::RarityOf(content->GetRarity())});
    if (extras < 1) continue;
    list.gifts.push_back(
        {.icon = extra->Icon(), .amount = amount(extras), .name = extra->GetNameTranslation()});
  }
  list.onTaken = std::move(onTaken);
  ui::GotThis::Show(std::move(list));
}

void UnitePurchasesPresenter::OnAccepted(const ProductItemData& product) {
  // Products are matched by address, so the list must hold the same objects the shop reports; an
  // equal copy would be ignored.
  if (!_observedProducts.empty() && std::ranges::find(_observedProducts, &product) == _observedProducts.end())
    return;
  // The callback runs later, when this presenter may be gone, so it holds a Ref and tests it
  // first.
  ShowGot(_shop.CreateContentItems(product.lots), [self = engine::Ref(this)] {
    if (self) self->OnTakeEvent();
  });
  _interactions.PlayPurchaseFeedback();
}

}  // namespace shop
