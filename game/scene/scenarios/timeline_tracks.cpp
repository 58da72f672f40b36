#include "game/scene/scenarios/timeline_tracks.h"

#include "engine/base/log.h"
#include "engine/scene/node.h"
#include "game/npc/model/person_animator.h"

namespace scene {
namespace {

using engine::TimelineDirector;

// Beside a figure's animator. The figure stands up again when it leaves the stage.
class CharacterMarks : public engine::Component, public engine::TimelineReceiver {
 public:
  void OnTimelineMark(const engine::TimelineMark& mark, bool begins) override {
    constexpr std::string_view kEmote = "Emote";
    if (!begins) return;
    if (mark.name.starts_with(kEmote)) {
      GetNode().Require<npc::PersonAnimator>().Emote(std::stoi(mark.name.substr(kEmote.size())));
      return;
    }
    npc::Loop loop;
    if (!engine::ParseEnum(mark.name, loop))
      return engine::log::Error("A figure has no loop \"{}\".", mark.name);
    Play(loop);
    _hasPlayed = true;
  }
  void OnDisabled() override {
    if (std::exchange(_hasPlayed, false)) Play(npc::Loop::Idle);
  }

 private:
  void Play(npc::Loop loop) { GetNode().Require<npc::PersonAnimator>().LoopIndex = int(loop); }
  bool _hasPlayed = false;
};

}  // namespace

void TimelineTracks::BindTrackObject(TimelineDirector& director, const std::string& track,
                                     engine::Node* object) {
  BindTrackObject(director, {{track, object}});
}

void TimelineTracks::BindTrackObject(TimelineDirector& director,
                                     const std::map<std::string, engine::Node*>& objects) {
  for (const auto& [track, object] : objects) director.Bind(track, object);
  director.Rebuild();
}

void TimelineTracks::SetMuteTrackState(TimelineDirector& director, const std::string& track, bool muted) {
  SetMuteTrackState(director, {{track, muted}});
}

void TimelineTracks::SetMuteTrackState(TimelineDirector& director,
                                       const std::map<std::string, bool>& states) {
  for (const auto& [track, muted] : states) director.SetMuted(track, muted);
  director.Rebuild();
}

void TimelineTracks::SetDirectorCharacter(TimelineDirector& director, npc::PersonAnimator& actor,
                                          const std::string& track) {
  engine::Node& node = actor.GetNode();
  if (!node.GetComponent<CharacterMarks>()) node.AddComponent<CharacterMarks>();
  BindTrackObject(director, track, &node);
}

}  // namespace scene
