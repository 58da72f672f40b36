#include "game/story/tutorial/tutorial_provider.h"

#include <algorithm>

#include "engine/base/log.h"
#include "game/core/time/registration_provider.h"
#include "game/story/tutorial/tutorial_data.h"
#include "game/story/tutorial/tutorial_handler.h"
#include "game/story/tutorial/tutorial_storage.h"
#include "game/story/tutorial/tutorials_data.h"

namespace story {
namespace {

template <class T>
bool Contains(const std::vector<T>& list, const T& item) {
  return std::find(list.begin(), list.end(), item) != list.end();
}

}  // namespace

TutorialData* TutorialProvider::WelcomeTutorial() const {
  return _tutorialsData ? _tutorialsData->WelcomeTutorial : nullptr;
}

bool TutorialProvider::IsCompleted(const TutorialData& tutorial) const {
  return Contains(_storage.GetData().CompletedTutorials, tutorial.Id);
}

bool TutorialProvider::PlayingWelcomeTutorial() const {
  return _playingTutorial && _playingTutorial == WelcomeTutorial();
}

bool TutorialProvider::CompletedWelcomeTutorial() const {
  return WelcomeTutorial() && IsCompleted(*WelcomeTutorial());
}

void TutorialProvider::Initialize() {
  TutorialData* welcome = WelcomeTutorial();
  if (!welcome) return;
  _storage.TryLoad();
  bool isNew = _registrationProvider.GetSessions() == core::RegistrationProvider::FirstSession;
  if (isNew || Contains(_storage.GetData().StartedTutorials, welcome->Id)) PlayTutorial(*welcome);
}

void TutorialProvider::PlayTutorial(TutorialData& tutorial) {
  if (IsCompleted(tutorial)) return;
  _playingTutorial = &tutorial;
  _stepData = tutorial.Steps.at(0);
  _storage.GetData().StartedTutorials.push_back(tutorial.Id);
  _storage.Flush();
  for (const auto& handler : std::vector(_handlers)) {
    if (handler) handler->HandleTutorial(tutorial, _stepData);
  }
}

void TutorialProvider::CompleteTutorial() {
  if (!_playingTutorial) return;
  TutorialStorage& record = _storage.GetData();
  record.CompletedTutorials.push_back(_playingTutorial->Id);
  auto started = std::ranges::find(record.StartedTutorials, _playingTutorial->Id);
  if (started != record.StartedTutorials.end()) record.StartedTutorials.erase(started);
  _storage.Flush();
  _playingTutorial = nullptr;
}

void TutorialProvider::RegisterHandler(TutorialHandler* handler) {
  if (!handler) return engine::log::Error("[Tutorial] Tutorial handler is null");
  if (Contains(_handlers, engine::Ref(handler)))
    return engine::log::Warning("[Tutorial] Duplicated tutorial handler: {}", handler->GetNode().name);

  _handlers.emplace_back(handler);
  handler->OnStepCompletedEvent.Add(this, &TutorialProvider::HandlerOnStepCompleted);
  if (!_playingTutorial) return engine::log::Info("[Tutorial] Playing tutorial is null");
  handler->HandleTutorial(*_playingTutorial, _stepData);
}

void TutorialProvider::UnregisterHandler(TutorialHandler* handler) {
  std::erase_if(_handlers, [&](const auto& known) { return !known || known == handler; });
  if (handler) handler->OnStepCompletedEvent.Remove(this, &TutorialProvider::HandlerOnStepCompleted);
}

void TutorialProvider::HandlerOnStepCompleted(TutorialHandler& handler, const TutorialStepData* step) {
  if (!_playingTutorial || step != _stepData) return;
  _completedStepsHandlers.emplace_back(handler);
  auto hasReported = [this](const auto& known) { return Contains(_completedStepsHandlers, known); };
  if (std::ranges::all_of(_handlers, hasReported)) PlayNextStep();
}

void TutorialProvider::PlayNextStep() {
  _completedStepsHandlers.clear();
  const auto& steps = _playingTutorial->Steps;
  auto next = std::ranges::find(steps, _stepData) + 1;
  if (next == steps.end()) return CompleteTutorial();
  _stepData = *next;
  for (const auto& handler : std::vector(_handlers)) handler->HandleStep(*next).Forget();
}

}  // namespace story
