#include "game/story/missions/cast/mission_voice.h"

#include "engine/engine.h"
#include "engine/scene/node.h"
#include "game/scene/characters/talking_mouth.h"
#include "game/story/missions/missions_service_data.h"

namespace story {

void MissionVoice::PlaySpeak(engine::Node& head, const engine::AudioClip* clip) {
  if (_mouth) _mouth->Destroy();
  _mouth = scene::TalkingMouth::Add(head).GetNode();
  _source->clip = clip;
  _source->volume = 0;
  _source->GetNode().SetPosition(head.Position());
  _source->Play();
  Fade(_data.voiceVolume, nullptr);
}

void MissionVoice::StopSpeak() {
  if (_mouth) _mouth->Destroy();
  Fade(0, [source = _source] { source->Stop(); });
}

void MissionVoice::Fade(float to, std::function<void()> onComplete) {
  _fade.Stop();
  _fade = engine::TheTweens().Float(_source.Get(), _source->volume, to,
                                    [source = _source](float volume) { source->volume = volume; },
                                    {.duration = _data.voiceFadeDuration,
                                     .ease = engine::ease::Linear,
                                     .onComplete = std::move(onComplete)});
}

}  // namespace story
