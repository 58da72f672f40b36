#pragma once
// How a saving is shown: a badge on a tile, and a banner over a page.

#include "engine/scene/component.h"
#include "engine/scene/node.h"
#include "engine/ui/graphic.h"
#include "engine/ui/text/label.h"

namespace shop {

class DiscountInfoView : public engine::Component {
 public:
  engine::Ref<engine::Label> discount;
  void SetActive(bool active) { GetNode().SetActive(active); }
};

class DiscountBannerView : public engine::Component {
 public:
  engine::Ref<engine::Image> image;
  engine::Ref<engine::Label> title, timer;
};

}  // namespace shop
