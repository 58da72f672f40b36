#include "game/wanted/zones/scenery/zone_fittings.h"

#include "engine/audio/audio.h"
#include "engine/base/clock.h"
#include "engine/content/content.h"
#include "engine/engine.h"
#include "engine/model/mesh_builder.h"
#include "engine/nav/nav_obstacle.h"
#include "engine/physics/collider.h"
#include "engine/render/effects.h"
#include "engine/render/mesh_renderer.h"
#include "game/wanted/zones/zone_weapon.h"
#include "game/wanted/zones/zones_pay_wall.h"

namespace wanted {

using engine::Color;
using engine::MeshBuilder;
using engine::Node;
using engine::Quat;
using engine::Surface;
using engine::Vec2;
using engine::Vec3;

namespace {

constexpr uint32_t kOlive = 0x5C6648, kSteel = 0x8A93A3, kDark = 0x39435A, kDanger = 0xE23D3D,
                   kGold = 0xFFC531, kPale = 0xF7F3E8;
constexpr float kTurretHeight = 4.6f, kHornHeight = 6, kLampHeight = 3.6f;  // m
constexpr float kSeenFrom = 260;                                            // m

// Made once, and shared by all that show it.
template <void (*Shape)(MeshBuilder&)>
engine::MeshRenderer& Show(Node& node) {
  static const engine::ModelRef& model = *new engine::ModelRef([] {
    MeshBuilder b;
    Shape(b);
    return engine::Model::Make(b.Take(), {.distance = kSeenFrom});
  }());
  return node.AddComponent<engine::MeshRenderer>(model);
}

Node& Above(Node& parent, const char* name, float height) {
  Node& node = Node::Create(name, &parent);
  node.SetLocalPosition(Vec3::Up() * height);
  return node;
}

void MakeSolid(Node& foot, float width, float height) {
  const Vec3 size(width, height, width), center(0, height / 2, 0);
  foot.layer = core::TagsLayers::LayerIndex("SecondaryProps");
  foot.AddComponent<engine::BoxCollider>(size, center);
  foot.AddComponent<engine::NavObstacle>(size, center);
}

void AddSound(engine::AudioSource& source, float near, float far) {
  source.group = engine::TheContent().Find<engine::MixerGroup>("mixer/effects");
  source.spatialBlend = 1;
  source.minDistance = near;
  source.maxDistance = far;
}

class Turning : public engine::Component {
 public:
  explicit Turning(float degreesASecond) : _speed(degreesASecond) {}
  void OnUpdate() override {
    GetNode().SetLocalRotation(Quat::Yaw(_speed * engine::TheClock().DeltaTime()) *
                               GetNode().LocalRotation());
  }

