/*
 * Builds the shapes of four giants and puts them in a caller's map by name. Small draw functions
 * make the mesh of one body part each, in that part's own coordinates, and the Make functions hang
 * those parts on named parents and fill in poses that refer to parts by the same names. Paint sets
 * the colour for the draws after it, so the order of calls decides how a part looks. Angles are in
 * degrees, y is up and z is forward. The lengths in a mesh, in the part offsets and in the poses
 * depend on each other and have to change together.
 */
#include <cmath>

#include "game/npc/giants/giant_shape.h"

namespace npc {

// --- Grumlo: it has walked through the Fair, and wears what it found there ---

namespace {

// The palettes are not private to their section: kCream also colours teeth and trim on the Spider
// and the Deer, and kTongue below is the Deer's tongue too.
constexpr uint32_t kCream = 0xFFF3D8, kPlum = 0x8A5FD0, kPlumDark = 0x6A45AC, kPlumLight = 0xB893EE;
constexpr uint32_t kMaw = 0x5A1F3C, kTongue = 0xF0708A, kTentRed = 0xE23D3D, kGold = 0xFFC531;

// Centred on the Body part's origin. Both the body and the jaw place their features on this one
// lump, so changing its radii moves the mouth, teeth and eyes together.
const Lump kGrumlo{{}, {3.35f, 3.15f, 3.1f}, 0.1f};

void GrumloBody(MeshBuilder& b) {
  b.Paint(kPlum, Surface::Skin);
  kGrumlo.Draw(b, 28);
  b.Paint(kPlumDark, Surface::Skin);
  for (Vec2 at : {Vec2(120, 30), Vec2(150, 5), Vec2(-140, 25), Vec2(-115, -5), Vec2(180, 35), Vec2(75, 35)})
    kGrumlo.Pad(b, at, 14, 12, 12, 0.12f, 10);
  b.Paint(kMaw);
  // The maw and the lip around it take the same centre and sizes. Change one alone and the rim
  // leaves the edge of the opening.
  kGrumlo.Pad(b, {0, -8}, 44, 16, 30, 0.16f, 24);
  b.Paint(kPlumDark, Surface::Skin);
  kGrumlo.Lip(b, {0, -8}, 44, 16, 30, 0.16f);
  b.Paint(kTongue, Surface::Skin);
  kGrumlo.Pad(b, {4, -24}, 20, 10, 12, 0.35f, 12);
  b.Paint(kCream);
  for (float yaw : {-30.0f, -17.0f, 3.0f, 16.0f, 29.0f}) {
    // The outer teeth start lower, so the row curves with the mouth: yaw 3 gives a pitch of 6.7,
    // yaw -30 gives 4.
    Vec3 root = kGrumlo.At(yaw, 7 - std::fabs(yaw) * 0.1f, 0.05f);
    Tooth(b, root, {0, -0.62f, 0.05f}, 0.2f);
  }
  Eye(b, kGrumlo.At(-17, 41, -0.15f), 0.95f, {0.12f, -0.3f, 1}, kPlumDark, -12, 15);
  Eye(b, kGrumlo.At(20, 38, -0.08f), 0.66f, {-0.12f, -0.3f, 1}, kPlumDark, -6, 18);
}

// Drawn on the body's lump although it is a part of its own. That fits only because MakeGrumlo
// adds Jaw at a zero offset from Body; it also means the jaw swings about the body's centre, not
// about a hinge at the mouth.
void GrumloJaw(MeshBuilder& b) {
  b.Paint(kPlumLight, Surface::Skin);
  kGrumlo.Pad(b, {0, -30}, 54, 22, 30, 0.5f, 24);
  kGrumlo.Lip(b, {0, -30}, 47, 20, 30, 0.2f, 0.5f);
  b.Paint(kCream);
  Tooth(b, kGrumlo.At(-30, -12, 0.22f), {-0.15f, 1.15f, 0.1f}, 0.3f);
  Tooth(b, kGrumlo.At(31, -12, 0.22f), {0.15f, 0.85f, 0.1f}, 0.27f);
  Tooth(b, kGrumlo.At(12, -9, 0.25f), {0, 0.4f, 0.05f}, 0.17f);
}

// A tent as a hat.
void GrumloHat(MeshBuilder& b) {
  // The result of At is held in a local that nothing reads: the placement applies while that local
  // is in scope, so it must stay a named variable. The same pattern is used for ears, teeth, boots
  // and antlers below.
  auto place = b.At({}, {}, {1.15f, 1.15f, 1.15f});
  // Twelve sectors of 30 degrees close the circle. The count has to be even for the stripes to
  // alternate across the seam, where cream sector 11 meets red sector 0.
  for (int i = 0; i < 12; ++i) {
    b.Paint(i & 1 ? kCream : kTentRed);
    float from = float(i) * 30;
    // Wall, roof and the underside of the eaves. Roof and underside share the point {1.62, 0.3},
    // which keeps the edge closed.
    b.Turned({{1.38f, -0.35f}, {1.3f, 0.45f}}, 2, false, from, from + 30);
    b.Turned({{1.62f, 0.3f}, {0.75f, 0.95f}, {0.1f, 1.75f}}, 2, false, from, from + 30);
    b.Turned({{1.3f, 0.1f}, {1.5f, 0.1f}, {1.62f, 0.3f}}, 2, false, from, from + 30);
  }
  b.Paint(kGold);
  b.Rod({0, 1.6f, 0}, {0, 2.45f, 0}, 0.06f, 0.06f, 5);
  b.Paint(0x2E86AB);
  b.Sheet({0, 2.42f, 0}, {0.85f, 2.2f, 0.1f}, {0.85f, 2.14f, 0.1f}, {0, 1.9f, 0});
}

// It points along z.
void GrumloCannon(MeshBuilder& b) {
  // Turned profiles are pairs of radius and height around y, so the barrel is modelled upright and
  // a 90 degree pitch lays y along z. The equal x and z scales keep it round.
  auto along = b.At({}, Quat::FromEuler(90, 0, 0), {1.2f, 1.1f, 1.2f});
  b.Paint(kTentRed, Surface::Paint);
  b.Turned({{0, -1.75f}, {0.45f, -1.6f}, {0.7f, -1.1f}, {0.68f, 0.6f}, {0.6f, 2.2f}}, 16, true);
  b.Paint(kGold, Surface::Paint);
  b.Turned({{0.6f, 2.1f}, {0.84f, 2.2f}, {0.92f, 2.6f}, {0.72f, 2.65f}}, 16);
  b.Turned({{0.68f, -0.95f}, {0.8f, -0.9f}, {0.8f, -0.6f}, {0.68f, -0.55f}}, 16);
  b.Turned({{0.62f, 1.1f}, {0.74f, 1.15f}, {0.74f, 1.4f}, {0.62f, 1.45f}}, 16);
  b.Ball({0, -1.85f, 0}, {0.22f, 0.22f, 0.22f}, 8);
  b.Paint(0x3A2230, Surface::Paint);
  // The dark bore: from the rim, where the gold ring ended at {0.72, 2.65}, down the inside and
  // across to the axis, which closes the floor at height 2.0.
  b.Turned({{0.72f, 2.65f}, {0.62f, 2.0f}, {0, 2.0f}}, 16);
}

void GrumloUpperArm(MeshBuilder& b) {
  b.Paint(kPlum, Surface::Skin);
  b.Capsule({}, {0, -1.7f, 0}, 0.72f, 0.55f, 12);
}

void GrumloForearm(MeshBuilder& b) {
  b.Paint(kPlum, Surface::Skin);
  b.Capsule({}, {0, -1.35f, 0}, 0.55f, 0.78f, 12);
  b.Paint(kPlumLight, Surface::Skin);
  // Three fingers that spread as they go down: the outer ones start at x 0.45 and end at about
  // 0.61.
  for (float x : {-0.45f, 0.0f, 0.45f})
    b.Capsule({x, -1.8f, 0.1f}, {x * 1.35f, -2.45f, 0.2f}, 0.27f, 0.24f, 8);
}

void GrumloLeg(MeshBuilder& b) {
  b.Paint(kPlum, Surface::Skin);
  b.Capsule({}, {0, -1, 0}, 0.95f, 0.8f, 12);
  b.Paint(kPlumDark, Surface::Skin);
  // The box is centred at -1.42 and 0.76 tall, so its sole is at -1.8. MakeGrumlo hangs the legs
  // at height 1.8, which puts the sole on the ground at y 0.
  b.RoundBox({0, -1.42f, 0.35f}, {1.9f, 0.76f, 2.5f}, 0.38f, 2);
  b.Paint(kCream);
  for (float x : {-0.58f, 0.0f, 0.58f}) b.Ball({x, -1.5f, 1.5f}, {0.26f, 0.24f, 0.24f}, 8);
}

GiantShape MakeGrumlo() {
  GiantShape g;
  g.height = 9;
  // The braces at the end give two end points and a radius, a capsule roughly along the mesh.
  // Parts such as Jaw and Hat's parentless peers differ only in what they pass here.
  g.Add("Body", "", {0, 4.45f, 0}, GrumloBody, {{0, -0.2f, 0}, {0, 0.2f, 0}, 3.2f});
  g.Add("Jaw", "Body", {}, GrumloJaw);
  g.Add("Hat", "Body", {-1.15f, 2.85f, 0.35f}, GrumloHat, {{0, 0.2f, 0}, {0, 0.8f, 0}, 1});
  g.Add("Cannon", "Body", {2.55f, 2.85f, 0.1f}, GrumloCannon, {{0, 0, -1.3f}, {0, 0, 2.2f}, 0.75f});
  // No mesh: a named point that moves with the cannon, set between the floor of the bore and the
  // rim.
  g.Add("Muzzle", "Cannon", {0, 0, 2.7f}, nullptr);
  // Pair takes the name without a side, and the poses then use LeftUpperArm and RightUpperArm. The
  // offset is that of the right one, at positive x.
  g.Pair("UpperArm", "Body", {3.1f, 0.75f, 0.1f}, GrumloUpperArm, {{}, {0, -1.7f, 0}, 0.6f});
  g.Pair("Forearm", "UpperArm", {0, -1.75f, 0}, GrumloForearm, {{}, {0, -2, 0}, 0.7f});
  // The legs have no parent, unlike the arms, so the body can lean and sway in a pose without
  // dragging the feet along.
  g.Pair("Leg", "", {1.45f, 1.8f, 0}, GrumloLeg, {{}, {0, -1.3f, 0}, 0.9f});
  g.isRightHanded = true;
  // The right arm is in no pose's bends; this reach sets it. The target is given relative to
  // Cannon, so one hold serves all four poses though each tilts the cannon differently. The length
  // 1.75 repeats the Forearm offset above and must follow it.
  const GiantPose::Reach hold{"RightUpperArm",        "RightForearm",   1.75f,   1.9f,
                              {0.95f, -0.35f, 1.15f}, {1, -0.6f, 0.1f}, "Cannon"};
  g.poses["Stand"] = {{{"Hat", {2, 0, 24}},
                       {"Cannon", {-8, -4, 0}},
                       {"LeftUpperArm", {-6, 0, -30}},
                       {"LeftForearm", {-22, 0, 22}}},
                      {hold}};
  g.poses["Step"] = {{{"Body", {4, 7, 7}, {0.2f, 0.15f, 0}},
                      {"LeftUpperArm", {-38, 0, -26}},
                      {"RightLeg", {22, 0, 0}, {0, 0.1f, 0}},
                      {"LeftLeg", {-32, 0, 0}, {0, 0.35f, 0.2f}}},
                     {hold}};
  // A negative pitch swings a hanging limb forward: at -95 the left arm points straight ahead and
  // slightly up.
  g.poses["Strike"] = {{{"Body", {12, -22, 0}},
                        {"Jaw", {20, 0, 0}},
                        {"Hat", {-6, 0, 30}},
                        {"Cannon", {-14, -4, 0}},
                        {"LeftUpperArm", {-95, 0, -8}},
                        {"LeftForearm", {-12, 0, 8}},
                        {"LeftLeg", {-16, 0, 0}}},
                       {hold}};
  g.poses["Special"] = {{{"Body", {-5, 0, 5}},
                         {"Jaw", {25, 0, 0}},
                         {"Hat", {-8, 0, 30}},
                         {"Cannon", {14, -6, 0}},
                         {"LeftUpperArm", {-30, 0, -75}},
                         {"LeftForearm", {-30, 0, -35}},
                         {"RightLeg", {-12, 0, 0}}},
                        {hold}};
  g.glows = {{"Muzzle", {0, 0, -0.3f}, 0xFF7A2E, 0.5f, 1.6f}};
  return g;
}

// --- the Spider: it works at the Ironworks, in four pairs of boots, and its young are bombs ---

constexpr uint32_t kInk = 0x4B4590, kInkDark = 0x332F66, kLime = 0xB6E64A, kBoot = 0xFFCE2E, kSole = 0x3A3550;
// Used for the meshes, the joint offsets and the reaches alike, so a leg stays joined when these
// change. Together they allow a span of 6.6 from hip to ankle; a foot target further off cannot be
// reached.
constexpr float kThigh = 2.9f, kShin = 3.7f;

// MakeSpider also uses this lump to seat the young, so they follow if the abdomen moves. Its
// coordinates are those of the Body part.
const Lump kAbdomen{{0, 1.15f, -2.3f}, {1.8f, 1.5f, 2.0f}, 0};
const Lump kSpiderHead{{0, 0.1f, 0.95f}, {1.6f, 1.35f, 1.3f}, 0.12f};

void SpiderBody(MeshBuilder& b) {
  b.Paint(kInk, Surface::Skin);
  kAbdomen.Draw(b, 20);
  kSpiderHead.Draw(b, 16);
  b.Paint(kLime, Surface::Neon);
  for (float z : {-0.62f, -0.05f, 0.5f}) {
    Drape(
        b, 18, 2,
        [&](float u, float v) {
          // A point on a unit sphere, later scaled by the lump's radii. Here a runs about 112
          // degrees to each side of the top, leaving the belly bare. The root needs at to stay
          // within -1 to 1; with these z values it runs from -0.62 to 0.7.
          float at = z + 0.2f * v, a = (u - 0.5f) * 3.9f, r = std::sqrt(1 - at * at);
          // The middle of the band stands 6% proud of the skin and its edges sink 3% below it, so
          // no open edge shows. For z 0.5 and v 0.5, at is 0.6 and r goes from 0.8 to 0.848.
          r *= 1 + (v > 0.2f && v < 0.8f ? 0.06f : -0.03f);
          return kAbdomen.middle + Vec3(std::sin(a) * r, std::cos(a) * r, at) * kAbdomen.radii;
        },
        true);
  }
  for (float side : {-1.0f, 1.0f}) {
    Eye(b, kSpiderHead.At(side * 22, 6, -0.05f), 0.62f, {-side * 0.25f, -0.15f, 1}, kInkDark, -30, 14, 0.36f);
    b.Paint(0xFF4B3E, Surface::Neon);
    b.Ball(kSpiderHead.At(side * 53, 22), {0.24f, 0.24f, 0.24f}, 8);
    b.Ball(kSpiderHead.At(side * 66, -2), {0.18f, 0.18f, 0.18f}, 8);
    b.Ball(kSpiderHead.At(side * 49, -14), {0.14f, 0.14f, 0.14f}, 8);
  }
}

void SpiderFang(MeshBuilder& b) {
  b.Paint(kInkDark, Surface::Skin);
  b.Ball({0, -0.05f, 0}, {0.36f, 0.42f, 0.36f}, 10);
  b.Paint(kCream);
  Tooth(b, {0, -0.35f, 0.05f}, {0, -0.8f, -0.15f}, 0.22f);
}

void SpiderHelmet(MeshBuilder& b) {
  b.Paint(kBoot, Surface::Paint);
  b.Turned({{1.02f, 0}, {0.98f, 0.3f}, {0.7f, 0.66f}, {0, 0.82f}}, 16, true);
  b.Turned({{0.9f, -0.02f}, {1.25f, -0.06f}, {1.25f, 0.02f}, {1.0f, 0.08f}}, 16);
  b.Box({0, 0.62f, -0.05f}, {0.24f, 0.5f, 1.5f}, 0.1f);
  b.Paint(kCream, Surface::Lamp, 3);
  b.Ball({0, 0.42f, 0.95f}, {0.24f, 0.24f, 0.14f}, 10);
}

void SpiderThigh(MeshBuilder& b) {
  b.Paint(kInk, Surface::Skin);
  b.Capsule({}, {0, -kThigh, 0}, 0.36f, 0.26f, 8);
  b.Paint(kLime, Surface::Skin);
  // The knee ball sits where the shin part begins and covers the joint at whatever angle it bends.
  b.Ball({0, -kThigh, 0}, {0.4f, 0.4f, 0.4f}, 8);
}

void SpiderShin(MeshBuilder& b) {
  b.Paint(kInkDark, Surface::Skin);
  b.Capsule({}, {0, -kShin + 0.4f, 0}, 0.25f, 0.18f, 7);
  // Moves the origin to the ankle, so the boot is modelled around the point that the reaches put
  // in place.
  auto ankle = b.At({0, -kShin, 0}, Quat::FromEuler(22, 0, 0), {1.25f, 1.25f, 1.25f});
  b.Paint(kBoot, Surface::Skin);
  b.Rod({0, 0, 0}, {0, 0.72f, 0}, 0.29f, 0.36f, 10);
  b.Ball({0, 0, 0.28f}, {0.34f, 0.32f, 0.52f}, 10);
  b.Paint(kSole);
  // The sole's underside is at -0.35, or about -0.44 after the 1.25 scale. The foot targets in
  // MakeSpider are 0.44 high for that reason.
  b.RoundBox({0, -0.25f, 0.2f}, {0.72f, 0.2f, 1.15f}, 0.1f, 1);
}

// Serves twice: as the Body of the Spiderling and as the three young on the Spider's back.
void Bomb(MeshBuilder& b) {
  b.Paint(kInkDark, Surface::Skin);
  b.Ball({}, {0.56f, 0.56f, 0.56f}, 12);
  b.Paint(kLime, Surface::Skin);
  b.Rod({0, 0.5f, 0}, {0, 0.68f, 0}, 0.17f, 0.17f, 7);
  b.Paint(kCream);
  b.Tube({{0, 0.6f, 0}, {0, 0.85f, -0.03f}, {0.1f, 1.0f, -0.1f}}, {0.05f}, 5);
  b.Paint(0xFF7A2E, Surface::Neon);
  b.Blob({0.12f, 1.06f, -0.1f}, {0.13f, 0.13f, 0.13f}, 1, 0.5f, 1);
  for (float side : {-1.0f, 1.0f})
    Eye(b, {side * 0.21f, 0.12f, 0.42f}, 0.19f, {-side * 0.2f, 0, 1}, kInkDark, -30, 0, 0.5f);
}

// Half its legs: the other half is the same, turned a little.
void BombLegs(MeshBuilder& b) {
  for (int i = 0; i < 4; ++i) {
    auto turn = b.At({}, 33 + 90 * float(i));
    b.Paint(kInk, Surface::Skin);
    b.Tube({{0, 0, 0.4f}, {0, 0.16f, 0.85f}, {0, -0.62f, 1.0f}}, {0.07f}, 5);
    b.Paint(kBoot, Surface::Skin);
    // The feet reach down to -0.74, and the Spiderling's Body is at 0.75, so they just meet the
    // ground.
    b.Ball({0, -0.64f, 1.06f}, {0.12f, 0.1f, 0.18f}, 6);
  }
}

GiantShape MakeSpiderling() {
  GiantShape g;
  g.height = 1.8f;
  // Both ends are the same point, which makes the capsule a ball.
  g.Add("Body", "", {0, 0.75f, 0}, Bomb, {{}, {}, 0.6f});
  g.Add("LegsA", "Body", {}, BombLegs);
  g.Add("LegsB", "Body", {}, BombLegs);
  // LegsA and LegsB are the same mesh at the same place, so each pose has to turn LegsB or the two
  // sets coincide. Here the legs of A stand at 33, 123 and so on, those of B at 57, 147 and so on.
  g.poses["Stand"].bends = {{"LegsB", {0, 24, 0}}};
  g.poses["Step"].bends = {
      {"Body", {0, 0, 6}, {0, 0.08f, 0}}, {"LegsA", {0, -10, 8}}, {"LegsB", {0, 34, -8}}};
  g.poses["Strike"].bends = {
      {"Body", {-22, 0, 0}, {0, 0.9f, 0}}, {"LegsA", {0, -8, 6}}, {"LegsB", {8, 30, 0}}};
  // The same point as the spark at the end of the fuse in Bomb.
  g.glows = {{"Body", {0.12f, 1.06f, -0.1f}, 0xFF7A2E, 0.7f, 0.9f}};
  return g;
}

GiantShape MakeSpider() {
  GiantShape g;
  g.height = 5;
  g.Add("Body", "", {0, 2.35f, 0}, SpiderBody, {{0, 0.1f, 0.7f}, {0, 1, -2.2f}, 1.4f});
  g.Add("Helmet", "Body", {0, 0.95f, 1.05f}, SpiderHelmet);
  g.Pair("Fang", "Body", {0.45f, -0.72f, 1.95f}, SpiderFang);
  for (int i = 0; i < 3; ++i) {
    // Yaws of 128, 180 and 232 fan the young over the back, with the middle one seated higher.
    // Their names, Young1 to Young3, have to match the bends of Stand.
    float yaw = 180 + 52 * float(i - 1);
    g.Add("Young" + std::to_string(i + 1), "Body", kAbdomen.At(yaw, i == 1 ? 62 : 48, 0.32f), Bomb);
  }
  // These references are kept while later lookups insert further poses, so poses must be a
  // container that does not move its elements on insertion, as std::map is.
  GiantPose &stand = g.poses["Stand"], &step = g.poses["Step"], &strike = g.poses["Strike"],
            &special = g.poses["Special"];
  stand.bends = {
      {"Helmet", {4, 0, 8}}, {"Young1", {-15, 20, 0}}, {"Young2", {-15, 0, 0}}, {"Young3", {-15, -20, 0}}};
  step.bends = {{"Body", {2, 4, 3}, {0, 0.12f, 0}}};
  strike.bends = {
      {"Body", {14, 0, 0}, {0, 0.1f, 0.9f}}, {"LeftFang", {-35, 0, -18}}, {"RightFang", {-35, 0, 18}}};
  special.bends = {{"Body", {-20, 0, 0}, {0, 0.5f, 0}},
                   {"Helmet", {-4, 0, 15}},
                   {"LeftFang", {-25, 0, -16}},
                   {"RightFang", {-25, 0, 16}}};
  // Yaw from straight ahead and distance of the foot, for each leg from front to back. The front
  // and rear pairs reach further than the middle ones.
  const float angles[4] = {28, 66, 112, 150}, reach[4] = {5, 4.5f, 4.5f, 5};
  for (int i = 0; i < 8; ++i) {
    const int k = i % 4;
    const float side = i < 4 ? 1.0f : -1.0f;
    // k is 0 to 3, so the added character is '1' to '4', giving names from RightLeg1 and
    // RightShin1 to LeftLeg4 and LeftShin4.
    const std::string name = i < 4 ? "Right" : "Left", leg = name + "Leg" + char('1' + k),
                      shin = name + "Shin" + char('1' + k);
    const Vec3 out = Quat::Yaw(side * angles[k]) * Vec3(0, 0, 1), up = out * 0.4f + Vec3(0, 1, 0);
    g.Add(leg, "Body", out * 0.95f + Vec3(0, -0.25f, 0.35f), SpiderThigh, {{}, {0, -kThigh, 0}, 0.4f});
    g.Add(shin, leg, {0, -kThigh, 0}, SpiderShin, {{}, {0, -kShin, 0}, 0.4f});
    // Gives one leg its foot target in one pose. The targets are measured from the ground, not
    // from Body, so planted feet stay put while the body lunges or rears.
    auto put = [&](GiantPose& pose, Vec3 foot) {
      pose.reaches.push_back({leg, shin, kThigh, kShin, foot, up});
    };
    // In Step, right legs 1 and 3 and left legs 2 and 4 lift and go forward by 0.6 while the other
    // four slide back by 0.6. In Strike and Special only the front pair, k 0, leaves this spot.
    const Vec3 foot = out * reach[k] + Vec3(0, 0.44f, 0.3f);
    put(stand, foot);
    // Every other foot is in the air.
    put(step, foot + ((k + (i < 4)) % 2 ? Vec3(0, 0.9f, 0.6f) : Vec3(0, 0, -0.6f)));
    put(strike, k == 0 ? Vec3(side * 1.2f, 2.4f, 6.2f) : foot);
    put(special, k == 0 ? Vec3(side * 4.1f, 6.9f, 3.9f) : foot);
  }
  g.glows = {{"Helmet", {0, 0.42f, 1.0f}, 0xFFF3D8, 0.8f, 2.6f},
             {"Body", {0, 2.4f, -2.8f}, 0xB6E64A, 0.3f, 5}};
  return g;
}

// --- the Deer: it has eaten the neon sign of the golf club, and found the socks ---

constexpr uint32_t kFur = 0xB9774A, kFurDark = 0x85502F, kFurLight = 0xF3D9B1, kPink = 0xFF5FA2,
                   kCyan = 0x42D9E8;
// The two add up to 3.4, the height of the hips in MakeDeer (3.95 - 0.55), so straight legs put
// the hooves exactly at y 0. Change one and the body height has to follow.
constexpr float kDeerThigh = 1.65f, kDeerShin = 1.75f;

const Lump kTrunk{{}, {1.1f, 1.05f, 1.85f}, 0};
const Lump kSkull{{0, 0.15f, 0.25f}, {0.8f, 0.75f, 0.85f}, 0};
const Lump kSnout{{0, -0.22f, 1.35f}, {0.66f, 0.46f, 0.95f}, 0};

void DeerBody(MeshBuilder& b) {
  b.Paint(kFur, Surface::Skin);
  kTrunk.Draw(b, 20);
  b.Paint(kFurLight, Surface::Skin);
  kTrunk.Pad(b, {0, -62}, 60, 30, 26, 0.16f, 16);
  b.Ball({0, 0.55f, -2.05f}, {0.32f, 0.42f, 0.34f}, 8);
  for (Vec2 at : {Vec2(75, 40), Vec2(100, 22), Vec2(120, 46), Vec2(-75, 40), Vec2(-100, 22), Vec2(-120, 46)})
    kTrunk.Pad(b, at, 8, 8, 8, 0.1f, 8);
}

void DeerNeck(MeshBuilder& b) {
  b.Paint(kFur, Surface::Skin);
  b.Capsule({}, {0, 1.75f, 0}, 0.62f, 0.42f, 12);
}

void DeerHead(MeshBuilder& b) {
  b.Paint(kFur, Surface::Skin);
  kSkull.Draw(b, 14);
  kSnout.Draw(b, 14);
  b.Paint(0x4A2A38, Surface::Skin);
  b.Ball({0, 0.06f, 2.2f}, {0.42f, 0.32f, 0.3f}, 10);
  b.Paint(kCream);
  for (int i = -3; i <= 3; ++i) {
    auto tooth = b.At(kSnout.middle + Vec3(0, -0.3f, 0), float(i) * 24);
    // Turning by 24 degrees a tooth spreads the row to 72 on each side. The squared term draws the
    // outer ones in, from 0.72 at the front to 0.495 at the ends, since the snout is narrower than
    // it is long.
    b.Box({0, 0, 0.72f - 0.025f * float(i * i)}, {0.26f, 0.34f, 0.1f}, 0.04f);
  }
  Eye(b, {-0.56f, 0.68f, 0.72f}, 0.5f, {-0.35f, 0.25f, 1}, kFurDark, -34, 4, 0.22f);
  Eye(b, {0.56f, 0.68f, 0.72f}, 0.5f, {0.1f, -0.35f, 1}, kFurDark, -16, 14, 0.26f);
  for (float side : {-1.0f, 1.0f}) {
    auto ear = b.At({side * 0.72f, 0.3f, -0.1f}, Quat::FromEuler(0, side * 20, -side * 82));
    b.Paint(kFur, Surface::Skin);
    b.Ball({0, 0.55f, 0}, {0.28f, 0.6f, 0.12f}, 12);
    b.Paint(0xF2A0A8, Surface::Skin);
    b.Ball({0, 0.55f, 0.07f}, {0.16f, 0.44f, 0.09f}, 12);
  }
}

void DeerJaw(MeshBuilder& b) {
  b.Paint(kFurLight, Surface::Skin);
  b.Ball({0, -0.18f, 0.7f}, {0.52f, 0.24f, 0.82f}, 12);
  b.Paint(kCream);
  for (int i = -2; i <= 2; ++i) {
    auto tooth = b.At({0, 0.02f, 0.7f}, float(i) * 26);
    b.Box({0, 0, 0.66f - 0.03f * float(i * i)}, {0.22f, 0.26f, 0.09f}, 0.03f);
  }
}

void DeerAntlers(MeshBuilder& b) {
  for (float side : {-1.0f, 1.0f}) {
    // One set of points serves both antlers: an x scale of -1 mirrors it for the left.
    auto place = b.At({side * 0.25f, 0, 0}, {}, {side, 1, 1});
    b.Paint(kPink, Surface::Neon);
    b.Tube({{0, -0.1f, 0},
            {0.35f, 0.38f, -0.15f},
            {1.0f, 0.58f, -0.25f},
            {1.75f, 0.75f, -0.2f},
            {2.25f, 1.15f, 0},
            {2.3f, 1.75f, 0.2f}},
           {0.15f}, 7);
    b.Paint(kCyan, Surface::Neon);
    // Only the first list names its type; the compiler takes the element type from it, and the
    // bare lists after it would not compile alone. The tines start on or close to the beam, so
    // their roots are buried in it.
    for (const std::vector<Vec3>& tine :
         {std::vector<Vec3>{{0.55f, 0.48f, -0.18f}, {0.62f, 0.95f, -0.1f}, {0.5f, 1.5f, 0.05f}},
          {{1.15f, 0.62f, -0.25f}, {1.28f, 1.1f, -0.15f}, {1.2f, 1.7f, 0}},
          {{1.75f, 0.75f, -0.2f}, {1.82f, 1.15f, -0.1f}, {1.78f, 1.55f, 0.05f}},
          {{0.3f, 0.35f, -0.1f}, {0.55f, 0.4f, 0.6f}, {0.62f, 0.85f, 0.95f}}})
      b.Tube(tine, {0.12f}, 7);
  }
}

void DeerThigh(MeshBuilder& b) {
  b.Paint(kFur, Surface::Skin);
  b.Capsule({}, {0, -kDeerThigh, 0}, 0.4f, 0.16f, 9);
  b.Ball({0, -kDeerThigh, 0}, {0.3f, 0.3f, 0.3f}, 8);
}

// In golfer's socks.
void DeerShin(MeshBuilder& b) {
  const uint32_t bands[] = {0xF7F3E8, 0xE23D3D, 0xF7F3E8, 0x2E86AB, 0xF7F3E8};
  for (int i = 0; i < 5; ++i) {
    b.Paint(bands[i], Surface::Skin);
    // The bands run from -0.25 to -1.45. The thigh's knee ball, of radius 0.3, hides the gap above
    // them, and the hoof, which starts at -1.33, overlaps the last one.
    float y = -0.25f - 0.24f * float(i);
    b.Rod({0, y, 0}, {0, y - 0.24f, 0}, 0.21f, 0.21f, 9);
  }
  b.Paint(kFurDark, Surface::Skin);
  b.Turned({{0.4f, -kDeerShin}, {0.36f, -kDeerShin + 0.12f}, {0.22f, -kDeerShin + 0.42f}}, 9, true);
}

void DeerTongueTip(MeshBuilder& b) {
  b.Paint(kTongue, Surface::Skin);
  b.Ball({0, 0, 0.2f}, {0.52f, 0.2f, 0.7f}, 12);
}
// Exactly 1 long from its origin along z, so the z scale in a pose is the band's length. Keep it
// at unit length, or the band no longer ends at the tip.
void DeerTongueBand(MeshBuilder& b) {
  b.Paint(kTongue, Surface::Skin);
  auto flat = b.At({}, {}, {1, 0.45f, 1});
  b.Rod({}, {0, 0, 1}, 0.32f, 0.32f, 8);
}

GiantShape MakeDeer() {
  GiantShape g;
  g.height = 8;
  g.Add("Body", "", {0, 3.95f, 0}, DeerBody, {{0, 0, -0.9f}, {0, 0, 0.9f}, 1.2f});
  g.Add("Neck", "Body", {0, 0.45f, 1.3f}, DeerNeck, {{}, {0, 1.8f, 0}, 0.5f});
  g.Add("Head", "Neck", {0, 1.85f, 0}, DeerHead, {{0, 0, 0.2f}, {0, -0.2f, 1.5f}, 0.6f});
  g.Add("Antlers", "Head", {0, 0.75f, 0}, DeerAntlers, {{-1.6f, 0.8f, -0.1f}, {1.6f, 0.8f, -0.1f}, 0.5f});
  g.Add("Jaw", "Head", {0, -0.5f, 0.6f}, DeerJaw);
  g.Add("TongueBand", "Head", {0, -0.42f, 1.0f}, DeerTongueBand);
  // A sibling of TongueBand at the same offset, not its child: the band's stretch would otherwise
  // distort the tip. Nothing joins them but the numbers in the poses.
  g.Add("Tongue", "Head", {0, -0.42f, 1.0f}, DeerTongueTip);
  // A point without a mesh, carried by the tongue and 0.6 ahead of the end of its tip.
  g.Add("HitTrigger", "Tongue", {0, 0, 1.5f}, nullptr);
  g.Pair("FrontLeg", "Body", {0.72f, -0.55f, 1.15f}, DeerThigh, {{}, {0, -kDeerThigh, 0}, 0.4f});
  g.Pair("FrontShin", "FrontLeg", {0, -kDeerThigh, 0}, DeerShin, {{}, {0, -kDeerShin, 0}, 0.35f});
  g.Pair("BackLeg", "Body", {0.72f, -0.55f, -1.25f}, DeerThigh, {{}, {0, -kDeerThigh, 0}, 0.4f});
  g.Pair("BackShin", "BackLeg", {0, -kDeerThigh, 0}, DeerShin, {{}, {0, -kDeerShin, 0}, 0.35f});
  // The head's pitch nearly cancels the neck's, 34 - 30, so the face stays level. The tongue's
  // shift is the band's end: length 1.5 at pitch 62 and yaw 14 gives about {0.17, -1.32, 0.68}.
  // Recompute it whenever the band's angles or scale change.
  g.poses["Stand"].bends = {{"Neck", {34, 0, 0}},
                            {"Head", {-30, 0, 0}},
                            {"Jaw", {12, 0, 0}},
                            {"TongueBand", {62, 14, 0}, {}, {1, 1, 1.5f}},
                            {"Tongue", {62, 14, 0}, {0.17f, -1.3f, 0.68f}},
                            {"RightFrontLeg", {-4, 0, 6}},
                            {"LeftFrontLeg", {6, 0, -6}},
                            {"RightBackLeg", {-12, 0, 6}},
                            {"RightBackShin", {18, 0, 0}},
                            {"LeftBackLeg", {-6, 0, -6}},
                            {"LeftBackShin", {12, 0, 0}}};
  g.poses["Step"].bends = {{"Body", {0, 0, 2}, {0, 0.08f, 0}},
                           {"Neck", {42, 0, 0}},
                           {"Head", {-38, 0, 5}},
                           {"Tongue", {50, -20, 0}, {-0.3f, -1.15f, 0.85f}},
                           {"TongueBand", {53, -20, 0}, {}, {1, 1, 1.5f}},
                           {"RightFrontLeg", {-48, 0, 4}},
                           {"RightFrontShin", {52, 0, 0}},
                           {"LeftFrontLeg", {20, 0, -4}},
                           {"RightBackLeg", {16, 0, 4}},
                           {"LeftBackLeg", {-36, 0, -4}},
                           {"LeftBackShin", {44, 0, 0}}};
  // Antlers first.
  g.poses["Strike"].bends = {{"Body", {14, 0, 0}, {0, -0.4f, 0.6f}},
                             {"Neck", {78, 0, 0}},
                             {"Head", {-20, 0, 0}},
                             {"Jaw", {20, 0, 0}},
                             {"RightFrontLeg", {-36, 0, 12}},
                             {"LeftFrontLeg", {-36, 0, -12}},
                             {"RightFrontShin", {20, 0, 0}},
                             {"LeftFrontShin", {20, 0, 0}},
                             {"RightBackLeg", {10, 0, 6}},
                             {"LeftBackLeg", {10, 0, -6}}};
  // The game moves "Tongue" towards its goal and stretches the band to it.
  g.poses["Special"].bends = {{"Body", {8, 0, 0}, {0, -0.35f, 0}},
                              {"Neck", {62, 0, 0}},
                              {"Head", {-58, 0, 0}},
                              {"Jaw", {36, 0, 0}},
                              {"TongueBand", {4, 0, 0}, {}, {1, 1, 13}},
                              {"Tongue", {4, 0, 0}, {0, -0.9f, 12.9f}},
                              {"RightFrontLeg", {-30, 0, 14}},
                              {"RightFrontShin", {12, 0, 0}},
                              {"LeftFrontLeg", {-30, 0, -14}},
                              {"LeftFrontShin", {12, 0, 0}},
                              {"RightBackLeg", {6, 0, 8}},
                              {"LeftBackLeg", {6, 0, -8}}};
  g.pool = kPink;
  for (float side : {-1.0f, 1.0f}) {
    g.glows.push_back({"Antlers", {side * 1.65f, 1.1f, 0}, kPink, 0.55f, 3});
    g.glows.push_back({"Antlers", {side * 0.8f, 1.3f, 0.1f}, kCyan, 0.5f, 2.4f});
  }
  return g;
}

}  // namespace

// The only function here visible to other files. Assigning through [] replaces an entry that
// already has one of these names and leaves the rest of the map alone.
void AddCityGiants(std::map<std::string, GiantShape>& all) {
  all["Grumlo"] = MakeGrumlo();
  all["Spider"] = MakeSpider();
  all["Spiderling"] = MakeSpiderling();
  all["Deer"] = MakeDeer();
}

}  // namespace npc
