#pragma once
// He lies down, the hours race past the window, and he stands again where he stood. All in real time.

#include <optional>

#include "engine/scene/node.h"
#include "game/core/base/enums.h"
#include "game/core/screens/subscriptions.h"
#include "game/scene/gameplay/game_play_handler.h"

namespace minigames {
class DumpsterTutorialHandler;
}

namespace engine {
class AudioSource;
}

namespace story {

class BedSleepSpot;
class SleepClockView;
class SleepSettings;

class SleepScenario : public engine::Tracked {
 public:
  static constexpr float FadeTimeout = 5, SnoreFadeDuration = 0.6f, FloorWaitTimeout = 3;  // seconds
  static constexpr float FloorProbeUp = 0.5f, FloorProbeDown = 0.6f;                       // metres

  struct Links {
    state::PlayerMachine& playerMachine;
    minigames::MiniGameMachine& miniGameMachine;
    player::PlayerHandler& playerHandler;
    scene::GamePlayScenarioHandler& scenarioHandler;
    TutorialProvider& tutorialProvider;
    const minigames::DumpsterTutorialHandler* dumpsterTutorial = nullptr;
  };

  SleepScenario(scene::GamePlayHandler& game, const SleepSettings* settings,
                scene::DayNightCycleHandler& dayNight)
      : _game(game), _settings(settings), _dayNight(dayNight) {}
  void Init(const Links& links) { _links.emplace(links); }
  void AddListeners();
  void RemoveListeners();

  bool CanSleep() const;
  void Sleep(BedSleepSpot* bed);

 private:
  void LogSleep() const;
  void OnCinematicEnter(core::Cinematic cinematic);
  engine::Routine RunGuarded();
  engine::Routine Run();
  void Abort();

  void LieDown();
  engine::Routine GlideToBed();
  engine::Pose PickOutsideView();
  engine::Routine FastForward(float from, float to);
  engine::Routine Fade(bool toBlack);
  void LeaveBed();
  engine::Routine WaitForFloor();
  void ReleaseCutScene();

  void PlaceCamera(const engine::Pose& pose);
  SleepClockView& Clock();
  void StartSnore();
  engine::Routine FadeOutSnore();
  void ShowZzz();
  void HideZzz();

  scene::GamePlayHandler& _game;
  const SleepSettings* _settings;
  scene::DayNightCycleHandler& _dayNight;
  std::optional<Links> _links;
  core::Subscriptions _listening;

  engine::Ref<BedSleepSpot> _bed;
  engine::Ref<SleepClockView> _clock;
  engine::Ref<engine::AudioSource> _snore;
  engine::Ref<engine::Node> _zzz;
  engine::Pose _startCamera, _wake;
  float _wakePercent = 0;  // of the day
  int _lastOutsideView = -1;
  bool _running = false, _timeLapse = false, _actorScene = false;
};

}  // namespace story
