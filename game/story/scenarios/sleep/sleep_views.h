#pragma once
// The big clock of the time lapse. The templates "sleep/clock" and "sleep/zzz" are made here.

#include "engine/scene/node.h"
#include "game/scene/day_night/day_night_cycle_handler.h"

namespace engine {
class CanvasGroup;
class Label;
}  // namespace engine

namespace story {

class SleepClockView : public engine::Component {
 public:
  engine::Ref<engine::CanvasGroup> group;
  engine::Ref<engine::Label> timeText;

  void Show(scene::DayNightTime time);
  void SetTime(scene::DayNightTime time);
  void Hide();

 private:
  int _shownMinutes = -1;
};

}  // namespace story
