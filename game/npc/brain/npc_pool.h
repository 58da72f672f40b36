#pragma once
// The one pool for what brains make: their shots. All of it lies under one root in the active scene.

#include <optional>
#include <vector>

#include "engine/scene/node.h"
#include "game/scene/objects/runtime_pool_cleanup.h"

namespace npc {

class NpcPool : public engine::Component, public scene::IIdlePool {
 public:
  static engine::Node* Root();  // null until something has been spawned

  // A parked object of this recipe, or a new one; switched on at the pose.
  using Recipe = void (*)(engine::Node&);
  static engine::Node& Spawn(Recipe recipe, const engine::Pose& pose);
  static void Despawn(engine::Node& object);

  void ObserveIdle(float now) override;
  int TrimUnused(float idleBefore) override;

 private:
  struct Item {
    Recipe recipe;
    engine::Ref<engine::Node> node;
    std::optional<float> idleSince;  // unscaled time
  };
  std::vector<Item> _items;
};

}  // namespace npc
