#pragma once
// Cut scenes and looping motions: key frames in content, played on nodes of the scene.
//
//   { "Timeline": { "timelines/busted": { "loop": false, "tracks": [
//     { "name": "CameraMovement", "keys": [ { "time": 0, "position": [0, 2, -4] },
//                                           { "time": 3, "position": [0, 5, -9] } ] },
//     { "name": "Character", "marks": [ { "time": 0.5, "name": "HandsUp" } ] } ] } } }
//
// The scene binds a node to each track by its name. A director plays only while its node is active.

#include <string>
#include <unordered_map>
#include <vector>

#include "engine/base/event.h"
#include "engine/content/asset.h"
#include "engine/data/json.h"
#include "engine/math/vec.h"
#include "engine/scene/component.h"

namespace engine {

struct TimelineKey {
  enum Part : unsigned { kPosition = 1, kRotation = 2, kScale = 4, kValue = 8 };
  float time = 0;                           // seconds
  Vec3 position, rotation, scale{1, 1, 1};  // of the node, in its parent; rotation in degrees
  float value = 0;  // for whatever the track's node makes of it: field of view, alpha ...
  // The way to the next key: a name of engine/anim/ease.h, "Hold", or "Smooth", which does not stop there.
  std::string ease = "InOut";
  unsigned has = 0;  // which parts the content gives; the others are left alone
  void Fields(Archive& a);
};
struct TimelineMark {  // something happens, or lasts for a while
  float time = 0, duration = 0;
  std::string name;
  Json data;
  void Fields(Archive& a);
};
struct TimelineTrack {
  std::string name;
  bool muted = false;
  std::vector<TimelineKey> keys;
  std::vector<TimelineMark> marks;
  void Fields(Archive& a);
  void Check(const std::function<void(std::string)>& report) const;
  TimelineKey Sample(float time) const;  // `has` tells which parts its keys give
};

class Timeline : public Asset {
 public:
  float duration = 0;  // seconds; 0: until the last key or mark
  bool loop = false;
  bool holdsEnd = false;  // stays on the last picture until it is stopped
  std::vector<TimelineTrack> tracks;
  void Fields(Archive& a) override;
  void Check(const std::function<void(std::string)>& report) const override;
  float Length() const;
};

// A component on a track's node that hears of the track's values and marks. Code that isn't bound to a node
// listens to TimelineDirector::OnMark.
class TimelineReceiver {
 public:
  virtual ~TimelineReceiver() = default;
  virtual void OnTimelineValue(float value) { (void)value; }
  virtual void OnTimelineMark(const TimelineMark& mark, bool begins) { (void)mark, (void)begins; }
};

class TimelineDirector : public Component {
 public:
  TimelineDirector() = default;
  explicit TimelineDirector(Timeline* timeline) : timeline(timeline) {}
  Timeline* timeline = nullptr;
  bool playOnEnabled = false;

  void Play();  // from the start, or on from a pause
  void Pause();
  void Stop();  // back to the start
  bool IsPlaying() const { return _playing; }
  void SetSpeed(float speed) { _speed = speed; }  // 0 holds it
  float Speed() const { return _speed; }
  float Time() const { return _time; }
  void SetTime(float seconds);  // shows that moment; marks on the way are skipped, those that span it begin

  // The first track of that name; a wrong name changes nothing.
  void Bind(const std::string& track, Node* node);
  void SetMuted(const std::string& track, bool muted);
  void Rebuild();  // shows the present moment on what is bound now

  Event<TimelineDirector&> OnPlayed, OnPaused, OnStopped;  // stopped: also at its end
  Event<const std::string&, const TimelineMark&> OnMark;   // track, mark: as it begins

  void OnEnabled() override;
  void OnDisabled() override;
  void OnUpdate() override;

 private:
  void Evaluate();
  void RaiseMarks(float from, float to, bool includesStart);
  void EndMarks(bool all);
  void Tell(const TimelineTrack& track, const TimelineMark& mark, bool begins);
  const TimelineTrack* Find(const std::string& track) const;
  Node* Bound(const TimelineTrack& track) const;
  bool IsMuted(const TimelineTrack& track) const;

  std::unordered_map<std::string, Ref<Node>> _bound;
  std::unordered_map<std::string, bool> _muted;
  std::vector<std::pair<const TimelineTrack*, const TimelineMark*>> _lasting;
  float _time = 0, _speed = 1;
  bool _playing = false, _paused = false, _fresh = false;
};

}  // namespace engine
