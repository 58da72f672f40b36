#pragma once
// Vectors, rotations and boxes. Metres, y up, z forward, x right (left-handed); angles in degrees unless a
// name says radians. A turn from +z towards +x is positive; a positive pitch looks down.

#include <algorithm>
#include <cmath>

namespace engine {

constexpr float kPi = 3.14159265358979f;
constexpr float kDegToRad = kPi / 180.0f;
constexpr float kRadToDeg = 180.0f / kPi;

template <class T>
constexpr T Clamp(T value, T low, T high) {
  return value < low ? low : value > high ? high : value;
}
constexpr float Clamp01(float value) { return Clamp(value, 0.0f, 1.0f); }
constexpr float Lerp(float a, float b, float t) { return a + (b - a) * Clamp01(t); }
constexpr float LerpUnclamped(float a, float b, float t) { return a + (b - a) * t; }
constexpr float InverseLerp(float a, float b, float value) {
  return a == b ? 0.0f : Clamp01((value - a) / (b - a));
}
// The remainder that is never negative.
inline float Repeat(float value, float length) {
  return Clamp(value - std::floor(value / length) * length, 0.0f, length);
}
inline float DeltaAngle(float from, float to) {
  float delta = Repeat(to - from, 360.0f);
  return delta > 180.0f ? delta - 360.0f : delta;
}
inline float LerpAngle(float a, float b, float t) { return a + DeltaAngle(a, b) * Clamp01(t); }
inline float MoveTowards(float from, float to, float most) {
  return std::fabs(to - from) <= most ? to : from + std::copysign(most, to - from);
}

struct Vec2 {
  float x = 0, y = 0;
  constexpr Vec2() = default;
  constexpr Vec2(float x, float y) : x(x), y(y) {}
  constexpr Vec2 operator+(Vec2 o) const { return {x + o.x, y + o.y}; }
  constexpr Vec2 operator-(Vec2 o) const { return {x - o.x, y - o.y}; }
  constexpr Vec2 operator*(Vec2 o) const { return {x * o.x, y * o.y}; }
  constexpr Vec2 operator*(float s) const { return {x * s, y * s}; }
  constexpr Vec2 operator/(float s) const { return {x / s, y / s}; }
  constexpr Vec2 operator-() const { return {-x, -y}; }
  constexpr Vec2& operator+=(Vec2 o) { return *this = *this + o; }
  constexpr Vec2& operator-=(Vec2 o) { return *this = *this - o; }
  constexpr Vec2& operator*=(float s) { return *this = *this * s; }
  constexpr bool operator==(const Vec2&) const = default;
  constexpr float SqrLength() const { return x * x + y * y; }
  float Length() const { return std::sqrt(SqrLength()); }
  Vec2 Normalized() const {
    float length = Length();
    return length > 1e-5f ? *this / length : Vec2();
  }
  static constexpr float Dot(Vec2 a, Vec2 b) { return a.x * b.x + a.y * b.y; }
  static float Distance(Vec2 a, Vec2 b) { return (a - b).Length(); }
  static constexpr Vec2 Lerp(Vec2 a, Vec2 b, float t) { return a + (b - a) * Clamp01(t); }
};

struct Vec3 {
  float x = 0, y = 0, z = 0;
  constexpr Vec3() = default;
  constexpr Vec3(float x, float y, float z) : x(x), y(y), z(z) {}
  constexpr Vec3 operator+(Vec3 o) const { return {x + o.x, y + o.y, z + o.z}; }
  constexpr Vec3 operator-(Vec3 o) const { return {x - o.x, y - o.y, z - o.z}; }
  constexpr Vec3 operator*(Vec3 o) const { return {x * o.x, y * o.y, z * o.z}; }
  constexpr Vec3 operator*(float s) const { return {x * s, y * s, z * s}; }
  constexpr Vec3 operator/(float s) const { return {x / s, y / s, z / s}; }
  constexpr Vec3 operator-() const { return {-x, -y, -z}; }
  constexpr Vec3& operator+=(Vec3 o) { return *this = *this + o; }
  constexpr Vec3& operator-=(Vec3 o) { return *this = *this - o; }
  constexpr Vec3& operator*=(float s) { return *this = *this * s; }
  constexpr bool operator==(const Vec3&) const = default;
  constexpr float SqrLength() const { return x * x + y * y + z * z; }
  float Length() const { return std::sqrt(SqrLength()); }
  // Zero for a vector too short to have a direction.
  Vec3 Normalized() const {
    float length = Length();
    return length > 1e-5f ? *this / length : Vec3();
  }
  bool IsFinite() const { return std::isfinite(x) && std::isfinite(y) && std::isfinite(z); }
  constexpr Vec3 Flat() const { return {x, 0, z}; }
  static constexpr Vec3 Zero() { return {}; }
  static constexpr Vec3 One() { return {1, 1, 1}; }
  static constexpr Vec3 Up() { return {0, 1, 0}; }
  static constexpr Vec3 Right() { return {1, 0, 0}; }
  static constexpr Vec3 Forward() { return {0, 0, 1}; }
  static constexpr float Dot(Vec3 a, Vec3 b) { return a.x * b.x + a.y * b.y + a.z * b.z; }
  static constexpr Vec3 Cross(Vec3 a, Vec3 b) {
    return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
  }
  static float Distance(Vec3 a, Vec3 b) { return (a - b).Length(); }
  static constexpr Vec3 Lerp(Vec3 a, Vec3 b, float t) { return a + (b - a) * Clamp01(t); }
  static float Angle(Vec3 a, Vec3 b) {
    float scale = std::sqrt(a.SqrLength() * b.SqrLength());
    return scale < 1e-15f ? 0.0f : std::acos(Clamp(Dot(a, b) / scale, -1.0f, 1.0f)) * kRadToDeg;
  }
  static constexpr Vec3 Project(Vec3 v, Vec3 onto) {
    float square = onto.SqrLength();
    return square < 1e-15f ? Vec3() : onto * (Dot(v, onto) / square);
  }
  static constexpr Vec3 ProjectOnPlane(Vec3 v, Vec3 normal) { return v - Project(v, normal); }
  static Vec3 ClampLength(Vec3 v, float most) {
    return v.SqrLength() > most * most ? v.Normalized() * most : v;
  }
  static Vec3 MoveTowards(Vec3 from, Vec3 to, float most) {
    Vec3 way = to - from;
    float length = way.Length();
    return length <= most || length == 0 ? to : from + way * (most / length);
  }
};
constexpr Vec3 operator*(float s, Vec3 v) { return v * s; }

struct Vec4 {
  float x = 0, y = 0, z = 0, w = 0;
  constexpr bool operator==(const Vec4&) const = default;
};

// A rotation. The default one changes nothing.
struct Quat {
  float x = 0, y = 0, z = 0, w = 1;
  constexpr Quat() = default;
  constexpr Quat(float x, float y, float z, float w) : x(x), y(y), z(z), w(w) {}
  constexpr bool operator==(const Quat&) const = default;
  // The right-hand rotation acts first.
  constexpr Quat operator*(const Quat& o) const {
    return {w * o.x + x * o.w + y * o.z - z * o.y, w * o.y + y * o.w + z * o.x - x * o.z,
            w * o.z + z * o.w + x * o.y - y * o.x, w * o.w - x * o.x - y * o.y - z * o.z};
  }
  constexpr Vec3 operator*(Vec3 v) const {
    Vec3 axis(x, y, z);
    Vec3 t = Vec3::Cross(axis, v) * 2.0f;
    return v + t * w + Vec3::Cross(axis, t);
  }
  constexpr Quat Inverse() const { return {-x, -y, -z, w}; }
  Quat Normalized() const {
    float length = std::sqrt(x * x + y * y + z * z + w * w);
    return length < 1e-6f ? Quat() : Quat(x / length, y / length, z / length, w / length);
  }
  Vec3 Forward() const { return *this * Vec3::Forward(); }
  Vec3 Up() const { return *this * Vec3::Up(); }
  Vec3 Right() const { return *this * Vec3::Right(); }
  // Degrees about x, y and z; they turn about z first, then x, then y.
  Vec3 Euler() const;

