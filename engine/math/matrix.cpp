#include "engine/math/matrix.h"

namespace engine {

Matrix Matrix::Inverse() const {
  const float* a = m;
  float s0 = a[0] * a[5] - a[4] * a[1], s1 = a[0] * a[9] - a[8] * a[1], s2 = a[0] * a[13] - a[12] * a[1];
  float s3 = a[4] * a[9] - a[8] * a[5], s4 = a[4] * a[13] - a[12] * a[5], s5 = a[8] * a[13] - a[12] * a[9];
  float c0 = a[2] * a[7] - a[6] * a[3], c1 = a[2] * a[11] - a[10] * a[3], c2 = a[2] * a[15] - a[14] * a[3];
  float c3 = a[6] * a[11] - a[10] * a[7], c4 = a[6] * a[15] - a[14] * a[7],
        c5 = a[10] * a[15] - a[14] * a[11];
  float determinant = s0 * c5 - s1 * c4 + s2 * c3 + s3 * c2 - s4 * c1 + s5 * c0;
  float k = determinant == 0 ? 0 : 1 / determinant;
  Matrix r;
  r.At(0, 0) = (a[5] * c5 - a[9] * c4 + a[13] * c3) * k;
  r.At(0, 1) = (-a[4] * c5 + a[8] * c4 - a[12] * c3) * k;
  r.At(0, 2) = (a[7] * s5 - a[11] * s4 + a[15] * s3) * k;
  r.At(0, 3) = (-a[6] * s5 + a[10] * s4 - a[14] * s3) * k;
  r.At(1, 0) = (-a[1] * c5 + a[9] * c2 - a[13] * c1) * k;
  r.At(1, 1) = (a[0] * c5 - a[8] * c2 + a[12] * c1) * k;
  r.At(1, 2) = (-a[3] * s5 + a[11] * s2 - a[15] * s1) * k;
  r.At(1, 3) = (a[2] * s5 - a[10] * s2 + a[14] * s1) * k;
  r.At(2, 0) = (a[1] * c4 - a[5] * c2 + a[13] * c0) * k;
  r.At(2, 1) = (-a[0] * c4 + a[4] * c2 - a[12] * c0) * k;
  r.At(2, 2) = (a[3] * s4 - a[7] * s2 + a[15] * s0) * k;
  r.At(2, 3) = (-a[2] * s4 + a[6] * s2 - a[14] * s0) * k;
  r.At(3, 0) = (-a[1] * c3 + a[5] * c1 - a[9] * c0) * k;
  r.At(3, 1) = (a[0] * c3 - a[4] * c1 + a[8] * c0) * k;
  r.At(3, 2) = (-a[3] * s3 + a[7] * s1 - a[11] * s0) * k;
  r.At(3, 3) = (a[2] * s3 - a[6] * s1 + a[10] * s0) * k;
  return r;
}

Matrix Matrix::View(Vec3 position, const Quat& rotation) {
  Vec3 x = rotation.Right(), y = rotation.Up(), z = rotation.Forward();
  return {{x.x, y.x, z.x, 0, x.y, y.y, z.y, 0, x.z, y.z, z.z, 0, -Vec3::Dot(x, position),
           -Vec3::Dot(y, position), -Vec3::Dot(z, position), 1}};
}

Matrix Matrix::Perspective(float verticalDegrees, float aspect, float near, float far) {
  float scale = 1 / std::tan(verticalDegrees * kDegToRad * 0.5f);
  Matrix r;
  r.At(0, 0) = scale / aspect;
  r.At(1, 1) = scale;
  r.At(2, 2) = (far + near) / (far - near);
  r.At(2, 3) = -2 * far * near / (far - near);
  r.At(3, 2) = 1;
  r.At(3, 3) = 0;
  return r;
}

Matrix Matrix::Orthographic(float halfWidth, float halfHeight, float near, float far) {
  Matrix r;
  r.At(0, 0) = 1 / halfWidth;
  r.At(1, 1) = 1 / halfHeight;
  r.At(2, 2) = 2 / (far - near);
  r.At(2, 3) = -(far + near) / (far - near);
  return r;
}

}  // namespace engine
