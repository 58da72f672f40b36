#pragma once
// Named motions with marks: what a MotionPlayer plays. A motion either brings keys that move nodes, or none,
// and its owner works out the pose from its time (people, the robot).
//
//   { "MotionSet": { "motions/pump_gun": { "base": "motions/gun", "motions": [
//     { "name": "Fire", "length": 0.6, "marks": [ { "time": 0.3, "name": "Pump" } ], "tracks": [
//       { "name": "Pump", "keys": [ { "time": 0.2, "position": [0, 0, 0] }, { "time": 0.3, "position": [0, 0, -0.1] },
//                                   { "time": 0.5, "position": [0, 0, 0] } ] } ] } ],
//     "states": [ { "parameter": "state", "value": 1, "motion": "Fire" } ] } } }

#include <string>
#include <string_view>
#include <vector>

#include "engine/anim/timeline.h"
#include "engine/content/asset.h"

namespace engine {

struct MotionMark {
  float time = 0;  // seconds
  std::string name;
  void Fields(Archive& a);
};

struct Motion {
  std::string name;
  float length = 1;  // seconds
  bool loops = false;
  bool holdsEnd = false;  // one that does not loop stays on its last pose; otherwise its layer goes on
  std::vector<MotionMark> marks;
  // Each moves the node of its name below the player, away from where that rests: positions are added,
  // rotations turn on, scales multiply.
  std::vector<TimelineTrack> tracks;
  int id = 0;  // for the owner: which of its pose functions this is
  void Fields(Archive& a);
};

// While a whole-number parameter has this value, the lowest layer plays this motion.
struct MotionState {
  std::string parameter;
  int value = 0;
  std::string motion;
  void Fields(Archive& a);
};

// Read from content, or filled once in code and kept in a static.
class MotionSet : public Asset {
 public:
  MotionSet* base = nullptr;  // gives the motions and states that this set lacks
  std::vector<Motion> motions;
  std::vector<MotionState> states;
  float fade = 0.12f;  // seconds from one state's motion to the next

  const Motion* Find(std::string_view name) const;  // null when there is none
  const Motion* FindState(std::string_view parameter, int value) const;

  void Fields(Archive& a) override;
  void Check(const std::function<void(std::string)>& report) const override;
};

}  // namespace engine