  static Quat AngleAxis(float degrees, Vec3 axis) {
    Vec3 unit = axis.Normalized() * std::sin(degrees * kDegToRad * 0.5f);
    return {unit.x, unit.y, unit.z, std::cos(degrees * kDegToRad * 0.5f)};
  }
  static Quat FromEuler(float x, float y, float z) {
    return AngleAxis(y, Vec3::Up()) * AngleAxis(x, Vec3::Right()) * AngleAxis(z, Vec3::Forward());
  }
  static Quat FromEuler(Vec3 degrees) { return FromEuler(degrees.x, degrees.y, degrees.z); }
  static Quat Yaw(float degrees) { return AngleAxis(degrees, Vec3::Up()); }
  // Looks along `forward` with the top towards `up`.
  static Quat LookRotation(Vec3 forward, Vec3 up = Vec3::Up());
  static Quat FromToRotation(Vec3 from, Vec3 to);
  static constexpr float Dot(const Quat& a, const Quat& b) {
    return a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w;
  }
  static float Angle(const Quat& a, const Quat& b) {
    float dot = std::min(std::fabs(Dot(a, b)), 1.0f);
    return dot > 1.0f - 1e-6f ? 0.0f : std::acos(dot) * 2.0f * kRadToDeg;
  }
  static Quat Slerp(const Quat& a, const Quat& b, float t);
  static Quat RotateTowards(const Quat& from, const Quat& to, float mostDegrees) {
    float angle = Angle(from, to);
    return angle == 0 ? to : Slerp(from, to, std::min(1.0f, mostDegrees / angle));
  }
};

// Red, green, blue and alpha from 0 to 1, as a screen shows them (sRGB).
struct Color {
  float r = 1, g = 1, b = 1, a = 1;
  constexpr Color() = default;
  constexpr Color(float r, float g, float b, float a = 1) : r(r), g(g), b(b), a(a) {}
  constexpr bool operator==(const Color&) const = default;
  constexpr Color operator*(float s) const { return {r * s, g * s, b * s, a}; }
  constexpr Color WithAlpha(float alpha) const { return {r, g, b, alpha}; }
  // 0xRRGGBB.
  static constexpr Color Hex(unsigned rgb, float alpha = 1) {
    return {float((rgb >> 16) & 255) / 255.0f, float((rgb >> 8) & 255) / 255.0f, float(rgb & 255) / 255.0f,
            alpha};
  }
  static constexpr Color Lerp(Color a, Color b, float t) {
    t = Clamp01(t);
    return {a.r + (b.r - a.r) * t, a.g + (b.g - a.g) * t, a.b + (b.b - a.b) * t, a.a + (b.a - a.a) * t};
  }
};

// An upright rectangle; y grows upwards.
struct Rect {
  float x = 0, y = 0, width = 0, height = 0;
  constexpr bool operator==(const Rect&) const = default;
  constexpr float Right() const { return x + width; }
  constexpr float Top() const { return y + height; }
  constexpr Vec2 Center() const { return {x + width * 0.5f, y + height * 0.5f}; }
  constexpr bool Contains(Vec2 p) const { return p.x >= x && p.x < Right() && p.y >= y && p.y < Top(); }
};

// A box along the axes. The default one is empty: it holds nothing until something is added.
struct Bounds {
  Vec3 min{1e30f, 1e30f, 1e30f}, max{-1e30f, -1e30f, -1e30f};
  static constexpr Bounds FromCenter(Vec3 center, Vec3 size) {
    return {center - size * 0.5f, center + size * 0.5f};
  }
  constexpr bool IsEmpty() const { return min.x > max.x; }
  constexpr Vec3 Center() const { return (min + max) * 0.5f; }
  constexpr Vec3 Size() const { return IsEmpty() ? Vec3() : max - min; }
  constexpr Vec3 Extents() const { return Size() * 0.5f; }
  constexpr void Add(Vec3 p) {
    min = {std::min(min.x, p.x), std::min(min.y, p.y), std::min(min.z, p.z)};
    max = {std::max(max.x, p.x), std::max(max.y, p.y), std::max(max.z, p.z)};
  }
  constexpr void Add(const Bounds& o) {
    if (!o.IsEmpty()) Add(o.min), Add(o.max);
  }
  constexpr bool Contains(Vec3 p) const {
    return p.x >= min.x && p.x <= max.x && p.y >= min.y && p.y <= max.y && p.z >= min.z && p.z <= max.z;
  }
  constexpr bool Intersects(const Bounds& o) const {
    return min.x <= o.max.x && max.x >= o.min.x && min.y <= o.max.y && max.y >= o.min.y && min.z <= o.max.z &&
           max.z >= o.min.z;
  }
  constexpr Vec3 ClosestPoint(Vec3 p) const {
    return {Clamp(p.x, min.x, max.x), Clamp(p.y, min.y, max.y), Clamp(p.z, min.z, max.z)};
  }
};

struct Ray {
  Vec3 origin, direction{0, 0, 1};
  constexpr Vec3 At(float distance) const { return origin + direction * distance; }
};

// A place and a direction in the world.
struct Pose {
  Vec3 position;
  Quat rotation;
};

}  // namespace engine
