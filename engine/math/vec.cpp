#include "engine/math/vec.h"

namespace engine {

Vec3 Quat::Euler() const {
  float sinPitch = 2.0f * (w * x - y * z);
  if (std::fabs(sinPitch) > 0.99999f) {
    return {std::copysign(90.0f, sinPitch), Repeat(2.0f * std::atan2(y, w) * kRadToDeg, 360.0f), 0.0f};
  }
  float pitch = std::asin(sinPitch);
  float yaw = std::atan2(2.0f * (w * y + x * z), 1.0f - 2.0f * (x * x + y * y));
  float roll = std::atan2(2.0f * (w * z + x * y), 1.0f - 2.0f * (x * x + z * z));
  return {Repeat(pitch * kRadToDeg, 360.0f), Repeat(yaw * kRadToDeg, 360.0f),
          Repeat(roll * kRadToDeg, 360.0f)};
}

Quat Quat::LookRotation(Vec3 forward, Vec3 up) {
  Vec3 f = forward.Normalized();
  if (f == Vec3()) return {};
  Vec3 r = Vec3::Cross(up, f).Normalized();
  if (r == Vec3())
    r = Vec3::Cross(std::fabs(f.y) > 0.9f ? Vec3::Forward() * -std::copysign(1.0f, f.y) : Vec3::Up(), f)
            .Normalized();
  Vec3 u = Vec3::Cross(f, r);
  // From the matrix whose columns are r, u and f.
  float trace = r.x + u.y + f.z;
  if (trace > 0) {
    float s = std::sqrt(trace + 1.0f) * 2.0f;
    return Quat((u.z - f.y) / s, (f.x - r.z) / s, (r.y - u.x) / s, 0.25f * s).Normalized();
  }
  if (r.x > u.y && r.x > f.z) {
    float s = std::sqrt(1.0f + r.x - u.y - f.z) * 2.0f;
    return Quat(0.25f * s, (u.x + r.y) / s, (f.x + r.z) / s, (u.z - f.y) / s).Normalized();
  }
  if (u.y > f.z) {
    float s = std::sqrt(1.0f + u.y - r.x - f.z) * 2.0f;
    return Quat((u.x + r.y) / s, 0.25f * s, (f.y + u.z) / s, (f.x - r.z) / s).Normalized();
  }
  float s = std::sqrt(1.0f + f.z - r.x - u.y) * 2.0f;
  return Quat((f.x + r.z) / s, (f.y + u.z) / s, 0.25f * s, (r.y - u.x) / s).Normalized();
}

Quat Quat::FromToRotation(Vec3 from, Vec3 to) {
  Vec3 a = from.Normalized(), b = to.Normalized();
  float dot = Vec3::Dot(a, b);
  if (dot > 0.999999f) return {};
  if (dot < -0.999999f) {
    Vec3 axis = Vec3::Cross(Vec3::Right(), a);
    if (axis.SqrLength() < 1e-6f) axis = Vec3::Cross(Vec3::Up(), a);
    return AngleAxis(180.0f, axis);
  }
  Vec3 axis = Vec3::Cross(a, b);
  return Quat(axis.x, axis.y, axis.z, 1.0f + dot).Normalized();
}

Quat Quat::Slerp(const Quat& a, const Quat& b, float t) {
  t = Clamp01(t);
  float dot = Dot(a, b);
  float sign = dot < 0 ? -1.0f : 1.0f;
  dot = std::fabs(dot);
  float wa = 1.0f - t, wb = t;
  if (dot < 0.9995f) {
    float angle = std::acos(dot), scale = 1.0f / std::sin(angle);
    wa = std::sin((1.0f - t) * angle) * scale;
    wb = std::sin(t * angle) * scale;
  }
  wb *= sign;
  return Quat(a.x * wa + b.x * wb, a.y * wa + b.y * wb, a.z * wa + b.z * wb, a.w * wa + b.w * wb)
      .Normalized();
}

}  // namespace engine
