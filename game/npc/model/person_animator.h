#pragma once
// Moves the bones of a person by how fast he goes, and lays his motions (body_motions.h) over that.

#include "game/npc/model/npc_animator.h"
#include "game/npc/model/poses.h"

namespace npc {

class BodyMotions;

// What a body does as long as nothing else is said. Saved nowhere; 0 to 4 are the loops of rigs.
ENGINE_ENUM(Loop, Driving, Falling, Sitting, Idle, Showcase, Swimming, Jumping, Cowering, Lying, HandsUp);
ENGINE_ENUM(Gesture, None, Wave, Punch, Flinch);

class PersonAnimator : public NpcAnimator {
 public:
  explicit PersonAnimator(engine::MotionPlayer& player);

  int LoopIndex = int(Loop::Idle);          // Idle also walks and runs
  float& VelocityX = parameters.VelocityX;  // m/s to the right
  float& VelocityZ = parameters.VelocityZ;  // and forwards
  bool aims = false;                        // holds a weapon before him
  float speedFactor = 1;                    // of time

  void SkipBlend() { _loop = CurrentLoop(), _blend = 1; }  // he is in the new loop at once
  void Play(Gesture gesture);                              // once, over what the legs do
  bool IsPlaying() const { return Player().Layer(kAction).now.motion != nullptr; }

  void OnStarted() override;
  void OnAnimate() override;

 private:
  Loop CurrentLoop() const { return parameters.Swimming ? Loop::Swimming : Loop(LoopIndex); }
  void Stride(float delta);
  BodyPose Gait() const;
  BodyPose OfLoop() const;
  void Lay(const engine::PlayingMotion& from, const engine::PlayingMotion& to, float blend,
           BodyPose& pose) const;

  const BodyMotions* _motions;
  Skeleton* _skeleton = nullptr;
  BodyPose _shown, _before;
  float _time = 0, _step = 0, _blend = 1, _heading = 0;
  Loop _loop = Loop::Idle;
};

}  // namespace npc
