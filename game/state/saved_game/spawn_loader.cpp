/*
 * Finds the respawn point where the player is to appear and has the world there loaded ahead of
 * him. Starting reads the stored SpawnData and awaits the preload; the move itself follows in
 * OnUpdateAfterLoading, when the storage raises its event. Both ask ChoosePoint anew, so a
 * tutorial or spawn id that changes in between changes the answer too. Init has to come before
 * either, since it supplies the player and the world that they use.
 */
#include "game/state/saved_game/spawn_loader.h"

#include "engine/scene/node.h"
#include "game/core/catalogues/catalogues.h"
#include "game/core/start/provider_container.h"
#include "game/player/health/player_respawn_point.h"
#include "game/player/player_handler.h"
#include "game/scene/gameplay/game_manager_data.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/state/saved_game/save_machine.h"
#include "game/state/saved_game/save_settings.h"
#include "game/state/saved_game/spawn_data.h"
#include "game/story/tutorial/tutorial_data.h"
#include "game/story/tutorial/tutorial_provider.h"
#include "game/world/world_module.h"

namespace state {

void SpawnLoader::Init(player::PlayerHandler& playerHandler, world::WorldModule& worldModule,
                       std::vector<engine::Ref<player::PlayerRespawnPoint>> respawns,
                       story::TutorialProvider* tutorialProvider) {
  _playerHandler = playerHandler;
  _worldModule = worldModule;
  _respawns = std::move(respawns);
  _tutorialProvider = tutorialProvider;
}

void SpawnLoader::AddListeners() {
  _storage.OnUpdateAfterLoadingEvent.Add(this, &SpawnLoader::OnUpdateAfterLoading);
}
void SpawnLoader::RemoveListeners() {
  _storage.OnUpdateAfterLoadingEvent.Remove(this, &SpawnLoader::OnUpdateAfterLoading);
}

player::PlayerRespawnPoint* SpawnLoader::ChoosePoint() const {
  int id = _storage.GetData().GetSpawnId();
  // The default stands in just for -1; a saved id that fits no point is not replaced by it.
  if (id == -1 && _settings.DefaultSpawnId()) id = _settings.DefaultSpawnId()->ID();
  const story::TutorialData* tutorial = _tutorialProvider ? _tutorialProvider->PlayingTutorial() : nullptr;
  // The tutorial wins over both the saved id and the default. With 4 saved and 9 from the
  // tutorial, 9 is looked up, and if no point has 9 the result is null, not point 4.
  if (tutorial && tutorial->OverridePlayerSpawnPoint && tutorial->PlayerSpawnPoint) {
    id = tutorial->PlayerSpawnPoint->ID();
  }
  for (const auto& point : _respawns) {
    if (point && point->spawnId && point->spawnId->ID() == id) return point.Get();
  }
  return nullptr;
}

void SpawnLoader::OnUpdateAfterLoading() {
  if (player::PlayerRespawnPoint* point = ChoosePoint()) _playerHandler->Respawn(*point);
}

engine::Task<> SpawnLoader::Starting() {
  // Comes before ChoosePoint, which reads the record. A failed load does not stop the start.
  _storage.TryLoad();
  const player::PlayerRespawnPoint* point = ChoosePoint();
  // Without a point nobody will be moved, so the ground under the player is what has to be there.
  co_await _worldModule->Preload(point ? point->GetNode().Position() : _playerHandler->GetGroundPosition());
}

static const scene::SceneObject<SpawnLoader> row(
    "SpawnLoader",
    [](scene::GamePlayHandler& game) -> std::unique_ptr<SpawnLoader> {
      if (!game.PlayerHandler) return nullptr;  // nobody to place
      return std::make_unique<SpawnLoader>(*game.SaveMachine->SpawnStorage, *game.Data->saveSettings);
    },
    [](scene::GamePlayHandler& game, SpawnLoader& self) {
      std::vector<engine::Ref<player::PlayerRespawnPoint>> points;
      for (auto* point : scene::GameObjects::GetSceneObjects<player::PlayerRespawnPoint>())
        points.emplace_back(point);
      self.Init(*game.PlayerHandler, *game.WorldModule, std::move(points),
                game.ProviderContainer->TutorialProvider);
    },
    &scene::GamePlayHandler::SpawnLoader);

}  // namespace state
