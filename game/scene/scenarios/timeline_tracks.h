#pragma once
// The tracks that the game's timelines have in common, and how a scenario fills them.

#include <map>
#include <string>

#include "engine/anim/camera_track.h"

namespace npc {
class PersonAnimator;
}

namespace scene {

// A name that the timeline lacks changes nothing.
class TimelineTracks {
 public:
  static constexpr const char* VirtualCameraTrack = engine::CameraTrack::kName;
  // Its marks name loops and emotes, such as "Lying" and "Emote2". While "Talks" lasts, the mouth moves; "Faints"
  // shuts the eyes until the next loop.
  static constexpr const char* CharacterTrack = "Character";
  static constexpr const char* CameraMovementTrack = "CameraMovement";

  static void BindTrackObject(engine::TimelineDirector& director, const std::string& track,
                              engine::Node* object);
  static void BindTrackObject(engine::TimelineDirector& director,
                              const std::map<std::string, engine::Node*>& objects);
  static void SetMuteTrackState(engine::TimelineDirector& director, const std::string& track, bool muted);
  static void SetMuteTrackState(engine::TimelineDirector& director,
                                const std::map<std::string, bool>& states);
  // The object carries an engine::CameraTrack.
  static void BindVirtualCameraTrack(engine::TimelineDirector& director, engine::Node* object) {
    BindTrackObject(director, VirtualCameraTrack, object);
  }
  static void SetDirectorCharacter(engine::TimelineDirector& director, npc::PersonAnimator& actor,
                                   const std::string& track = CharacterTrack);
};

}  // namespace scene
