// The vehicles of the three driving jobs: the one that he begins with, and three that he earns.

#include "game/vehicles/model/bodywork.h"

namespace vehicles {

using engine::Surface;
using engine::Vec3;

namespace {

constexpr uint32_t kWhite = 0xF7F3E8, kDark = 0x39435A, kRed = 0xE23D3D, kBlue = 0x2F5FD0, kYellow = 0xFFD02E;

// A copy of the saloon, changed at compile time: what is not named here follows kSaloon when that
// changes.
constexpr CarPlan kEstate = [] {
  CarPlan plan = kSaloon;
  plan.length = 4.5f, plan.cabin = 3.15f, plan.cabinAt = -0.56f, plan.roof = 1.62f, plan.rearWindow = 0.22f;
  plan.frontAxle = 1.42f, plan.rearAxle = -1.38f;
  return plan;
}();

constexpr CarPlan kLimousine = [] {
  CarPlan plan = kSaloon;
  plan.length = 5.5f, plan.cabin = 3.55f, plan.frontAxle = 1.85f, plan.rearAxle = -1.8f;
  return plan;
}();

// The plane of its sides, and a height at which a stripe lies flat on them.
float SideOf(const CarPlan& plan) { return plan.width / 2 - 0.003f; }
float WaistOf(const CarPlan& plan) { return (plan.sill + plan.belt) / 2; }

// Called before the body is built, because the width of the cabin's room depends on wheelWidth.
void BeginOffRoader(Bodywork& w) { w.wheelRadius = 0.43f, w.wheelWidth = 0.3f; }

void BuildCoupe(Bodywork& w) {
  // The colour is the caller's to set before this, and the wheels have to be set before Car.
  w.wheelRadius = 0.35f, w.wheelWidth = 0.3f;
  w.Car(kCoupe);
  w.driver.y = 0.45f;
  if (w.IsFar()) return;
  w.b.Paint(kDark);
  w.Box({0, 1.12f, -1.92f}, {1.75f, 0.05f, 0.34f}, 0.02f);
  for (float side : {-0.6f, 0.6f}) w.b.Bar({side, 0.98f, -1.92f}, {0.06f, 0.26f, 0.2f});
}

void DressAsTaxi(Bodywork& w, const CarPlan& plan, uint32_t chequers) {
  Vec3 sign(0, plan.roof + 0.1f, plan.cabinAt - 0.03f);
  // Lamp number 3 is the one that robot.cpp calls kAlwaysOn; a parked taxi gets 4 instead.
  w.b.Paint(0xFFF3D0, Surface::Lamp, w.parked ? 4 : 3);
  w.Box(sign, {0.62f, 0.19f, 0.26f}, 0.05f);
  if (!w.IsNear()) return;
  constexpr float kSquare = 0.17f;
  // Whole squares between the axles, less 0.9 m for the wheels. The estate has 2.8 - 0.9 = 1.9 m,
  // which holds 11; the limousine has 2.75 m, which holds 16.
  int count = int((plan.frontAxle - plan.rearAxle - 0.9f) / kSquare);
  for (float side : {-1.0f, 1.0f}) {
    w.b.Paint(chequers);
    for (int i = 0; i < count; ++i) {
      // Odd squares start 0.07 higher, just where the even ones end, which makes two rows of
      // chequers. With 11 squares the first begins at -5 * 0.17 = -0.85.
      Vec3 corner(side * SideOf(plan), WaistOf(plan) + (i & 1 ? 0.1f : 0.03f),
                  kSquare * float(i - count / 2));
      w.b.Panel(corner, {0, 0, kSquare}, {0, 0.07f, 0}, {side, 0, 0});
    }
    w.b.Paint(kDark);
    // The sign is 0.26 deep, so 0.135 puts the letters 5 mm in front of its face. The back is
    // turned by 180 degrees to be readable from behind.
    auto face = w.b.At(sign + Vec3(0, -0.05f, side * 0.135f), side > 0 ? 0.0f : 180.0f);
    w.b.Letters("TAXI", 0.1f, 0.009f, 0);
  }
}

void DressAsPolice(Bodywork& w, const CarPlan& plan, uint32_t stripe, uint32_t letters) {
  float low = WaistOf(plan) - 0.08f;
  w.SideStripe(stripe, SideOf(plan), low, 0.2f, -0.85f, 0.85f);
  w.Beacons(plan.roof + 0.04f, plan.cabinAt - 0.08f, true);
  if (w.IsFar()) return;
  w.b.Paint(stripe, Surface::Paint);
  // What is built from here belongs to the bonnet, so the stripe goes with it. The switch back to
  // the shell is needed for the bumper bar and letters that follow.
  w.Begin(BodyPart::Bonnet);
  w.Bonnet(plan, -0.5f, 0.5f, 0.022f);
  w.Begin(BodyPart::Shell);
  if (!w.IsNear()) return;
  w.b.Paint(kDark);
  w.Box({0, plan.sill + 0.22f, plan.length / 2 + 0.05f}, {1.0f, 0.4f, 0.1f}, 0.03f);
  for (float side : {-1.0f, 1.0f}) {
    w.b.Paint(letters);
    // 6 mm outside the side's plane, to stand clear of the stripe beneath.
    auto door = w.b.At({side * (SideOf(plan) + 0.006f), low + 0.04f, 0}, side * 90);
    w.b.Letters("POLICE", 0.12f, 0.012f, 0);
  }
}

void PaintCross(Bodywork& w, Vec3 right, float size) {
  w.b.Paint(kRed, Surface::Paint);
  for (float side : {-1.0f, 1.0f}) {
    auto wall = w.b.At({side * right.x, right.y, right.z}, side * 90);
    // arm is half the thickness of a bar: a size of 0.64 gives two bars of 0.64 by 0.2.
    float half = size / 2, arm = size / 6.4f;
    w.b.Panel({-half, -arm, 0}, {size, 0, 0}, {0, 2 * arm, 0}, {0, 0, 1});
    // 1 mm further out, as the two bars would otherwise share a plane where they cross.
    w.b.Panel({-arm, -half, 0.001f}, {2 * arm, 0, 0}, {0, size, 0}, {0, 0, 1});
  }
}

// With a box for the stretcher, up to this height.
void BuildRescueVan(Bodywork& w, const CarPlan& plan, uint32_t color, float top) {
  w.color = color;
  w.Car(plan);
  w.SideStripe(kRed, SideOf(plan), WaistOf(plan) + 0.08f, 0.2f, -0.85f, 0.85f);
  w.Beacons(plan.roof + 0.05f, 0.35f, false);
  // Its rear face lies 5 cm ahead of the van's end. With a length of 4.9 it reaches from -2.4 to
  // -0.3.
  BodyBox box{{0, (plan.belt + top) / 2, 1.1f - plan.length / 2},
              {plan.width - 0.02f, top - plan.belt, 2.1f}};
  // Registered in full and at every distance; only the visible box below is shortened.
  w.boxes.push_back(box);
  if (w.IsFar()) return;
  const float intoCab = std::max(0.0f, box.center.z + box.size.z / 2 - (w.driver.z - 0.4f));
  // Moving back by half of what is cut off keeps the rear face in place: 2.1 around -1.35 becomes
  // 1.8 around -1.5, and both end at -2.4.
  const Vec3 center = box.center - Vec3(0, 0, intoCab / 2);
  w.PaintBody();
  w.Box(center, box.size - Vec3(0, 0, intoCab), 0.08f);
  PaintCross(w, center + Vec3(box.size.x / 2 + 0.005f, 0, 0), 0.6f * box.size.y);
}

}  // namespace

// The vehicles below keep one order: colour and wheels, then the body, then what is laid onto it.
void Taxi(Bodywork& w) {
  w.color = kYellow;
  w.Car(kSaloon);
  DressAsTaxi(w, kSaloon, kDark);
}

void TaxiEstate(Bodywork& w) {
  w.color = 0xF6E3A1;
  w.Car(kEstate);
  DressAsTaxi(w, kEstate, 0x1F9E89);
}

void TaxiLimousine(Bodywork& w) {
  w.color = 0x39435A;
  w.Car(kLimousine);
  DressAsTaxi(w, kLimousine, 0xFFC531);
}

void TaxiSport(Bodywork& w) {
  w.color = 0xFFC531;
  BuildCoupe(w);
  DressAsTaxi(w, kCoupe, kDark);
}

void PoliceCar(Bodywork& w) {
  w.color = 0xF1F2F5;
  w.Car(kSaloon);
  DressAsPolice(w, kSaloon, kBlue, kWhite);
}

void PoliceCruiser(Bodywork& w) {
  w.color = kBlue;
  w.Car(kEstate);
  DressAsPolice(w, kEstate, kWhite, kBlue);
}

void PoliceOffRoader(Bodywork& w) {
  w.color = 0xF1F2F5;
  BeginOffRoader(w);
  w.Car(kOffRoader);
  DressAsPolice(w, kOffRoader, 0x2A3C6B, 0xFFC531);
}

void PoliceInterceptor(Bodywork& w) {
  w.color = 0x2A3450;
  BuildCoupe(w);
  DressAsPolice(w, kCoupe, kWhite, kBlue);
}

void Ambulance(Bodywork& w) { BuildRescueVan(w, kVan, kWhite, 2.25f); }

void AmbulanceVan(Bodywork& w) {
  // A local copy, so the plain ambulance keeps the van's own measures.
  CarPlan plan = kVan;
  plan.length = 4.9f, plan.cabin = 4.15f, plan.frontAxle = 1.6f, plan.rearAxle = -1.5f;
  BuildRescueVan(w, plan, 0xF4D94B, 2.45f);
}

void AmbulanceOffRoader(Bodywork& w) {
  BeginOffRoader(w);
  BuildRescueVan(w, kOffRoader, 0xF28A2E, 2.2f);
}

void AmbulanceRapid(Bodywork& w) {
  w.color = kWhite;
  w.Car(kEstate);
  w.SideStripe(kRed, SideOf(kEstate), WaistOf(kEstate) - 0.08f, 0.2f, -0.9f, 0.95f);
  w.Beacons(kEstate.roof + 0.04f, -0.3f, false);
  if (w.IsFar()) return;
  w.b.Paint(kRed, Surface::Paint);
  // No switch back to the shell here, since the stripe is the last thing built.
  w.Begin(BodyPart::Bonnet);
  w.Bonnet(kEstate, -0.5f, 0.5f, 0.022f);
}

}  // namespace vehicles
