#include "game/scene/water/water_splash_sound.h"

#include "engine/audio/audio.h"
#include "engine/base/rng.h"
#include "engine/engine.h"
#include "game/scene/gameplay/game_manager_data.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/water/water_configs.h"
#include "game/scene/water/water_level.h"
#include "game/vehicles/physics/boats/boat_navigation.h"

namespace scene {
namespace {

const WaterSplashSoundSettings* settings = nullptr;
engine::Ref<engine::AudioSource> source;

const SceneStep setUp("WaterSplashSound", nullptr, nullptr, [](GamePlayHandler& game) {
  const WaterEffectsConfig* config = game.Data->WaterEffectsConfig;
  WaterSplashSound::Set(config ? &config->SplashSound : nullptr);
});

const SceneStep takeDown("WaterCaches", nullptr, [](GamePlayHandler&) {
  WaterLevel::Clear();
  WaterSplashSound::Clear();
  vehicles::BoatNavigation::ClearCache();
});

}  // namespace

void WaterSplashSound::Set(const WaterSplashSoundSettings* value) { settings = value; }

void WaterSplashSound::Clear() {
  settings = nullptr;
  if (source) source->GetNode().Destroy();
  source.Clear();
}

void WaterSplashSound::Play(engine::Vec3 position, float strength) {
  if (!settings || settings->clips.empty()) return;
  if (!source) {
    source = engine::Node::Create("WaterSplashSound").AddComponent<engine::AudioSource>();
    source->spatialBlend = 1;
    source->group = settings->output;
  }
  source->GetNode().SetPosition(position);
  const engine::AudioClip* clip =
      settings->clips[size_t(engine::TheRandom().Range(0, int(settings->clips.size())))];
  source->PlayOneShot(clip, engine::Lerp(0.5f, 1, strength) * settings->volume);
}

}  // namespace scene
