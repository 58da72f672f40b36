#pragma once

#include <vector>

#include "engine/content/asset.h"
#include "game/core/base/forward.h"

namespace engine {
class AudioSource;
class MixerGroup;
class Template;
}  // namespace engine

namespace scene {

struct WaterSplashSoundSettings {
  std::vector<const engine::AudioClip*> clips;  // one is drawn
  const engine::MixerGroup* output = nullptr;
  float volume = 0.7f;
  void Fields(engine::Archive& a);
};

class WaterEffectsConfig : public engine::Asset {
 public:
  const engine::Template* SwimSplash = nullptr;  // particles that loop
  const engine::AudioClip* SwimLoop = nullptr;
  WaterSplashSoundSettings SplashSound;

  // A silent source of the swimming sound on the swimmer; null without such a sound.
  engine::AudioSource* AddSwimSound(engine::Node& swimmer) const;
  void Fields(engine::Archive& a) override;
};

struct FloatingBodySplashSettings {
  const engine::Template* splash = nullptr;  // particles
  float minSpeed = 2, fullSpeed = 10;        // m/s downwards
  float minScale = 0.2f, maxScale = 0.6f;    // for each metre of the body's width
  int poolSize = 4;
  void Fields(engine::Archive& a);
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
  FloatingBodySplashSettings splash;
  void Fields(engine::Archive& a);
};

class FloatingBodiesConfig : public engine::Asset {
 public:
  FloatingBodiesSettings Settings;
  void Fields(engine::Archive& a) override;
};

}  // namespace scene
