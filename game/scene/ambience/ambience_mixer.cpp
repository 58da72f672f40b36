#include "game/scene/ambience/ambience_mixer.h"

#include "engine/audio/audio.h"
#include "engine/content/content.h"
#include "engine/engine.h"
#include "game/core/catalogues/catalogues.h"

namespace scene {

AmbienceMixer::AmbienceMixer(engine::AudioSource& daySource, engine::AudioSource& nightSource)
    : _day{daySource}, _night{nightSource} {}

void AmbienceMixer::SetClips(const core::AmbienceClips& clips) {
  _day.source->clip = engine::TheContent().Find<engine::AudioClip>(clips.GetDayClip().key);
  _night.source->clip = engine::TheContent().Find<engine::AudioClip>(clips.GetNightClip().key);
}

void AmbienceMixer::FadeVolume(float volume, core::DayPeriod period, float seconds) {
  bool isNight = period == core::DayPeriod::Night;
  _day.TweenVolume(isNight ? 0 : volume, seconds);
  _night.TweenVolume(isNight ? volume : 0, seconds);
}

void AmbienceMixer::Voice::TweenVolume(float volume, float seconds) {
  engine::AudioSource* sound = source.Get();
  tween.Stop();
  if (!sound) return;
  if (volume > 0 && !sound->IsPlaying()) sound->Play();
  auto end = [sound, volume] {
    if (volume <= 0) sound->Stop();
  };
  tween =
      engine::TheTweens().Float(sound, sound->volume, volume, [sound](float value) { sound->volume = value; },
                                {.duration = seconds, .onComplete = end});
}

}  // namespace scene
