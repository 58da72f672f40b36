#pragma once
// 4x4 matrices, column by column, for left-handed axes (z forward) and a depth from -1 to 1.

#include "engine/math/vec.h"

namespace engine {

struct Matrix {
  float m[16] = {1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1};

  float& At(int row, int column) { return m[column * 4 + row]; }
  float At(int row, int column) const { return m[column * 4 + row]; }
  Vec4 Row(int row) const { return {m[row], m[row + 4], m[row + 8], m[row + 12]}; }
  Vec3 Column(int column) const { return {m[column * 4], m[column * 4 + 1], m[column * 4 + 2]}; }
  Vec3 Translation() const { return Column(3); }

  // The right-hand matrix acts first.
  Matrix operator*(const Matrix& o) const {
    Matrix result;
    for (int c = 0; c < 4; ++c) {
      for (int r = 0; r < 4; ++r) {
        float sum = 0;
        for (int k = 0; k < 4; ++k) sum += m[k * 4 + r] * o.m[c * 4 + k];
        result.m[c * 4 + r] = sum;
      }
    }
    return result;
  }
  Vec4 operator*(Vec4 v) const {
    return {m[0] * v.x + m[4] * v.y + m[8] * v.z + m[12] * v.w,
            m[1] * v.x + m[5] * v.y + m[9] * v.z + m[13] * v.w,
            m[2] * v.x + m[6] * v.y + m[10] * v.z + m[14] * v.w,
            m[3] * v.x + m[7] * v.y + m[11] * v.z + m[15] * v.w};
  }
  Vec3 Point(Vec3 p) const {
    return {m[0] * p.x + m[4] * p.y + m[8] * p.z + m[12], m[1] * p.x + m[5] * p.y + m[9] * p.z + m[13],
            m[2] * p.x + m[6] * p.y + m[10] * p.z + m[14]};
  }
  Vec3 Direction(Vec3 v) const {
    return {m[0] * v.x + m[4] * v.y + m[8] * v.z, m[1] * v.x + m[5] * v.y + m[9] * v.z,
            m[2] * v.x + m[6] * v.y + m[10] * v.z};
  }
  Matrix Inverse() const;

  static Matrix FromAxes(Vec3 x, Vec3 y, Vec3 z, Vec3 origin = {}) {
    return {{x.x, x.y, x.z, 0, y.x, y.y, y.z, 0, z.x, z.y, z.z, 0, origin.x, origin.y, origin.z, 1}};
  }
  static Matrix FromPose(Vec3 position, const Quat& rotation = {}, Vec3 scale = {1, 1, 1}) {
    return FromAxes(rotation.Right() * scale.x, rotation.Up() * scale.y, rotation.Forward() * scale.z,
                    position);
  }
  // From the world into the eyes of somebody who stands there.
  static Matrix View(Vec3 position, const Quat& rotation);
  static Matrix Perspective(float verticalDegrees, float aspect, float near, float far);
  static Matrix Orthographic(float halfWidth, float halfHeight, float near, float far);
};

}  // namespace engine
