#pragma once
// One ambience: a source for the day and one for the night.

#include "engine/anim/tween.h"
#include "game/core/base/enums.h"
#include "game/core/base/forward.h"

namespace engine {
class AudioSource;
}

namespace scene {

class AmbienceMixer {
 public:
  AmbienceMixer(engine::AudioSource& daySource, engine::AudioSource& nightSource);

  void SetClips(const core::AmbienceClips& clips);
  // The source of the period goes to the volume, the other one falls silent. It replaces a fade that is under way.
  void FadeVolume(float volume, core::DayPeriod period, float seconds);
  bool IsFading() const { return !_day.tween.IsOver() || !_night.tween.IsOver(); }

 private:
  struct Voice {
    engine::Ref<engine::AudioSource> source;
    engine::Tween tween;
    void TweenVolume(float volume, float seconds);
  };
  Voice _day, _night;
};

}  // namespace scene
