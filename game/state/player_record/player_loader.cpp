#include "game/state/player_record/player_loader.h"

#include "game/scene/gameplay/game_play_handler.h"
#include "game/state/saved_game/save_machine.h"

namespace state {

void PlayerLoader::AddListeners() {
  _storage.OnBeforeSaveEvent.Add(this, &PlayerLoader::Serialize);
  _storage.OnUpdateAfterLoadingEvent.Add(this, &PlayerLoader::Deserialize);
}
void PlayerLoader::RemoveListeners() {
  _storage.OnBeforeSaveEvent.Remove(this, &PlayerLoader::Serialize);
  _storage.OnUpdateAfterLoadingEvent.Remove(this, &PlayerLoader::Deserialize);
}

static const scene::SceneObject<PlayerLoader> row("PlayerLoader", [](scene::GamePlayHandler& game) {
  return std::make_unique<PlayerLoader>(*game.SaveMachine->PlayerStorage);
});

}  // namespace state
