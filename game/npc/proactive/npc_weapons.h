#pragma once
// The weapons that proactive people take from their pools, and the hands that hold them.

#include <string>
#include <vector>

#include "engine/content/content.h"
#include "engine/scene/component.h"
#include "game/core/base/enums.h"

namespace npc {

class NpcAnimator;
class RangedAbility;
class Skeleton;

struct MeleeWeaponValues {
  int damage = 8;  // of every blow
  core::EffectName impactFx = core::EffectName::PunchHit;
  std::string stance = "Fists";       // a motion
  std::vector<int> animations{0, 1};  // of its blows; 0 is the motion "Attack1"
};

class NpcMeleeWeapon : public engine::Component, public MeleeWeaponValues {
 public:
  explicit NpcMeleeWeapon(const MeleeWeaponValues& values) : MeleeWeaponValues(values) {}
};

class NpcRangedWeapon : public engine::Component {
 public:
  RangedAbility* ability = nullptr;
  std::string stance;
  engine::Ref<engine::Node> fireSource;
  engine::Ref<engine::Node> grip;  // for the left hand; may be missing
};

class NpcMeleeWeaponTemplate : public engine::Template, public MeleeWeaponValues {
 public:
  NpcMeleeWeaponTemplate();
  std::string model;  // of a weapon; empty: bare hands
  void Fields(engine::Archive& a) override;
  void Check(const std::function<void(std::string)>& report) const override;
};

class NpcRangedWeaponTemplate : public engine::Template {
 public:
  NpcRangedWeaponTemplate();
  std::string model, stance = "Pistol";
  RangedAbility* ability = nullptr;
  void Fields(engine::Archive& a) override;
  void Check(const std::function<void(std::string)>& report) const override;
};

// Beside the brain.
class NpcRig : public engine::Component {
 public:
  engine::Ref<engine::Node> weaponHolderRig;  // in the right fist
};

// Keeps the left hand on the weapon while the body is in a fighting stance.
class NpcLeftHandIk : public engine::Component {
 public:
  NpcLeftHandIk(NpcAnimator& animator, Skeleton& skeleton) : _animator(animator), _skeleton(skeleton) {}

  engine::Ref<engine::Node> grip;
  engine::Vec3 palmOffset{0, 0.15f, 0};  // from the wrist, in the hand's own frame
  float positionWeight = 1, rotationWeight = 0;

  void OnAnimate() override;
  int UpdateOrder() const override { return 20; }  // after the animator

 private:
  NpcAnimator& _animator;
  Skeleton& _skeleton;
};

}  // namespace npc
