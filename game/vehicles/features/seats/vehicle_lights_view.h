#pragma once

#include <vector>

#include "engine/scene/component.h"
#include "game/core/base/enums.h"

namespace scene {
class DayNightCycleHandler;
class IDamage;
}  // namespace scene

namespace vehicles {

class IEnterableVehicle;

// The objects that shine at a vehicle's two ends.
class VehicleLightsBindingsView : public engine::Component {
 public:
  std::vector<engine::Ref<engine::Node>> frontLights, rearLights;

  void SetFrontLightsState(bool on);
  void SetRearLightsState(bool on);
};

// Has the lamps on at night, as long as the vehicle is driven and whole.
class VehicleLightsView : public engine::Component {
 public:
  explicit VehicleLightsView(VehicleLightsBindingsView& bindings) : lightsBindings(bindings) {}
  engine::Ref<VehicleLightsBindingsView> lightsBindings;
  bool autoEnable = true;  // off: it only ever switches them off

  void SetLightsState(bool on);

  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void OnDayPeriodChanged(core::DayPeriod period);
  void OnReset();
  void OnDead() { SetLightsState(false); }

  engine::Ref<IEnterableVehicle> _enterable;
  engine::Ref<scene::IDamage> _damage;
  engine::Ref<scene::DayNightCycleHandler> _dayNightCycle;  // none outside the city
};

}  // namespace vehicles
