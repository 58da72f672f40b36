#pragma once

#include "engine/render/effects.h"

namespace vehicles {

// The picture above a vehicle that is on offer.
class PromoIcon : public engine::Component {
 public:
  engine::Ref<engine::Billboard> icon;
  engine::Billboard* Icon() const { return icon.Get(); }
};

}  // namespace vehicles
