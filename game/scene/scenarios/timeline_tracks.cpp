/*
 * Binds scene objects to named timeline tracks, mutes tracks, and lets a figure act out the marks
 * of its track. SetDirectorCharacter puts a CharacterMarks beside the animator and binds the node.
 * From then on the marks that reach it are turned into loops, emotes, a sleeping face or a moving
 * mouth. Changes to tracks end in a Rebuild of the director.
 */
#include "game/scene/scenarios/timeline_tracks.h"

#include "engine/base/log.h"
#include "engine/scene/node.h"
#include "game/npc/model/person_animator.h"
#include "game/npc/model/skeleton.h"
#include "game/scene/characters/face.h"
#include "game/scene/characters/talking_mouth.h"

namespace scene {
namespace {

using engine::TimelineDirector;

// Beside a figure's animator. The figure stands up again when it leaves the stage.
class CharacterMarks : public engine::Component, public engine::TimelineReceiver {
 public:
  void OnTimelineMark(const engine::TimelineMark& mark, bool begins) override {
    constexpr std::string_view kEmote = "Emote";
    // The one mark whose end matters as well; the others act only when they begin.
    if (mark.name == "Talks") return Talk(begins);
    if (!begins) return;
    if (mark.name == "Faints") {
      if (Face* face = FindFace()) face->Sleep();
      return;
    }
    if (mark.name.starts_with(kEmote)) {
      // The number follows the word directly: "Emote2" leaves "2" and calls Emote(2). Digits have
      // to stand there, since std::stoi throws without them.
      GetNode().Require<npc::PersonAnimator>().Emote(std::stoi(mark.name.substr(kEmote.size())));
      return;
    }
    npc::Loop loop;
    if (!engine::ParseEnum(mark.name, loop))
      return engine::log::Error("A figure has no loop \"{}\".", mark.name);
    Play(loop);
    if (mark.time == 0) GetNode().Require<npc::PersonAnimator>().SkipBlend();  // the picture has changed
    _hasPlayed = true;
  }
  void OnDisabled() override {
    // Only a figure that has played a loop is sent back to Idle, and the exchange makes that
    // happen once for each time on stage.
    if (std::exchange(_hasPlayed, false)) Play(npc::Loop::Idle);
    Talk(false);
  }

 private:
  Face* FindFace() const { return GetNode().GetFirstBelow<Face>(true); }
  void Play(npc::Loop loop) {
    GetNode().Require<npc::PersonAnimator>().LoopIndex = int(loop);
    if (Face* face = FindFace()) face->Wake();
  }
  void Talk(bool begins) {
    // The earlier mouth goes first, so a second "Talks" that begins before the first has ended
    // does not leave two. At the end of the mark no skeleton is looked up, and it stops there.
    if (_mouth) _mouth->Destroy();
    auto* skeleton = begins ? GetNode().GetFirstBelow<npc::Skeleton>(true) : nullptr;
    if (skeleton) _mouth = TalkingMouth::Add(skeleton->Get(npc::Bone::Head)).GetNode();
  }

  engine::Ref<engine::Node> _mouth;
  bool _hasPlayed = false;
};

}  // namespace

void TimelineTracks::BindTrackObject(TimelineDirector& director, const std::string& track,
                                     engine::Node* object) {
  BindTrackObject(director, {{track, object}});
}

void TimelineTracks::BindTrackObject(TimelineDirector& director,
                                     const std::map<std::string, engine::Node*>& objects) {
  // All tracks are bound before the single Rebuild, so passing a map costs less than one call for
  // each track.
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
  // An actor who is given to a second timeline keeps the component he has; two of them would
  // answer every mark twice.
  if (!node.GetComponent<CharacterMarks>()) node.AddComponent<CharacterMarks>();
  BindTrackObject(director, track, &node);
}

}  // namespace scene
