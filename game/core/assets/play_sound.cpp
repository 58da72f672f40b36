#include "game/core/assets/play_sound.h"

#include "engine/audio/audio.h"
#include "engine/content/content.h"
#include "engine/engine.h"

namespace core {

static const engine::AudioClip* Find(const std::string& clip) {
  return engine::TheContent().Find<engine::AudioClip>(clip);
}

void PlaySound(const std::string& clip, float volume) { engine::TheAudio().Play(Find(clip), volume); }
void PlaySoundAt(const std::string& clip, engine::Vec3 at, float volume) {
  engine::TheAudio().PlayAt(Find(clip), at, volume);
}

}  // namespace core
