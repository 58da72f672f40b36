#pragma once
// Now and then sends a rabbit with skin coins after the player.

#include <memory>
#include <string>
#include <vector>

#include "game/core/base/forward.h"
#include "game/scene/objects/updatable.h"
#include "game/skins/items/rabbit/rabbit_run.h"

namespace player {
class DefaultMovement;
}
namespace scene {
class GamePlayHandler;
}

namespace skins {

class RabbitHandler : public engine::Tracked, public scene::IUpdatable {
 public:
  explicit RabbitHandler(scene::GamePlayHandler& game);
  void AddListeners();
  void RemoveListeners();
  void UpdateFrame() override;

  // For developers: one at once. Says why not; empty when it has come.
  std::string TrySpawnNow();
  int RabbitCount() const { return int(_runs.size()); }
  bool HasRabbit() const { return !_runs.empty(); }
  float Chance() const;        // at each roll
  float RollInterval() const;  // seconds

 private:
  bool CanSpawn() const;
  bool TrySpawn(float scatter);
  float PlayerRunSpeed();

  scene::GamePlayHandler& _game;
  const RabbitSettings& _settings;
  std::vector<std::unique_ptr<RabbitRun>> _runs;
  float _nextRoll = 0;  // game time
  engine::Ref<player::DefaultMovement> _playerMovement;
};

}  // namespace skins
