#pragma once
// One island in the scene: where it ends, where its boss lives, and its named points.

#include <string>
#include <unordered_map>
#include <vector>

#include "engine/math/vec.h"
#include "engine/scene/component.h"
#include "game/core/base/forward.h"

namespace engine {
class Collider;
}

namespace adventures {

class BiomeSettings;

// A named place under a BiomeRoot. Its node is the place.
class BiomePoint : public engine::Component {
 public:
  explicit BiomePoint(std::string id) : Id(std::move(id)) {}
  const std::string Id;
};

class BiomeRoot : public engine::Component {
 public:
  const BiomeSettings* Settings = nullptr;
  engine::Ref<engine::Collider> Border;
  engine::Ref<engine::Node> Arena;  // all colliders below it together are the arena

  // Scenery that is there only while he is near.
  core::TemplateReference Environment;
  engine::Bounds EnvironmentBounds;                // in the world
  float LoadDistance = 300, UnloadDistance = 450;  // metres
  float UnloadDelay = 10;                          // seconds

  bool Contains(engine::Vec3 position) const;
  float DistanceToBorder(engine::Vec3 position) const;       // 0 inside
  float DistanceToEnvironment(engine::Vec3 position) const;  // over the ground; 0 inside
  bool IsInArena(engine::Vec3 position) const { return DistanceToArena(position) <= 0; }
  float DistanceToArena(engine::Vec3 position) const;  // infinite when there is none
  // Null, and logged, when there is none.
  engine::Node* GetPoint(const std::string& id) const;

 private:
  mutable std::unordered_map<std::string, engine::Ref<BiomePoint>> _points;
  mutable std::vector<engine::Ref<engine::Collider>> _arenaParts;
  mutable bool _hasPoints = false, _hasArenaParts = false;
};

// The islands of the scene.
struct AdventuresBindings {
  std::vector<engine::Ref<BiomeRoot>> Biomes;
};

}  // namespace adventures
