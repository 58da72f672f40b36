#include "game/weapons/model/workbench.h"

#include <utility>

namespace weapons::model {

void Workbench::Plank(const Outline& side, float width, float x) {
  for (float half : {1.0f, -1.0f}) {
    auto place = At({x, 0, 0}, Quat::LookRotation(Vec3::Up(), Vec3::Right()), {1, half, 1});
    Extrude(side, 0, width / 2, std::min(0.7f, width / 4));
  }
}

void Workbench::Barrel(const std::vector<Vec2>& profile, float y, int segments, float x) {
  auto place = At({x, y, 0}, Quat::FromEuler(90, 0, 0));
  Turned(profile, segments);
}

void Workbench::Pipe(float from, float to, float radius, float y, float x) {
  float bore = radius * 0.62f;
  Barrel({{0, from}, {radius, from}, {radius, to}, {bore, to}}, y, 10, x);
  Paint(kDark);
  Barrel({{bore, to}, {0, to - bore}}, y, 10, x);
}

void Workbench::Ring(Vec3 center, const Quat& turn, float radius, float thickness, int segments) {
  auto place = At(center, turn);
  float half = thickness / 2;
  Turned({{radius, -half}, {radius + half, 0}, {radius, half}, {radius - half, 0}, {radius, -half}}, segments,
         true);
}

void Workbench::PistolGrip(uint32_t color) {
  Paint(color);
  Plank({{-2, 6}, {3.6f, 6}, {2, -6}, {2.6f, -7.6f}, {-4.6f, -7.6f}, {-4.2f, -5}}, 4.2f);
  Paint(kSlate);
  Tube({{0, 0.6f, 3}, {0, 0.2f, 7.5f}, {0, 2, 9.4f}, {0, 5.5f, 9.6f}}, {0.55f}, 4, false);
  Paint(kBright);
  Tube({{0, 5.5f, 5.6f}, {0, 3.4f, 5.6f}, {0, 2.2f, 6.6f}}, {0.6f}, 4);
}

void Workbench::Sights(float height, float rearZ, float rearBase, float frontZ, float frontBase) {
  auto post = [&](float x, float z, float base, float width) {
    Box({x, (base + height) / 2, z}, {width, height - base, 1.1f}, 0.12f);
  };
  Paint(kDark);
  post(-1.15f, rearZ, rearBase, 0.9f);
  post(1.15f, rearZ, rearBase, 0.9f);
  Paint(0xFFE27A, Surface::Lamp, 3);
  post(0, frontZ, frontBase, 0.7f);
  SetSight({0, height, rearZ});
}

void Workbench::BeginPart(std::string name, Vec3 pivot) {
  engine::Mesh mesh = Take();
  for (engine::Vertex& vertex : mesh.vertices) vertex.position *= kMetre;
  _whole.Append(mesh);
  for (engine::Vertex& vertex : mesh.vertices) vertex.position -= _pivot;
  if (!mesh.indices.empty() && !_isThrown)
    _model.parts.push_back({_part, engine::Model::Make(mesh, {.simplify = false}), _pivot});
  _part = std::move(name);
  _pivot = pivot * kMetre;
}

WeaponModel Workbench::Finish() {
  constexpr float kSeenUpTo = 120;  // m
  BeginPart({});
  if (!_whole.indices.empty())
    _model.whole = engine::Model::Make(_whole, {.distance = kSeenUpTo, .simplify = false});
  return std::move(_model);
}

}  // namespace weapons::model
