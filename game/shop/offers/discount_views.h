#pragma once
// How a saving is shown: a badge on a tile, and a banner over a page.

#include "engine/scene/component.h"
#include "engine/scene/node.h"
#include "engine/ui/graphic.h"
#include "engine/ui/text/label.h"

namespace shop {

class DiscountInfoView : public engine::Component {
 public:
  engine::Ref<engine::Node> discountContainer, timerContainer;  // without them the whole view is switched
  engine::Ref<engine::Label> discount, timer, title;
  engine::Ref<engine::Image> icon;
  void SetActive(bool active) {
    if (!discountContainer) return GetNode().SetActive(active);
    discountContainer->SetActive(active);
    if (timerContainer) timerContainer->SetActive(active);
  }
};

class DiscountBannerView : public engine::Component {
 public:
  engine::Ref<engine::Image> image;
  engine::Ref<engine::Label> title, description, timer;
};

}  // namespace shop
