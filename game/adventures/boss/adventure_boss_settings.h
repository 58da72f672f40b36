#pragma once
// How an island's boss fights; part of his template.

#include "engine/math/vec.h"
#include "game/core/base/enums.h"
#include "game/core/base/forward.h"

namespace adventures {

struct SlamSettings {
  int damage = 30;
  float radius = 7;              // metres
  float telegraph = 1.2f;        // seconds of warning
  float recovery = 2;            // seconds that he stands afterwards
  engine::Vec2 cooldown{8, 12};  // seconds between two, least and most
  core::EffectName impactEffect = core::EffectName::None, impactSound = core::EffectName::None;
  void Fields(engine::Archive& a);
};

struct HealSettings {
  float healthPercent = 0.5f;  // share of his health below which he goes to eat
  float healPercent = 0.35f;   // share that a mushroom gives back
  int uses = 2;                // in one attempt
  float flyDuration = 1.2f, eatDuration = 1.5f, walkTimeout = 20, healDuration = 1;  // seconds
  float arcHeight = 2;                                                               // metres
  core::TemplateReference effect;
  float effectScale = 7;
  void Fields(engine::Archive& a);
};

struct MarkerSettings {
  engine::Color ring = engine::Color::Hex(0xFF3B30), fill = engine::Color::Hex(0xFF7A5C);
  float ringWidth = 0.35f;  // metres
  void Fields(engine::Archive& a);
};

struct AdventureBossSettings {
  SlamSettings slam;
  float summonHealthPercent = 0.5f;  // share of his health at which he calls for help
  HealSettings heal;
  MarkerSettings marker;
  void Fields(engine::Archive& a);
};

}  // namespace adventures
