#include <cmath>

#include "game/npc/giants/giant_shape.h"

namespace npc {
namespace {

constexpr uint32_t kCream = 0xFFF3D8, kMaw = 0x4A1A36, kTongue = 0xF0708A;

// --- Old Cap: a mushroom so old that moss is his beard and young ones grow on his hat ---

constexpr uint32_t kWine = 0x6A2F6E, kStalk = 0xF0DDBE, kRoot = 0xC9A27C, kMoss = 0x6FA544, kShine = 0x9BF5D0;

// Round the cap, u from its front, and from its top, v; its rim hangs in waves and leaves his face free.
Vec3 OnCap(float u, float v) {
  float a = u * 2 * engine::kPi, r = 2.15f * std::sin(v * engine::kPi / 2);
  float y = 1.3f * std::cos(v * engine::kPi / 2) + 0.08f * v * v * std::sin(a * 5 + 1) +
            v * v * (0.42f * std::cos(a) - 0.3f);
  return {std::sin(a) * r, y, std::cos(a) * r};
}

void CapHat(MeshBuilder& b) {
  b.Paint(kWine, Surface::Skin);
  Drape(b, 40, 8, OnCap, true);
  b.Paint(0xE8BFA0, Surface::Skin);
  Drape(
      b, 40, 1,
      [](float u, float v) {
        Vec3 rim = OnCap(u, 1);
        return Vec3::Lerp(rim, {rim.x * 0.25f, -0.05f, rim.z * 0.25f}, v);
      },
      true);
  b.Paint(kShine, Surface::Lamp);
  const Vec3 spots[] = {{0.02f, 0.62f, 0.42f}, {0.17f, 0.5f, 0.34f}, {0.32f, 0.72f, 0.36f},
                        {0.47f, 0.45f, 0.4f},  {0.6f, 0.74f, 0.34f}, {0.72f, 0.4f, 0.32f},
                        {0.9f, 0.55f, 0.3f},   {0.5f, 0.85f, 0.2f}};
  for (Vec3 s : spots) {
    Vec3 at = OnCap(s.x, s.y), out = Vec3::Cross(OnCap(s.x, s.y + 0.02f) - at, OnCap(s.x + 0.02f, s.y) - at);
    auto place = b.Along(at, at + out * (out.y < 0 ? -1.0f : 1.0f));
    b.Ball({}, {s.z, 0.12f, s.z}, 10);
  }
  const uint32_t young[] = {0xFFB347, 0x42B9D8, 0xB565D8};
  for (int i = 0; i < 3; ++i) {
    Vec3 foot = OnCap(0.79f + 0.05f * float(i), 0.36f + 0.12f * float(i & 1));
    float tall = 0.5f - 0.1f * float(i);
    b.Paint(kStalk, Surface::Skin);
    b.Rod(foot, foot + Vec3(0.05f, tall, 0), 0.09f, 0.07f, 5);
    b.Paint(young[i], Surface::Skin);
    auto place = b.At(foot + Vec3(0.05f, tall, 0));
    b.Turned({{0.28f, 0}, {0.2f, 0.14f}, {0, 0.22f}}, 8, true);
  }
}

void CapBody(MeshBuilder& b) {
  b.Paint(kStalk, Surface::Skin);
  b.Turned({{0, -0.95f}, {0.8f, -0.85f}, {1.08f, -0.35f}, {0.95f, 0.4f}, {0.8f, 1.1f}, {0.85f, 1.7f}}, 16,
           true);
  Eye(b, {-0.34f, 1.2f, 0.68f}, 0.27f, {0.1f, -0.2f, 1}, 0xC9A27C, -8, 16, 0.45f);
  Eye(b, {0.34f, 1.2f, 0.68f}, 0.27f, {-0.1f, -0.2f, 1}, 0xC9A27C, -8, 16, 0.45f);
  b.Paint(0xE08A7A, Surface::Skin);
  b.Ball({0, 0.9f, 1.02f}, {0.25f, 0.3f, 0.3f}, 10);
  // The beard: locks in three rows, the longest below.
  for (int row = 2; row >= 0; --row) {
    b.Paint(row == 1 ? 0x7DB04E : kMoss, Surface::Skin);
    for (int i = 0; i < 6 - row; ++i) {
      float yaw = (float(i) - 0.5f * float(5 - row)) * 23, top = 0.68f - 0.34f * float(row),
            bend = i & 1 ? 0.09f : -0.05f;
      Vec3 out = Quat::Yaw(yaw) * Vec3(0, 0, 1), root = out * (0.86f + 0.03f * float(row)) + Vec3(0, top, 0);
      b.Tube({root, root + Vec3(bend, -0.32f, 0) + out * 0.14f, root + Vec3(-bend, -0.85f, 0) + out * 0.04f},
             {0.24f, 0.22f, 0.06f}, 8);
    }
  }
  b.Paint(0x86BB55, Surface::Skin);
  for (float side : {-1.0f, 1.0f})
    b.Tube({{side * 0.05f, 0.7f, 1.1f}, {side * 0.42f, 0.66f, 1.04f}, {side * 0.85f, 0.85f, 0.8f}},
           {0.17f, 0.15f, 0.05f}, 7);
}

void CapUpperArm(MeshBuilder& b) {
  b.Paint(kRoot, Surface::Skin);
  b.Tube({{0, 0.1f, 0}, {0.05f, -0.5f, 0.04f}, {0, -1.05f, 0}}, {0.26f, 0.2f, 0.2f}, 8);
}
void CapForearm(MeshBuilder& b) {
  b.Paint(kRoot, Surface::Skin);
  b.Tube({{}, {-0.04f, -0.4f, 0}, {0, -0.9f, 0}}, {0.2f, 0.22f, 0.3f}, 8);
  b.Blob({0, -1.2f, 0}, {0.5f, 0.5f, 0.5f}, 2, 0.25f, 0.5f);
  b.Paint(kMoss, Surface::Skin);
  b.Ball({0.1f, -0.95f, -0.3f}, {0.3f, 0.24f, 0.24f}, 7);
}
void CapLeg(MeshBuilder& b) {
  b.Paint(kRoot, Surface::Skin);
  b.Capsule({}, {0, -0.35f, 0}, 0.36f, 0.36f, 8);
  b.Ball({0, -0.5f, 0.16f}, {0.42f, 0.3f, 0.6f}, 10);
}

GiantShape MakeOldCap() {
  GiantShape g;
  g.height = 4;
  g.Add("Body", "", {0, 1.3f, 0}, CapBody, {{0, -0.3f, 0}, {0, 1, 0}, 0.95f});
  g.Add("Cap", "Body", {0, 1.42f, 0}, CapHat, {{-1, 0.3f, 0}, {1, 0.3f, 0}, 0.95f});
  g.Add("Mouth", "Body", {0, 0.6f, 1}, nullptr);
  g.Pair("UpperArm", "Body", {0.95f, 0.75f, 0.1f}, CapUpperArm, {{}, {0, -1, 0}, 0.25f});
  g.Pair("Forearm", "UpperArm", {0, -1.05f, 0}, CapForearm, {{}, {0, -1.2f, 0}, 0.45f});
  g.Pair("Leg", "", {0.5f, 0.78f, 0}, CapLeg, {{}, {0, -0.5f, 0}, 0.4f});
  g.poses["Stand"].bends = {{"Cap", {0, 0, 5}},
                            {"RightUpperArm", {10, 0, 34}},
                            {"RightForearm", {-28, 0, -22}},
                            {"LeftUpperArm", {-4, 0, -34}},
                            {"LeftForearm", {-28, 0, 22}}};
  g.poses["Step"].bends = {{"Body", {6, 8, 9}, {0.1f, 0.1f, 0}},
                           {"Cap", {4, 0, -6}},
                           {"RightUpperArm", {34, 0, 26}},
                           {"LeftUpperArm", {-44, 0, -26}},
                           {"RightLeg", {-40, 0, 0}, {0, 0.15f, 0.1f}},
                           {"LeftLeg", {28, 0, 0}}};
  g.poses["Strike"].bends = {{"Body", {10, -38, 0}},          {"Cap", {8, 0, -8}},
                             {"RightUpperArm", {-86, 0, 30}}, {"RightForearm", {-8, 0, 0}},
                             {"LeftUpperArm", {30, 0, -50}},  {"LeftForearm", {-30, 0, 10}},
                             {"RightLeg", {-30, 38, 0}}};
  g.poses["Slam"].bends = {{"Body", {-12, 0, 0}, {0, 0.12f, 0}},
                           {"Cap", {-16, 0, -4}},
                           {"RightUpperArm", {-150, 0, 40}},
                           {"RightForearm", {-35, 0, -25}},
                           {"LeftUpperArm", {-150, 0, -40}},
                           {"LeftForearm", {-35, 0, 25}},
                           {"RightLeg", {-20, 0, 0}}};
  g.poses["Summon"].bends = {
      {"Body", {16, 0, 0}},         {"Cap", {26, 0, 0}, {0, 0.35f, 0.3f}}, {"RightUpperArm", {-10, 0, 95}},
      {"RightForearm", {0, 0, 50}}, {"LeftUpperArm", {-10, 0, -95}},       {"LeftForearm", {0, 0, -50}}};
  g.pool = kShine;
  g.glows = {{"Cap", {0, 1, 0}, kShine, 0.35f, 4}};
  return g;
}

// --- Big Brr: he has a cold, and cannot get warm ---

constexpr uint32_t kIce = 0xA8E2F5, kFrost = 0x3F86C9, kFrostDark = 0x2A5E9E, kSnow = 0xF2F8FC,
                   kScarf = 0xFF8A2E;

const Lump kBrr{{}, {1.35f, 1.3f, 1.15f}, -0.18f};

void BrrBody(MeshBuilder& b) {
  b.Paint(kFrost, Surface::Skin);
  kBrr.Draw(b, 18);
  // Snow lies on his shoulders and hangs down in icicles.
  b.Paint(kSnow, Surface::Skin);
  Drape(
      b, 30, 6,
      [](float u, float v) {
        float hang = 6 + 13 * std::fabs(std::sin(u * 7 * engine::kPi));
        return kBrr.At(u * 360, engine::Lerp(90, 30 - hang, v), v > 0.99f ? -0.05f : 0.2f * (1 - 0.5f * v));
      },
      true);
  b.Paint(kIce, Surface::Paint);
  const Vec3 spikes[] = {{-0.6f, 0.95f, -0.5f},
                         {0.05f, 1.15f, -0.55f},
                         {0.65f, 0.9f, -0.5f},
                         {-0.3f, 0.45f, -1.0f},
                         {0.4f, 0.35f, -1.05f}};
  for (Vec3 s : spikes) {
    auto place = b.Along(s, s * 1.9f + Vec3(0, 0.15f, 0));
    b.Turned({{0.2f, -0.2f}, {0.27f, 0.55f}, {0, s.y > 0.9f ? 1.25f : 0.95f}}, 5);
  }
}

void BrrHead(MeshBuilder& b) {
  const Lump head{{}, {0.72f, 0.68f, 0.62f}, 0.1f};
  b.Paint(0x6FB3E8, Surface::Skin);
  head.Draw(b, 16);
  b.Paint(kMaw);
  head.Pad(b, {0, -28}, 42, 14, 14, 0.09f, 16);
  b.Paint(kCream);
  for (int i = -2; i <= 2; ++i) {
    Tooth(b, head.At(float(i) * 15, -15, 0.04f), {0, -0.16f, 0.02f}, 0.075f);
    Tooth(b, head.At(float(i) * 15 + 7, -42, 0.05f), {0, 0.16f, 0.02f}, 0.075f);
  }
  Eye(b, {-0.28f, 0.2f, 0.44f}, 0.23f, {0.15f, -0.15f, 1}, kFrostDark, -18, 18);
  Eye(b, {0.28f, 0.2f, 0.44f}, 0.23f, {-0.15f, -0.15f, 1}, kFrostDark, -18, 18);
  b.Paint(0xF0524A, Surface::Skin);
  b.Ball({0, 0.02f, 0.72f}, {0.2f, 0.18f, 0.2f}, 10);
  b.Paint(kIce, Surface::Paint);
  Tooth(b, {0.06f, -0.1f, 0.78f}, {0, -0.42f, 0.02f}, 0.07f);
  b.Paint(kScarf, Surface::Skin);
  b.Turned({{0.73f, 0.3f}, {0.78f, 0.42f}, {0.72f, 0.55f}}, 14, true);
  b.Turned({{0.68f, 0.5f}, {0.52f, 0.8f}, {0, 0.98f}}, 14, true);
  b.Paint(kSnow, Surface::Skin);
  b.Blob({0, 1.06f, 0}, {0.2f, 0.2f, 0.2f}, 1, 0.2f, 0.3f);
}

void BrrScarf(MeshBuilder& b) {
  b.Paint(kScarf, Surface::Skin);
  Drape(b, 20, 6, [](float u, float v) {
    float a = u * 2 * engine::kPi, c = v * 2 * engine::kPi;
    float r = 0.85f + 0.2f * std::cos(c);
    return Vec3(std::sin(a) * r * 1.05f, 0.2f * std::sin(c), std::cos(a) * r * 0.9f);
  });
  for (int i = 0; i < 4; ++i) {
    b.Paint(i & 1 ? kCream : kScarf, Surface::Skin);
    b.RoundBox({-0.5f - 0.05f * float(i), -0.22f - 0.34f * float(i), 0.92f}, {0.46f, 0.36f, 0.14f}, 0.05f, 1);
  }
}

void BrrUpperArm(MeshBuilder& b) {
  b.Paint(kSnow, Surface::Skin);
  b.Ball({0, 0.02f, 0}, {0.58f, 0.5f, 0.55f}, 14);
  b.Paint(kFrost, Surface::Skin);
  b.Capsule({}, {0, -0.95f, 0}, 0.42f, 0.36f, 10);
}
void BrrForearm(MeshBuilder& b) {
  b.Paint(kFrost, Surface::Skin);
  b.Capsule({}, {0, -0.55f, 0}, 0.38f, 0.46f, 10);
  b.Paint(kIce, Surface::Paint);
  b.RoundBox({0, -1.05f, 0.05f}, {1.0f, 0.92f, 1.0f}, 0.16f, 1);
  b.Paint(kSnow, Surface::Skin);
  b.Turned({{0.46f, -0.62f}, {0.58f, -0.5f}, {0.46f, -0.38f}}, 10, true);
}
void BrrLeg(MeshBuilder& b) {
  b.Paint(kFrost, Surface::Skin);
  b.Capsule({}, {0, -0.4f, 0}, 0.46f, 0.4f, 10);
  b.Paint(kFrostDark, Surface::Skin);
  b.RoundBox({0, -0.62f, 0.14f}, {0.9f, 0.46f, 1.15f}, 0.2f, 1);
}

GiantShape MakeBigBrr() {
  GiantShape g;
  g.height = 4;
  g.Add("Body", "", {0, 1.95f, -0.1f}, BrrBody, {{0, -0.1f, 0}, {0, 0.3f, 0}, 1.25f});
  g.Add("Head", "Body", {0, 0.78f, 0.95f}, BrrHead, {{}, {0, 0.3f, 0}, 0.7f});
  g.Add("Mouth", "Head", {0, -0.3f, 0.7f}, nullptr);
  g.Add("Scarf", "Body", {0, 0.42f, 0.75f}, BrrScarf);
  g.Pair("UpperArm", "Body", {1.35f, 0.75f, 0.05f}, BrrUpperArm, {{}, {0, -0.95f, 0}, 0.42f});
  g.Pair("Forearm", "UpperArm", {0, -1, 0}, BrrForearm, {{}, {0, -1, 0}, 0.55f});
  g.Pair("Leg", "", {0.62f, 0.84f, -0.05f}, BrrLeg, {{}, {0, -0.5f, 0}, 0.45f});
  g.poses["Stand"].bends = {{"Body", {10, 0, 0}},
                            {"Head", {-8, 0, 5}},
                            {"Scarf", {14, 0, 0}},
                            {"RightUpperArm", {-14, 0, 20}},
                            {"RightForearm", {-14, 0, -14}},
                            {"LeftUpperArm", {-10, 0, -20}},
                            {"LeftForearm", {-14, 0, 14}}};
  g.poses["Step"].bends = {{"Body", {14, 10, 8}, {0.1f, 0.1f, 0}},
                           {"Head", {-12, -8, -5}},
                           {"RightUpperArm", {30, 0, 16}},
                           {"LeftUpperArm", {-50, 0, -16}},
                           {"RightLeg", {-42, 0, 0}, {0, 0.12f, 0.1f}},
                           {"LeftLeg", {26, 0, 0}}};
  g.poses["Strike"].bends = {{"Body", {12, -42, 0}},          {"Head", {-8, 34, 0}},
                             {"RightUpperArm", {-92, 0, 18}}, {"RightForearm", {-4, 0, 0}},
                             {"LeftUpperArm", {40, 0, -34}},  {"LeftForearm", {-50, 0, 10}},
                             {"RightLeg", {-28, 20, 0}},      {"LeftLeg", {16, 0, 0}}};
  g.poses["Slam"].bends = {{"Body", {-14, 0, 0}, {0, 0.1f, 0}}, {"Head", {14, 0, 0}},
                           {"RightUpperArm", {-160, 0, 22}},    {"RightForearm", {-28, 0, -24}},
                           {"LeftUpperArm", {-160, 0, -22}},    {"LeftForearm", {-28, 0, 24}}};
  // He sneezes.
  g.poses["Summon"].bends = {{"Body", {26, 0, 0}},           {"Head", {14, 0, 0}, {0, -0.1f, 0.2f}},
                             {"RightUpperArm", {44, 0, 40}}, {"RightForearm", {-30, 0, 0}},
                             {"LeftUpperArm", {44, 0, -40}}, {"LeftForearm", {-30, 0, 0}}};
  g.glows = {{"Head", {0, 0.2f, 0.7f}, 0x42D9E8, 0.3f, 2.2f}};
  return g;
}

// --- Grandpa Coal: a heap of coals with a fire inside, a stove pipe for a hat ---

constexpr uint32_t kCoal = 0x453F4E, kCoalDark = 0x322D3A, kFire = 0xFF7A2E, kAsh = 0xDCD6D2,
                   kIron = 0x5E6B78;

void Coals(MeshBuilder& b, std::initializer_list<std::pair<Vec3, float>> lumps) {
  bool dark = false;
  for (auto& [at, r] : lumps) {
    b.Paint(dark ? kCoalDark : kCoal);
    b.Blob(at, {r, r * 0.92f, r}, 1, 0.16f, 0.9f);
    dark = !dark;
  }
}

void CoalBody(MeshBuilder& b) {
  b.Paint(kFire, Surface::Neon);
  b.Ball({0, 0, 0}, {1.3f, 1.22f, 1.24f}, 14);
  Coals(b, {{{-0.68f, 0.55f, 0.42f}, 0.62f},
            {{0.68f, 0.55f, 0.42f}, 0.6f},
            {{0, 0.1f, 0.78f}, 0.5f},
            {{-0.75f, -0.42f, 0.42f}, 0.58f},
            {{0.75f, -0.45f, 0.42f}, 0.6f},
            {{0, -0.75f, 0.5f}, 0.56f},
            {{-0.95f, 0.1f, -0.35f}, 0.56f},
            {{0.95f, 0.12f, -0.35f}, 0.58f},
            {{-0.4f, -0.3f, 0.98f}, 0.36f},
            {{0.42f, -0.26f, 0.98f}, 0.36f},
            {{-0.64f, 0.08f, 0.84f}, 0.35f},
            {{0.66f, 0.06f, 0.82f}, 0.36f},
            {{0, 0.75f, -0.45f}, 0.75f},
            {{-0.4f, 0, -0.95f}, 0.6f},
            {{0.5f, -0.05f, -0.9f}, 0.56f},
            {{0, -0.75f, -0.5f}, 0.66f},
            {{0.08f, -0.42f, -1.05f}, 0.48f}});
}

void CoalHead(MeshBuilder& b) {
  b.Paint(kCoal);
  b.Blob({0, 0.1f, 0}, {0.74f, 0.7f, 0.68f}, 2, 0.08f, 0.8f);
  b.Paint(0xFFC24A, Surface::Neon);
  for (float side : {-1.0f, 1.0f}) b.Ball({side * 0.27f, 0.14f, 0.58f}, {0.17f, 0.17f, 0.1f}, 10);
  b.Paint(kCoalDark);
  for (float side : {-1.0f, 1.0f}) b.Ball({side * 0.25f, 0.12f, 0.66f}, {0.06f, 0.07f, 0.04f}, 6);
  b.Paint(0xC9963E, Surface::Skin);
  for (float side : {-1.0f, 1.0f}) {
    std::vector<Vec3> ring;
    for (int i = 0; i <= 13; ++i) {
      float a = float(i) * engine::kPi / 6;
      ring.push_back({side * 0.28f + std::cos(a) * 0.25f, 0.13f + std::sin(a) * 0.25f, 0.68f});
    }
    b.Tube(ring, {0.035f}, 4, false);
  }
  b.Rod({-0.05f, 0.16f, 0.69f}, {0.05f, 0.16f, 0.69f}, 0.035f, 0.035f, 4);
  b.Paint(kAsh, Surface::Skin);
  for (float side : {-1.0f, 1.0f}) {
    b.Tube({{side * 0.1f, 0.42f, 0.66f}, {side * 0.35f, 0.52f, 0.64f}, {side * 0.72f, 0.42f, 0.42f}},
           {0.1f, 0.14f, 0.05f}, 6);
    b.Tube({{side * 0.04f, -0.18f, 0.74f}, {side * 0.4f, -0.24f, 0.68f}, {side * 0.82f, 0.0f, 0.42f}},
           {0.17f, 0.18f, 0.04f}, 7);
  }
  for (int row = 0; row < 3; ++row) {
    for (int i = 0; i < 4 - row; ++i) {
      float x = (float(i) - 0.5f * float(3 - row)) * 0.34f, y = -0.35f - 0.42f * float(row);
      b.Capsule({x, y, 0.58f - std::fabs(x) * 0.2f}, {x * 0.85f, y - 0.42f, 0.62f}, 0.24f, 0.13f, 7);
    }
  }
  b.Paint(0x3A2230);
  b.Ball({0, -0.05f, 0.76f}, {0.17f, 0.15f, 0.16f}, 8);
}

void CoalPipe(MeshBuilder& b) {
  b.Paint(kIron, Surface::Skin);
  b.Turned({{0.62f, 0}, {0.66f, 0.06f}, {0.4f, 0.1f}}, 12);
  b.Tube({{0, 0, 0}, {0, 0.35f, 0}, {0.1f, 0.58f, 0}, {0.26f, 0.78f, 0}}, {0.34f}, 12, false);
  b.Paint(0x8C4A3B, Surface::Skin);
  b.Tube({{0.24f, 0.74f, 0}, {0.32f, 0.86f, 0}}, {0.4f, 0.36f}, 12);
  b.Paint(kFire, Surface::Neon);
  b.Ball({0.38f, 1.0f, 0}, {0.3f, 0.26f, 0.3f}, 10);
}

void CoalUpperArm(MeshBuilder& b) {
  b.Paint(kFire, Surface::Neon);
  b.Rod({}, {0, -0.9f, 0}, 0.2f, 0.2f, 6);
  Coals(b, {{{0, 0, 0}, 0.42f}, {{0, -0.5f, 0}, 0.3f}});
}
void CoalForearm(MeshBuilder& b) {
  b.Paint(kFire, Surface::Neon);
  b.Rod({0, 0.1f, 0}, {0, -0.9f, 0}, 0.19f, 0.19f, 6);
  Coals(b, {{{0, -0.08f, 0}, 0.3f}, {{0, -0.55f, 0}, 0.33f}, {{0, -1.02f, 0}, 0.42f}});
}
void CoalLeg(MeshBuilder& b) { Coals(b, {{{0, -0.08f, 0}, 0.4f}, {{0, -0.48f, 0.12f}, 0.46f}}); }

// Held in its middle; the blade is above.
void CoalShovel(MeshBuilder& b) {
  b.Paint(0xC98F5E, Surface::Skin);
  b.Rod({0, -1.5f, 0}, {0, 1.2f, 0}, 0.09f, 0.09f, 7);
  b.Rod({-0.3f, -1.5f, 0}, {0.3f, -1.5f, 0}, 0.09f, 0.09f, 6);
  b.Paint(kIron, Surface::Skin);
  Drape(b, 4, 4, [](float u, float v) {
    float x = (u - 0.5f) * (1.1f - 0.25f * v * v);
    return Vec3(x, 1.1f + v * 1.3f, 0.9f * x * x + 0.05f);
  });
  Drape(
      b, 4, 4,
      [](float u, float v) {
        float x = (u - 0.5f) * (1.1f - 0.25f * v * v);
        return Vec3(x, 1.1f + v * 1.3f, 0.9f * x * x);
      },
      true);
  b.Paint(kFire, Surface::Neon);
  b.Box({0, 2.4f, 0.1f}, {0.9f, 0.14f, 0.12f}, 0.03f);
}

GiantShape MakeGrandpaCoal() {
  GiantShape g;
  g.height = 4;
  g.Add("Body", "", {0, 1.6f, -0.15f}, CoalBody, {{0, -0.2f, 0}, {0, 0.3f, 0}, 1.2f});
  g.Add("Head", "Body", {0, 1.05f, 0.62f}, CoalHead, {{}, {0, 0.2f, 0}, 0.75f});
  g.Add("Mouth", "Head", {0, -0.3f, 0.7f}, nullptr);
  g.Add("Pipe", "Head", {0, 0.62f, -0.08f}, CoalPipe);
  g.Add("Smoke", "Pipe", {0.4f, 1.1f, 0}, nullptr);
  g.Pair("UpperArm", "Body", {1.25f, 0.55f, 0.2f}, CoalUpperArm, {{}, {0, -0.9f, 0}, 0.35f});
  g.Pair("Forearm", "UpperArm", {0, -0.9f, 0}, CoalForearm, {{}, {0, -1, 0}, 0.4f});
  g.Add("Shovel", "RightForearm", {0, -1.05f, 0.1f}, CoalShovel);
  g.Pair("Leg", "", {0.55f, 0.8f, 0}, CoalLeg, {{}, {0, -0.5f, 0}, 0.45f});
  g.poses["Stand"].bends = {{"Body", {14, 0, 0}},           {"Head", {-14, 0, -4}},
                            {"Pipe", {-6, 0, -8}},          {"RightUpperArm", {-30, 0, 22}},
                            {"RightForearm", {-40, 0, 0}},  {"Shovel", {56, 0, -20}},
                            {"LeftUpperArm", {18, 0, -24}}, {"LeftForearm", {-40, 0, 20}}};
  g.poses["Step"].bends = {
      {"Body", {20, 8, 7}, {0, 0.08f, 0}},       {"Head", {-18, -6, -8}},        {"Pipe", {-10, 0, 6}},
      {"RightUpperArm", {-52, 0, 20}},           {"LeftUpperArm", {40, 0, -20}}, {"RightLeg", {26, 0, 0}},
      {"LeftLeg", {-38, 0, 0}, {0, 0.12f, 0.1f}}};
  g.poses["Strike"].bends = {{"Body", {16, -46, 0}},         {"Head", {-14, 38, 0}},
                             {"Pipe", {-10, 0, 10}},         {"RightUpperArm", {-70, 0, 30}},
                             {"RightForearm", {-20, 0, 0}},  {"Shovel", {180, 0, 0}},
                             {"LeftUpperArm", {30, 0, -50}}, {"RightLeg", {-26, 30, 0}}};
  g.poses["Slam"].bends = {{"Body", {-10, 0, 0}},
                           {"Head", {10, 0, 0}},
                           {"Pipe", {-12, 0, -12}},
                           {"RightUpperArm", {-150, 0, 30}},
                           {"RightForearm", {-30, 0, -40}},
                           {"Shovel", {180, 0, 40}},
                           {"LeftUpperArm", {-140, 0, -30}},
                           {"LeftForearm", {-30, 0, 60}}};
  g.poses["Summon"].bends = {
      {"Body", {-14, 0, 0}},           {"Head", {-6, 0, 0}},          {"Pipe", {0, 0, 0}, {0, 0.3f, 0}},
      {"RightUpperArm", {-60, 0, 60}}, {"RightForearm", {-50, 0, 0}}, {"LeftUpperArm", {-20, 0, -90}},
      {"LeftForearm", {0, 0, -60}}};
  g.isRightHanded = true;
  g.pool = kFire;
  g.glows = {{"Body", {0, 0.1f, 0.9f}, kFire, 0.4f, 2}, {"Pipe", {0.38f, 1.05f, 0}, kFire, 0.6f, 1.6f}};
  return g;
}

// --- Verity, grown out of its cage ---

constexpr uint32_t kHoney = 0xB8641E, kHoneyDark = 0x7A3A22, kPlate = 0xF0BE66, kCage = 0x6B6478,
                   kBrow = 0x3A2230;

const Lump kVerity{{}, {1.75f, 1.65f, 1.68f}, 0.04f};

// The face that the player knows: the same plate, eyes, cheeks and horns, and a smile that has torn.
void VerityBody(MeshBuilder& b) {
  b.Paint(kHoney, Surface::Skin);
  kVerity.Draw(b, 24);
  b.Paint(kPlate, Surface::Skin);
  kVerity.Pad(b, {0, 12}, 50, 46, 17, 0.17f, 28);
  b.Paint(kMaw);
  kVerity.Pad(b, {0, -16}, 56, 18, 26, 0.16f, 24);
  b.Paint(kHoneyDark, Surface::Skin);
  kVerity.Lip(b, {0, -16}, 56, 18, 26, 0.11f);
  b.Paint(kTongue, Surface::Skin);
  kVerity.Pad(b, {0, -30}, 24, 10, 12, 0.27f, 12);
  b.Paint(kCream);
  for (int i = -3; i <= 3; ++i) {
    float yaw = float(i) * 14.5f;
    Tooth(b, kVerity.At(yaw, 2 - std::fabs(yaw) * 0.12f, 0.11f), {0, i & 1 ? -0.5f : -0.34f, 0.05f}, 0.13f);
  }
  for (float side : {-1.0f, 1.0f}) {
    b.Paint(kBrow, Surface::Skin);
    kVerity.Pad(b, {side * 19, 24}, 9.5f, 14, 14, 0.28f, 16);
    b.Tube(
        {kVerity.At(side * 32, 44, 0.05f), kVerity.At(side * 20, 41, 0.12f), kVerity.At(side * 7, 30, 0.14f)},
        {0.08f, 0.13f, 0.1f}, 7);
    b.Paint(0xFFFBF0, Surface::Lamp);
    kVerity.Pad(b, {side * 18 - 2, 27}, 3.8f, 4.2f, 4.2f, 0.36f, 10);
    b.Paint(0xF0705A, Surface::Skin);
    kVerity.Pad(b, {side * 36, 12}, 6, 4.5f, 4.5f, 0.24f, 10);
    b.Paint(kHoneyDark, Surface::Skin);
    Vec3 root = kVerity.At(side * 90, 64, -0.1f);
    b.Tube({root, root + Vec3(side * 0.22f, 0.55f, 0), root + Vec3(side * 0.12f, 1.15f, 0.1f)},
           {0.25f, 0.18f, 0.02f}, 9);
  }
}

void VerityJaw(MeshBuilder& b) {
  b.Paint(kPlate, Surface::Skin);
  kVerity.Pad(b, {0, -38}, 62, 16, 26, 0.24f, 24);
  kVerity.Lip(b, {0, -39}, 54, 15.5f, 26, 0.12f, 0.5f);
  b.Paint(kCream);
  for (int i = -2; i <= 2; ++i) {
    float yaw = float(i) * 17;
    Tooth(b, kVerity.At(yaw, -26 + std::fabs(yaw) * 0.1f, 0.18f), {0, i & 1 ? 0.34f : 0.5f, 0.05f}, 0.13f);
  }
}

// What is left of the cage sits on it like a hat.
void VerityCrown(MeshBuilder& b) {
  b.Paint(kCage, Surface::Skin);
  std::vector<Vec3> ring;
  for (int i = 0; i <= 17; ++i) {
    float a = float(i) * engine::kPi / 8;
    ring.push_back({std::sin(a) * 1.05f, 0, std::cos(a) * 1.05f});
  }
  b.Tube(ring, {0.1f}, 6, false);
  for (int i = 0; i < 8; ++i) {
    auto turn = b.At({}, float(i) * 45 + 22);
    if (i % 7 == 0 || i == 3) {  // burst
      b.Tube({{0, 0, 1.05f}, {0, 0.3f, 1.15f}, {0, 0.42f, 1.5f}}, {0.075f}, 5);
    } else {
      b.Tube({{0, 0, 1.05f}, {0, 0.3f, 1.0f}, {0, 0.56f, 0.65f}, {0, 0.66f, 0}}, {0.075f}, 5);
    }
  }
  b.Ball({0, 0.7f, 0}, {0.16f, 0.16f, 0.16f}, 8);
}

void VeritySign(MeshBuilder& b) {
  b.Paint(kCage, Surface::Skin);
  for (float side : {-1.0f, 1.0f})
    b.Rod({side * 0.5f, 0, 0}, {side * 0.62f, 0.55f, -0.12f}, 0.035f, 0.035f, 4);
  b.Paint(0xC98F5E);
  b.Box({0, -0.3f, 0}, {1.72f, 0.68f, 0.08f}, 0.03f);
  b.Paint(0x3A2230);
  auto front = b.At({0, -0.22f, 0.08f}, Quat());
  b.Letters("PUT YOUR", 0.2f, 0.02f, 2);
  auto below = b.At(Vec3(0, -0.3f, 0));
  b.Letters("VERITY HERE", 0.2f, 0.02f, 2);
}

void VerityArm(MeshBuilder& b) {
  b.Paint(kHoney, Surface::Skin);
  b.Capsule({}, {0, -0.7f, 0}, 0.3f, 0.3f, 9);
  b.Ball({0, -0.98f, 0}, {0.4f, 0.36f, 0.4f}, 10);
  b.Paint(kCream);
  for (float x : {-0.22f, 0.0f, 0.22f}) Tooth(b, {x, -1.2f, 0.1f}, {x * 0.4f, -0.28f, 0.08f}, 0.08f);
}
void VerityLeg(MeshBuilder& b) {
  b.Paint(kHoneyDark, Surface::Skin);
  b.Capsule({}, {0, -0.3f, 0}, 0.35f, 0.32f, 8);
  b.Ball({0, -0.42f, 0.18f}, {0.42f, 0.26f, 0.6f}, 10);
}

GiantShape MakeVerity() {
  GiantShape g;
  g.height = 4;
  g.Add("Body", "", {0, 2.1f, 0}, VerityBody, {{}, {}, 1.7f});
  g.Add("Jaw", "Body", {}, VerityJaw);
  g.Add("Crown", "Body", {0, 1.3f, -0.15f}, VerityCrown);
  g.Add("Sign", "Body", {0, -1.1f, 1.82f}, VeritySign);
  g.Pair("Arm", "Body", {1.6f, -0.1f, 0.3f}, VerityArm, {{}, {0, -1, 0}, 0.35f});
  g.Pair("Leg", "", {0.7f, 0.68f, 0}, VerityLeg, {{}, {0, -0.4f, 0}, 0.4f});
  g.poses["Stand"].bends = {
      {"Crown", {-8, 0, -7}}, {"Sign", {-4, 0, 5}}, {"RightArm", {-20, 0, 42}}, {"LeftArm", {-20, 0, -42}}};
  g.poses["Step"].bends = {{"Body", {6, 6, 9}, {0.08f, 0.15f, 0}},
                           {"Sign", {-8, 0, -8}},
                           {"RightArm", {20, 0, 50}},
                           {"LeftArm", {-70, 0, -40}},
                           {"RightLeg", {-42, 0, 0}, {0, 0.1f, 0.1f}},
                           {"LeftLeg", {30, 0, 0}}};
  g.poses["Strike"].bends = {{"Body", {-14, 0, 0}, {0, 0.25f, 0}},
                             {"Jaw", {22, 0, 0}},
                             {"Crown", {-12, 0, -10}},
                             {"Sign", {24, 0, -12}},
                             {"RightArm", {-150, 0, 50}},
                             {"LeftArm", {-150, 0, -50}},
                             {"RightLeg", {-30, 0, 0}},
                             {"LeftLeg", {20, 0, 0}}};
  return g;
}

}  // namespace

void AddBosses(std::map<std::string, GiantShape>& all) {
  all["Old Cap"] = MakeOldCap();
  all["Big Brr"] = MakeBigBrr();
  all["Grandpa Coal"] = MakeGrandpaCoal();
  all["Verity"] = MakeVerity();
}

}  // namespace npc
