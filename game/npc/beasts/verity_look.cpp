#include "game/npc/beasts/verity_look.h"

#include <cmath>

#include "engine/base/clock.h"
#include "engine/data/archive.h"
#include "engine/engine.h"
#include "engine/render/mesh_renderer.h"
#include "engine/scene/node.h"
#include "game/npc/beasts/beast_mesh.h"
#include "game/npc/beasts/beast_motions.h"

ENGINE_ASSET(npc::VerityLook);

namespace npc {

using engine::Node;
using engine::Quat;
using engine::Vec3;

void VerityLook::Fields(engine::Archive& a) { a("size", size); }
void VerityLook::Check(const std::function<void(std::string)>& report) const {
  if (size <= 0) report("the size must be above 0");
}

MadeBody VerityLook::Make(Node& model) const {
  static const engine::ModelRef ballModel = engine::Model::Make(MakeVerity());
  Node& figure = Node::Create("Figure", &model);
  figure.SetLocalScale(Vec3::One() * size);
  Node& ball = Node::Create("Ball", &figure);
  ball.SetLocalPosition({0, 0.49f, 0});
  auto& skin = ball.AddComponent<engine::MeshRenderer>(ballModel);
  // The soft shade belongs to the ground, not to the ball's middle.
  auto& shade = Node::Create("Shade", &figure).AddComponent<engine::MeshRenderer>(ballModel);
  shade.GetNode().SetLocalScale(Vec3::One() * 0.01f);
  shade.contactShade = size * 0.5f;

  MadeBody made;
  made.size = Vec3::One() * size;
  made.renderers = {&skin};
  made.plan.figure = figure;
  made.plan.bones = {ball};
  made.plan.limbs.push_back({.bone = ball, .joint = {0, 0.49f, 0}, .mass = 20, .radius = 0.49f});
  made.plan.lyingHeight = 0.49f;
  made.plan.standsUpright = false;
  made.animator = &model.AddComponent<VerityAnimator>(
      model.AddComponent<engine::MotionPlayer>(&BeastMotions()), ball, size / 2);
  return made;
}

VerityAnimator::VerityAnimator(engine::MotionPlayer& player, Node& ball, float radius)
    : NpcAnimator(player), _ball(ball), _radius(radius) {
  for (Mood mood : {Mood::Calm, Mood::Shut, Mood::Happy, Mood::Angry}) {
    _faces[mood] = &Node::Create("Face", &ball)
                        .AddComponent<engine::MeshRenderer>(
                            engine::Model::Make(MakeVerityFace(mood), {.simplify = false}));
    _faces[mood]->SetEnabled(mood == Mood::Calm);
  }
}

void VerityAnimator::SetMood(Mood mood) {
  for (auto& [of, face] : _faces) face->SetEnabled(of == mood);
}

void VerityAnimator::OnAnimate() {
  constexpr float kHop = 0.28f, kHops = 1.6f;  // of its size, a second
  constexpr float kUpright = 6;                // a second, once it stands
  const float delta = engine::TheClock().DeltaTime();
  if (delta <= 0) return;
  if (measuresSpeed) MeasureSpeed(delta);
  if (Player().speed <= 0) return;
  _time += delta;
  const engine::Motion* motion = Player().Layer(kBody).now.motion;
  const bool emotes = motion && motion->name.starts_with("Emote");
  SetMood(IsInFallPose()                       ? Mood::Shut
          : emotes && motion->name == "Emote1" ? Mood::Shut
          : emotes                             ? Mood::Happy
          : parameters.Stance                  ? Mood::Angry
                                               : Mood::Calm);
  const float hop = emotes && !IsInFallPose() ? std::fabs(std::sin(_time * kHops * engine::kPi)) * kHop : 0;
  _ball.SetLocalPosition({0, 0.49f + hop, 0});
  if (!rolls) return;
  const float speed = parameters.VelocityZ;
  if (std::fabs(speed) > 0.1f) {
    _roll = engine::Repeat(_roll + speed * delta / _radius * engine::kRadToDeg, 360);
  } else {
    _roll = engine::LerpAngle(_roll, IsInFallPose() ? 90.0f : 0.0f, std::min(1.0f, delta * kUpright));
  }
  _ball.SetLocalRotation(Quat::FromEuler(_roll, 0, 0));
}

}  // namespace npc
