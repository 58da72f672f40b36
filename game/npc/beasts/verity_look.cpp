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

VerityBall& VerityBall::Make(Node& node, float size) {
  static const engine::ModelRef ballModel = engine::Model::Make(MakeVerity());
  Node& figure = Node::Create("Figure", &node);
  figure.SetLocalScale(Vec3::One() * size);
  Node& middle = Node::Create("Ball", &figure);
  middle.SetLocalPosition({0, kMiddle, 0});
  middle.AddComponent<engine::MeshRenderer>(ballModel);
  // The soft shade belongs to the ground, not to the ball's middle.
  auto& shade = Node::Create("Shade", &figure).AddComponent<engine::MeshRenderer>(ballModel);
  shade.GetNode().SetLocalScale(Vec3::One() * 0.01f);
  shade.contactShade = size * 0.5f;

  auto& ball = middle.AddComponent<VerityBall>();
  for (Mood mood : {Mood::Calm, Mood::Shut, Mood::Happy, Mood::Angry}) {
    ball._faces[mood] = &Node::Create("Face", &middle)
                             .AddComponent<engine::MeshRenderer>(
                                 engine::Model::Make(MakeVerityFace(mood), {.simplify = false}));
  }
  ball.SetMood(Mood::Calm);
  return ball;
}

void VerityBall::SetMood(Mood mood) {
  for (auto& [of, face] : _faces) face->SetEnabled(of == mood);
}

MadeBody VerityLook::Make(Node& model) const {
  VerityBall& ball = VerityBall::Make(model, size);
  MadeBody made;
  made.size = Vec3::One() * size;
  made.renderers = {&ball.GetNode().Require<engine::MeshRenderer>()};
  made.plan.figure = *ball.GetNode().Parent();
  made.plan.bones = {ball.GetNode()};
  made.plan.limbs.push_back({.bone = ball.GetNode(),
                             .joint = {0, VerityBall::kMiddle, 0},
                             .mass = 20,
                             .radius = VerityBall::kMiddle});
  made.plan.lyingHeight = VerityBall::kMiddle;
  made.plan.standsUpright = false;
  made.animator = &model.AddComponent<VerityAnimator>(
      model.AddComponent<engine::MotionPlayer>(&BeastMotions()), ball, size / 2);
  return made;
}

VerityAnimator::VerityAnimator(engine::MotionPlayer& player, VerityBall& ball, float radius)
    : NpcAnimator(player), _ball(ball), _radius(radius) {}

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
  _ball.SetMood(IsInFallPose()                       ? Mood::Shut
                : mood                               ? *mood
                : emotes && motion->name == "Emote1" ? Mood::Shut
                : emotes                             ? Mood::Happy
                : parameters.Stance                  ? Mood::Angry
                                                     : Mood::Calm);
  const float hop = emotes && !IsInFallPose() ? std::fabs(std::sin(_time * kHops * engine::kPi)) * kHop : 0;
  if (rolls || hop > 0) Ball().SetLocalPosition({0, VerityBall::kMiddle + hop, 0});
  if (!rolls) return;
  const float speed = parameters.VelocityZ;
  if (std::fabs(speed) > 0.1f) {
    _roll = engine::Repeat(_roll + speed * delta / _radius * engine::kRadToDeg, 360);
  } else {
    _roll = engine::LerpAngle(_roll, IsInFallPose() ? 90.0f : 0.0f, std::min(1.0f, delta * kUpright));
  }
  Ball().SetLocalRotation(Quat::FromEuler(_roll, 0, 0));
}

}  // namespace npc
