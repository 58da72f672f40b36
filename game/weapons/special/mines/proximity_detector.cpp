#include "game/weapons/special/mines/proximity_detector.h"

#include <algorithm>
#include <array>

#include "engine/engine.h"
#include "engine/physics/collider.h"
#include "game/core/base/tags_layers.h"
#include "game/npc/units/unit_data.h"
#include "game/player/player_handler.h"

namespace weapons {
namespace {

// Streets and houses are no units, and would only fill the buffer.
engine::LayerMask UnitLayers() { return ~engine::LayerMask(core::TagsLayers::GetGroundLayers()); }

}  // namespace

bool BelongsToPlayer(const player::PlayerHandler& playerHandler, const engine::Collider& collider,
                     const npc::UnitData& unit) {
  return playerHandler.IsRelatesToPlayer(&collider.GetNode()) ||
         playerHandler.IsRelatesToPlayer(&unit.GetNode());
}

std::vector<npc::UnitData*> FindUnits(const player::PlayerHandler& playerHandler, engine::Vec3 position,
                                      float radius) {
  std::vector<npc::UnitData*> units;
  for (const engine::Found& found : engine::ThePhysics().OverlapSphere(position, radius, UnitLayers())) {
    auto* unit = found.collider->GetNode().GetInParents<npc::UnitData>();
    if (!unit || BelongsToPlayer(playerHandler, *found.collider, *unit)) continue;
    if (std::ranges::find(units, unit) == units.end()) units.push_back(unit);
  }
  return units;
}

bool ProximityDetector::Detect(engine::Vec3 position, float radius) {
  std::array<engine::Found, BufferSize> found;
  int count = engine::ThePhysics().OverlapSphere(position, radius, UnitLayers(), found);
  return std::any_of(found.begin(), found.begin() + count, [&](auto& one) { return SetsOff(*one.collider); });
}

bool ProximityDetector::SetsOff(const engine::Collider& collider) {
  if (_ignored.contains(collider.ObjectId())) return false;
  const auto* unit = collider.GetNode().GetInParents<npc::UnitData>();
  if (!unit) {
    if (_ignored.size() >= IgnoreListCapacity) _ignored.clear();
    _ignored.insert(collider.ObjectId());
    return false;
  }
  return !BelongsToPlayer(_playerHandler, collider, *unit) && _isCandidate(collider, *unit) &&
         _isActive(*unit);
}

}  // namespace weapons
