/*
 * Builds a ring of five lamp-like stars with sparkles and a twittering sound, and moves it along
 * over somebody's head. The node is made switched off; Show gives it a target and switches it on,
 * the late update keeps it over him and turns it, and Hide switches it off again. Since Show sets
 * the target, height and time anew, one view can serve one person after another.
 */
#include "game/npc/stun/stun_stars_view.h"

#include "engine/audio/audio.h"
#include "engine/base/clock.h"
#include "engine/content/content.h"
#include "engine/engine.h"
#include "engine/model/mesh_builder.h"
#include "engine/render/mesh_renderer.h"
#include "engine/render/particles.h"
#include "engine/scene/node.h"

namespace npc {

using engine::Node;
using engine::Quat;
using engine::Vec3;

namespace {

constexpr int kStars = 5;
constexpr float kRingRadius = 0.3f;  // m
constexpr float kTurnSpeed = 200;    // degrees a second
constexpr float kTilt = 12;          // degrees
constexpr float kPopTime = 0.25f;    // s
constexpr uint32_t kGold = 0xFFC531;

// Ten points, 36 degrees apart, lie in turn at 0.09 m and 0.042 m from the middle, which gives
// five tips; the first, at i = 0, points straight up in the outline.
engine::ModelRef StarModel() {
  constexpr int kPoints = 10;
  engine::Outline outline;
  for (int i = 0; i < kPoints; ++i) {
    float angle = 2 * engine::kPi * float(i) / kPoints, radius = i % 2 ? 0.042f : 0.09f;
    outline.push_back({std::sin(angle) * radius, std::cos(angle) * radius});
  }
  engine::MeshBuilder b;
  b.Paint(kGold, engine::Surface::Lamp, 3);
  auto upright = b.At(Vec3(), Quat::FromEuler(-90, 0, 0));
  b.Extrude(outline, -0.014f, 0.014f, 0, {}, true);
  return engine::Model::Make(b.Take(), {.distance = 70, .simplify = false});
}

engine::ParticleSettings Sparkles() {
  engine::ParticleSettings sparkles;
  sparkles.loops = true;
  sparkles.rate = 9;
  sparkles.lifetime = {0.3f, 0.6f};
  sparkles.speed = 0.15f;
  sparkles.size = {0.03f, 0.06f};
  sparkles.shape = engine::ParticleSettings::Shape::Box;
  // As wide as the ring, 0.6 m each way, but flat.
  sparkles.box = {2 * kRingRadius, 0.1f, 2 * kRingRadius};
  sparkles.color = sparkles.colorTo = engine::Color::Hex(0xFFF0B0);
  sparkles.look = engine::ParticleSettings::Look::Glowing;
  return sparkles;
}

void MakeStunStars(Node& root) {
  // Off before the parts are added, so that the sound with playOnEnabled waits until Show switches
  // the node on.
  root.SetActive(false);
  Node& ring = Node::Create("Ring", &root);
  engine::ModelRef model = StarModel();
  for (int i = 0; i < kStars; ++i) {
    Node& star = Node::Create("Star", &ring);
    // The stars are 72 degrees apart, and each looks outwards from the middle.
    Quat turn = Quat::Yaw(360.0f * float(i) / kStars);
    star.SetLocalPose(turn.Forward() * kRingRadius, turn);
    star.AddComponent<engine::MeshRenderer>(model).castsShadow = false;
  }
  auto& twitter = root.AddComponent<engine::AudioSource>(
      engine::TheContent().Find<engine::AudioClip>("sounds/twitter"), true);
  twitter.group = engine::TheContent().Find<engine::MixerGroup>("mixer/effects");
  twitter.playOnEnabled = true;
  twitter.spatialBlend = 1;
  twitter.maxDistance = 14;
  root.AddComponent<StunStarsView>(ring, root.AddComponent<engine::ParticleSystem>(Sparkles(), false));
}

}  // namespace

ENGINE_TEMPLATE("npc/stun_stars", MakeStunStars);

void StunStarsView::Show(Node* target, float height) {
  _target = target, _height = height, _time = 0;
  GetNode().SetActive(true);
  // Placed at once; otherwise the sparkles would start where the last target was.
  Follow();
  _particles.Play();
}

void StunStarsView::Follow() {
  // Takes over the position only, so the ring does not roll with the head, and the height is
  // measured along the world's up.
  if (_target) GetNode().SetPosition(_target->Position() + Vec3::Up() * _height);
}

void StunStarsView::Hide() {
  _target.Clear();
  _particles.StopEmitting();
  _particles.Clear();
  GetNode().SetActive(false);
}

// Of the 200 degrees a second a third goes to the tilt's direction and two thirds to the stars on
// top of it.
void StunStarsView::OnLateUpdate() {
  Follow();
  _time += engine::TheClock().DeltaTime();
  // The tilt wanders round more slowly than the stars.
  _ring.SetLocalRotation(Quat::FromEuler(kTilt, _time * kTurnSpeed / 3, 0) *
                         Quat::Yaw(_time * kTurnSpeed * 2 / 3));
  // Grows from a twentieth to full size: after 0.125 s the scale is 0.525. The time runs on past
  // kPopTime, so Lerp has to hold its end value.
  _ring.SetLocalScale(Vec3::One() * engine::Lerp(0.05f, 1, _time / kPopTime));
}

}  // namespace npc
