/*
 * Plays the opening timeline and tells its caller when it is over or not due. Starting loads the
 * surroundings and builds the stage; a walking event then starts the cinematic, whose enter event
 * sets the timeline going, and UpdateFrame watches for its end. Both that end and Skip lead to
 * Stop, which tears the stage down, saves sawIntro and calls back. Init comes first, since
 * IsDisabled reads _links, and the enter handler needs the _director that Starting provides.
 */
#include "game/story/scenarios/intro_story_scenario.h"

#include "game/core/config/config_provider.h"
#include "game/core/diagnostics/crash_logger.h"
#include "game/core/loading/scene_provider.h"
#include "game/core/start/provider_container.h"
#include "game/core/time/registration_provider.h"
#include "game/player/player_handler.h"
#include "game/scene/gameplay/game_manager_data.h"
#include "game/scene/objects/scene_part.h"
#include "game/scene/scenarios/game_play_scenario_handler.h"
#include "game/state/events/event_machine.h"
#include "game/state/modes/player_machine.h"
#include "game/state/saved_game/save_machine.h"
#include "game/story/scenarios/cinematic_data.h"
#include "game/story/scenarios/scenario_data.h"
#include "game/story/scenarios/timeline/cinematic_screens.h"
#include "game/story/scenarios/timeline/storyline.h"
#include "game/world/city/city.h"
#include "game/world/world_module.h"

namespace story {
using core::Cinematic;
using core::CrashLogger;
using scene::GamePlayHandler;

void IntroStoryScenario::Init(const Links& links) {
  _links.emplace(links);
  _storage.TryLoad();
}

// Evaluated anew at each call, so it turns true as soon as Stop has set sawIntro.
bool IntroStoryScenario::IsDisabled() const {
  return !core::ConfigProvider::Config->ShowGameplayPromo || _storage.GetData().sawIntro ||
         _links->registrationProvider.GetSessions() != core::RegistrationProvider::FirstSession;
}

void IntroStoryScenario::AddListeners() {
  if (IsDisabled()) return;
  state::PlayerMachine& player = _links->playerMachine;
  _listening.Add(player.ExplorationState.OnWalkingEvent, this, &IntroStoryScenario::TryPlay);
  _listening.Add(player.CutSceneState.OnCinematicEnterEvent, this, &IntroStoryScenario::OnCinematicEnter);
  _gamePlayHandler.RegisterUpdater(*this);
}

void IntroStoryScenario::RemoveListeners() {
  _listening.Clear();
  _gamePlayHandler.UnregisterUpdater(*this);
}

engine::Task<> IntroStoryScenario::Starting(std::function<void()> onComplete) {
  if (IsDisabled()) {
    onComplete();
    co_return;
  }
  // A tracked reference that reads as null once the scenario is destroyed. The wait below can
  // outlast the scenario, and its members must not be touched then.
  engine::Ref self(*this);
  const engine::Pose& place = _bindings.scenePosition;
  co_await _links->worldModule.Preload(place.position);
  if (!self) co_return;

  _onComplete = std::move(onComplete);
  engine::Node& root =
      _gamePlayHandler.InstantiateTemplate(*_data.StorylineTemplate, place.position, place.rotation, nullptr);
  _director = root.Require<engine::TimelineDirector>();
  _screen = root.Require<IntroSceneScreen>();
  // An event handler cannot await the task, so it is left to run by itself.
  _listening.Add(_screen->OnSkipEvent, [this] { Skip().Forget(); });
}

void IntroStoryScenario::TryPlay() {
  // Walking can be reported many times; _cinematicStarted lets the first report through and stops
  // the rest.
  if (!IsDisabled() && !_cinematicStarted) _links->playerMachine.StartCinematic(Cinematic::Intro);
}

void IntroStoryScenario::OnCinematicEnter(Cinematic cinematic) {
  if (cinematic != Cinematic::Intro) return;
  _links->eventMachine.FireSimpleEvent("intro_started");
  _links->scenarioHandler.StartCutScene();
  // Its first picture waits until the loader has gone.
  _isBehindLoader = true;
  // At speed 0 the playing timeline stands on its first picture; UpdateFrame sets it to 1.
  _director->SetSpeed(0);
  _director->Play();
  _playing = _cinematicStarted = true;
  _screen->ShowSkip();
}

void IntroStoryScenario::UpdateFrame() {
  if (!_playing) return;
  if (_isBehindLoader && !_links->sceneProvider.IsLoading()) {
    _isBehindLoader = false;
    _director->SetSpeed(1);
  }
  // With the margin of 0.3 a timeline of 60 seconds counts as watched from 59.7 on.
  if (_director->Time() < _director->timeline->Length() - kStorylineEndMargin) return;
  _links->eventMachine.FireSimpleEvent("intro_watched");
  Stop();
}

engine::Task<> IntroStoryScenario::Skip() {
  if (_finished) co_return;
  engine::Ref self(*this);
  _playing = false;  // should its end come meanwhile, it has not been watched
  _links->eventMachine.FireSimpleEvent("intro_skipped");
  try {
    // The view returns to where the player stands, so that part of the world is loaded before the
    // stage goes. A failed load is logged and does not keep him in the intro.
    co_await _links->worldModule.Preload(_links->playerHandler.GetAttacker()->Position());
  } catch (...) {
    CrashLogger::LogException(std::current_exception());
  }
  if (self) Stop();
}

void IntroStoryScenario::Stop() {
  // Set before the work begins, so a second skip that was waiting at the same time, or a failure
  // further down, cannot run the teardown twice.
  if (std::exchange(_finished, true)) return;
  try {
    _playing = false;
    RemoveListeners();
    _director->Stop();
    _director->GetNode().Destroy();
    // The cinematic and its cut scene are closed only if OnCinematicEnter has opened them.
    if (_cinematicStarted) {
      _links->playerMachine.FinishCinematic();
      _links->scenarioHandler.FinishCutScene();
    }
    _storage.GetData().sawIntro = true;
    _storage.Flush();
    // Comes last, so the caller finds the stage gone and the intro saved as seen.
    if (_onComplete) _onComplete();
  } catch (...) {
    CrashLogger::LogException(std::current_exception());
  }
}

static const scene::ScenePart part("Intro", [](scene::SceneBuild& build) {
  const world::Place& place = build.city.Find("intro");
  // The factory below fetches this pose again through game.Bindings.
  build.game.Bind(IntroStoryBindings{{place.position, engine::Quat::Yaw(place.yaw)}});
});

static const scene::SceneObject<IntroStoryScenario> row(
    "IntroStoryScenario",
    [](GamePlayHandler& game) -> std::unique_ptr<IntroStoryScenario> {
      if (!game.PlayerHandler) return nullptr;  // nobody to show it to
      return std::make_unique<IntroStoryScenario>(game, *game.SaveMachine->CinematicStorage,
                                                  game.Bindings<IntroStoryBindings>(),
                                                  *game.Data->introStoryData);
    },
    [](GamePlayHandler& game, IntroStoryScenario& self) {
      core::ProviderContainer& services = *game.ProviderContainer;
      self.Init({*game.PlayerMachine, *game.PlayerHandler, *game.WorldModule, *game.GamePlayScenarioHandler,
                 *services.RegistrationProvider, *game.EventMachine, *services.SceneProvider});
    },
    &GamePlayHandler::IntroStoryScenario);

}  // namespace story
