#include "game/npc/giants/giant_look.h"

#include "engine/data/archive.h"
#include "engine/scene/node.h"
#include "game/npc/giants/giant_animator.h"

ENGINE_ASSET(npc::GiantLook);

namespace npc {

using engine::Node;

namespace {

constexpr float kMassOfMetre = 9;  // kg of a ball of 1 m across

const char* AreaOf(const std::string& part) {
  for (const char* head : {"Head", "Eye"}) {
    if (part.ends_with(head)) return "Head";
  }
  for (const char* leg : {"Leg", "Shin"}) {
    if (part.find(leg) != std::string::npos) return "Leg";
  }
  return part.ends_with("Arm") || part.ends_with("Forearm") ? "Arm" : "Body";
}

// Each part that can be touched is a limb, hung on the next one above that is one too.
BodyPlan PlanOf(const GiantBody& body, Node& figure) {
  const std::vector<GiantPart>& parts = body.Shape().parts;
  BodyPlan plan;
  plan.figure = figure;
  plan.standsUpright = false;
  std::vector<int> limbOf(parts.size(), -1);
  std::vector<Vec3> joints(parts.size());
  auto above = [&](size_t i) {
    for (size_t j = 0; j < i; ++j) {
      if (parts[j].name == parts[i].parent) return int(j);
    }
    return -1;
  };
  for (size_t i = 0; i < parts.size(); ++i) {
    const int parent = above(i);
    joints[i] = parts[i].joint + (parent < 0 ? Vec3() : joints[size_t(parent)]);
    plan.bones.emplace_back(*body.Parts()[i]);
    const GiantPart::Touch& touch = parts[i].touch;
    // What hangs on nothing, such as the legs of a round one, hangs on the trunk.
    limbOf[i] = parent < 0 ? (plan.limbs.empty() ? -1 : 0) : limbOf[size_t(parent)];
    if (touch.radius <= 0) continue;
    LimbPlan limb;
    limb.bone = *body.Parts()[i];
    limb.joint = joints[i];
    limb.parent = limbOf[i];
    limb.from = touch.from, limb.to = touch.to;
    limb.radius = touch.radius;
    limb.mass =
        kMassOfMetre * touch.radius * touch.radius * (touch.radius + Vec3::Distance(touch.from, touch.to));
    limb.area = AreaOf(parts[i].name);
    limb.swing = 30, limb.twist = 15;
    limbOf[i] = int(plan.limbs.size());
    if (limb.area == std::string("Head")) plan.head = plan.limbs.size();
    plan.limbs.push_back(std::move(limb));
  }
  plan.lyingHeight = plan.limbs.at(0).radius;
  return plan;
}

}  // namespace

void GiantLook::Fields(engine::Archive& a) { a("shape", shape)("size", size); }

void GiantLook::Check(const std::function<void(std::string)>& report) const {
  if (!IsGiant(shape)) report("there is no giant \"" + shape + "\"");
  if (size <= 0) report("the size must be above 0");
}

MadeBody GiantLook::Make(Node& model) const {
  Node& figure = Node::Create("Figure", &model);
  auto& body = figure.AddComponent<GiantBody>(GiantNamed(shape));
  body.Build();
  MadeBody made;
  made.plan = PlanOf(body, figure);
  float wide = 0;
  for (const LimbPlan& limb : made.plan.limbs) {
    if (limb.area != "Arm") wide = std::max(wide, 2 * (limb.radius + std::fabs(limb.joint.x)));
  }
  made.size = Vec3(wide, body.Shape().height, wide) * size;
  made.renderers = body.Renderers();
  made.animator =
      &model.AddComponent<GiantAnimator>(model.AddComponent<engine::MotionPlayer>(&GiantMotions()), body);
  figure.SetLocalScale(Vec3::One() * size);
  return made;
}

}  // namespace npc
