#pragma once

#include "game/core/base/forward.h"
#include "game/weapons/special/mines/proximity_detector.h"
#include "game/weapons/special/special_links.h"

namespace weapons {

// For the mines that explode. Every unit sets them off, but for the dead and the immortal.
class MineWeaponsHandler {
 public:
  explicit MineWeaponsHandler(const SpecialLinks& links);

  bool DetectCollisions(engine::Vec3 position, float radius) { return _detector.Detect(position, radius); }
  void Explode(engine::Vec3 position, engine::Node* attacker);
  float GetAutoMineFiredScale() const;

 private:
  SpecialLinks _links;
  ProximityDetector _detector;
};

}  // namespace weapons
