/*
 * Declares a scenario that waits for its moment through events and a coroutine and then follows a
 * timeline frame by frame. It is set up in two steps: the constructor takes the place and the
 * data, Init the handlers it works with. RemoveListeners drops the event subscriptions alone; the
 * frame updates end in Stop.
 */
#pragma once
// The cinematic that follows the last mission, with the player's own figure in it.

#include <optional>

#include "engine/scene/node.h"
#include "game/core/base/enums.h"
#include "game/core/screens/subscriptions.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/state/storage/storage.h"

namespace engine {
class TimelineDirector;
}

namespace story {

class IMission;
class OutroStoryScenarioData;

struct MissionsStorage;

struct OutroStoryBindings {
  engine::Pose scenePosition;
};

class OutroStoryScenario : public engine::Tracked, public scene::IUpdatable {
 public:
  // These strings pick the tracks to bind, so they have to match the names in the storyline
  // template.
  static constexpr const char* BindCharacterAnimations = "Character Animations";
  static constexpr const char* BindCharacterMovement = "Character Movement";

  struct Links {
    state::PlayerMachine& playerMachine;
    player::PlayerHandler& playerHandler;
    MissionsHandler& missionsHandler;
    scene::GamePlayScenarioHandler& scenarioHandler;
    world::WorldModule& worldModule;
    scene::DayNightCycleHandler& dayNight;
    state::Storage<MissionsStorage>& progress;
  };

  OutroStoryScenario(scene::GamePlayHandler& game, OutroStoryBindings bindings,
                     const OutroStoryScenarioData& data)
      : _gamePlayHandler(game), _bindings(bindings), _data(data) {}
  void Init(const Links& links) { _links.emplace(links); }
  void AddListeners();
  void RemoveListeners() { _listening.Clear(); }
  void UpdateFrame() override;

 private:
  void OnMissionComplete(IMission* mission);
  engine::Routine PlayWhenFree();
  bool IsPlayerFree() const;
  void OnCinematicEnter(core::Cinematic cinematic);
  void Stop();
  void SetOwed(bool isOwed);  // whoever leaves before its end sees it after the next start

  scene::GamePlayHandler& _gamePlayHandler;
  const OutroStoryBindings _bindings;
  const OutroStoryScenarioData& _data;
  // Optional because a struct of references cannot exist before it has something to refer to. Init
  // fills it, and the methods read it unchecked.
  std::optional<Links> _links;
  core::Subscriptions _listening;
  engine::Ref<engine::TimelineDirector> _director;
  // Set when the cinematic is entered, and read while _playing is true.
  engine::Ref<engine::Node> _heroPoint;
  bool _playing = false;
};

}  // namespace story
