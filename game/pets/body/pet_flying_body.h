#pragma once
// A beast that flies: its node walks on the mesh, and its body floats above the player. Dead, it lies on the ground.

#include <vector>

#include "engine/scene/component.h"

namespace engine {
class BoxCollider;
}
namespace npc {
class NpcBrain;
}

namespace pets {

class PetFlyingBody : public engine::Component {
 public:
  static constexpr float HitBoxPadding = 0.15f;  // m

  PetFlyingBody(npc::NpcBrain& brain, engine::Node& body) : _brain(brain), _body(body) {}

  float heightOverPlayer = 2.5f;          // m
  float smoothTime = 0.4f;                // s
  float bobHeight = 0.15f, bobSpeed = 2;  // m, radians a second
  bool followPlayerHeight = true;         // off: it keeps above its own node
  bool fallsLimp = false;                 // dead, its ragdoll falls by itself
  engine::Vec3 infoCenter, infoSize;      // of what the player's look meets; without a size it keeps its own

  engine::Node& Body() const { return _body; }
  void SetInfoCollider(engine::BoxCollider& info);

  void OnCreated() override;
  void OnLateUpdate() override;

 private:
  const engine::Node* HeightReference();
  engine::Bounds BoneBounds() const;  // in the body's space

  npc::NpcBrain& _brain;
  engine::Node& _body;
  std::vector<engine::Ref<engine::Node>> _bones;  // the outermost ones
  engine::Ref<engine::Node> _player;
  engine::Ref<engine::BoxCollider> _info, _hitBox;
  float _velocity = 0;
};

}  // namespace pets
