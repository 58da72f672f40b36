/*
 * Reads key-framed tracks from content and plays them on nodes bound by track name. On each update
 * the director works out the new time, raises the marks passed on the way, and only then moves its
 * time and poses the nodes. Marks that last are kept in _lasting from their beginning until
 * EndMarks tells of their end. Listeners may stop the director or jump while they are being told,
 * so the code looks at _playing and _time again after calling them.
 */
#include "engine/anim/timeline.h"

#include <algorithm>
#include <cmath>
#include <map>

#include "engine/anim/ease.h"
#include "engine/base/clock.h"
#include "engine/data/archive.h"
#include "engine/engine.h"
#include "engine/math/measures.h"
#include "engine/scene/node.h"

namespace engine {
namespace {

constexpr const char* kSmooth = "Smooth";

// Gives null for an unknown name and also for "Smooth", which needs the neighbouring keys and is
// worked out in ValueAt. "Hold" stays at 0, so the value jumps only when the next key is reached.
Ease EaseNamed(const std::string& name) {
  static const std::map<std::string, Ease> all = {
      {"Linear", ease::Linear},           {"In", ease::In},
      {"InStrong", ease::InStrong},       {"Out", ease::Out},
      {"OutStrong", ease::OutStrong},     {"InOut", ease::InOut},
      {"InOutStrong", ease::InOutStrong}, {"InBack", ease::InBack},
      {"OutBack", ease::OutBack},         {"InOutBack", ease::InOutBack},
      {"Spring", ease::Spring},           {"Bounce", ease::Bounce},
      {"Wobble", ease::Wobble},           {"Hold", [](float) { return 0.0f; }},
  };
  auto found = all.find(name);
  return found == all.end() ? nullptr : found->second;
}

// The last key at or before the time with this part, and the next one.
template <class Read>
auto ValueAt(const std::vector<TimelineKey>& keys, TimelineKey::Part part, float time, Read read) {
  // The keys must be sorted by time and at least one must have the part, since *before is read
  // unchecked. Sample and Evaluate look for such a key first.
  const TimelineKey* before = nullptr;
  const TimelineKey* after = nullptr;
  for (const TimelineKey& key : keys) {
    if (!(key.has & part)) continue;
    // Ahead of the first key, that key becomes both before and after, so its value holds: with
    // keys at 1 and 3, time 0.5 gives the value at 1.
    if (key.time <= time || !before) before = &key;
    if (key.time > time) {
      after = &key;
      break;
    }
  }
  auto from = read(*before);
  if (!after || after == before) return from;
  // Never divides by zero: after is later than the time, and before is not.
  float share = (time - before->time) / (after->time - before->time);
  if (before->ease == kSmooth) {
    // Each end is passed at the mean speed between its neighbours; where the flight begins or ends, at none.
    auto slope = [&](const TimelineKey* key) {
      // The test for the ends keeps key[-1] and key[1] inside the vector. A neighbour without this
      // part gives no speed either.
      if (key == &keys.front() || key == &keys.back() || !(key[-1].has & key[1].has & part))
        return from * 0.0f;
      // Speed is scaled to the length of this stretch: values 0, 2 and 6 at 0, 1 and 3 seconds
      // give 2 a second at the middle key, so 4 over the two seconds that follow.
      return (read(key[1]) - read(key[-1])) * ((after->time - before->time) / (key[1].time - key[-1].time));
    };
    float t = Clamp01(share), rest = 1 - t;
    return from + (read(*after) - from) * SmoothStep(t) + slope(before) * (t * rest * rest) -
           slope(after) * (t * t * rest);
  }
  Ease curve = EaseNamed(before->ease);
  return from + (read(*after) - from) * (curve ? curve(Clamp01(share)) : share);
}

bool Has(const TimelineTrack& track, TimelineKey::Part part) {
  return std::any_of(track.keys.begin(), track.keys.end(), [&](auto& key) { return key.has & part; });
}

}  // namespace

void TimelineKey::Fields(Archive& a) {
  a("time", time)("position", position)("rotation", rotation)("scale", scale)("value", value)("ease", ease);
  if (!a.IsReading()) return;
  // Taken from what the content names, not from the values, so that a position given as [0, 0, 0]
  // still counts as given.
  has = 0;
  const std::pair<const char*, Part> parts[] = {
      {"position", kPosition}, {"rotation", kRotation}, {"scale", kScale}, {"value", kValue}};
  for (auto& [name, part] : parts) {
    if (a.Source().Find(name)) has |= part;
  }
}
void TimelineMark::Fields(Archive& a) { a("time", time)("duration", duration)("name", name)("data", data); }
void TimelineTrack::Fields(Archive& a) { a("name", name)("muted", muted)("keys", keys)("marks", marks); }

void TimelineTrack::Check(const std::function<void(std::string)>& report) const {
  for (const TimelineKey& key : keys) {
    if (!EaseNamed(key.ease) && key.ease != kSmooth)
      report("track \"" + name + "\": there is no curve \"" + key.ease + "\"");
  }
}

TimelineKey TimelineTrack::Sample(float time) const {
  TimelineKey now;
  // A part counts if any key gives it; parts that no key gives keep the defaults of TimelineKey.
  for (const TimelineKey& key : keys) now.has |= key.has;
  auto take = [&](TimelineKey::Part part, auto field) {
    if (now.has & part) now.*field = ValueAt(keys, part, time, [&](auto& key) { return key.*field; });
  };
  take(TimelineKey::kPosition, &TimelineKey::position);
  take(TimelineKey::kRotation, &TimelineKey::rotation);
  take(TimelineKey::kScale, &TimelineKey::scale);
  take(TimelineKey::kValue, &TimelineKey::value);
  return now;
}

void Timeline::Fields(Archive& a) {
  a("duration", duration)("loop", loop)("holdsEnd", holdsEnd)("tracks", tracks);
  if (!a.IsReading()) return;
  for (TimelineTrack& track : tracks) {
    auto earlier = [](auto& a, auto& b) { return a.time < b.time; };
    // ValueAt relies on this order. Being stable, it lets two keys at one time make a cut: just
    // before it the first is the goal, and from that moment the second holds.
    std::stable_sort(track.keys.begin(), track.keys.end(), earlier);
    std::stable_sort(track.marks.begin(), track.marks.end(), earlier);
  }
}
ENGINE_ASSET(Timeline);

void Timeline::Check(const std::function<void(std::string)>& report) const {
  for (const TimelineTrack& track : tracks) track.Check(report);
  if (Length() <= 0) report("lasts no time");
}

float Timeline::Length() const {
  // A given duration wins even over later keys and marks, and playing then ends before them.
  if (duration > 0) return duration;
  float end = 0;
  for (const TimelineTrack& track : tracks) {
    for (auto& key : track.keys) end = std::max(end, key.time);
    for (auto& mark : track.marks) end = std::max(end, mark.time + mark.duration);
  }
  return end;
}

// --- director ----------------------------------------------------------------------------------------------

void TimelineDirector::OnEnabled() {
  if (playOnEnabled) Play();
}
void TimelineDirector::OnDisabled() { Stop(); }

void TimelineDirector::Play() {
  if (!timeline || !IsActive() || _playing) return;
  _playing = true;
  bool resumes = std::exchange(_paused, false);
  // A start from the stop begins at zero and lets marks at zero count. A resume does neither, so
  // marks already told aren't told again.
  if (!resumes) _time = 0, _fresh = true;
  OnPlayed(*this);
  // A listener of OnPlayed may have stopped or paused it.
  if (_playing) Evaluate();
}
void TimelineDirector::Pause() {
  if (!_playing) return;
  _playing = false;
  _paused = true;
  OnPaused(*this);
}
void TimelineDirector::Stop() {
  if (!_playing && !_paused) return;
  // Cleared before anyone is told, so a Stop from within a listener returns at once. The nodes
  // keep their last pose, as nothing is evaluated here.
  _playing = _paused = false;
  EndMarks(true);
  _time = 0;
  OnStopped(*this);
}

void TimelineDirector::SetTime(float seconds) {
  if (!timeline) return;
  _time = Clamp(seconds, 0.0f, timeline->Length());
  _fresh = true;  // a mark at this very moment counts
  // Ends only the lasting marks that don't span the new time. Those that do and haven't begun are
  // raised by the next update while playing.
  EndMarks(false);
  Evaluate();
}

void TimelineDirector::OnUpdate() {
  if (!_playing || !timeline) return;
  float from = _time, length = timeline->Length(), to = from + TheClock().DeltaTime() * _speed;
  bool first = std::exchange(_fresh, false);
  // At speed 0 nothing is done, except for the first update after a start or jump, which must
  // still raise the marks at that moment.
  if (to == from && !first) return;
  // _time stays at from during this call, so that a jump made by a listener can be noticed.
  RaiseMarks(from, std::min(to, length), first);
  if (!_playing || _time != from) return;  // a listener stopped it or jumped
  _time = to;
  if (to < length) {
    EndMarks(false);
    return Evaluate();
  }
  if (timeline->loop && length > 0) {
    // All must end before the new round, because RaiseMarks passes over marks that still last.
    // With a length of 2, a step from 1.9 to 2.2 raises marks up to 2, ends them, and goes on from
    // 0 to 0.2.
    EndMarks(true);
    _time = std::fmod(to, length);
    RaiseMarks(0, _time, true);
    return Evaluate();
  }
  _time = length;
  // The last picture is shown before Stop sets the time back to zero. With holdsEnd the director
  // stays playing at its full length.
  Evaluate();
  if (!timeline->holdsEnd) {
    Stop();
  } else {
    EndMarks(false);
  }
}

void TimelineDirector::Evaluate() {
  for (const TimelineTrack& track : timeline->tracks) {
    Node* node = Bound(track);
    if (!node || IsMuted(track) || track.keys.empty()) continue;
    auto& keys = track.keys;
    using Key = TimelineKey;
    if (Has(track, Key::kPosition)) {
      node->SetLocalPosition(
          ValueAt(keys, Key::kPosition, _time, [](const Key& key) { return key.position; }));
    }
    if (Has(track, Key::kRotation)) {
      // Angles are blended before they become a quaternion, so keys at 0 and 360 degrees make a
      // full turn, with 180 halfway.
      node->SetLocalRotation(
          Quat::FromEuler(ValueAt(keys, Key::kRotation, _time, [](const Key& key) { return key.rotation; })));
    }
    if (Has(track, Key::kScale)) {
      node->SetLocalScale(ValueAt(keys, Key::kScale, _time, [](const Key& key) { return key.scale; }));
    }
    if (Has(track, Key::kValue)) {
      float value = ValueAt(keys, Key::kValue, _time, [](const Key& key) { return key.value; });
      if (auto* receiver = node->GetComponent<TimelineReceiver>()) receiver->OnTimelineValue(value);
    }
  }
}

void TimelineDirector::Tell(const TimelineTrack& track, const TimelineMark& mark, bool begins) {
  // OnMark tells of beginnings alone and needs no bound node; a receiver on the node hears the end
  // too.
  if (begins) OnMark(track.name, mark);
  Node* node = Bound(track);
  if (auto* receiver = node ? node->GetComponent<TimelineReceiver>() : nullptr)
    receiver->OnTimelineMark(mark, begins);
}

void TimelineDirector::RaiseMarks(float from, float to, bool includesStart) {
  for (const TimelineTrack& track : timeline->tracks) {
    if (IsMuted(track)) continue;
    for (const TimelineMark& mark : track.marks) {
      // Open at the start and closed at the end: a mark at 0.5 belongs to the step that arrives at
      // 0.5, not to the one that leaves it.
      bool isAhead = mark.time > from && mark.time <= to;
      bool isHere = mark.time == from || (mark.time < from && from < mark.time + mark.duration);
      if (!isAhead && !(isHere && includesStart)) continue;
      if (std::ranges::count(_lasting, std::pair(&track, &mark))) continue;
      float before = _time;
      // Noted before the telling, so that a Stop by a listener also ends this mark. The entries
      // point into the timeline, whose tracks must stay unchanged while marks last.
      if (mark.duration > 0) _lasting.push_back({&track, &mark});
      Tell(track, mark, true);
      if (!_playing || _time != before) return;
    }
  }
}

void TimelineDirector::EndMarks(bool all) {
  // Taken out first, so a Stop from within a receiver can't end the mark being told a second time.
  auto lasting = std::exchange(_lasting, {});
  for (auto& [track, mark] : lasting) {
    // The end is exclusive: a mark at 1 lasting 0.5 is over at 1.5.
    if (!all && _time >= mark->time && _time < mark->time + mark->duration) {
      _lasting.push_back({track, mark});
    } else {
      Tell(*track, *mark, false);
    }
  }
}

// --- tracks ------------------------------------------------------------------------------------------------

const TimelineTrack* TimelineDirector::Find(const std::string& name) const {
  if (!timeline) return nullptr;
  auto found = std::find_if(timeline->tracks.begin(), timeline->tracks.end(),
                            [&](auto& track) { return track.name == name; });
  return found == timeline->tracks.end() ? nullptr : &*found;
}
Node* TimelineDirector::Bound(const TimelineTrack& track) const {
  auto found = _bound.find(track.name);
  return found == _bound.end() ? nullptr : found->second.Get();
}
bool TimelineDirector::IsMuted(const TimelineTrack& track) const {
  // The director's own setting goes before the content's, and the shared timeline isn't changed.
  auto found = _muted.find(track.name);
  return found == _muted.end() ? track.muted : found->second;
}
void TimelineDirector::Bind(const std::string& track, Node* node) {
  if (Find(track)) _bound[track] = node;
}
void TimelineDirector::SetMuted(const std::string& track, bool muted) {
  if (Find(track)) _muted[track] = muted;
}
void TimelineDirector::Rebuild() {
  if (_playing || _paused) Evaluate();
}

}  // namespace engine
