#pragma once

#include "engine/content/asset.h"
#include "engine/math/vec.h"
#include "game/core/base/enums.h"
#include "game/core/base/event_channel.h"
#include "game/core/base/forward.h"

namespace scene {

// Asks for a pooled effect at a place.
struct EffectEvent {
  core::EffectName EffectName = core::EffectName::None;
  engine::Vec3 Position;
  engine::Quat Rotation;
};
using EffectEventChannel = core::EventChannel<const EffectEvent&>;

// What breaks, how easily, and what is seen of it.
class DestructibleMaterial : public engine::Asset {
 public:
  float breakingForce = 0;
  core::EffectName effectName = core::EffectName::None;
  EffectEventChannel* effectEvent = nullptr;
  void Fields(engine::Archive& a) override;
};

class ExplosionParameters : public engine::Asset {
 public:
  float damage = 0;  // hit points in the middle
  float radius = 0;  // metres
  float force = 0;
  float MaxDamage() const { return damage; }
  float MaxForce() const { return force; }
  void Fields(engine::Archive& a) override;
};

}  // namespace scene
