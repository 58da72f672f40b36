#pragma once
// The view flies to a scanner's screen, stays while it searches the city, and flies back.

#include <vector>

#include "engine/anim/tween.h"
#include "engine/scene/node.h"
#include "game/core/base/enums.h"
#include "game/core/screens/subscriptions.h"

namespace scene {
class GamePlayScenarioHandler;
}
namespace state {
class PlayerMachine;
}
namespace ui {
class CityScannerScreen;
}

namespace story {

struct CityScannerScenarioBindings {
  engine::Ref<ui::CityScannerScreen> screen;
  engine::Pose cityScannerLook;
};

class CityScannerScenario : public engine::Tracked {
 public:
  static constexpr float CameraMoveDuration = 1;  // seconds

  // Of several scanners it is the nearest that plays.
  explicit CityScannerScenario(std::vector<CityScannerScenarioBindings> bindings)
      : _bindings(std::move(bindings)) {}
  void Init(state::PlayerMachine& playerMachine, scene::GamePlayScenarioHandler& scenarioHandler);
  void AddListeners();
  void RemoveListeners() { _listening.Clear(); }

 private:
  void OnCinematicEnter(core::Cinematic cinematic);
  void OnCinematicExit();
  void OnAnimationFinished();
  void GiveViewBack();
  void Fly(const engine::Pose& from, const engine::Pose& to, std::function<void()> onComplete);

  const std::vector<CityScannerScenarioBindings> _bindings;
  state::PlayerMachine* _playerMachine = nullptr;
  scene::GamePlayScenarioHandler* _scenarioHandler = nullptr;
  core::Subscriptions _listening;
  engine::Tween _cameraTween;
  engine::Pose _hisView;
  bool _isWatching = false;  // from the way there until the search is over
};

}  // namespace story
