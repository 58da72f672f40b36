#pragma once
// Tells a mine whether somebody is near for whom it should go off. The player and his things never count.

#include <functional>
#include <unordered_set>
#include <vector>

#include "engine/math/vec.h"

namespace engine {
class Collider;
}
namespace npc {
class UnitData;
}
namespace player {
class PlayerHandler;
}

namespace weapons {

class ProximityDetector {
 public:
  static constexpr size_t IgnoreListCapacity = 512, BufferSize = 128;
  using IsCandidate = std::function<bool(const engine::Collider&, const npc::UnitData&)>;
  using IsActive = std::function<bool(const npc::UnitData&)>;

  ProximityDetector(const player::PlayerHandler& playerHandler, IsCandidate isCandidate, IsActive isActive)
      : _playerHandler(playerHandler), _isCandidate(std::move(isCandidate)), _isActive(std::move(isActive)) {}

  bool Detect(engine::Vec3 position, float radius);

 private:
  bool SetsOff(const engine::Collider& collider);

  const player::PlayerHandler& _playerHandler;
  IsCandidate _isCandidate;
  IsActive _isActive;
  std::unordered_set<int> _ignored;  // colliders that are no part of a unit
};

// Whether the collider, or the unit that it is a part of, is the player's.
bool BelongsToPlayer(const player::PlayerHandler& playerHandler, const engine::Collider& collider,
                     const npc::UnitData& unit);
// Each unit that reaches into the sphere, once, but for the player's.
std::vector<npc::UnitData*> FindUnits(const player::PlayerHandler& playerHandler, engine::Vec3 position,
                                      float radius);

}  // namespace weapons
