#pragma once
// A transform of the plane: x' = a x + c y + tx, y' = b x + d y + ty.

#include "engine/math/vec.h"

namespace engine {

struct Flat {
  float a = 1, b = 0, c = 0, d = 1, tx = 0, ty = 0;
  constexpr Vec2 operator*(Vec2 p) const { return {a * p.x + c * p.y + tx, b * p.x + d * p.y + ty}; }
  // The right-hand one acts first.
  constexpr Flat operator*(const Flat& o) const {
    return {a * o.a + c * o.b, b * o.a + d * o.b,        a * o.c + c * o.d,
            b * o.c + d * o.d, a * o.tx + c * o.ty + tx, b * o.tx + d * o.ty + ty};
  }
  constexpr Flat Inverse() const {
    float det = a * d - b * c;
    if (det == 0) return {0, 0, 0, 0, 0, 0};
    float i = 1 / det;
    return {d * i, -b * i, -c * i, a * i, (c * ty - d * tx) * i, (b * tx - a * ty) * i};
  }
  constexpr bool IsUpright() const { return b == 0 && c == 0 && a > 0 && d > 0; }
};

}  // namespace engine
