/*
 * Implements the easing functions as plain formulas without state. The Out forms are their In
 * forms turned around, 1 - In(1 - t), and the two-part forms join at t = 0.5.
 */
#include "engine/anim/ease.h"

#include <cmath>

#include "engine/math/vec.h"

namespace engine::ease {
namespace {
constexpr float kOvershoot = 1.70158f;  // a tenth of the way
}  // namespace

float Linear(float t) { return t; }
float In(float t) { return t * t; }
float InStrong(float t) { return t * t * t * t; }
float Out(float t) { return 1 - In(1 - t); }
float OutStrong(float t) { return 1 - InStrong(1 - t); }
float InOut(float t) { return t * t * (3 - 2 * t); }
float InOutStrong(float t) {
  return t < 0.5f ? 8 * t * t * t * t : 1 - 8 * (1 - t) * (1 - t) * (1 - t) * (1 - t);
}
float InBack(float t) { return t * t * ((kOvershoot + 1) * t - kOvershoot); }
float OutBack(float t) { return 1 - InBack(1 - t); }
float InOutBack(float t) {
  // Both halves give 0.5 at t = 0.5 whatever k is, so a change of k opens no gap there.
  constexpr float k = kOvershoot * 1.525f;
  if (t < 0.5f) return 2 * t * t * ((k + 1) * 2 * t - k);
  float u = 2 * t - 2;
  return (u * u * ((k + 1) * u + k) + 2) / 2;
}
float Spring(float t) {
  if (t <= 0 || t >= 1) return t <= 0 ? 0.0f : 1.0f;
  // The factor 1 - t brings the swing to nothing at the end; without it the value just before 1
  // would be about 1.0025.
  return 1 - std::exp(-6 * t) * std::cos(5 * kPi * t) * (1 - t);
}
float Bounce(float t) {
  // This is 2.75 squared, so the first fall reaches exactly 1 at t = 1 / 2.75, where the next arc
  // begins.
  constexpr float k = 7.5625f;
  if (t < 1 / 2.75f) return k * t * t;
  if (t < 2 / 2.75f) return t -= 1.5f / 2.75f, k * t * t + 0.75f;
  if (t < 2.5f / 2.75f) return t -= 2.25f / 2.75f, k * t * t + 0.9375f;
  return t -= 2.625f / 2.75f, k * t * t + 0.984375f;
}
float Wobble(float t) {
  struct Turn {
    float time, value;
  };
  constexpr Turn kTurns[] = {{0, 0},          {0.08f, 1},      {0.32f, -0.75f}, {0.56f, 0.5f},
                             {0.75f, -0.25f}, {0.91f, 0.136f}, {1, 0}};
  if (t <= 0 || t >= 1) return 0;
  // For t between 0 and 1 the search passes the entry at 0 and stops no later than the one at 1.
  const Turn* next = kTurns;
  while (next->time <= t) ++next;
  const Turn& last = next[-1];
  return last.value + (next->value - last.value) * InOut((t - last.time) / (next->time - last.time));
}

}  // namespace engine::ease
