#pragma once

#include "engine/base/event.h"
#include "engine/ui/make.h"

namespace vehicles {

// The button that stands in for the nitro's while the tank is empty.
class NitroReloadWidget : public engine::Component {
 public:
  static engine::make::Element Make(float size);  // hidden; keep its NitroReloadWidget

  engine::Event<> OnClicked, OnDrivenOff;

  void SetVehicle(engine::Node& vehicle) { _vehicle = vehicle; }
  void OnEnabled() override;
  void OnUpdate() override;

 private:
  engine::Ref<engine::Node> _vehicle;
  float _rolledAt = 0;
};

}  // namespace vehicles
