/*
 * Moves a value towards a target like a damped spring, one step a call, with the velocity as the
 * only state between calls. The public functions all pass through one template, Damp, which needs
 * just a length and a dot product from each type.
 */
#include "engine/anim/smooth.h"

#include <algorithm>

namespace engine {
namespace {

float LengthOf(float v) { return std::fabs(v); }
float LengthOf(Vec2 v) { return v.Length(); }
float LengthOf(Vec3 v) { return v.Length(); }
float Dot(float a, float b) { return a * b; }
float Dot(Vec2 a, Vec2 b) { return Vec2::Dot(a, b); }
float Dot(Vec3 a, Vec3 b) { return Vec3::Dot(a, b); }

template <class T>
T Damp(T current, T target, T& velocity, float smoothTime, float deltaTime, float maxSpeed) {
  // Without time nothing moves, and the velocity is kept for the next call.
  if (deltaTime <= 0) return current;
  float omega = 2 / std::max(smoothTime, 0.0001f);
  float x = omega * deltaTime;
  // Stands in for exp(-x): at x = 1 it gives 1 / 2.715, about 0.368.
  float decay = 1 / (1 + x + 0.48f * x * x + 0.235f * x * x * x);
  T change = current - target;
  float length = LengthOf(change), most = maxSpeed * std::max(smoothTime, 0.0001f);
  // Limits speed by shortening the distance chased: a maxSpeed of 10 and a smoothTime of 0.5 chase
  // at most 5 units.
  if (length > most) change = change * (most / length);
  T aim = current - change;
  T step = (velocity + change * omega) * deltaTime;
  velocity = (velocity - step * omega) * decay;
  T next = aim + (change + step) * decay;
  // Positive when the step landed beyond the real target; the velocity is cleared too, or it would
  // carry the value off again.
  if (Dot(target - current, next - target) > 0) {  // never past the target
    next = target;
    velocity = T{};
  }
  return next;
}

}  // namespace

float SmoothDamp(float current, float target, float& velocity, float smoothTime, float deltaTime,
                 float maxSpeed) {
  return Damp(current, target, velocity, smoothTime, deltaTime, maxSpeed);
}
float SmoothDampAngle(float current, float target, float& velocity, float smoothTime, float deltaTime,
                      float maxSpeed) {
  // The target is restated relative to current, so the result runs on from current and isn't
  // wrapped into one turn.
  return Damp(current, current + DeltaAngle(current, target), velocity, smoothTime, deltaTime, maxSpeed);
}
Vec2 SmoothDamp(Vec2 current, Vec2 target, Vec2& velocity, float smoothTime, float deltaTime,
                float maxSpeed) {
  return Damp(current, target, velocity, smoothTime, deltaTime, maxSpeed);
}
Vec3 SmoothDamp(Vec3 current, Vec3 target, Vec3& velocity, float smoothTime, float deltaTime,
                float maxSpeed) {
  return Damp(current, target, velocity, smoothTime, deltaTime, maxSpeed);
}

}  // namespace engine
