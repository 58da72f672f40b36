/*
 * Builds one body and one wing out of simple shapes and flies a flock of gulls made from them in
 * circles. OnCreated scatters the birds around the line and gives each a body node with two wing
 * nodes below it. OnUpdate then poses these nodes in each frame. Only the angle on the circle is
 * carried on from frame to frame; height and wing beat follow from the clock and the bird's phase.
 */
#include "game/world/models/gulls.h"

#include <cmath>

#include "engine/base/clock.h"
#include "engine/base/rng.h"
#include "engine/engine.h"
#include "engine/model/mesh_builder.h"
#include "engine/render/mesh_renderer.h"
#include "engine/scene/node.h"

namespace world {

using engine::Model;
using engine::Node;
using engine::Quat;
using engine::Surface;
using engine::Vec3;

namespace {

constexpr float kReach = 260;  // m: up to where a gull is drawn

engine::ModelRef BodyModel() {
  engine::MeshBuilder b;
  b.Paint(0xFDFBF4, Surface::Skin);
  b.Ball({0, 0, 0}, {0.11f, 0.1f, 0.3f}, 6);
  b.Ball({0, 0.05f, 0.27f}, {0.08f, 0.08f, 0.1f}, 6);
  b.Box({0, 0, -0.32f}, {0.16f, 0.02f, 0.16f}, 0);
  b.Paint(0xF3A712);
  b.Rod({0, 0.04f, 0.35f}, {0, 0.02f, 0.46f}, 0.03f, 0.005f, 4);
  return Model::Make({{b.Take(), kReach}});
}

// Along +x from the shoulder.
engine::ModelRef WingModel() {
  engine::MeshBuilder b;
  b.Paint(0xFDFBF4, Surface::Skin);
  // The inner half rises by 7 cm and the outer half falls back to 0, which gives the wing its
  // bend.
  b.Sheet({0, 0, 0.13f}, {0.46f, 0.07f, 0.15f}, {0.46f, 0.07f, -0.09f}, {0, 0, -0.13f});
  b.Paint(0x7F8796, Surface::Skin);
  b.Sheet({0.46f, 0.07f, 0.15f}, {0.95f, 0, -0.06f}, {0.95f, 0, -0.07f}, {0.46f, 0.07f, -0.09f});
  return Model::Make({{b.Take(), kReach}});
}

}  // namespace

void Gulls::OnCreated() {
  engine::ModelRef body = BodyModel(), wing = WingModel();
  // Seeded by the count alone, so the same line and count give the same flock each time.
  engine::Rng random(uint64_t(_count) + 3);
  for (int i = 0; i < _count; ++i) {
    Bird bird;
    bird.center = Vec3::Lerp(_from, _to, random.Value()) +
                  Vec3(random.Range(-14.0f, 14.0f), random.Range(-3.0f, 6.0f), 0);
    bird.radius = random.Range(7.0f, 22.0f);
    bird.angle = random.Range(0.0f, 2 * engine::kPi);
    bird.speed = random.Range(5.0f, 8.0f) * (random.Chance(0.5f) ? 1.0f : -1.0f);
    bird.phase = random.Range(0.0f, 10.0f);
    bird.body = &Node::Create("Gull", &GetNode());
    bird.body->AddComponent<engine::MeshRenderer>(body).castsShadow = false;
    for (int side = 0; side < 2; ++side) {
      bird.wings[side] = &Node::Create("Wing", bird.body);
      bird.wings[side]->SetLocalPosition({side ? 0.07f : -0.07f, 0.04f, 0.02f});
      bird.wings[side]->AddComponent<engine::MeshRenderer>(wing).castsShadow = false;
    }
    _birds.push_back(bird);
  }
  // Poses the birds at once, so that they are not seen in a heap at the origin.
  OnUpdate();
}

void Gulls::OnUpdate() {
  float time = engine::TheClock().Time(), delta = engine::TheClock().DeltaTime();
  for (Bird& bird : _birds) {
    // Metres per second over metres gives radians per second: at 7 m/s and 14 m radius that is
    // 0.5, a round in about 12.6 s. The radius is at least 7, so the division holds.
    bird.angle += bird.speed / bird.radius * delta;
    float c = std::cos(bird.angle), s = std::sin(bird.angle), way = bird.speed < 0 ? -1.0f : 1.0f;
    // They sail for a while, then beat their wings and rise.
    float beating = engine::Clamp01(std::sin(time * 0.5f + bird.phase) * 2.5f);
    // While beating is 0 the wings stay at their resting 14 degrees; at 1 they swing 28 degrees
    // either way, nearly twice a second.
    float flap = std::sin((time + bird.phase) * 11) * 28 * beating;
    Vec3 at =
        bird.center + Vec3(c * bird.radius, std::sin(time * 0.37f + bird.phase) * 1.4f, s * bird.radius);
    // The direction of flight is the derivative of the circle, (-s, c), turned round by way. The
    // yaw is counted from +z, where the beak points.
    float heading = std::atan2(-s * way, c * way) * engine::kRadToDeg;
    // The centre lies on the bird's other side when it circles the other way, so the bank changes
    // its sign with way.
    bird.body->SetPose(at, Quat::FromEuler(-4 * beating, heading, way * 22));
    bird.wings[1]->SetLocalRotation(Quat::FromEuler(0, 0, 14 + flap));
    // The same model serves both sides. The half turn is applied after the roll, so equal angles
    // raise both wings together.
    bird.wings[0]->SetLocalRotation(Quat::Yaw(180) * Quat::FromEuler(0, 0, 14 + flap));
  }
}

}  // namespace world
