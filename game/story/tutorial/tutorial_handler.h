#pragma once
// Carries out tutorial steps in one scene: the start actions one after another, then the trackers; when the last of
// these has reported, the end actions.

#include <map>

#include "game/core/base/enums.h"
#include "game/story/tutorial/parts/tutorial_action.h"
#include "game/story/tutorial/parts/tutorial_tracker.h"

namespace story {

class TutorialData;

class TutorialHandler : public engine::Component {
 public:
  struct StepBundle {
    std::vector<engine::Ref<TutorialAction>> Actions;    // those on a node that is switched off are left out
    std::vector<engine::Ref<TutorialTracker>> Trackers;  // without any the step never ends
  };
  using StepsDictionary = std::map<const TutorialStepData*, StepBundle>;

  engine::Event<TutorialHandler&, const TutorialStepData*> OnStepCompletedEvent;
  engine::Event<const std::string& /*template*/, core::UnitType, core::UnitCategory> OnEnemyKilledEvent;

  StepsDictionary& Steps() { return _steps; }
  const TutorialStepData* StepData() const { return _stepData; }

  void HandleTutorial(const TutorialData& tutorial, const TutorialStepData* step);
  engine::Task<> HandleStep(const TutorialStepData* step);  // done once it tracks; a failure goes to the log
  void FireEnemyKilled(const std::string& enemyTemplate, core::UnitType type, core::UnitCategory category) {
    OnEnemyKilledEvent(enemyTemplate, type, category);
  }

 private:
  engine::Task<> PlayActionsStart(const TutorialStepData* step);
  void TrackStep(const TutorialStepData* step);
  void AddTracker(TutorialTracker& tracker);
  void OnTrackerCompleted(TutorialTracker& tracker);
  void TryCompleteStep();
  void PlayActionsEnd(const TutorialStepData* step);

  StepsDictionary _steps;
  std::vector<engine::Ref<TutorialTracker>> _activeTrackers;
  const TutorialStepData* _stepData = nullptr;
};

}  // namespace story
