#pragma once
// Numbers that follow others smoothly, and the curves that motion is shaped with.

#include <vector>

#include "engine/data/enum.h"
#include "engine/math/vec.h"

namespace core {

// Stored in animation parameters: the numbering is part of the data.
ENGINE_ENUM(EasingName, EaseLinear, EaseIn, EaseInStrong, EaseOut, EaseOutStrong, EaseInOut, EaseInOutStrong,
            EaseInBack, EaseOutBack, EaseInOutBack, EaseSpring, EaseBounce, EaseWobble);

// Closes the same share of a gap in the same time at any frame rate. `rate` is the share closed in 1/60 s.
class Lerp {
 public:
  // The share of the gap that is left after so many seconds.
  static float LerpRate(float rate, float deltaTime);
  static float Value(float value, float target, float rate, float deltaTime);
  static engine::Vec2 Value(engine::Vec2 value, engine::Vec2 target, float rate, float deltaTime);
  static engine::Vec3 Value(engine::Vec3 value, engine::Vec3 target, float rate, float deltaTime);
  // Degrees, the short way round.
  static float Angle(float value, float target, float rate, float deltaTime);
};

struct EasingFunctions {
  static float OutQuad(float t);
  static float OutExpo(float t);  // ends just below 1
};

struct EasingMap {
  using Curve = float (*)(float);
  // A name outside the map gives ease-in-out.
  static const Curve& GetEasing(EasingName name);
};

struct Cutmul {
  // A rounded corner from p0 to p2 that bends towards p1.
  static std::vector<engine::Vec3> SmoothCorner(int subdivisions, engine::Vec3 p0, engine::Vec3 p1,
                                                engine::Vec3 p2);
};

}  // namespace core
