#include "game/core/base/easing.h"

#include <array>
#include <cmath>

#include "engine/anim/ease.h"

namespace core {

using engine::Clamp01;
using engine::Vec2;
using engine::Vec3;

float Lerp::LerpRate(float rate, float deltaTime) {
  float log = float(std::log2(1.0 - double(Clamp01(rate))));
  return std::exp2(log * 60.0f * deltaTime);
}

namespace {

template <class T>
T Follow(T value, T target, float rate, float deltaTime) {
  if (deltaTime == 0) return value;
  return target + (value - target) * Clamp01(Lerp::LerpRate(rate, deltaTime));
}

}  // namespace

float Lerp::Value(float value, float target, float rate, float deltaTime) {
  return Follow(value, target, rate, deltaTime);
}
Vec2 Lerp::Value(Vec2 value, Vec2 target, float rate, float deltaTime) {
  return Follow(value, target, rate, deltaTime);
}
Vec3 Lerp::Value(Vec3 value, Vec3 target, float rate, float deltaTime) {
  return Follow(value, target, rate, deltaTime);
}

float Lerp::Angle(float value, float target, float rate, float deltaTime) {
  if (deltaTime == 0) return value;
  return target + engine::DeltaAngle(target, value) * Clamp01(LerpRate(rate, deltaTime));
}

float EasingFunctions::OutQuad(float t) { return 1 - (1 - t) * (1 - t); }
float EasingFunctions::OutExpo(float t) { return 1 - std::exp2(-10 * t); }

const EasingMap::Curve& EasingMap::GetEasing(EasingName name) {
  using namespace engine::ease;
  static const std::array<Curve, 13> curves = {Linear, In,          InStrong, Out,     OutStrong,
                                               InOut,  InOutStrong, InBack,   OutBack, InOutBack,
                                               Spring, Bounce,      Wobble};
  size_t index = size_t(name);
  return curves[index < curves.size() ? index : size_t(EasingName::EaseInOut)];
}

std::vector<Vec3> Cutmul::SmoothCorner(int subdivisions, Vec3 p0, Vec3 p1, Vec3 p2) {
  std::vector<Vec3> points;
  if (subdivisions < 1) return {p0, p2};
  float step = 1.0f / float(subdivisions);
  for (float t = 0; t <= 1; t += step) {
    points.push_back(Vec3::Lerp(Vec3::Lerp(p0, p1, t), Vec3::Lerp(p1, p2, t), t));
  }
  return points;
}

}  // namespace core
