// A round toy robot of 4.5 m. Its driver sits in its belly.

#include "game/vehicles/model/robot.h"

#include "game/vehicles/model/bodywork.h"

namespace vehicles {

using engine::Quat;
using engine::Surface;
using engine::Vec3;
using Limbs = RobotLimbs;

namespace {

constexpr uint32_t kSteel = 0x8C9BAE, kDark = 0x39435A, kWhite = 0xF7F3E8;
constexpr uint32_t kGlow = 0x42D9E8, kRed = 0xE23D3D;
constexpr int kAlwaysOn = 3;

// Sides of the round parts. The far robot needs no such number, being made of boxes.
int Round(const Bodywork& w) { return w.IsNear() ? 12 : 6; }
int Steps(const Bodywork& w) { return w.IsNear() ? 2 : 1; }

void Pelvis(Bodywork& w) {
  w.b.Paint(kDark);
  w.b.RoundBox({0, 0.1f, 0}, {1.1f, 0.62f, 0.9f}, 0.26f, Steps(w));
}

void Thigh(Bodywork& w) {
  w.b.Paint(kSteel, Surface::Metal);
  // Runs from the hip at the origin down to where StandingLegs puts the knee, so its length has to
  // stay kThigh.
  w.b.Capsule({}, {0, -Limbs::kThigh, 0}, 0.3f, 0.21f, Round(w));
}

void Shin(Bodywork& w) {
  w.b.Paint(kDark);
  // The ball is the knee: it sits in the joint itself and fills the gap when the leg bends.
  w.b.Ball({}, {0.29f, 0.27f, 0.27f}, Round(w));
  w.PaintBody();
  w.b.Capsule({0, -0.3f, 0}, {0, -Limbs::kShin + 0.12f, 0}, 0.27f, 0.33f, Round(w));
}

void Foot(Bodywork& w) {
  w.b.Paint(kRed, Surface::Paint);
  w.b.RoundBox({0, -0.1f, 0.16f}, {0.76f, 0.42f, 1.2f}, 0.2f, Steps(w));
  w.b.Paint(kWhite);
  // The sole's underside is at 0.06 - 0.36 - 0.06 = -0.36, just kAnkleHeight below the joint, so a
  // level foot stands on the ground.
  w.Box({0, 0.06f - Limbs::kAnkleHeight, 0.16f}, {0.8f, 0.12f, 1.24f}, 0.04f);
}

void StandingLegs(Bodywork& w) {
  auto hips = w.b.At(Vec3(0, Limbs::kHipHeight, 0));
  Pelvis(w);
  // The hip is 1.46 above the ankle and a straight leg measures 1.62, so the knees stay bent:
  // about -25.3 degrees at the hip and 51.4 at the knee.
  Limbs::Bend bend = Limbs::Reach(0, Limbs::kHipHeight - Limbs::kAnkleHeight);
  for (float side : {-1.0f, 1.0f}) {
    // Each joint is placed within the one before and holds until the end of the loop's body, so
    // the second leg starts from the hips again.
    auto hip = w.b.At({side * Limbs::kHipX, 0, 0}, Quat::FromEuler(bend.hip, 0, 0));
    Thigh(w);
    auto knee = w.b.At({0, -Limbs::kThigh, 0}, Quat::FromEuler(bend.knee, 0, 0));
    Shin(w);
    // Takes back both turns, about -26 degrees here, which leaves the foot level.
    auto ankle = w.b.At({0, -Limbs::kShin, 0}, Quat::FromEuler(-bend.hip - bend.knee, 0, 0));
    Foot(w);
  }
}

// The laser leaves the lens on its chest.
void Trunk(Bodywork& w) {
  // Heights in the trunk, head and arms count from the ground and not from the hips.
  w.PaintBody();
  w.b.RoundBox({0, 2.82f, 0}, {2.1f, 1.55f, 1.8f}, 0.62f, w.IsNear() ? 3 : 1);
  w.b.Paint(kWhite, Surface::Paint);
  w.b.Ball({0, 2.8f, 0.72f}, {0.56f, 0.56f, 0.26f}, Round(w));
  w.b.Paint(kGlow, Surface::Lamp, kAlwaysOn);
  w.b.Ball({0, 2.8f, 0.88f}, {0.3f, 0.3f, 0.17f}, Round(w));
  // Its driver sees it from behind all the time.
  w.b.Paint(kSteel, Surface::Metal);
  w.b.RoundBox({0, 2.9f, -0.95f}, {1.2f, 0.95f, 0.5f}, 0.16f, 1);
  for (float side : {-0.32f, 0.32f}) {
    w.b.Paint(kRed, Surface::Paint);
    w.b.Capsule({side, 2.6f, -1.22f}, {side, 3.2f, -1.22f}, 0.22f, 0.22f, Round(w));
    w.b.Paint(kGlow, Surface::Lamp, kAlwaysOn);
    // Slightly wider than the capsule, 0.235 against 0.22, so that the ring shows around it.
    w.b.Rod({side, 2.82f, -1.22f}, {side, 2.98f, -1.22f}, 0.235f, 0.235f, Round(w));
  }
}

void Head(Bodywork& w) {
  w.b.Paint(kSteel, Surface::Paint);
  w.b.RoundBox({0, 3.9f, 0.05f}, {1.25f, 0.78f, 1.05f}, 0.32f, Steps(w));
  w.b.Paint(kDark);
  w.b.RoundBox({0, 3.92f, 0.44f}, {0.98f, 0.4f, 0.36f}, 0.16f, 1);
  w.b.Rod({0, 4.25f, 0}, {0, 4.42f, 0}, 0.03f, 0.03f, 4);
  for (float side : {-1.0f, 1.0f}) {
    w.b.Paint(kGlow, Surface::Lamp, kAlwaysOn);
    w.b.Ball({side * 0.22f, 3.93f, 0.6f}, {0.11f, 0.13f, 0.05f}, 8);
    w.PaintBody();
    w.b.Ball({side * 0.62f, 3.9f, 0.05f}, {0.12f, 0.2f, 0.2f}, 8);
  }
  w.b.Paint(kRed, Surface::Lamp, kAlwaysOn);
  w.b.Ball({0, 4.44f, 0}, {0.09f, 0.09f, 0.09f}, 8);
}

// Its forearms are the rocket pods.
void Arm(Bodywork& w, float side) {
  w.b.Paint(kRed, Surface::Paint);
  w.b.Ball({side * 1.22f, 3.22f, 0}, {0.42f, 0.42f, 0.42f}, Round(w));
  w.b.Paint(kDark);
  w.b.Rod({side * 1.3f, 3.1f, 0}, {side * 1.42f, 2.6f, -0.1f}, 0.17f, 0.17f, 6);
  // Turned so that the second number of each profile point runs forwards: 1.4 ends at z 1.0.
  auto forwards = w.b.At({side * 1.42f, 2.55f, -0.4f}, Quat::FromEuler(90, 0, 0));
  w.b.Paint(kSteel, Surface::Metal);
  w.b.Turned({{0, 0}, {0.24f, 0.04f}, {0.34f, 0.3f}, {0.34f, 1.1f}}, Round(w));
  w.PaintBody();
  w.b.Turned({{0.34f, 1.1f}, {0.4f, 1.12f}, {0.4f, 1.38f}, {0.27f, 1.4f}}, Round(w));
  w.b.Paint(kDark);
  // Goes back inside from the muzzle's edge and closes at radius 0, which makes a mouth 0.15 deep.
  // The three profiles share their end points, so no gap opens between the colours.
  w.b.Turned({{0.27f, 1.4f}, {0.25f, 1.25f}, {0, 1.25f}}, Round(w));
}

void FarRobot(Bodywork& w) {
  w.b.Paint(kSteel);
  for (float side : {-1.0f, 1.0f}) w.Box({side * Limbs::kHipX, 1, 0.1f}, {0.6f, 2, 0.7f});
  // The legs come before this and all the rest after it, as in the detailed robot, so that only
  // the upper part turns.
  w.Begin(BodyPart::Turret);
  w.Box({0, 3.9f, 0}, {1.2f, 0.75f, 1});
  w.Box({0, 2.75f, 0.2f}, {3.5f, 0.7f, 1});
  w.PaintBody();
  w.Box({0, 2.8f, 0}, {2, 1.5f, 1.7f});
}

engine::ModelRef MakeLimb(void (*build)(Bodywork&)) {
  // Built without a joint around it, so each limb has its own upper joint as origin.
  Bodywork work(0);
  build(work);
  return engine::Model::Make(work.b.Take(), {.simplify = false});
}

}  // namespace

// The knee points forwards.
RobotLimbs::Bend RobotLimbs::Reach(float ahead, float below) {
  // A target out of reach keeps its direction but is drawn in to 1.619, or pushed out to 0.3.
  // Within these limits the three lengths form a triangle, and acos gets a value it can take.
  float reach = engine::Clamp(std::hypot(ahead, below), 0.3f, kThigh + kShin - 0.001f);
  auto angleBetween = [](float a, float b, float across) {
    // The law of cosines: the angle between sides a and b that lies opposite across.
    return std::acos((a * a + b * b - across * across) / (2 * a * b)) * engine::kRadToDeg;
  };
  float forwards = std::atan2(ahead, below) * engine::kRadToDeg;
  // A negative hip angle swings the thigh forwards. The knee turns by what its inner angle lacks
  // to 180, so a straight leg gives nearly 0.
  return {-forwards - angleBetween(kThigh, reach, kShin), 180 - angleBetween(kThigh, kShin, reach)};
}

const RobotLimbs& TheRobotLimbs() {
  static const auto& limbs =
      *new RobotLimbs{MakeLimb(Pelvis), MakeLimb(Thigh), MakeLimb(Shin), MakeLimb(Foot)};
  return limbs;
}

void Ironpal(Bodywork& w) {
  // The measures down to the lamp come before the branch for distance, so the far robot has the
  // same box, seat and pivot.
  w.boxes = {{{0, 2.25f, 0}, {1.7f, 4.5f, 1.5f}}};
  w.driver = {0, 2.45f, -0.15f};
  w.eyes = {0, 3.19f, 0};
  w.motor = {0, 3.3f, -1};
  w.turret = Vec3(0, Limbs::kHipHeight, 0);
  // The foremost point of the lens in Trunk: 0.88 + 0.17 = 1.05.
  w.Lamp(LampSpot::Kind::Head, {0, 2.8f, 1.05f});
  if (w.IsFar()) return FarRobot(w);
  StandingLegs(w);
  w.Begin(BodyPart::Turret);
  Trunk(w);
  Head(w);
  for (float side : {-1.0f, 1.0f}) Arm(w, side);
}

}  // namespace vehicles
