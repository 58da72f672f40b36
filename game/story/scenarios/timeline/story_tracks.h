#pragma once
// The two tracks by which a timeline drives the game. Their clips are marks that last, with these data:
//
//   { "name": "Dialogue", "marks": [ { "time": 1, "duration": 4, "data": { "title": "name_fitz", "text": "hello" } } ] }
//   { "name": "TimeMachine", "marks": [ { "time": 5, "duration": 1, "data": { "action": "JumpToTime", "timeToJump": 2 } } ] }
//
// Put each on a node of its own; it binds itself to its track.

#include <set>

#include "engine/anim/timeline.h"
#include "game/core/screens/subscriptions.h"
#include "game/scene/scenarios/timeline_handler.h"
#include "game/story/dialogues/dialogue_tree.h"

namespace story {

class DialogueController;

// What the tracks reach of the game; nothing outside the gameplay scene.
struct TrackLinks {
  engine::Ref<scene::TimelineHandler> timelineHandler;
  engine::Ref<DialogueController> dialogueController;
  static TrackLinks OfScene();
};

struct DialogueData {
  DialogueType type = DialogueType::None;
  core::WordIDs title = core::kEmptyWord, text = core::kEmptyWord;
  bool pause = false;  // at its end the line stays, and the timeline waits to be resumed
  void Fields(engine::Archive& a);
};

class DialogueTrack : public engine::Component, public engine::TimelineReceiver {
 public:
  static constexpr const char* kName = "Dialogue";

  DialogueTrack(engine::TimelineDirector& director, TrackLinks links) : _director(director), _links(links) {}
  void OnCreated() override;
  void OnTimelineMark(const engine::TimelineMark& mark, bool begins) override;

 private:
  void OnResumed();
  void HideLine();

  engine::Ref<engine::TimelineDirector> _director;
  TrackLinks _links;
  const engine::TimelineMark* _shown = nullptr;
  bool _waits = false;  // for the player, behind its end
};

ENGINE_ENUM(TimeMachineAction, Marker, JumpToTime, JumpToMarker, Pause);
ENGINE_ENUM(TimeMachineCondition, Always, Never);

struct TimeMachineData {
  TimeMachineAction action = TimeMachineAction::Marker;
  TimeMachineCondition condition = TimeMachineCondition::Always;
  scene::PauseType pauseType = scene::PauseType::None;
  std::string markerLabel, markerToJump;
  float timeToJump = 0;  // seconds
  void Fields(engine::Archive& a);
};

// Names moments, jumps whenever a clip is entered, and pauses once for each clip that says so.
class TimeMachineTrack : public engine::Component, public engine::TimelineReceiver {
 public:
  static constexpr const char* kName = "TimeMachine";

  // With a control type the player may step from marker to marker.
  TimeMachineTrack(engine::TimelineDirector& director, TrackLinks links,
                   scene::TimeMachineControlType controlType)
      : _director(director), _links(links), _controlType(controlType) {}
  void OnCreated() override;
  void OnTimelineMark(const engine::TimelineMark& mark, bool begins) override;

 private:
  struct Marker {
    std::string label;
    float time;
  };

  void CollectMarkers();
  const Marker* FindMarker(const std::string& label) const;
  void ActivateControl();
  void DeactivateControl();
  void Step(int by);

  engine::Ref<engine::TimelineDirector> _director;
  TrackLinks _links;
  scene::TimeMachineControlType _controlType;
  std::vector<Marker> _markers;
  std::set<const engine::TimelineMark*> _executed;
  core::Subscriptions _control;
  int _index = 0;
};

// Reports what is wrong with the data of both tracks.
void CheckStoryTracks(const engine::Timeline& timeline, const std::function<void(std::string)>& report);

}  // namespace story
