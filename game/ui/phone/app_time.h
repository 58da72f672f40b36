#pragma once
// The phone's clock tells the city's time of day.

#include "engine/async/routine.h"
#include "engine/base/object.h"

namespace core {
class ICoroutineHandler;
}  // namespace core
namespace engine {
class Label;
}  // namespace engine
namespace scene {
class DayNightCycleHandler;
}  // namespace scene

namespace ui {

class PhoneScreen;

class AppTime : public engine::Tracked {
 public:
  static constexpr float ClocksDelaySeconds = 0.5f;

  // Without a cycle the clock stays blank.
  AppTime(core::ICoroutineHandler& coroutines, scene::DayNightCycleHandler* dayNightCycleHandler)
      : _coroutines(coroutines), _dayNightCycleHandler(dayNightCycleHandler) {}
  void Bind(PhoneScreen& phone);
  void Start();
  void Stop();

 private:
  static engine::Routine Tick(engine::Ref<AppTime> self);
  void OnTimeChanged(int hours, int minutes);

  core::ICoroutineHandler& _coroutines;
  scene::DayNightCycleHandler* _dayNightCycleHandler;
  engine::Ref<engine::Label> _currentTime;
  engine::RoutineHandle _clocksTicker;
};

}  // namespace ui
