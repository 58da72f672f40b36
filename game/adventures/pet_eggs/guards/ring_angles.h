#pragma once
// Places on a circle, in radians.

#include <vector>

namespace adventures {

float WrapAngle(float radians);            // into [0, 2π)
float AngleBetween(float from, float to);  // the shortest way, signed
// As many as there are, evenly spaced in their order and turned to fit them best.
std::vector<float> EvenAngles(const std::vector<float>& present);
// The middle of the widest gap; `fallback` when there is none.
float WidestGap(std::vector<float> taken, float fallback);

}  // namespace adventures
