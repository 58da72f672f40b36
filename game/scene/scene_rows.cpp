// The scene objects of the game's core, and those that only have to answer until they are built. Every other feature
// has its row in its own file.

#include "game/core/game_manager_data.h"
#include "game/core/provider_container.h"
#include "game/core/settings_provider.h"
#include "game/minigames/mini_game_machine.h"
#include "game/player/player_respawn_point.h"
#include "game/scene/game_play_handler.h"
#include "game/scene/time_scale_handler.h"
#include "game/scene/water_level.h"
#include "game/shop/game_start_offers_handler.h"
#include "game/shop/gifts_controller.h"
#include "game/state/game_machine.h"
#include "game/state/player_loader.h"
#include "game/state/player_machine.h"
#include "game/state/save_machine.h"
#include "game/state/save_settings.h"
#include "game/state/spawn_loader.h"
#include "game/story/intro_story_scenario.h"
#include "game/story/missions_handler.h"
#include "game/world/city/city_view.h"
#include "game/world/world_module.h"

namespace scene {
namespace {

using Game = GamePlayHandler;

// Fits classes that need nothing from the game: a row's builder is handed the Game, and this one
// ignores it.
template <class T>
std::unique_ptr<T> Plain(Game&) {
  return std::make_unique<T>();
}

const SceneObject<state::PlayerMachine> playerMachine("PlayerMachine", Plain<state::PlayerMachine>, nullptr,
                                                      &Game::PlayerMachine);
// The event machine is dereferenced here, so it has to exist before the building starts:
// "GameMachine" is the first name in SceneOrder::kBuild.
const SceneObject<state::GameMachine> gameMachine(
    "GameMachine", [](Game& game) { return std::make_unique<state::GameMachine>(*game.EventMachine); },
    nullptr, &Game::Machine);
const SceneObject<TimeScaleHandler> timeScaleHandler(
    "TimeScaleHandler",
    [](Game& game) {
      // It is registered with both providers inside the builder, so it is complete when it is
      // handed over. No later step is given, and SceneOrder::kInitialize does not name it.
      auto self = std::make_unique<TimeScaleHandler>(*game.ProviderContainer->TimeScaleProvider);
      self->Register(game.ProviderContainer->SettingsProvider);
      self->Register(game.ProviderContainer->AdvertsProvider);
      return self;
    },
    nullptr, &Game::TimeScaleHandler);
// Built from the player's storage alone. It has neither a second step nor a field in the Game,
// unlike the other objects here.
const SceneObject<state::PlayerLoader> playerLoader("PlayerLoader", [](Game& game) {
  return std::make_unique<state::PlayerLoader>(*game.SaveMachine->PlayerStorage);
});
const SceneObject<state::SpawnLoader> spawnLoader(
    "SpawnLoader",
    [](Game& game) -> std::unique_ptr<state::SpawnLoader> {
      // The builder may yield nothing. "PlayerHandler" stands before "SpawnLoader" in
      // SceneOrder::kBuild, so an empty field here means that there is no player and not that he
      // is still to come.
      if (!game.PlayerHandler) return nullptr;  // nobody to place
      return std::make_unique<state::SpawnLoader>(*game.SaveMachine->SpawnStorage, *game.Data->saveSettings);
    },
    [](Game& game, state::SpawnLoader& self) {
      // The points are collected in this second step and moved into the loader, which gets
      // references of its own to them. With no points in the scene it receives an empty list.
      std::vector<engine::Ref<player::PlayerRespawnPoint>> points;
      for (auto* point : GameObjects::GetSceneObjects<player::PlayerRespawnPoint>())
        points.emplace_back(point);
      // The player and the world module are dereferenced unchecked. The first was tested by the
      // builder, and "WorldModule" comes before "SpawnLoader" both in SceneOrder::kBuild and in
      // kInitialize; keep it so when those lists change.
      self.Init(*game.PlayerHandler, *game.WorldModule, std::move(points),
                game.ProviderContainer->TutorialProvider);
    },
    &Game::SpawnLoader);

const SceneObject<world::WorldModule> worldModule(
    "WorldModule",
    [](Game&) {
      // The city is looked up while the module is being built, so its view has to be in the scene
      // by then.
      return std::make_unique<world::WorldModule>(GameObjects::GetSceneObject<world::CityView>());
    },
    nullptr, &Game::WorldModule);
const SceneObject<minigames::MiniGameMachine> miniGameMachine("MiniGameMachine",
                                                              Plain<minigames::MiniGameMachine>, nullptr,
                                                              &Game::MiniGameMachine);
const SceneObject<story::MissionsHandler> missionsHandler("MissionsHandler", Plain<story::MissionsHandler>,
                                                          nullptr, &Game::MissionsHandler);
const SceneObject<story::IntroStoryScenario> intro("IntroStoryScenario", Plain<story::IntroStoryScenario>,
                                                   nullptr, &Game::IntroStoryScenario);
// SceneOrder names this one for building only, so whatever it does has to begin in its constructor
// or be called through the Game's field.
const SceneObject<shop::GameStartOffersHandler> offers("GameStartOffersHandler",
                                                       Plain<shop::GameStartOffersHandler>, nullptr,
                                                       &Game::GameStartOffersHandler);
const SceneObject<shop::GiftsController> gifts("GiftsController", Plain<shop::GiftsController>, nullptr,
                                               &Game::GiftsController);

// The player can switch the police off, also while they are after him.
const SceneStep policeSwitch(
    "PoliceSwitch",
    [](Game& game) {
      core::SettingsProvider& settings = *game.ProviderContainer->SettingsProvider;
      // The machine must be built by now, which holds because listeners are added from a list of
      // their own, SceneOrder::kAddListeners, and not while building.
      settings.OnPoliceStateChanged.Add(game.Machine, &state::GameMachine::SetPoliceEnabled);
      // The event tells of changes only. If the police were switched off before this scene began,
      // no event would come, so the present setting is copied once by hand.
      game.Machine->SetPoliceEnabled(settings.GetPoliceState());
    },
    [](Game& game) {
      // Names the same object and method as the Add above, so that the settings no longer call
      // this scene's machine after it is left.
      game.ProviderContainer->SettingsProvider->OnPoliceStateChanged.Remove(
          game.Machine, &state::GameMachine::SetPoliceEnabled);
    });
// There is nothing to do at the start, hence the null: the name stands in
// SceneOrder::kRemoveListeners but not in kAddListeners. Clear is called on the class itself, so
// what it drops does not belong to any object built here.
const SceneStep waterCaches("WaterCaches", nullptr, [](Game&) { WaterLevel::Clear(); });

}  // namespace
}  // namespace scene
