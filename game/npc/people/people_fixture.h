#pragma once
// For tests: a flat yard of 120 by 120 m with a navigation mesh, a pool of people and a stand-in for the player.

#include <string>
#include <vector>

#include "engine/content/content.h"
#include "engine/math/measures.h"
#include "engine/nav/nav_agent.h"
#include "engine/physics/collider.h"
#include "engine/physics/rigid_body.h"
#include "engine/testing/test_engine.h"
#include "game/core/base/tags_layers.h"
#include "game/core/catalogues/unit_settings.h"
#include "game/npc/ai/npc_ai_target_modifier_extension.h"
#include "game/npc/brain/npc_brain.h"
#include "game/npc/puppet/puppet.h"
#include "game/npc/spawning/unit_manager.h"
#include "game/npc/units/human_bot_unit.h"
#include "game/scene/damage/unit_damage_receiver.h"

namespace npc::test {

using engine::Node;
using engine::Quat;
using engine::Vec3;

class Yard {
 public:
  static constexpr float kHalf = 60;  // m

  explicit Yard(const std::function<void(engine::EngineOptions&)>& change = nullptr) : engine(change) {
    core::TagsLayers::ApplyTo(engine::ThePhysics());
    AddBox({0, -0.5f, 0}, {2 * kHalf, 1, 2 * kHalf}, "Ground");
  }

  // Before the first person.
  Node& AddBox(Vec3 center, Vec3 size, const char* layer = "ImportantBuildings") {
    Node& node = Node::Create("Box");
    node.layer = core::TagsLayers::LayerIndex(layer);
    node.SetPosition(center);
    node.AddComponent<engine::BoxCollider>(size);
    ways.AddBox({center, {}}, size);
    return node;
  }

  // "worker" is "units/worker". He is ready for orders.
  HumanBotUnit& Spawn(const std::string& name, Vec3 position = {}, float yaw = 0) {
    if (!std::exchange(_hasMesh, true)) {
      engine::TheNavigation().BuildNow(ways, engine::Bounds::FromCenter({}, {4 * kHalf, 20, 4 * kHalf}));
      engine::TheNavigation().groundLayers = uint32_t(core::TagsLayers::GetGroundLayers());
    }
    HumanBotUnit& unit = people.PoolPrefab(engine::TheContent().Find<core::UnitSettings>("units/" + name),
                                           position, Quat::Yaw(yaw));
    unit.SetWanderType(WanderType::Stationary);
    engine.Frames(3);
    return unit;
  }

  scene::UnitDamageReceiver& AddPlayer(Vec3 position) {
    Node& node = Node::Create("Player");
    node.layer = core::TagsLayers::LayerIndex("Player");
    node.SetPosition(position);
    node.AddComponent<NpcAiTargetModifierExtension>(
        node.AddComponent<engine::CapsuleCollider>(0.35f, 1.8f, Vec3(0, 0.9f, 0)));
    NpcTargets::SetPlayer(&node);
    auto& health = node.AddComponent<scene::UnitDamageReceiver>();
    health.startingHealth = 1000;
    health.ResetHealth();
    return health;
  }

  // What a car meets people with, driven along x at this speed through everything.
  void DriveBumper(Vec3 from, float speed, float seconds) {
    Node& node = Node::Create("Bumper");
    node.layer = core::TagsLayers::LayerIndex(core::TagsLayers::VehiclesRagdollDamage);
    node.SetPosition(from);
    auto& body = node.AddComponent<engine::RigidBody>(100);
    body.SetKinematic(true);
    node.AddComponent<engine::BoxCollider>(Vec3(4, 0.8f, 1.8f), Vec3(0, 0.65f, 0));
    for (float time = 0; time < seconds; time += float(engine.kFrame)) {
      body.MovePosition(from + Vec3::Right() * (speed * time));
      engine.Frames(1);
    }
    node.Destroy();
  }

  engine::test::TestEngine engine;
  engine::NavSource ways;
  UnitManager<HumanBotUnit> people;

 private:
  bool _hasMesh = false;
};

inline float HeadHeight(const HumanBotUnit& unit) {
  return unit.Puppet()->GetRagdoll().GetSkeleton().Get(Bone::Head).Position().y;
}

}  // namespace npc::test
