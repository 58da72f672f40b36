#include "game/npc/beasts/beast_look.h"

#include <unordered_map>

#include "engine/data/archive.h"
#include "engine/render/mesh_renderer.h"
#include "engine/scene/node.h"
#include "game/npc/beasts/beast_animator.h"
#include "game/npc/beasts/beast_mesh.h"
#include "game/npc/model/poses.h"
#include "game/world/models/colors.h"

ENGINE_ASSET(npc::BeastLook);

namespace npc {

using engine::Node;
using engine::Quat;
using engine::Vec3;
using B = BeastBone;

namespace {

// Beasts that look the same share their model for as long as one of them is there.
engine::ModelRef SharedModel(const BeastLook& look) {
  static auto& models = *new std::unordered_map<std::string, std::weak_ptr<const engine::Model>>;
  const float leg = LegOf(ShapeOf(look.kind));
  auto make = [&] {
    return engine::Model::Make(
        {{MakeBeast(look), 45 * leg}, {MakeBeast(look, 1), 150 * leg}, {MakeBeast(look, 2)}});
  };
  if (look.Key().empty()) return make();
  auto& kept = models[look.Key()];
  engine::ModelRef model = kept.lock();
  if (!model) kept = model = make();
  return model;
}

// How thick the flesh is round a bone, on average.
float Thickness(const std::vector<BeastRing>& rings, B bone, float otherwise) {
  float sum = 0;
  int count = 0;
  for (const BeastRing& ring : rings) {
    if (ring.bone == bone) sum += (ring.half + ring.thick) / 2, ++count;
  }
  return count ? sum / float(count) : otherwise;
}

class Limbs {
 public:
  Limbs(const BeastBody& body, float bulk) : _body(body), _s(*body.shape), _bulk(bulk) {}

  BodyPlan Make() {
    const float hips = Thickness(_s.trunk, B::Hips, 0.1f), chest = Thickness(_s.trunk, B::Chest, hips);
    const Vec3 back(0, _s.trunk[0].y, std::max(_s.trunk[0].z, _s.hips.x - hips));
    Add(B::Hips, -1, Middle(back, At(B::Hips), 0.5f), At(B::Chest), hips, 12, {0, 0}, "Body");
    Add(B::Chest, 0, At(B::Chest), At(B::Neck), chest, 10, {25, 20}, "Body");
    _plan.chest = 1;
    const Vec3 skull(0, _s.skull[_s.skull.size() / 2].y, _s.skull[_s.skull.size() / 2].z);
    const float neck = Thickness(_s.trunk, B::Neck, 0.08f), head = Thickness(_s.skull, B::Head, 0.1f);
    const bool hasLongNeck = Vec3::Distance(At(B::Neck), At(B::Head)) > 3 * neck;
    if (hasLongNeck) Add(B::Neck, 1, At(B::Neck), At(B::Head), neck, 5, {35, 25}, "Body");
    _plan.head = _plan.limbs.size();
    const Vec3 nose = _s.snout.empty() ? Vec3(0, _s.skull.back().y, _s.skull.back().z)
                                       : Vec3(0, _s.snout.back().y, _s.snout.back().z);
    Add(B::Head, hasLongNeck ? 2 : 1, skull, Middle(skull, nose, 0.5f), head, 4, {40, 30}, "Head");
    for (bool isLeft : {true, false}) {
      AddLeg(isLeft ? B::LeftThigh : B::RightThigh, _s.leg, 0, "Leg");
      if (_s.WalksOnFour()) AddLeg(isLeft ? B::LeftArm : B::RightArm, _s.arm, 1, "Leg");
    }
    const float tail = Thickness(_s.trunk, B::TailMiddle, 0);
    if (tail > 0) Add(B::TailMiddle, 0, At(B::TailMiddle), At(B::TailTip), tail, 3, {35, 15}, "Body");
    _plan.figure = _body.bones[0]->Parent();
    _plan.bones = {_body.bones.begin(), _body.bones.end()};
    _plan.lyingHeight = hips;
    _plan.standsUpright = false;
    return std::move(_plan);
  }

 private:
  struct Play {
    float swing, twist;
  };
  Vec3 At(B bone) const { return RestPosition(_s, bone); }
  static Vec3 Middle(Vec3 a, Vec3 b, float t) { return Vec3::Lerp(a, b, t); }

  int Add(B bone, int parent, Vec3 from, Vec3 to, float radius, float mass, Play play, const char* area) {
    LimbPlan& limb = _plan.limbs.emplace_back();
    limb.bone = _body.Bone(bone);
    limb.joint = At(bone);
    limb.parent = parent;
    limb.mass = mass;
    limb.from = from - limb.joint, limb.to = to - limb.joint;
    limb.radius = radius * _bulk;
    limb.swing = play.swing, limb.twist = play.twist;
    limb.area = area;
    return int(_plan.limbs.size()) - 1;
  }
  void AddLeg(B first, const BeastLeg& leg, int parent, const char* area) {
    const B lower = B(int(first) + 1), paw = B(int(first) + 2);
    const int upper = Add(first, parent, At(first), At(lower), (leg.thigh + leg.shin) / 2, 2, {45, 20}, area);
    const Vec3 toe(At(paw).x, leg.toe.y, leg.toe.x);
    Add(lower, upper, At(lower), Vec3::Lerp(At(paw), toe, 0.5f), (leg.ankle + leg.paw) / 2, 1, {45, 0}, area);
  }

