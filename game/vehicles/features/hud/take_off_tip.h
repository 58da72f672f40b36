#pragma once
// Tells a pilot who sits on the ground what comes next, until he has been in the air once.

#include <set>

#include "engine/scene/component.h"
#include "engine/ui/make.h"
#include "game/vehicles/physics/i_vehicle.h"

namespace vehicles {

class HelicopterController;
class SimpleAirPlaneController;

class TakeOffTip : public engine::Component {
 public:
  static engine::make::Element Make();

  void SetVehicle(IVehicle* vehicle);
  void OnUpdate() override;

 private:
  bool IsFlying() const;

  engine::Ref<SimpleAirPlaneController> _plane;
  engine::Ref<HelicopterController> _helicopter;
  std::set<VehicleType> _flown;
};

}  // namespace vehicles
