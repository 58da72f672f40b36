#include "game/story/tutorial/tutorial_handler.h"

#include <algorithm>

#include "engine/base/errors.h"
#include "engine/base/log.h"
#include "game/core/diagnostics/crash_logger.h"
#include "game/story/tutorial/tutorial_data.h"

namespace story {

void TutorialHandler::HandleTutorial(const TutorialData& tutorial, const TutorialStepData* step) {
  if (_steps.empty()) return engine::log::Info("[Tutorial] {} has no steps", GetNode().name);  // as the menu
  if (!_steps.contains(step))
    return engine::log::Warning("[Tutorial] Step not found {} - {}", tutorial.Key(), step ? step->Id() : "");
  HandleStep(step).Forget();
}

engine::Task<> TutorialHandler::HandleStep(const TutorialStepData* step) {
  if (!_steps.contains(step)) {
    engine::log::Warning("[Tutorial] Step not found {}", step ? step->Id() : "");
    co_return;
  }
  _stepData = step;
  try {
    co_await PlayActionsStart(step);
    TrackStep(step);
  } catch (const engine::Cancelled&) {  // the scene has been left
  } catch (...) {
    core::CrashLogger::LogException(std::current_exception());
  }
}

engine::Task<> TutorialHandler::PlayActionsStart(const TutorialStepData* step) {
  for (const auto& action : _steps.at(step).Actions) {
    if (action->GetNode().IsActiveSelf()) co_await action->HandleStepStart(step);
  }
}

void TutorialHandler::TrackStep(const TutorialStepData* step) {
  for (const auto& tracker : _steps.at(step).Trackers) AddTracker(*tracker);
}

void TutorialHandler::AddTracker(TutorialTracker& tracker) {
  if (std::count(_activeTrackers.begin(), _activeTrackers.end(), &tracker)) return;
  _activeTrackers.emplace_back(tracker);
  tracker.OnCompletedEvent.Add(this, &TutorialHandler::OnTrackerCompleted);
  tracker.Track();
}

void TutorialHandler::OnTrackerCompleted(TutorialTracker& tracker) {
  if (!std::erase(_activeTrackers, &tracker)) return;
  tracker.OnCompletedEvent.Remove(this, &TutorialHandler::OnTrackerCompleted);
  tracker.Stop();
  TryCompleteStep();
}

void TutorialHandler::TryCompleteStep() {
  if (!_activeTrackers.empty()) return;
  PlayActionsEnd(_stepData);
  OnStepCompletedEvent(*this, _stepData);
}

void TutorialHandler::PlayActionsEnd(const TutorialStepData* step) {
  for (const auto& action : _steps.at(step).Actions) {
    if (action->GetNode().IsActiveSelf()) action->HandleStepEnd().Forget();
  }
}

}  // namespace story
