#pragma once
// Tells things of the scene when a part of the day begins: lamps that go on, shutters that close.

#include "engine/base/event.h"
#include "engine/scene/component.h"
#include "game/core/base/enums.h"

namespace scene {

class DayNightCycleHandler;

class DayPeriodListener : public engine::Component {
 public:
  engine::Event<> onDay, onEvening, onNight;
  void OnCreated() override;
  void OnEnabled() override;  // raises that of the present period
  void OnDisabled() override;

 private:
  void OnPeriod(core::DayPeriod period);
  engine::Ref<DayNightCycleHandler> _cycleHandler;
};

}  // namespace scene
