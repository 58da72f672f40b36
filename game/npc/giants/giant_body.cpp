#include "game/npc/giants/giant_body.h"

#include <algorithm>
#include <cmath>

#include "engine/base/errors.h"
#include "engine/math/measures.h"
#include "engine/render/effects.h"
#include "engine/render/mesh_renderer.h"
#include "engine/scene/node.h"

namespace npc {

using engine::Node;

void GiantPosture::Mix(const GiantPosture& other, float share) {
  if (share <= 0) return;
  for (size_t i = 0; i < parts.size(); ++i) {
    const Part& to = other.parts[i];
    parts[i] = {Quat::Slerp(parts[i].turn, to.turn, share), Vec3::Lerp(parts[i].shift, to.shift, share),
                Vec3::Lerp(parts[i].size, to.size, share)};
  }
  for (Reach reach : other.reaches) {
    reach.share *= share;
    reaches.push_back(reach);
  }
}

int GiantBody::IndexOf(const std::string& part) const {
  for (size_t i = 0; i < _shape.parts.size(); ++i) {
    if (_shape.parts[i].name == part) return int(i);
  }
  throw engine::InvalidOperation("The giant has no part \"" + part + "\".");
}

bool GiantBody::HasPart(const std::string& part) const {
  return std::ranges::any_of(_shape.parts, [&](const GiantPart& known) { return known.name == part; });
}

Node& GiantBody::Get(const std::string& part) const { return *_nodes.at(size_t(IndexOf(part))); }

void GiantBody::Build() {
  if (!_nodes.empty()) return;
  for (const GiantPart& part : _shape.parts) {
    Node& node = Node::Create(part.name, part.parent.empty() ? &GetNode() : &Get(part.parent));
    node.SetLocalPosition(part.joint);
    if (part.model) node.AddComponent<engine::MeshRenderer>(part.model);
    _nodes.push_back(&node);
  }
  for (const GiantShape::Glow& glow : _shape.glows) {
    Node& node = Node::Create("Glow", &Get(glow.part));
    node.SetLocalPosition(glow.at);
    node.AddComponent<engine::GlowSprite>(engine::Color::Hex(glow.color).WithAlpha(glow.strength),
                                          glow.radius);
  }
  if (_shape.pool) {
    const float wide = _shape.height * 2.2f;
    Node::Create("Pool", &GetNode())
        .AddComponent<engine::GroundLight>(engine::Color::Hex(_shape.pool).WithAlpha(0.8f), wide, wide);
  }
  _stride = MeasureStride();
  Take("Stand");
}

float GiantBody::MeasureStride() {
  constexpr float kLeast = 0.2f, kFoot = 0.25f;  // of its height
  auto feet = [&](const char* pose) {
    Take(pose);
    std::vector<Vec3> ends;
    for (size_t i = 0; i < _nodes.size(); ++i) {
      const GiantPart::Touch& touch = _shape.parts[i].touch;
      ends.push_back(GetNode().ToLocal(_nodes[i]->ToWorld(touch.radius > 0 ? touch.to : Vec3(0, 1e3f, 0))));
    }
    return ends;
  };
  const std::vector<Vec3> stand = feet("Stand"), step = feet("Step");
  float before = 0, behind = 0;
  for (size_t i = 0; i < stand.size(); ++i) {
    if (stand[i].y > kFoot * _shape.height) continue;
    before = std::max(before, step[i].z - stand[i].z), behind = std::min(behind, step[i].z - stand[i].z);
  }
  return std::max(2 * (before - behind), kLeast * _shape.height);
}

std::vector<engine::MeshRenderer*> GiantBody::Renderers() const {
  std::vector<engine::MeshRenderer*> found;
  for (const Node* node : _nodes) {
    if (auto* renderer = node->GetComponent<engine::MeshRenderer>()) found.push_back(renderer);
  }
  return found;
}

// What a pose leaves out stays as it stands.
GiantPosture GiantBody::PostureOf(const std::string& name, bool mirrored) const {
  auto side = [&](const std::string& part) {
    if (mirrored && part.starts_with("Left")) return "Right" + part.substr(4);
    return mirrored && part.starts_with("Right") ? "Left" + part.substr(5) : part;
  };
  auto stays = [&](const std::string& part) {
    return mirrored && _shape.isRightHanded && (part.ends_with("Arm") || part.ends_with("Forearm"));
  };
  const float x = mirrored ? -1.0f : 1.0f;
  const GiantPose &stand = _shape.poses.at("Stand"), &pose = _shape.poses.at(name);
  GiantPosture posture;
  posture.parts.resize(_shape.parts.size());
  auto part = [&](const std::string& of) -> GiantPosture::Part& {
    return posture.parts[size_t(IndexOf(of))];
  };
  auto reach = [&](const GiantPose::Reach& r, bool turned) {
    const float to = turned ? -1.0f : 1.0f;
    posture.reaches.push_back({IndexOf(turned ? side(r.upper) : r.upper),
                               IndexOf(turned ? side(r.lower) : r.lower), r.on.empty() ? -1 : IndexOf(r.on),
                               r.length, r.lowerLength, r.target * Vec3(to, 1, 1), r.elbow * Vec3(to, 1, 1)});
  };
  for (const auto& bend : stand.bends) part(bend.part) = {Quat::FromEuler(bend.turn), bend.shift, bend.size};
  if (name == "Stand") {
    for (const auto& r : stand.reaches) reach(r, false);
    return posture;
  }
  for (const auto& bend : pose.bends) {
    if (stays(bend.part)) continue;
    part(side(bend.part)) = {Quat::FromEuler(bend.turn * Vec3(1, x, x)), bend.shift * Vec3(x, 1, 1),
                             bend.size};
  }
  for (const auto& r : pose.reaches) reach(r, mirrored && r.on.empty());
  return posture;
}

void GiantBody::Show(const GiantPosture& posture) {
  for (size_t i = 0; i < _nodes.size(); ++i) {
    const GiantPosture::Part& part = posture.parts[i];
    _nodes[i]->SetLocalPose(_shape.parts[i].joint + part.shift, part.turn);
    _nodes[i]->SetLocalScale(part.size);
  }
  for (auto& [part, leader] : _leads) {
    if (leader) part->SetRotation(leader->Rotation());
  }
  for (const auto& reach : posture.reaches) Bring(reach);
}

void GiantBody::Take(const std::string& pose, float share, bool mirrored) {
  GiantPosture posture = PostureOf("Stand");
  if (pose != "Stand") posture.Mix(PostureOf(pose, mirrored), share);
  Show(posture);
}

void GiantBody::Bring(const GiantPosture::Reach& r) {
  Node &upper = *_nodes[size_t(r.upper)], &lower = *_nodes[size_t(r.lower)];
  const Vec3 target = r.on < 0 ? r.target : GetNode().ToLocal(_nodes[size_t(r.on)]->ToWorld(r.target));
  Vec3 way = target - GetNode().ToLocal(upper.Position());
  const float far = engine::Clamp(way.Length(), 0.1f, r.length + r.lowerLength - 0.01f);
  way = way.Normalized();
  const Vec3 out = Vec3::ProjectOnPlane(r.elbow, way).Normalized();
  const float cosine = engine::Clamp(
      (r.length * r.length + far * far - r.lowerLength * r.lowerLength) / (2 * r.length * far), -1.0f, 1.0f);
  const Vec3 elbow = way * (cosine * r.length) + out * (std::sqrt(1 - cosine * cosine) * r.length);
  auto hang = [&](Node& node, Vec3 down) {
    const Quat turn = Quat::LookRotation(Vec3::ProjectOnPlane(out, down.Normalized()), -down.Normalized());
    node.SetRotation(Quat::Slerp(node.Rotation(), GetNode().Rotation() * turn, r.share));
  };
  hang(upper, elbow);
  hang(lower, way * far - elbow);
}

}  // namespace npc
