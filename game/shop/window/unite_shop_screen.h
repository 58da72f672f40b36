#pragma once
// The window of the shop: its tabs at the left, the things of a page on the shelf below, the chosen one on the stage, and
// what it costs under the right thumb. Packs of money and the free drops have a page of their own.

#include <functional>
#include <string>

#include "engine/base/event.h"
#include "engine/scene/component.h"
#include "engine/ui/layout.h"

namespace core {
class PriceButtonView;
}
namespace engine {
class Button;
class Image;
class Label;
class ScrollView;
}  // namespace engine
namespace ui {
class AdsCounterButton;
class PreviewProvider;
}  // namespace ui

namespace shop {

class DiscountBannerView;

// Plays what is heard when somebody presses something here.
class IInteractionFeedbacks {
 public:
  virtual ~IInteractionFeedbacks() = default;
  virtual void PlayClickFeedback() = 0;
  virtual void PlayPurchaseFeedback() = 0;
  virtual void PlayDeficitFeedback() = 0;
  virtual void PlayConfirmFeedback() = 0;
};

// A page of things to choose from.
struct UniteCatalogComponent {
  engine::Ref<engine::Node> view, stage, list;
  engine::Padding taken;  // by what lies around the stage
  engine::Ref<engine::ScrollView> productsScroll;
  engine::Ref<engine::Node> description, parameters;
  engine::Ref<engine::Label> title, subtitle;
  engine::Ref<engine::Image> icon;  // of what can't stand on the stage
  engine::Ref<core::PriceButtonView> buy;
  engine::Ref<ui::AdsCounterButton> adsCounter;
  engine::Ref<engine::Button> navigation;  // to a zone that is for sale
  engine::Ref<engine::Node> offerContent, gifts;
  engine::Ref<DiscountBannerView> discountBanner;  // while a sale runs
};

class UniteShopScreen : public engine::Component, public IInteractionFeedbacks {
 public:
  static UniteShopScreen& Build(ui::PreviewProvider& preview);
  void MakeRoom(bool forTabs);  // above the stage, for the parts of a category

  engine::Event<> OnCloseEvent, OnDestroyEvent;

  engine::Ref<engine::Node> categories, subcategories;
  UniteCatalogComponent catalog;
  engine::Ref<engine::Node> specials;
  engine::Ref<engine::Node> lowBalance;
  engine::Ref<engine::Image> lowBalanceIcon;
  engine::Ref<engine::Label> lowBalanceText;
  engine::Ref<engine::Button> chargeButton, closeButton;

  void PlayClickFeedback() override {}  // every button clicks by itself
  void PlayPurchaseFeedback() override;
  void PlayDeficitFeedback() override;
  void PlayConfirmFeedback() override;

  void OnDestroyed() override { OnDestroyEvent(); }
};

}  // namespace shop
