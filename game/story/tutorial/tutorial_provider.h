#pragma once

#include "game/core/base/forward.h"
#include "game/state/storage/storage.h"

namespace story {

struct TutorialStorage;

class TutorialData;
class TutorialHandler;

// Not built yet: nobody is taught anything, so no tutorial ever holds back a banner.
class TutorialProvider {
 public:
  TutorialProvider(TutorialsData*, state::Storage<TutorialStorage>&, core::RegistrationProvider&,
                   shop::NewMonetizationProvider&) {}
  void Initialize() {}
  void AddListeners() {}
  void RemoveListeners() {}
  void RegisterHandler(TutorialHandler*) {}  // of the scene that shows the lessons
  void UnregisterHandler(TutorialHandler*) {}
  bool IsBannerEnabled() const { return true; }
  TutorialData* PlayingTutorial() const { return nullptr; }
  bool PlayingWelcomeTutorial() const { return false; }
};

}  // namespace story
