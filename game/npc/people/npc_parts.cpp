#include "game/npc/people/npc_parts.h"

#include "engine/audio/audio.h"
#include "engine/data/archive.h"
#include "engine/engine.h"
#include "engine/nav/nav_agent.h"
#include "engine/scene/node.h"
#include "game/core/base/tags_layers.h"
#include "game/npc/ai/npc_ai_impact_extensions.h"
#include "game/npc/brain/body_area.h"
#include "game/npc/brain/npc_brain.h"
#include "game/player/camera/aim_assist.h"

namespace npc {

using core::TagsLayers;
using engine::Node;
using engine::Vec3;

namespace {

Puppet& Finish(Node& node, Ragdoll& ragdoll, NpcAnimator& animator, const PuppetSettings& settings) {
  auto& puppet = node.AddComponent<Puppet>(ragdoll, animator);
  puppet.defaultMode = settings.puppetMode;
  puppet.knockOutForce = settings.knockOutForce;
  puppet.SetMode(settings.puppetMode);
  return puppet;
}

int LimbLayer() { return TagsLayers::LayerIndex(TagsLayers::LayerAIRagdoll); }

}  // namespace

void PuppetSettings::Fields(engine::Archive& a) {
  a("puppetMode", puppetMode)("knockOutForce", knockOutForce)("headDamageMultiplier", headDamageMultiplier);
}

engine::NavAgent& AddAgent(Node& model, float radius, float height) {
  auto& agent = model.AddComponent<engine::NavAgent>();
  agent.radius = radius;
  agent.height = height;
  agent.acceleration = 10;
  agent.areaMask = ~engine::TheNavigation().MaskOf({"Water"});  // there a person swims
  return agent;
}

engine::CapsuleCollider& AddCapsule(Node& model, float radius, float height, float mass) {
  model.layer = TagsLayers::LayerIndex(TagsLayers::LayerAICharacter);
  auto& body = model.AddComponent<engine::RigidBody>(mass);
  body.SetKinematic(true);
  body.SetOnlyReportsContacts(true);
  return model.AddComponent<engine::CapsuleCollider>(radius, height, Vec3(0, height / 2, 0));
}

engine::AudioSource& AddVoice(Node& model, const BrainSettings& mind) {
  auto& voice = model.AddComponent<engine::AudioSource>();
  voice.group = mind.show.voiceGroup;
  voice.spatialBlend = 1;
  voice.minDistance = 3, voice.maxDistance = 32;
  return voice;
}

Puppet& AddPuppet(Node& root, Skeleton& skeleton, NpcAnimator& animator, const PuppetSettings& settings) {
  Node& node = Node::Create("Puppet", &root);
  return Finish(node, node.AddComponent<Ragdoll>(skeleton, LimbLayer()), animator, settings);
}

Puppet& AddPuppet(Node& root, BodyPlan plan, NpcAnimator& animator, const PuppetSettings& settings) {
  Node& node = Node::Create("Puppet", &root);
  return Finish(node, node.AddComponent<Ragdoll>(std::move(plan), LimbLayer()), animator, settings);
}

void AddBodyAreas(NpcBrain& brain, const Puppet& puppet, const PuppetSettings& settings) {
  auto& areas = brain.GetNode().AddComponent<BodyAreas>();
  for (Muscle* muscle : puppet.Muscles()) {
    areas.areas.emplace_back(muscle->GetNode().AddComponent<BodyArea>(
        brain, muscle->Area(), muscle->Area() == "Head" ? settings.headDamageMultiplier : 1));
    // Wherever the sights touch him, they are drawn to his chest.
    muscle->GetNode().AddComponent<player::AimAssistTarget>().target = puppet.Chest().GetNode();
  }
  // His capsule is met before any limb.
  brain.GetNode().AddComponent<player::AimAssistTarget>().target = puppet.Chest().GetNode();
  brain.GetNode().AddComponent<NpcAiLocationBasedDamageExtension>(brain, areas);
}

}  // namespace npc
