/*
 * Puts up to two pauses of its own on the shared clock: one for Pause and Resume, and one that
 * Suspend takes when focus is lost, the application is paused or another pause arrives. The second
 * outlasts its cause, and the countdown in UpdateFrame gives it back, unless Deactivate does so
 * first. Input is blocked when the second is taken and unblocked when it goes.
 */
#include "game/minigames/races/session/race_pause_controller.h"

#include "game/core/time/time_scale_provider.h"
#include "game/scene/gameplay/game_play_handler.h"

namespace minigames {

RacePauseController::RacePauseController(scene::IApplicationEventsProvider& events,
                                         core::TimeScaleProvider& timeScale, float resumeCountdownDuration,
                                         std::function<void(bool)> onInputBlocked)
    : _timeScale(timeScale),
      _resumeCountdownDuration(resumeCountdownDuration),
      _onInputBlocked(std::move(onInputBlocked)),
      _hasFocus(events.HasApplicationFocus),
      _applicationPaused(events.IsApplicationPaused) {
  _listening.Add(events.OnApplicationFocusEvent,
                 [this](bool hasFocus) { _hasFocus = hasFocus, CheckAvailability(); });
  _listening.Add(events.OnApplicationPauseEvent,
                 [this](bool paused) { _applicationPaused = paused, CheckAvailability(); });
  // Takes a pause on top of the other one, so the clock still stands when that one ends and the
  // countdown can run.
  _listening.Add(timeScale.OnPauseEvent, [this] {
    if (_active) Suspend();
  });
}

void RacePauseController::Activate() {
  if (_disposed || std::exchange(_active, true)) return;
  if (!IsAvailable() || _timeScale.Paused()) Suspend();
}

void RacePauseController::Deactivate() {
  // Cleared first, so that a clock or focus event raised from here on cannot suspend again.
  _active = false;
  CancelCountdown();
  const bool wasPaused = IsPaused();
  if (std::exchange(_manualPause, false)) _timeScale.Play();
  if (std::exchange(_resumePause, false)) _timeScale.Play();
  if (wasPaused) _onInputBlocked(false);
}

void RacePauseController::Pause() {
  if (!_active || _manualPause) return;
  // Suspend comes first: the pause it takes is what remains after Resume and keeps the clock
  // stopped for the countdown.
  Suspend();
  _manualPause = true;
  _timeScale.Pause();
}

void RacePauseController::Resume() {
  if (!std::exchange(_manualPause, false)) return;
  _timeScale.Play();
  CheckAvailability();
}

void RacePauseController::UpdateFrame(float unscaledDeltaTime) {
  CheckAvailability();
  if (!_isResuming || !HoldsTheOnlyPause()) return;
  // With 3 s to wait, the first frame is dropped whatever its length and the next one starts
  // counting. A duration of 0 skips nothing and ends the pause in this same call.
  if (std::exchange(_skipResumeFrame, false) && _remainingTime > 0) return;
  if ((_remainingTime -= std::max(unscaledDeltaTime, 0.0f)) > 0) return;
  CancelCountdown();
  _resumePause = false;
  // In this order: unblocking lets go of all controls, and the clock's start puts an aircraft's lever back.
  _onInputBlocked(false);
  _timeScale.Play();
}

void RacePauseController::Dispose() {
  _disposed = true;
  _listening.Clear();
  Deactivate();
}

void RacePauseController::Suspend() {
  CancelCountdown();
  if (std::exchange(_resumePause, true)) return;  // also when the clock tells us of our own pause
  _timeScale.Pause();
  if (!_manualPause) _onInputBlocked(true);
}

void RacePauseController::CheckAvailability() {
  if (!_active) return;
  if (!IsAvailable()) return Suspend();
  if (_isResuming || !HoldsTheOnlyPause()) return;
  _isResuming = _skipResumeFrame = true;
  _remainingTime = std::max(_resumeCountdownDuration, 0.0f);
}

bool RacePauseController::HoldsTheOnlyPause() const {
  return _resumePause && !_manualPause && _timeScale.PauseCount() == 1;
}

}  // namespace minigames