 private:
  const float _speed;
};

// --- shapes ---

void Pole(MeshBuilder& b, float height) {
  b.Paint(kDark);
  b.Box({0, 0.15f, 0}, {0.5f, 0.3f, 0.5f});
  b.Paint(kSteel, Surface::Metal);
  b.Rod({}, {0, height, 0}, 0.11f, 0.07f, 8);
}

void TurretMast(MeshBuilder& b) {
  b.Paint(0xA39A84);
  b.Box({0, 0.4f, 0}, {1.7f, 0.8f, 1.7f}, 0.08f, {0.75f, 0.75f});
  b.Paint(kOlive);
  b.Turned({{0.42f, 0.8f},
            {0.3f, kTurretHeight - 0.8f},
            {0.6f, kTurretHeight - 0.6f},
            {0.6f, kTurretHeight - 0.45f},
            {0, kTurretHeight - 0.45f}},
           10);
  b.Paint(kGold);
  b.Turned({{0.42f, 1.3f}, {0.41f, 1.6f}}, 10);
}

void TurretGun(MeshBuilder& b) {
  b.Paint(kOlive);
  b.RoundBox({0, 0, -0.1f}, {1.1f, 0.85f, 1.3f}, 0.25f);
  b.Paint(kDark, Surface::Metal);
  for (float x : {-0.24f, 0.24f}) {
    b.Capsule({x, -0.05f, 0.4f}, {x, -0.05f, 1.7f}, 0.11f, 0.09f);
    b.Capsule({x, -0.05f, 1.55f}, {x, -0.05f, 1.8f}, 0.14f, 0.14f);
  }
  b.Paint(kDanger, Surface::Neon);
  b.Ball({0, 0.22f, 0.52f}, {0.13f, 0.13f, 0.08f}, 8);
}

void Horn(MeshBuilder& b) {
  Pole(b, kHornHeight);
  for (float yaw : {0.0f, 120.0f, 240.0f}) {
    auto mouth = b.At(Vec3::Up() * kHornHeight, Quat::FromEuler(95, yaw, 0));
    b.Paint(kPale);
    b.Turned({{0, 0}, {0.14f, 0}, {0.14f, 0.35f}, {0.42f, 0.95f}}, 10, true);
    b.Paint(kDark);
    b.Turned({{0.42f, 0.95f}, {0, 0.6f}}, 10);
  }
}

void LampPost(MeshBuilder& b) {
  Pole(b, kLampHeight - 0.25f);
  b.Paint(kDark);
  b.Turned({{0, kLampHeight - 0.36f}, {0.3f, kLampHeight - 0.36f}, {0.3f, kLampHeight - 0.24f}}, 10);
  b.Paint(0x8C2F2F, Surface::Paint);
  b.Capsule({0, kLampHeight - 0.1f, 0}, {0, kLampHeight + 0.1f, 0}, 0.24f, 0.24f, 10);
}

void LitLamp(MeshBuilder& b) {
  b.Paint(0xFF4A3D, Surface::Neon);
  b.Capsule({0, -0.1f, 0}, {0, 0.1f, 0}, 0.27f, 0.27f, 10);
}

// Half a metre high, about its middle.
void Padlock(MeshBuilder& b) {
  b.Paint(kGold, Surface::Paint);
  b.RoundBox({0, -0.08f, 0}, {0.38f, 0.3f, 0.14f}, 0.05f);
  b.Paint(kSteel, Surface::Metal);
  b.Tube({{-0.11f, 0.05f, 0},
          {-0.11f, 0.17f, 0},
          {-0.06f, 0.25f, 0},
          {0.06f, 0.25f, 0},
          {0.11f, 0.17f, 0},
          {0.11f, 0.05f, 0}},
         {0.032f});
  b.Paint(kDark);
  b.Ball({0, -0.05f, 0}, {0.04f, 0.04f, 0.085f}, 8);
  b.Box({0, -0.12f, 0}, {0.03f, 0.11f, 0.15f}, 0);
}

// A dark plate with a striped rim; the ground is at 0.
void Plate(MeshBuilder& b, Vec2 size) {
  constexpr float kStripe = 0.5f, kRim = 0.4f, kTop = 0.06f;
  b.Paint(kDark);
  b.Box({0, kTop / 2, 0}, {size.x, kTop, size.y}, 0.02f);
  for (int side = 0; side < 4; ++side) {
    auto turned = b.At({}, 90.0f * float(side));
    const Vec2 seen = side % 2 ? Vec2(size.y, size.x) : size;
    const int stripes = int((seen.x - kRim) / kStripe);
    const float step = (seen.x - kRim) / float(stripes);
    for (int i = 0; i < stripes; ++i) {
      b.Paint(i % 2 ? kPale : kDanger);
      b.Panel({-seen.x / 2 + step * float(i), kTop + 0.01f, seen.y / 2 - kRim}, {step, 0, 0}, {0, 0, kRim},
              Vec3::Up());
    }
  }
}

constexpr Vec2 kCarPlate{4, 6.4f}, kTankPlate{5.6f, 8.4f}, kHelicopterPlate{8.4f, 8.4f};

template <const Vec2& Size>
void PlateOf(MeshBuilder& b) {
  Plate(b, Size);
}

// --- templates ---

void BuildLock(Node& node) {
  Node& lock = Above(node, "Padlock", 0.55f);
  Show<Padlock>(lock);
  lock.AddComponent<Turning>(90.0f);
}

template <const Vec2& Size>
void BuildPayWall(Node& node) {
  const float vehicleOrigin = &Size == &kHelicopterPlate ? 1 : 0.5f;  // m above the ground
  node.AddComponent<ZonesPayWall>();
  Node& ground = Above(node, "Plate", ZonesPayWall::Drop - vehicleOrigin);
  Show<PlateOf<Size>>(ground).castsShadow = false;
  Node& lock = Node::Create("Lock", &ground);
  lock.SetLocalPosition({-Size.x / 2, 0, Size.y / 2});
  lock.SetLocalScale(Vec3::One() * 2);
  BuildLock(lock);
}

ENGINE_TEMPLATE("zones/lock", BuildLock);
ENGINE_TEMPLATE("zones/pay_wall_car", BuildPayWall<kCarPlate>);
ENGINE_TEMPLATE("zones/pay_wall_tank", BuildPayWall<kTankPlate>);
ENGINE_TEMPLATE("zones/pay_wall_helicopter", BuildPayWall<kHelicopterPlate>);

}  // namespace

ZoneWeaponView& AddTurret(Node& foot, const engine::AudioClip* shot) {
  Show<TurretMast>(foot);
  MakeSolid(foot, 0.8f, kTurretHeight - 2);  // low enough for its own shots to pass
  Node& gun = Above(foot, "Gun", kTurretHeight);
  Show<TurretGun>(gun);
  auto& view = gun.AddComponent<ZoneWeaponView>();
  view.shotSound = gun.AddComponent<engine::AudioSource>(shot);
  AddSound(*view.shotSound, 12, 90);
  return view;
}

engine::AudioSource& AddHorn(Node& foot, const engine::AudioClip* alarm) {
  Show<Horn>(foot);
  MakeSolid(foot, 0.3f, kHornHeight);
  auto& sound = Above(foot, "Sound", kHornHeight).AddComponent<engine::AudioSource>(alarm, true);
  AddSound(sound, 25, 260);
  return sound;
}

Node& AddAlarmLamp(Node& foot) {
  Show<LampPost>(foot);
  MakeSolid(foot, 0.3f, kLampHeight);
  Node& light = Above(foot, "Light", kLampHeight);
  light.SetActive(false);
  Show<LitLamp>(light).emission = {2, 0.15f, 0.1f};
  light.AddComponent<Turning>(300.0f);
  Node& beam = Node::Create("Beam", &light);
  beam.SetLocalPosition({0, 0, 0.35f});
  beam.AddComponent<engine::GlowSprite>(Color::Hex(kDanger, 0.9f), 1.5f, false);
  Node& ground = Node::Create("Ground", &light);
  ground.SetLocalPosition({0, 0.3f - kLampHeight, 0});
  ground.AddComponent<engine::GroundLight>(Color::Hex(kDanger, 0.9f), 6.0f, 16.0f).atNightOnly = false;
  return light;
}

}  // namespace wanted
