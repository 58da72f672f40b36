#include "engine/render/painters/clearing.h"

#include <algorithm>

#include "engine/render/painters/scene_view.h"

namespace engine {
namespace {

constexpr float kClear = 0.22f;     // opacity of what hides the subject
constexpr float kFadeTime = 0.2f;   // s
constexpr float kLargestThing = 8;  // m around its middle; a palm has 5

// Does the way from `eye`, as far as `sight` reaches, go through the triangle?
bool Crosses(Vec3 eye, Vec3 sight, Vec3 a, Vec3 b, Vec3 c) {
  const Vec3 ab = b - a, ac = c - a, across = Vec3::Cross(sight, ac);
  const float size = Vec3::Dot(ab, across);
  if (std::fabs(size) < 1e-8f) return false;
  const Vec3 from = eye - a, turned = Vec3::Cross(from, ab);
  const float u = Vec3::Dot(from, across) / size, v = Vec3::Dot(sight, turned) / size,
              t = Vec3::Dot(ac, turned) / size;
  return u >= 0 && v >= 0 && u + v <= 1 && t >= 0 && t <= 1;
}

}  // namespace

void Clearing::Begin(Vec3 eye, Vec3 subject, float radius, float seconds) {
  std::erase_if(_thinned, [](const Thinned& one) { return !one.isAsked; });
  for (Thinned& one : _thinned) one.isAsked = false;
  _sights.clear();
  if (radius <= 0) return;
  _eye = eye;
  _step = seconds / kFadeTime;
  // Close enough together that no trunk slips between two; over the subject he sees where it goes.
  constexpr float kAcross[] = {0, -1, -0.67f, -0.33f, 0.33f, 0.67f, 1}, kUp[] = {0, -0.5f, 0.7f, 1.6f};
  const Vec3 middle = subject - eye, side = Vec3::Cross(Vec3::Up(), middle).Normalized() * radius;
  // What touches the subject does not stand before it.
  const float length = middle.Length(), share = std::max(length - radius, 0.0f) / std::max(length, 1e-3f);
  for (float up : kUp) {
    for (float across : kAcross) {
      _sights.push_back((middle + side * across + Vec3::Up() * (up * radius)) * share);
    }
  }
}

bool Clearing::Hides(const Model& model, const Instance& instance, const Sphere& sphere) const {
  if (sphere.radius > kLargestThing) return false;
  const Vec3 way = _sights.front();
  const float along = Clamp01(Vec3::Dot(sphere.center - _eye, way) / std::max(way.SqrLength(), 1e-6f));
  const float reach = sphere.radius + (_sights.back() - way).Length();
  if ((_eye + way * along - sphere.center).SqrLength() > reach * reach) return false;
  // The second level has few triangles, and still the right outline.
  const auto& levels = model.Levels();
  const Model::Level* shape = levels[std::min<size_t>(1, levels.size() - 1)].get();
  auto corner = [&](size_t index) {
    const Vec3 p = shape->vertices[shape->indices[index]].position;
    auto place = [&](const Vec4& row) { return Vec3::Dot({row.x, row.y, row.z}, p) + row.w; };
    return Vec3(place(instance.rows[0]), place(instance.rows[1]), place(instance.rows[2]));
  };
  for (size_t i = 0; i + 2 < shape->indices.size(); i += 3) {
    const Vec3 a = corner(i), b = corner(i + 1), c = corner(i + 2);
    for (Vec3 sight : _sights) {
      if (Crosses(_eye, sight, a, b, c)) return true;
    }
  }
  return false;
}

float Clearing::OpacityOf(const void* thing, const Model& model, const Instance& instance,
                          const Sphere& sphere) {
  if (_sights.empty()) return 1;
  const bool hides = Hides(model, instance, sphere);
  auto known = std::ranges::find(_thinned, thing, &Thinned::thing);
  if (known == _thinned.end()) {
    if (!hides) return 1;
    known = _thinned.insert(known, {thing, 1, true});
  }
  // From within a crown even its faintest leaves would lie over the whole picture.
  const bool isAround = Vec3::Distance(_eye, sphere.center) < sphere.radius;
  const float goal = !hides ? 1 : isAround ? 0 : kClear;
  known->opacity = MoveTowards(known->opacity, goal, _step);
  known->isAsked = hides || known->opacity < 1;
  return known->opacity;
}

}  // namespace engine
