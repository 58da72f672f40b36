#pragma once
// The babble of whoever talks: it fades in where he stands, and out again. His mouth goes with it.

#include "engine/anim/tween.h"
#include "engine/audio/audio.h"
#include "game/core/base/forward.h"

namespace story {

class MissionVoice {
 public:
  MissionVoice(engine::AudioSource& source, const MissionsServiceData& data) : _source(source), _data(data) {}
  void PlaySpeak(engine::Node& head, const engine::AudioClip* clip);
  void StopSpeak();

 private:
  void Fade(float to, std::function<void()> onComplete);

  engine::Ref<engine::AudioSource> _source;
  engine::Ref<engine::Node> _mouth;
  const MissionsServiceData& _data;
  engine::Tween _fade;
};

}  // namespace story
