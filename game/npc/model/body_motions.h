#pragma once
// The motions of people: a MotionSet whose motions also carry poses (content/people/motions.json).
//
//   { "name": "Emote3", "length": 1.2, "poses": [
//     { "time": 0.3, "UpperArms": [-10, 0, -20], "Head": [0, 0, 10] }, { "time": 0.9, "Head": [0, 0, -10] } ] }
//
// A pose names bones (Bone's names; "UpperArms", "LowerArms", "Hands", "UpperLegs", "LowerLegs" and "Feet" mean the
// left one and its mirror image) with their angles as in poses.h, and "shift", the metres that the hips move. Each
// bone goes smoothly through the poses that name it. Bones that no pose names keep what they do anyway, walking
// for example. A motion that turns the hips or a leg is put on the ground by itself; "shift" lifts it from there.

#include <array>
#include <vector>

#include "engine/anim/motion_player.h"
#include "game/npc/model/poses.h"

namespace npc {

class BodyMotion {
 public:
  engine::Motion motion;
  bool adds = false;     // its angles are added to the pose, as in a flinch
  bool mirrors = false;  // the poses fill the first half; the second is the same with left and right swapped
  float ease = 0;  // seconds in which it takes the bones over at its start, and gives them back at its end

  void Apply(BodyPose& pose, float time) const;
  void Fields(engine::Archive& a);

 private:
  struct Key {
    float time;
    engine::Vec3 value;
  };
  using Track = std::vector<Key>;
  static constexpr size_t kShift = kBones;
  engine::Vec3 Sample(const Track& track, float time) const;
  void AddMirrorImage();

  std::array<Track, kBones + 1> _tracks;
  bool _isGrounded = false;
};

class BodyMotions : public engine::MotionSet {
 public:
  // Changes the pose by a motion of this set or of its base.
  void Apply(const engine::PlayingMotion& playing, BodyPose& pose) const;
  void Fields(engine::Archive& a) override;

 private:
  std::vector<BodyMotion> _bodyMotions;  // in the order of `motions`
  BodyMotions* _base = nullptr;
};

}  // namespace npc
