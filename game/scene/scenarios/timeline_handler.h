#pragma once
// Where a playing timeline and the game meet: the one may hold itself, and hears of requests to step between its marks.

#include "engine/anim/timeline.h"
#include "engine/data/enum.h"

namespace scene {

enum class PauseType { None };
ENGINE_ENUM(TimeMachineControlType, None, All, Next, Previous);

class TimelineHandler : public engine::Tracked {
 public:
  engine::Event<PauseType> OnPause;
  engine::Event<> OnResume;
  engine::Event<TimeMachineControlType> OnTimeControlActivated;
  engine::Event<> OnTimeControlDeactivated, OnNextMarker, OnPreviousMarker;

  // It holds one at a time: an earlier one stays as it is.
  void Pause(engine::TimelineDirector& playable, PauseType type);
  void Resume();
  void ActivateTimeControl(TimeMachineControlType type) { OnTimeControlActivated(type); }
  void DeactivateTimeControl() { OnTimeControlDeactivated(); }
  void NextMarker() { OnNextMarker(); }
  void PreviousMarker() { OnPreviousMarker(); }

 private:
  engine::Ref<engine::TimelineDirector> _playable;
};

}  // namespace scene
