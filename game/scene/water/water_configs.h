#pragma once

#include "engine/content/asset.h"
#include "game/core/base/forward.h"

namespace scene {

// Not built yet: the sound of splashes by their strength.
class WaterEffectsConfig : public engine::Asset {
 public:
  core::TemplateReference SwimSplash;
  core::SoundReference SwimLoop;
  void Fields(engine::Archive& a) override;
};

// Bodies in the water. Metres and seconds.
struct FloatingBodiesSettings {
  float scanRadius = 35, scanDepth = 12;
  float scanInterval = 0.15f;
  int maxBodies = 32;
  float density = 0.6f;  // of the water's, for bodies that say nothing else
  float drag = 3.5f;     // a second, under water
  float impactDrag = 0.5f;
  float angularDrag = 2;
  float bobHeight = 0.05f, bobSpeed = 2;  // of the waves; radians a second
  void Fields(engine::Archive& a);
};
class FloatingBodiesConfig : public engine::Asset {
 public:
  FloatingBodiesSettings Settings;
  void Fields(engine::Archive& a) override;
};

}  // namespace scene
