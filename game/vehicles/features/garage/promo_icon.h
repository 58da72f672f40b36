#pragma once

#include "engine/scene/component.h"

namespace engine {
class Image;
}

namespace vehicles {

// The picture above a vehicle that is on offer. The template "vehicles/promo_icon" is a price tag.
class PromoIcon : public engine::Component {
 public:
  engine::Ref<engine::Image> icon;
  engine::Image* Icon() const { return icon.Get(); }
};

}  // namespace vehicles
