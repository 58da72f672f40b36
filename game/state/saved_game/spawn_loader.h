#pragma once
// Puts the player where the game was saved last.

#include <vector>

#include "engine/async/task.h"
#include "game/state/storage/storage.h"

namespace player {
class PlayerHandler;
class PlayerRespawnPoint;
}  // namespace player
namespace story {
class TutorialProvider;
}
namespace world {
class WorldModule;
}

namespace state {

class SaveSettings;
struct SpawnData;

class SpawnLoader : public engine::Tracked {
 public:
  SpawnLoader(Storage<SpawnData>& storage, SaveSettings& settings) : _settings(settings), _storage(storage) {}
  void Init(player::PlayerHandler& playerHandler, world::WorldModule& worldModule,
            std::vector<engine::Ref<player::PlayerRespawnPoint>> respawns,
            story::TutorialProvider* tutorialProvider);
  void AddListeners();
  void RemoveListeners();
  // Done when the world around the player's place is there.
  engine::Task<> Starting();

 private:
  void OnUpdateAfterLoading();
  // Null when no point has the saved id: the player stays where the scene put him.
  player::PlayerRespawnPoint* ChoosePoint() const;

  SaveSettings& _settings;
  Storage<SpawnData>& _storage;
  engine::Ref<player::PlayerHandler> _playerHandler;
  engine::Ref<world::WorldModule> _worldModule;
  std::vector<engine::Ref<player::PlayerRespawnPoint>> _respawns;
  story::TutorialProvider* _tutorialProvider = nullptr;
};

}  // namespace state
