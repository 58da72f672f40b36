#pragma once
// Decides which tutorial plays and which step it is at, for the whole run; the scenes' handlers carry the steps out.
// It also holds the switches by which a step keeps the rest of the game out of the way.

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

  // --- what steps hold back. Pop-ups and interstitials stay away for a while after they are allowed again. ---
  bool PopupsDisabled() const { return _popups.IsHeld(PopupsActivationDelay()); }
  void SetPopupsDisabled(bool disabled) { _popups.Set(disabled); }
  bool StopInterstitialAd() const { return _interstitial.IsHeld(InterstitialActivationDelay()); }
  void SetStopInterstitialAd(bool stopped) { _interstitial.Set(stopped); }
  static float PopupsActivationDelay();  // seconds
  static float InterstitialActivationDelay();

  bool IsBannerEnabled() const { return _bannerEnabled; }
  void SetBannerEnabled(bool enabled);
  engine::Event<> OnBannerStateChangedEvent;

  bool InteractionsDisabled = false, PreventDailyGiftsAutoShow = false;

 private:
  struct Hold {
    bool disabled = false;
    float activationTime = 0;  // unscaled time at which it was let go; 0: never
    void Set(bool value);
    bool IsHeld(float delay) const;
  };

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
  Hold _popups, _interstitial;
  bool _bannerEnabled = true;
};

}  // namespace story
