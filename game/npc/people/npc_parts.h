#pragma once
// What every body that a brain moves is put together from, a person's or a beast's:
//
//   root      stays where it was made
//     Model   figure, animator, agent, capsule, brain and its extensions
//     Puppet  the ragdoll's limbs, with the body areas

#include "game/npc/puppet/puppet.h"

namespace engine {
class Archive;
class AudioSource;
class CapsuleCollider;
class NavAgent;
}  // namespace engine

namespace npc {

class BrainSettings;
class NpcBrain;

struct PuppetSettings {
  PuppetMode puppetMode = PuppetMode::Active;
  float knockOutForce = 1000;  // N
  float headDamageMultiplier = 2;
  void Fields(engine::Archive& a);
};

engine::NavAgent& AddAgent(engine::Node& model, float radius, float height);
// It keeps the player off him and takes blasts; shots pass through it to his limbs.
engine::CapsuleCollider& AddCapsule(engine::Node& model, float radius, float height, float mass);
engine::AudioSource& AddVoice(engine::Node& model, const BrainSettings& mind);
Puppet& AddPuppet(engine::Node& root, Skeleton& skeleton, NpcAnimator& animator,
                  const PuppetSettings& settings);
Puppet& AddPuppet(engine::Node& root, BodyPlan plan, NpcAnimator& animator, const PuppetSettings& settings);
// A shot hurts by the limb that it hits.
void AddBodyAreas(NpcBrain& brain, const Puppet& puppet, const PuppetSettings& settings);

}  // namespace npc
