#pragma once
// The strip at the top of the street: a brand's name, and somebody who looks out from behind it.

#include <string>

#include "engine/base/event.h"
#include "engine/scene/component.h"

namespace services {

class HouseBrands;

class AdvertStrip : public engine::Component {
 public:
  static constexpr float kWidth = 480, kHeight = 56;  // units
  static AdvertStrip& Build(engine::Node& parent, const HouseBrands& brands);
  engine::Event<> OnChangedEvent;  // the next brand's turn

  const std::string& BrandKey() const;
  void OnUpdate() override;

 private:
  void ShowBrand();

  const HouseBrands* _brands = nullptr;
  size_t _index = 0;
  float _left = 0;  // seconds of this brand
};

}  // namespace services
