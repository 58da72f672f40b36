#pragma once

#include <functional>
#include <string>

#include "game/core/base/forward.h"

namespace shop {

// Not built yet: the window of one offer. Content names no screen for it, so ShopProvider opens none.
class SingleOfferPresenter {
 public:
  SingleOfferPresenter(ShopProvider&, services::AdvertsProvider&, const ProductItemData&,
                       const core::TemplateReference& /*screen*/, state::EventMachine&) {}
  void Show(const std::function<void()>& onComplete, const std::string& /*placement*/) { onComplete(); }
  bool IsVisible() const { return false; }
};

}  // namespace shop
