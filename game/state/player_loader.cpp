#include "game/state/player_loader.h"

namespace state {

void PlayerLoader::AddListeners() {
  _storage.OnBeforeSaveEvent.Add(this, &PlayerLoader::Serialize);
  _storage.OnUpdateAfterLoadingEvent.Add(this, &PlayerLoader::Deserialize);
}
void PlayerLoader::RemoveListeners() {
  _storage.OnBeforeSaveEvent.Remove(this, &PlayerLoader::Serialize);
  _storage.OnUpdateAfterLoadingEvent.Remove(this, &PlayerLoader::Deserialize);
}

}  // namespace state
