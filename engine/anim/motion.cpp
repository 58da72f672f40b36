/*
 * Reads and writes motion sets, looks up their motions and states, and checks them for mistakes.
 * Lookups walk from a set through its bases and take the first match, so a set's own entries come
 * before those it inherits.
 */
#include "engine/anim/motion.h"

#include <algorithm>

#include "engine/data/archive.h"

ENGINE_ASSET(engine::MotionSet);

namespace engine {

void MotionMark::Fields(Archive& a) { a("time", time)("name", name); }
void MotionState::Fields(Archive& a) { a("parameter", parameter)("value", value)("motion", motion); }

void Motion::Fields(Archive& a) {
  a("name", name)("length", length)("loops", loops)("holdsEnd", holdsEnd)("id", id);
  a("marks", marks)("tracks", tracks);
  if (!a.IsReading()) return;
  // Marks are raised in the order of this list, so it has to follow time; the stable sort keeps
  // marks of equal time as they were written.
  std::ranges::stable_sort(marks, {}, &MotionMark::time);
  for (TimelineTrack& track : tracks) std::ranges::stable_sort(track.keys, {}, &TimelineKey::time);
}

void MotionSet::Fields(Archive& a) {
  a("base", base, engine::MayBeMissing)("motions", motions)("states", states)("fade", fade);
}

const Motion* MotionSet::Find(std::string_view name) const {
  for (const MotionSet* set = this; set; set = set->base) {
    auto found = std::ranges::find(set->motions, name, &Motion::name);
    if (found != set->motions.end()) return &*found;
  }
  return nullptr;
}

const Motion* MotionSet::FindState(std::string_view parameter, int value) const {
  for (const MotionSet* set = this; set; set = set->base) {
    for (const MotionState& state : set->states) {
      // The motion is looked up from this set, not from the one that holds the state. A base's
      // state that names "Fire" thus plays this set's own "Fire" if it has one.
      if (state.value == value && state.parameter == parameter) return Find(state.motion);
    }
  }
  return nullptr;
}

void MotionSet::Check(const std::function<void(std::string)>& report) const {
  for (const Motion& motion : motions) {
    auto problem = [&](const std::string& what) { report("motion \"" + motion.name + "\": " + what); };
    if (motion.length <= 0) problem("lasts no time");
    for (const MotionMark& mark : motion.marks) {
      if (mark.time < 0 || mark.time > motion.length) problem("the mark \"" + mark.name + "\" lies outside");
    }
    for (const TimelineTrack& track : motion.tracks) track.Check(problem);
  }
  for (const MotionState& state : states) {
    // Find includes the bases, so a state may name an inherited motion.
    if (!Find(state.motion)) report("a state names \"" + state.motion + "\", which is no motion");
  }
}

}  // namespace engine
