#pragma once
// Decides when the sale's windows open by themselves, each once a run, and leads from them into the shop.

#include <string>

#include "engine/base/object.h"
#include "game/core/base/forward.h"
#include "game/core/screens/subscriptions.h"

namespace shop {

struct DiscountOfferScreenData;

class DiscountOfferPopupProvider : public engine::Tracked {
 public:
  static constexpr const char *AttractorPlacement = "attractor", *MenuAutoShowPlacement = "menu_autoshow",
                              *GiftAutoShowPlacement = "gift_autoshow";

  DiscountOfferPopupProvider(UniteShopProvider& shop, DiscountOfferProvider& offers);
  void PopupMainOffer(const std::string& placement);
  void PopupPurchaseOffer(const std::string& placement);
  void Dispose() { _listening.Clear(); }

 private:
  void OnContinue(const DiscountOfferScreenData& screen);
  void OnClosed(bool isUserAction);

  UniteShopProvider& _shop;
  DiscountOfferProvider& _offers;
  std::string _placement;  // what opened the first window
  bool _mainOfferPresented = false, _purchaseOfferPresented = false, _shopPresented = false;
  core::Subscriptions _listening;
};

}  // namespace shop
