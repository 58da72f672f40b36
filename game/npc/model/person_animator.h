#pragma once
// Moves the bones of a person by how fast he goes. Somebody else may say what he does besides.

#include "game/npc/model/poses.h"

namespace npc {

// What a body does as long as nothing else is said. Saved nowhere; 0 to 4 are the loops of rigs.
ENGINE_ENUM(Loop, Driving, Falling, Sitting, Idle, Showcase, Swimming, Jumping, Cowering, Lying);
ENGINE_ENUM(Gesture, None, Wave, Punch, Flinch);

class PersonAnimator : public engine::Component {
 public:
  int LoopIndex = int(Loop::Idle);     // Idle also walks and runs
  float VelocityX = 0, VelocityZ = 0;  // m/s to the right and forwards
  bool measuresSpeed = true;           // takes the velocity from how its node moves
  bool aims = false;                   // holds a weapon before him
  float speedFactor = 1;               // of time

  void Play(Gesture gesture);  // once, over what the legs do
  bool IsPlaying() const { return _gesture != Gesture::None; }

  void OnStarted() override;
  void OnAnimate() override;

 private:
  void Measure(float delta);
  BodyPose Now(float delta);
  void Show(BodyPose& pose);

  Skeleton* _skeleton = nullptr;
  BodyPose _shown, _before;
  engine::Vec3 _lastPosition;
  float _time = 0, _step = 0, _blend = 1, _gestureTime = 0, _heading = 0;
  int _loop = int(Loop::Idle);
  Gesture _gesture = Gesture::None;
};

}  // namespace npc
