#pragma once
// Enemies who roam an island while no task runs there. Each comes back some time after his death.

#include <memory>
#include <optional>
#include <vector>

#include "game/adventures/enemies/adventure_enemy_group.h"

namespace adventures {

class AdventureRoamers {
 public:
  void Start(const AdventureTaskContext& context);
  void Stop();
  void UpdateFrame();

 private:
  struct Slot {
    std::unique_ptr<AdventureEnemyGroup> group;
    std::vector<EnemySpawn> spawn;     // the one who belongs here
    std::optional<float> respawnAt{};  // game time
  };
  std::vector<Slot> _slots;
  float _delay = 0;  // seconds
};

}  // namespace adventures
