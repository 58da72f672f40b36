/*
 * Arithmetic for places on a circle, where angles a full turn apart are the same place.
 */
#include "game/adventures/pet_eggs/guards/ring_angles.h"

#include <algorithm>
#include <cmath>

#include "engine/math/vec.h"

namespace adventures {

namespace {
constexpr float kTurn = 2 * engine::kPi;
}

float WrapAngle(float radians) {
  // fmod keeps the sign: -450° leaves -90°, and the added turn makes it 270°.
  float wrapped = std::fmod(radians, kTurn);
  return wrapped < 0 ? wrapped + kTurn : wrapped;
}

float AngleBetween(float from, float to) {
  float way = WrapAngle(to - from);
  return way > engine::kPi ? way - kTurn : way;
}

std::vector<float> EvenAngles(const std::vector<float>& present) {
  float step = kTurn / float(present.size()), sine = 0, cosine = 0;
  for (size_t i = 0; i < present.size(); ++i) {
    // Each angle less its slot's offset votes for the common turn; summing sines and cosines
    // averages the votes across the seam at 0. 10° and 200° vote 10° and 20°, which gives 15° and
    // 195°.
    sine += std::sin(present[i] - step * float(i));
    cosine += std::cos(present[i] - step * float(i));
  }
  std::vector<float> even;
  for (size_t i = 0; i < present.size(); ++i) even.push_back(std::atan2(sine, cosine) + step * float(i));
  return even;
}

float WidestGap(std::vector<float> taken, float fallback) {
  if (taken.empty()) return fallback;
  for (float& angle : taken) angle = WrapAngle(angle);
  std::ranges::sort(taken);
  float widest = 0, middle = fallback;
  for (size_t i = 0; i < taken.size(); ++i) {
    // The last gap crosses the seam to the first angle. A lone 300° gives 480°, the opposite
    // point, so the result may exceed a turn.
    float next = i + 1 < taken.size() ? taken[i + 1] : taken.front() + kTurn;
    if (next - taken[i] > widest) widest = next - taken[i], middle = taken[i] + widest / 2;
  }
  return middle;
}

}  // namespace adventures
