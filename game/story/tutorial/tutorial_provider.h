#pragma once
// Decides which tutorial plays and which step it is at, for the whole run; the scenes' handlers carry the steps out.

#include <vector>

#include "engine/base/event.h"
#include "game/core/base/forward.h"
#include "game/state/storage/storage.h"

namespace story {

struct TutorialStorage;

class TutorialData;
class TutorialHandler;
class TutorialStepData;

class TutorialProvider : public engine::Tracked {
 public:
  TutorialProvider(TutorialsData* data, state::Storage<TutorialStorage>& storage,
                   core::RegistrationProvider& registration)
      : _tutorialsData(data), _storage(storage), _registrationProvider(registration) {}

  void Initialize();                          // starts the welcome tutorial of a new player
  void PlayTutorial(TutorialData& tutorial);  // from its first step, unless it has been completed
  void CompleteTutorial();

  // A step is done when all handlers say so. One that comes in the middle of a step begins it anew.
  void RegisterHandler(TutorialHandler* handler);
  void UnregisterHandler(TutorialHandler* handler);

  TutorialData* PlayingTutorial() const { return _playingTutorial; }
  bool PlayingWelcomeTutorial() const;
  bool CompletedWelcomeTutorial() const;

 private:
  void HandlerOnStepCompleted(TutorialHandler& handler, const TutorialStepData* step);
  void PlayNextStep();
  bool IsCompleted(const TutorialData& tutorial) const;
  TutorialData* WelcomeTutorial() const;

  TutorialsData* _tutorialsData;
  state::Storage<TutorialStorage>& _storage;
  core::RegistrationProvider& _registrationProvider;
  std::vector<engine::Ref<TutorialHandler>> _handlers, _completedStepsHandlers;
  TutorialData* _playingTutorial = nullptr;
  const TutorialStepData* _stepData = nullptr;
};

}  // namespace story
