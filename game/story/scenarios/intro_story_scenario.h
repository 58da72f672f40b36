#pragma once
// The cinematic that opens the story. It plays once, in the first session, and can be skipped.

#include <functional>
#include <optional>

#include "engine/async/task.h"
#include "engine/scene/node.h"
#include "game/core/base/enums.h"
#include "game/core/base/forward.h"
#include "game/core/screens/subscriptions.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/state/storage/storage.h"

namespace engine {
class TimelineDirector;
}

namespace story {

struct CinematicData;
class IntroSceneScreen;
class IntroStoryScenarioData;

struct IntroStoryBindings {
  engine::Pose scenePosition;
};

class IntroStoryScenario : public engine::Tracked, public scene::IUpdatable {
 public:
  struct Links {
    state::PlayerMachine& playerMachine;
    player::PlayerHandler& playerHandler;
    world::WorldModule& worldModule;
    scene::GamePlayScenarioHandler& scenarioHandler;
    core::RegistrationProvider& registrationProvider;
    state::EventMachine& eventMachine;
    core::SceneProvider& sceneProvider;
  };

  IntroStoryScenario(scene::GamePlayHandler& game, state::Storage<CinematicData>& storage,
                     IntroStoryBindings bindings, const IntroStoryScenarioData& data)
      : _gamePlayHandler(game), _storage(storage), _bindings(bindings), _data(data) {}
  void Init(const Links& links);
  void AddListeners();
  void RemoveListeners();

  bool IsDisabled() const;
  // Done once its stage is set. The callback comes when it is over: at once, if it does not play.
  engine::Task<> Starting(std::function<void()> onComplete);
  void UpdateFrame() override;

 private:
  void TryPlay();
  void OnCinematicEnter(core::Cinematic cinematic);
  engine::Task<> Skip();
  void Stop();

  scene::GamePlayHandler& _gamePlayHandler;
  state::Storage<CinematicData>& _storage;
  const IntroStoryBindings _bindings;
  const IntroStoryScenarioData& _data;
  std::optional<Links> _links;
  core::Subscriptions _listening;
  engine::Ref<engine::TimelineDirector> _director;
  engine::Ref<IntroSceneScreen> _screen;
  std::function<void()> _onComplete;
  bool _playing = false, _cinematicStarted = false, _finished = false;
  bool _isBehindLoader = false;
};

}  // namespace story
