/*
 * Registers the two water configurations as content assets and ties their fields to archive keys,
 * with the nested settings listing their own. It also gives a swimmer the source of his looping
 * sound.
 */
#include "game/scene/water/water_configs.h"

#include "engine/audio/audio.h"
#include "engine/content/content.h"
#include "engine/scene/node.h"

ENGINE_ASSET(scene::WaterEffectsConfig);
ENGINE_ASSET(scene::FloatingBodiesConfig);

namespace scene {

void WaterSplashSoundSettings::Fields(engine::Archive& a) {
  a("clips", clips)("output", output)("volume", volume);
}

void WaterEffectsConfig::Fields(engine::Archive& a) {
  a("SwimSplash", SwimSplash)("SwimLoop", SwimLoop)("SplashSound", SplashSound);
}

engine::AudioSource* WaterEffectsConfig::AddSwimSound(engine::Node& swimmer) const {
  // Callers must be ready for null, which is the answer when no loop is set.
  if (!SwimLoop) return nullptr;
  auto& source = swimmer.AddComponent<engine::AudioSource>(SwimLoop, true);
  // The loop goes to the same mixer group as the splashes, and with a full spatial blend it is
  // heard from the swimmer's place.
  source.group = SplashSound.output;
  source.spatialBlend = 1;
  return &source;
}

void FloatingBodySplashSettings::Fields(engine::Archive& a) {
  a("splash", splash)("minSpeed", minSpeed)("fullSpeed", fullSpeed);
  a("minScale", minScale)("maxScale", maxScale)("poolSize", poolSize);
}

void FloatingBodiesSettings::Fields(engine::Archive& a) {
  a("scanRadius", scanRadius)("scanDepth", scanDepth)("scanInterval", scanInterval)("maxBodies", maxBodies);
  a("density", density)("drag", drag)("impactDrag", impactDrag)("angularDrag", angularDrag);
  a("bobHeight", bobHeight)("bobSpeed", bobSpeed)("splash", splash);
}

void FloatingBodiesConfig::Fields(engine::Archive& a) { a("Settings", Settings); }

}  // namespace scene
