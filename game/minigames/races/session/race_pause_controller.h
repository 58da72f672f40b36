#pragma once
// Freezes a race while the application is away or anybody else pauses, and lets it go on only after a countdown in
// real time.

#include <functional>

#include "game/core/base/forward.h"
#include "game/core/screens/subscriptions.h"

namespace scene {
class IApplicationEventsProvider;
}  // namespace scene

namespace minigames {

class RacePauseController {
 public:
  RacePauseController(scene::IApplicationEventsProvider& events, core::TimeScaleProvider& timeScale,
                      float resumeCountdownDuration, std::function<void(bool)> onInputBlocked);

  void Activate();
  void Deactivate();  // lets go of its pauses
  void Pause();       // until Resume
  void Resume();
  void UpdateFrame(float unscaledDeltaTime);
  void Dispose();

  bool IsPaused() const { return _manualPause || _resumePause; }
  bool IsAvailable() const { return _hasFocus && !_applicationPaused; }
  bool IsResuming() const { return _isResuming; }
  float RemainingTime() const { return _remainingTime; }  // seconds

 private:
  void Suspend();
  void CheckAvailability();
  void CancelCountdown() { _remainingTime = 0, _isResuming = _skipResumeFrame = false; }
  bool HoldsTheOnlyPause() const;

  core::TimeScaleProvider& _timeScale;
  const float _resumeCountdownDuration;
  const std::function<void(bool)> _onInputBlocked;
  core::Subscriptions _listening;
  bool _hasFocus, _applicationPaused;
  bool _active = false, _manualPause = false, _resumePause = false, _disposed = false;
  bool _isResuming = false;
  bool _skipResumeFrame = false;  // the frame that comes back from the background is a long one
  float _remainingTime = 0;
};

}  // namespace minigames
