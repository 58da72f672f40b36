#pragma once
// Where the parts of an island's machine belong, seen from the machine.

#include "engine/math/vec.h"

namespace world {

constexpr float kLeverX = -2.75f;  // metres
constexpr int AxlesOf(int variant) { return 3 + variant; }

inline engine::Vec3 MachineAxle(int variant, int i) {
  return {(float(AxlesOf(variant) - 1) / 2 - float(i)) * 1.1f + 0.35f, 1.5f + (i & 1 ? 0.62f : 0), 0.5f};
}

}  // namespace world
