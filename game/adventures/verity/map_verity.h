/*
 * Keeps the two places in a scene where the quest puts things, and reads their pose from the nodes
 * at each call, so a moved node counts.
 */
#pragma once

#include "engine/scene/node.h"

namespace adventures {

// Where the follower appears first, and where the altar stands.
class MapVerity : public engine::Component {
 public:
  engine::Ref<engine::Node> veritySpawnPoint, altarSpawnPoint;
  // The node is used unchecked, here and below, so both must be set.
  engine::Vec3 GetVeritySpawnPointPosition() const { return veritySpawnPoint->Position(); }
  engine::Quat GetVeritySpawnPointRotation() const { return veritySpawnPoint->Rotation(); }
  engine::Vec3 GetAltarSpawnPointPosition() const { return altarSpawnPoint->Position(); }
  engine::Quat GetAltarSpawnPointRotation() const { return altarSpawnPoint->Rotation(); }
};

struct VerityBindings {
  engine::Ref<adventures::MapVerity> MapVerity;
};

}  // namespace adventures