  const BeastBody& _body;
  const BeastShape& _s;
  float _bulk;
  BodyPlan _plan;
};

// Without ears, wings and a tail that hangs behind.
Vec3 SizeOf(const BeastLook& look) {
  const BeastShape& s = ShapeOf(look.kind);
  float wide = 0, high = 0, front = 0, back = 0;
  for (const auto* rings : {&s.trunk, &s.skull, &s.snout}) {
    for (const BeastRing& ring : *rings) {
      if (ring.bone >= B::Tail) continue;
      wide = std::max(wide, 2 * ring.half), high = std::max(high, ring.y + ring.thick);
      front = std::max(front, ring.z + ring.half / 2), back = std::min(back, ring.z - ring.half / 2);
    }
  }
  return Vec3(wide * look.bulk, high, front - back) * look.size;
}

}  // namespace

void BeastLook::Fields(engine::Archive& a) {
  auto color = [&](const char* name, uint32_t& value) {
    engine::Color read = engine::Color::Hex(value);
    a(name, read);
    value = world::Rgb(read);
  };
  a("kind", kind)("size", size)("pattern", pattern)("ears", ears)("head", head)("snout", snout)("bulk", bulk);
  color("fur", fur), color("belly", belly), color("mark", mark), color("collar", collar);
  a("curlsTail", curlsTail)("horns", horns)("launcher", launcher)("rooster", rooster)("fierce", fierce);
}

void BeastLook::Check(const std::function<void(std::string)>& report) const {
  for (float value : {size, head, snout, bulk}) {
    if (value <= 0) report("size, head, snout and bulk must be above 0");
  }
}

MadeBody BeastLook::Make(Node& model) const {
  BeastBody body = AddBeast(model, *this);
  MadeBody made;
  made.plan = Limbs(body, bulk).Make();
  made.size = SizeOf(*this);
  made.renderers = {body.renderer};
  body.renderer->contactShade = made.size.z * 0.36f;
  made.animator = &model.AddComponent<BeastAnimator>(
      model.AddComponent<engine::MotionPlayer>(&BeastMotions()), body, *this);
  return made;
}

void BeastBody::Show(const BeastPose& pose) const {
  for (int i = 0; i < kBeastBones; ++i) {
    Vec3 at = i ? RestPosition(*shape, B(i)) - RestPosition(*shape, ParentOf(B(i)))
                : RestPosition(*shape, B::Hips) + pose.shift * LegOf(*shape);
    bones[size_t(i)]->SetLocalPose(at, Quat::FromEuler(pose[B(i)]));
  }
}

BeastBody AddBeast(Node& node, const BeastLook& look) {
  BeastBody body;
  Node& figure = Node::Create("Figure", &node);
  body.shape = &ShapeOf(look.kind);
  for (int i = 0; i < kBeastBones; ++i) {
    Node* above = i ? body.bones[size_t(ParentOf(B(i)))] : &figure;
    body.bones[size_t(i)] = &Node::Create(std::string(engine::NameOf(B(i))), above);
  }
  body.Show({});
  body.renderer = &Node::Create("Skin", &figure).AddComponent<engine::SkinnedRenderer>(SharedModel(look));
  body.renderer->SetBones({body.bones.begin(), body.bones.end()});
  figure.SetLocalScale({look.size, look.size, look.size});
  return body;
}

void SeatRider(const BeastBody& mount, Skeleton& rider) {
  BodyPose pose;
  pose[Bone::Hips].x = 14;
  pose[Bone::Spine].x = 10, pose[Bone::Chest].x = 6, pose[Bone::Head].x = -20;
  pose.Both(Bone::LeftUpperLeg, {-62, 0, -38});
  pose.Both(Bone::LeftLowerLeg, {78, 0, 0});
  pose.Both(Bone::LeftFoot, {10, 0, 0});
  pose.Both(Bone::LeftUpperArm, {-58, 0, 2});
  pose.Both(Bone::LeftLowerArm, {-34, 0, 14});
  for (int i = 0; i < kBones; ++i) rider.Get(Bone(i)).SetLocalRotation(Quat::FromEuler(pose[Bone(i)]));
  Node &body = *rider.GetNode().Parent(), &chest = *mount.bones[size_t(B::Chest)];
  body.SetParent(&chest, false);
  body.SetLocalPose(mount.shape->seat - RestPosition(*mount.shape, B::Chest) + Vec3(0, 0.16f - 0.93f, 0), {});
}

}  // namespace npc
