#include "game/npc/beasts/beast_mesh.h"

#include <cmath>

#include "game/npc/beasts/hide.h"

namespace npc {

using engine::MeshBuilder;
using engine::Pose;
using engine::Quat;
using engine::Surface;
using engine::Vec2;
using engine::Vec3;
using B = BeastBone;
using Rings = std::vector<BeastRing>;

namespace {

class Beast {
 public:
  Beast(const BeastLook& look, int level) : _look(look), _s(ShapeOf(look.kind)), _level(level) {}

  engine::Mesh Make() {
    Body();
    Tail();
    for (float side : {-1.0f, 1.0f}) {
      if (_s.arm.x > 0) Limb(_s.arm, side < 0 ? B::LeftArm : B::RightArm, side);
      Limb(_s.leg, side < 0 ? B::LeftThigh : B::RightThigh, side);
      if (_s.wing.x > 0) Wing(side);
    }
    Head();
    return _b.Take();
  }
  engine::Mesh MakeFace(Mood mood) {
    auto place = _b.At(-RestPosition(_s, B::Head)), grown = HeadPlace();
    Hide skull(_s.skull, 0, 14, 2.4f, 0.7f);
    for (float side : {-1.0f, 1.0f}) {
      auto eye = EyePlace(skull, side);
      float r = _s.eyeSize;
      if (mood == Mood::Angry) {
        Brow(side);
      } else if (mood != Mood::Calm) {
        Paint(Is(BeastKind::Raccoon) || (_look.pattern == Pattern::EyePatch && side > 0) ? kMark : kFur);
        _b.Ball({}, {r * 1.12f, r * 1.28f, r * 0.85f}, 10);
        Paint(Is(BeastKind::Raccoon) && (_look.mark >> 8 & 255) < 110 ? kWhite : kInk);
        float bow = mood == Mood::Happy ? 0.5f : -0.4f;
        auto at = [&](float x) {
          return Vec3(x * r, (bow * (1 - x * x) - bow * 0.4f) * r, r * (0.95f - 0.3f * x * x));
        };
        _b.Tube({at(-0.9f), at(-0.5f), at(0), at(0.5f), at(0.9f)}, {r * 0.13f}, 5);
      }
    }
    return _b.Take();
  }

 private:
  const BeastLook& _look;
  const BeastShape& _s;
  const int _level;
  MeshBuilder _b;

  bool IsNear() const { return _level == 0; }
  bool IsFar() const { return _level == 2; }
  bool Is(BeastKind kind) const { return _look.kind == kind; }
  bool IsBird() const { return Is(BeastKind::Hen) || Is(BeastKind::Gull); }
  bool IsReptile() const { return Is(BeastKind::Dino) || Is(BeastKind::Dragon); }
  int Round(int n) const { return _level == 0 ? n : std::max(4, _level == 1 ? n / 2 + 1 : n / 3); }
  void Paint(int tone) {
    const uint32_t colors[] = {_look.fur, _look.mark, _look.belly, 0x2B2A3A, 0xF0A3A0,
                               0xFFFBF0,  0xF3A712,   0xE23D3D,    0xA8453C, _look.fur};
    PaintCoat(_b, colors[tone]);
  }
  Hide Skin(Rings rings, int segments, int under = kBelly, int over = kFur, Ends ends = kClosed, float x = 0,
            float corners = 2.3f, float dome = 0.7f) {
    for (size_t i = rings.size() - 2; IsFar() && i > 0 && i < rings.size(); i -= 2)
      rings.erase(rings.begin() + long(i));
    Hide hide(rings, x, Round(segments), corners, dome, ends);
    hide.Draw(_b, under, over, [&](int tone) { Paint(tone); });
    return hide;
  }
  static Rings In(Rings rings, int tone, float longer = 1) {
    float from = rings[0].z;
    for (auto& ring : rings) {
      if (ring.tone == kFur) ring.tone = tone;
      ring.z = from + (ring.z - from) * longer;
    }
    return rings;
  }
  void Ball(Vec3 at, Vec3 radii, int segments = 7) { _b.Ball(at, radii, Round(segments)); }
  // The front half of a ball.
  void Lens(Vec3 at, Vec3 radii, int segments = 10) {
    auto place = _b.At(at, Quat::FromEuler(90, 0, 0), {radii.x, radii.z, radii.y});
    _b.Turned({{1, 0}, {0.78f, 0.62f}, {0, 1}}, Round(segments), true);
  }
  // A leaning thorn with four sides.
  void Thorn(Vec3 at, Vec3 up, Vec3 along, float height, float length, float width, float lean) {
    Vec3 side = Vec3::Cross(up, along).Normalized(), tip = at + up * height - along * lean;
    Vec3 corners[] = {at + along * length, at + side * width, at - along * length, at - side * width};
    for (int i = 0; i < 4; ++i) {
      Vec3 a = corners[i], c = corners[(i + 1) % 4], out = Vec3::Cross(c - a, tip - a).Normalized();
      if (Vec3::Dot(out, a + c - at * 2) < 0) out = -out;
      _b.Triangle(_b.Point(a, out), _b.Point(c, out), _b.Point(tip, out));
    }
  }

  void Body() {
    Rings rings = _s.trunk;
    for (auto& ring : rings) {
      ring.half *= _look.bulk, ring.thick *= 1 + (_look.bulk - 1) * 0.7f;
      if (_look.rooster && ring.y > 1.0f && ring.z > 0) ring.tone = kBeak;  // his golden ruff
    }
    Hide trunk = Skin(rings, 12, kBelly, _look.pattern == Pattern::Saddle ? kMark : kFur, kBackClosed);
    float n = float(rings.size());
    if (IsFar()) return;
    Paint(kMark);
    if (IsReptile()) {
      float size = LegOf(_s) * (Is(BeastKind::Dino) ? 0.36f : 0.24f);
      int count = IsNear() ? 10 : 5;
      for (int i = 0; i < count; ++i) {
        float f = float(i) / float(count - 1), t = 0.4f + (n - 2.1f) * f,
              big = size * (0.5f + 0.7f * std::sin(f * engine::kPi));
        _b.SetBone(int(trunk.BoneAt(t)));
        Vec3 up = trunk.Out(t, 0.25f),
             along = (trunk.At(t + 0.1f, 0.25f) - trunk.At(t - 0.1f, 0.25f)).Normalized();
        Thorn(trunk.At(t, 0.25f) - up * big * 0.15f, up, along, big * 1.1f, big * 0.7f, big * 0.34f,
              big * 0.35f);
      }
    }
    if (_look.pattern == Pattern::Spots && _level < 2) {
      for (int i = 0; i < 12; ++i)
        trunk.Spot(_b, 1.1f + (n - 3.4f) * float(i) / 11, 0.25f + 0.1f * float((i * 7) % 5 - 2), 0.34f,
                   0.06f);
    }
    if (_look.pattern == Pattern::Stripes && _level < 2) {
      for (int i = 0; i < 7; ++i) trunk.Band(_b, 0.9f + (n - 2.9f) * float(i) / 6, 0.2f, 0.3f);
    }
    if (_look.collar) {
      float t = n - 2.7f, r = rings[1].half * 0.26f;
      Strap(trunk, t, 0.16f, 1.1f, _look.collar);
      PaintCoat(_b, 0xFFC531);
      _b.SetBone(int(trunk.BoneAt(t)));
      Ball(trunk.At(t, 0.75f, 0.16f) + Vec3(0, -r, r * 0.3f), {r, r, r * 0.45f});
    }
    if (_s.seat.y > 0) {
      float t = 6.9f;
      Strap(trunk, t, 0.22f, 1.05f, 0x2E86AB);
      PaintCoat(_b, 0x8A4F2E);
      _b.SetBone(int(B::Chest));
      auto seat = _b.At(_s.seat, Quat::FromEuler(-24, 0, 0));
      _b.RoundBox({0, 0, 0}, {0.44f, 0.12f, 0.56f}, 0.06f, 1);
      _b.RoundBox({0, 0.09f, -0.26f}, {0.36f, 0.2f, 0.1f}, 0.05f, 1);
      PaintCoat(_b, 0xFFC531);
      _b.Capsule({-0.12f, 0.17f, 0.26f}, {0.12f, 0.17f, 0.26f}, 0.035f, 0.035f, Round(6));
      _b.Rod({0, 0.02f, 0.24f}, {0, 0.17f, 0.26f}, 0.03f, 0.03f, Round(5));
    }
    if (_look.launcher) Launcher(trunk);
  }
  void Launcher(const Hide& trunk) {
    float t = IsBird() ? 1.6f : 2.45f, k = LegOf(_s) * (IsBird() ? 0.7f : 1), up = IsBird() ? -1 : 1;
    Strap(trunk, t, 0.2f, 1.05f, 0x3A4256);
    _b.SetBone(int(trunk.BoneAt(t)));
    auto place = _b.At(trunk.At(t, IsBird() ? 0.75f : 0.25f) + Vec3(0, 0.05f * k * up, 0),
                       Quat::FromEuler(-8 * up, 0, 0), {k, k, k});
    PaintCoat(_b, 0x2E86AB);
    _b.RoundBox({0, 0.06f * up, 0}, {0.4f, 0.16f, 0.34f}, 0.05f, 1);
    for (float side : {-1.0f, 1.0f}) {
      Vec3 back(side * 0.2f, 0.24f * up, -0.34f), front(side * 0.2f, 0.24f * up, 0.3f);
      PaintCoat(_b, 0xF7F3E8);
      _b.Rod(back, front, 0.14f, 0.14f, Round(8));
      PaintCoat(_b, 0x3A4256);
      Ball(back, {0.14f, 0.14f, 0.05f}, 8);
      PaintCoat(_b, 0xE23D3D);
      Ball(front, {0.155f, 0.155f, 0.24f}, 8);
    }
  }
  void Strap(const Hide& trunk, float t, float width, float wider, uint32_t color) {
    PaintCoat(_b, color);
    Hide strap({trunk.Between(t - width, wider), trunk.Between(t + width, wider)}, 0, Round(12), 2.3f, 0.12f);
    strap.Draw(_b, 0, 0, [](int) {});
  }

  MeshBuilder::Placement HeadPlace() {
    Vec3 joint = RestPosition(_s, B::Head);
    return _b.At(joint * (1 - _look.head), {}, {_look.head, _look.head, _look.head});
  }
  MeshBuilder::Placement EyePlace(const Hide& skull, float side) {
    Pose eye = skull.Nearest({_s.eye.x * side, _s.eye.y, _s.eye.z});
    return _b.At(eye.position, Quat::LookRotation(eye.rotation.Forward() + Vec3(0, 0, 0.6f)));
  }
  void Brow(float side) {
    float r = _s.eyeSize;
    PaintCoat(_b, 0x2B2A3A);
    auto brow = _b.At({-side * r * 0.1f, r * 0.88f, r * 0.4f}, Quat::FromEuler(0, 0, side * 22));
    _b.RoundBox({}, {r * 2.2f, r * (IsBird() ? 0.6f : 0.42f), r * 0.6f}, r * 0.2f, 1);
  }
  void Head() {
    auto grown = HeadPlace();
    Hide skull = Skin(_s.skull, 14, kAllFur, kFur, kClosed, 0, 2.4f);
    int palate = IsBird() ? kBeak : Is(BeastKind::Rabbit) || IsFar() ? kBelly : kMouth;
    if (!_s.snout.empty()) Skin(In(_s.snout, kBelly, _look.snout), 10, palate, kFur, kFrontClosed);
    if (IsFar()) return FarHead();
    Rings chin = In(_s.chin, IsReptile() ? kBelly : kFur, _look.snout);
    Skin(chin, 8, kBelly, kMouth, IsReptile() ? kClosed : kFrontClosed, 0, 2.5f, 0.6f);
    _b.SetBone(int(B::Jaw));
    Paint(kPink);
    const BeastRing &back = chin[0], &front = chin.back();
    if (!IsBird())
      Ball({0, front.y + front.thick * 0.7f, back.z + (front.z - back.z) * 0.7f},
           {front.half * 0.6f, front.thick * 0.55f, (front.z - back.z) * 0.42f});

    _b.SetBone(int(B::Head));
    for (float side : {-1.0f, 1.0f}) {
      auto eye = EyePlace(skull, side);
      float r = _s.eyeSize;
      if (Is(BeastKind::Raccoon)) {
        auto tilt = _b.At({}, Quat::FromEuler(0, 0, side * 24));
        Paint(kMark);
        Lens({side * r * 0.5f, -r * 0.1f, -r * 0.3f}, {r * 2.5f, r * 1.55f, r * 0.75f}, 12);
        Paint(kWhite);
        Lens({side * r * 0.5f, r * 1.3f, -r * 0.3f}, {r * 2.0f, r * 0.75f, r * 0.6f}, 10);
      } else if (_look.pattern == Pattern::EyePatch && side > 0) {
        Paint(kMark);
        Lens({r * 0.2f, r * 0.2f, -r * 0.4f}, {r * 1.9f, r * 2.1f, r * 0.8f}, 12);
      }
      Paint(kWhite);
      Lens({}, {r, r * 1.15f, r * 0.6f}, 10);
      Paint(kInk);
      Lens({-side * r * 0.12f, 0, r * 0.18f}, {r * 0.8f, r * 0.95f, r * 0.52f}, 10);
      if (_look.fierce) Brow(side);
      if (Is(BeastKind::Dragon)) {
        Paint(kFur);
        auto ridge = _b.At({0, r * 1.1f, r * 0.1f}, Quat::FromEuler(0, 0, side * 14));
        _b.RoundBox({}, {r * 2.7f, r * 0.7f, r * 1.3f}, r * 0.3f, 1);
      }
      if (!IsNear()) continue;
      Paint(kWhite);
      Lens({r * 0.15f, r * 0.38f, r * 0.6f}, {r * 0.26f, r * 0.3f, r * 0.12f}, 6);
    }
    if (Is(BeastKind::Dog) || Is(BeastKind::Raccoon)) {  // fangs, hidden while the mouth is shut
      Paint(kWhite);
      float r = front.half;
      for (float side : {-1.0f, 1.0f})
        Thorn({side * r * 0.62f, back.y + back.thick * 1.6f, front.z - r * 0.25f}, {0, -1, 0}, {0, 0, 1},
              r * 0.9f, r * 0.2f, r * 0.2f, 0);
    }
    if (!_s.snout.empty() && _s.snout[0].tone == kFur) {
      const BeastRing tip = In(_s.snout, 0, _look.snout).back();
      Paint(Is(BeastKind::Rabbit) ? kPink : kInk);
      Ball({0, tip.y + tip.thick * 0.6f, tip.z + tip.half * 0.5f},
           Vec3(0.62f, 0.48f, 0.45f) * tip.half * (Is(BeastKind::Rabbit) ? 0.7f : 1), 10);
    }
    Paint(kMark);
    for (int i = 0; i < 3 && _level < 2 && IsReptile(); ++i) {
      if (_look.pattern == Pattern::Spots)
        skull.Spot(_b, 0.7f + 0.8f * float(i), 0.25f + 0.09f * float(i % 2 * 2 - 1), 0.36f, 0.05f);
      if (_look.pattern == Pattern::Stripes) skull.Band(_b, 0.5f + 0.75f * float(i), 0.2f, 0.16f);
    }
    if (IsReptile()) Teeth(skull);
    for (float side : {-1.0f, 1.0f}) {
      if (_s.ear.x > 0 && !IsReptile() && !IsBird()) Ear(side);
      if (_look.horns > 0) Horn(side);
    }
    if (Is(BeastKind::Hen)) Comb();
    if (Is(BeastKind::Gull) && IsNear())
      Paint(kRed), _b.SetBone(int(B::Jaw)),
          Ball({0, front.y, front.z - 0.06f}, {front.half * 1.25f, front.thick, 0.05f});
  }
  void FarHead() {
    for (float side : {-1.0f, 1.0f}) {
      if (_look.horns > 0) Horn(side);
      if (_s.ear.x > 0 && !IsReptile() && !IsBird()) Ear(side);
    }
    if (Is(BeastKind::Hen))
      Paint(kRed), _b.SetBone(int(B::Head)), Ball({0, _s.ear.y + 0.03f, _s.ear.z}, {0.05f, 0.12f, 0.16f});
  }
  void Teeth(const Hide& skull) {
    float r = _s.eyeSize, n = float(_s.skull.size());
    _b.SetBone(int(B::Head));
    for (float side : {-1.0f, 1.0f}) {
      Paint(kWhite);
      for (int i = 0; i < 3; ++i) {
        float t = n - 0.75f - 0.55f * float(i);
        Thorn(skull.At(t, 0.75f + side * 0.17f, -0.06f), {0, -1, 0}, {0, 0, 1}, r * (i ? 0.6f : 0.85f),
              r * 0.26f, r * 0.2f, 0);
      }
      Paint(kInk);
      Vec3 nostril = skull.At(n - 0.9f, 0.25f - side * 0.08f);
      Ball(nostril, {r * 0.2f, r * 0.14f, r * 0.2f}, 6);
    }
  }
  void Ear(float side) {
    B bone = side < 0 ? B::LeftEar : B::RightEar;
    float k = _s.eyeSize / 0.032f;
    Rings rings;
    Vec3 turn(-8, side * 20, side * -18);
    auto add = [&](float y, float z, float half, float thick, int tone = kFur) {
      rings.push_back({z * k, y * k, half * k, thick * k, bone, tone});
    };
    switch (_look.ears) {
      case Ears::Long:
        add(0, 0, 0.03f, 0.022f), add(0.1f, 0, 0.052f, 0.022f), add(0.24f, -0.02f, 0.052f, 0.02f),
            add(0.31f, -0.04f, 0.03f, 0.015f);
        turn = {-14, side * 14, side * -9};
        break;
      case Ears::Round:
        add(0, 0, 0.056f, 0.022f), add(0.03f, 0, 0.06f, 0.022f), add(0.055f, 0, 0.045f, 0.018f);
        turn = {-5, side * 22, side * -30};
        break;
      case Ears::Upright:
        add(0, 0, 0.052f, 0.022f), add(0.05f, 0, 0.042f, 0.02f), add(0.115f, 0, 0.012f, 0.01f);
        break;
      case Ears::Hanging:
        add(0.01f, 0, 0.028f, 0.02f, kMark), add(-0.045f, 0, 0.05f, 0.022f, kMark),
            add(-0.12f, 0.005f, 0.058f, 0.022f, kMark), add(-0.16f, 0.01f, 0.04f, 0.018f, kMark);
        turn = {0, side * 70, side * 10};
        break;
      default:
        add(0, 0, 0.05f, 0.022f, kMark), add(0.05f, 0.004f, 0.05f, 0.02f, kMark),
            add(0.074f, 0.035f, 0.045f, 0.018f, kMark), add(0.05f, 0.075f, 0.022f, 0.012f, kMark);
        break;
    }
    Vec3 at(_s.ear.x, _s.ear.y, _s.ear.z);
    if (_look.ears == Ears::Hanging) at += Vec3(0.036f, -0.02f, 0.03f) * k;
    auto place = _b.At(at * Vec3(side, 1, 1), Quat::FromEuler(turn));
    Skin(rings, 7, kPink, kFur, kFrontClosed, 0, 2, 0.8f);
  }
  void Comb() {
    float big = _look.rooster ? 1.6f : 1;
    Paint(kRed);
    _b.SetBone(int(B::Head));
    for (int i = 0; i < 4; ++i) {
      float f = float(i) / 3;
      Ball({0, _s.ear.y + 0.04f * big * std::sin((f * 0.8f + 0.15f) * engine::kPi),
            _s.ear.z - 0.08f + 0.2f * f},
           {0.045f, 0.095f * big, 0.065f}, 8);
    }
    _b.SetBone(int(B::Jaw));
    for (float side : {-1.0f, 1.0f})
      Ball({side * 0.04f, _s.jaw.y - 0.08f * big, _s.jaw.x + 0.07f}, {0.04f, 0.075f * big, 0.045f}, 8);
  }
  void Horn(float side) {
    float k = _s.eyeSize / 0.075f * _look.horns;
    _b.SetBone(int(B::Head));
    PaintCoat(_b, 0xFFE9BF);
    auto place =
        _b.At({_s.ear.x * side, _s.ear.y, _s.ear.z}, Quat::FromEuler(0, side * -14, side * -24), {k, k, k});
    _b.Tube({{0, -0.06f, 0.05f}, {0, 0.1f, -0.1f}, {0, 0.13f, -0.36f}, {0, 0.27f, -0.56f}},
            {0.1f, 0.085f, 0.06f, 0.012f}, Round(7));
  }

  void Limb(const BeastLeg& leg, B first, float side) {
    B upper = first, lower = B(int(first) + 1), paw = B(int(first) + 2);
    auto mix = [](Vec2 a, Vec2 c, float t) { return a + (c - a) * t; };
    int bare = IsBird() ? kBeak : kAllFur;
    float x = side * leg.x * _look.bulk, wide = 1 + (_look.bulk - 1) * 0.6f;
    Rings rings;
    auto add = [&](Vec2 at, float r, B bone, int tone) {
      rings.push_back({at.x, at.y, r * 0.88f * wide, r * wide, bone, tone});
    };
    add(leg.hip, leg.thigh, upper, kAllFur);
    add(mix(leg.hip, leg.knee, 0.7f), (leg.thigh + leg.shin) * 0.5f, upper, kAllFur);
    add(mix(leg.knee, leg.heel, 0.1f), leg.shin, lower, bare);
    add(mix(leg.knee, leg.heel, 0.8f), leg.ankle, lower, bare);
    add(mix(leg.heel, leg.toe, 0.2f), leg.ankle, paw, bare);
    add(mix(leg.heel, leg.toe, IsBird() ? 1 : 0.75f), leg.ankle, paw, bare);
    Skin(rings, 7, kFur, kFur, kBackClosed, x);
    if (IsNear()) {  // fills the knee when it is stretched or sharply bent
      _b.SetBone(int(lower));
      Ball({x, leg.knee.y, leg.knee.x}, Vec3(0.85f, 1, 1) * (leg.shin * 0.6f + leg.thigh * 0.4f) * wide, 6);
    }
    _b.SetBone(int(paw));
    float r = leg.paw * wide, y = leg.toe.y > r * 1.5f ? leg.toe.y : r * 0.85f;
    if (IsBird()) {
      Paint(kBeak);
      for (float yaw : {-38.0f, 0.0f, 38.0f, 180.0f}) {
        if (IsFar() && yaw != 0) continue;
        auto toe = _b.At({x, r, leg.toe.x}, Quat::Yaw(yaw));
        _b.Rod({0, 0, -r}, {0, -r * 0.5f, r * (yaw == 180 ? 3 : 5.5f)}, r * 1.1f, r * 0.25f, Round(6));
      }
      return;
    }
    if (IsFar()) return;
    Paint(Is(BeastKind::Raccoon) ? kMark : IsReptile() ? kAllFur : kBelly);
    Ball({x, y, leg.toe.x}, {r, r * 0.85f, r * 1.3f});
    if (!IsReptile() || !IsNear()) return;
    Paint(kBelly);
    for (int i = -1; i <= 1; ++i)
      Thorn({x + float(i) * r * 0.55f, y - r * 0.2f, leg.toe.x + r * (i ? 0.95f : 1.15f)}, {0, -0.3f, 1},
            {0, 1, 0.3f}, r * 0.6f, r * 0.3f, r * 0.25f, 0);
  }

  void Wing(float side) {
    B arm = side < 0 ? B::LeftWing : B::RightWing, hand = B(int(arm) + 1), finger = B(int(arm) + 2);
    auto at = [&](Vec3 p) { return Vec3(side * p.x, p.y, p.z); };
    if (Is(BeastKind::Hen)) {
      auto place = _b.At(at(_s.wing), Quat::FromEuler(-10, side * 8, side * 8));
      for (int i = IsFar() ? 2 : 0; i < 3; ++i) {
        float f = float(i), low = -0.13f * f;
        Skin({{0.1f, -0.1f, 0.05f, 0.11f, arm, kMark},
              {-0.2f, -0.08f + low, 0.06f + 0.008f * f, 0.14f, arm, kMark},
              {-0.66f + 0.13f * f, 0.04f + low, 0.025f, 0.07f, arm, kMark}},
             6, kFur, kFur, kFrontClosed);
      }
      return;
    }
    if (Is(BeastKind::Gull)) {
      auto place = _b.At(at(_s.wing), Quat::Yaw(side * 90));
      auto ring = [&](float z, float y, float x, float half, float thick, B bone, int tone) {
        return BeastRing{z, y, half, thick, bone, tone, x * side};
      };
      Skin({ring(-0.1f, 0, 0.05f, 0.25f, 0.06f, arm, kMark),
            ring(0.35f, 0.08f, -0.03f, 0.27f, 0.05f, arm, kMark),
            ring(0.72f, 0.13f, -0.06f, 0.24f, 0.04f, hand, kMark),
            ring(1.15f, 0.08f, 0.02f, 0.18f, 0.03f, hand, kInk),
            ring(1.6f, 0, 0.16f, 0.07f, 0.018f, hand, kInk)},
           8, kMark, kFur, kFrontClosed);
      return;
    }
    // A skin between three long fingers, hollow between their tips.
    Vec3 root = at(_s.wing), wrist = at(_s.wrist), end = at({0.2f, 1.36f, -1.15f});
    const Vec3 tips[] = {at({3.9f, 2.0f, -0.1f}), at({3.25f, 1.85f, -1.5f}), at({1.85f, 1.75f, -2.05f})};
    const B bones[] = {hand, finger, arm};
    Paint(kFur);
    _b.SetBone(int(arm));
    _b.Tube({root, wrist}, {0.13f, 0.09f}, Round(7));
    for (int i = 0; i < 3; ++i) {
      _b.SetBone(int(bones[i]));
      _b.Tube({wrist, Vec3::Lerp(wrist, tips[i], 0.5f) + Vec3(0, 0.08f, 0), tips[i]}, {0.075f, 0.055f, 0.02f},
              Round(6));
    }
    Paint(kMark);
    for (int i = 0; i < 3; ++i) {
      Vec3 from = i < 2 ? wrist : root, c = i < 2 ? tips[i + 1] : end, last = tips[i];
      B lastBone = bones[i];
      for (int k = 1; k <= 4; ++k) {
        float t = float(k) / 4;
        Vec3 now = Vec3::Lerp(Vec3::Lerp(tips[i], c, t), from, 0.8f * t * (1 - t));
        B bone = k < 3 || i == 2 ? bones[i] : bones[i + 1];
        Film({from, last, now}, {arm, lastBone, bone});
        last = now, lastBone = bone;
      }
    }
    Film({root, wrist, tips[2]}, {arm, arm, arm});
  }
  // A thin triangle, seen from both sides, whose corners go with their own bones.
  void Film(const std::array<Vec3, 3>& corners, const std::array<B, 3>& bones) {
    Vec3 out = Vec3::Cross(corners[1] - corners[0], corners[2] - corners[0]).Normalized();
    for (Vec3 n : {out, -out}) {
      uint32_t points[3];
      for (size_t i = 0; i < 3; ++i) _b.SetBone(int(bones[i])), points[i] = _b.Point(corners[i], n);
      _b.Triangle(points[0], points[1], points[2]);
    }
  }

  void Tail() {
    const Vec2* t = _s.tail;
    Rings rings;
    auto add = [&](float along, float half, B bone, int tone) {
      int i = std::min(int(along), 1);
      Vec2 at = t[i] + (t[i + 1] - t[i]) * (along - float(i));
      rings.push_back({at.x, at.y, half, half, bone, tone});
    };
    if (Is(BeastKind::Dog) && _look.curlsTail) {
      for (int i = 0; i < 6; ++i) {
        float a = 0.5f + float(i) * 0.95f;
        rings.push_back({t[0].x + 0.02f - 0.085f * std::cos(a - 0.5f) + 0.085f,
                         t[0].y + 0.085f * std::sin(a - 0.5f) + 0.02f, i < 5 ? 0.05f : 0.03f,
                         i < 5 ? 0.05f : 0.03f, i < 2 ? B::Tail : B::TailMiddle, kAllFur});
      }
      Skin(rings, 8, kFur, kFur, kFrontClosed);
    } else if (Is(BeastKind::Dog)) {
      add(-0.3f, 0.04f, B::Tail, kAllFur), add(0.5f, 0.042f, B::Tail, kAllFur),
          add(1.1f, 0.038f, B::TailMiddle, kBelly), add(1.8f, 0.02f, B::TailTip, kBelly);
      Skin(rings, 7, kFur, kFur, kFrontClosed);
    } else if (Is(BeastKind::Raccoon)) {
      for (int i = 0; i < 7; ++i) {
        float f = float(i) / 6;
        B bone = f < 0.35f ? B::Tail : f < 0.7f ? B::TailMiddle : B::TailTip;
        add(f * 2.1f - 0.1f, 0.06f + 0.045f * std::sin(f * 2.6f), bone, i % 2 ? kMark : kAllFur);
      }
      Skin(rings, 10, kFur, kFur, kFrontClosed);
    } else if (Is(BeastKind::Rabbit)) {
      Paint(kWhite);
      _b.SetBone(int(B::Tail));
      _b.Blob({0, t[0].y, t[0].x - 0.03f}, {0.065f, 0.065f, 0.065f}, IsNear() ? 1 : 0, 0.1f, 0.3f);
    } else if (Is(BeastKind::Hen)) {
      for (int i = IsFar() ? 0 : -2; i <= (IsFar() ? 0 : 2); ++i) {
        float far = float(std::abs(i)), k = _look.rooster ? 1.7f : 1.3f;
        auto place =
            _b.At({0, t[0].y - 0.05f, t[0].x + 0.08f},
                  Quat::FromEuler(0, float(i) * 10, float(i) * (_look.rooster ? -10 : -19)), {1, k, k});
        Rings plume = {{0, 0, 0.07f, 0.035f, B::Tail, kMark},
                       {-0.1f, 0.2f, 0.1f, 0.035f, B::Tail, kMark},
                       {-0.25f, 0.36f - 0.03f * far, 0.11f, 0.03f, B::Tail, kMark}};
        if (_look.rooster)
          plume.push_back({-0.46f, 0.36f - 0.05f * far, 0.09f, 0.025f, B::Tail, kMark}),
              plume.push_back({-0.6f, 0.2f - 0.05f * far, 0.04f, 0.02f, B::Tail, kMark});
        Skin(plume, 6, kFur, kFur, kFrontClosed);
      }
    } else if (Is(BeastKind::Gull)) {
      Skin({{-0.58f, 0.87f, 0.12f, 0.05f, B::Tail, kBelly}, {-0.95f, 0.86f, 0.2f, 0.025f, B::Tail, kBelly}},
           8);
    } else if (Is(BeastKind::Dragon)) {
      const BeastRing& end = _s.trunk[0];
      Skin({{end.z + 0.1f, end.y, 0.05f, 0.04f, B::TailTip, kMark},
            {end.z - 0.12f, end.y + 0.04f, 0.24f, 0.05f, B::TailTip, kMark},
            {end.z - 0.6f, end.y + 0.14f, 0.02f, 0.02f, B::TailTip, kMark}},
           6);
    }
  }
};

}  // namespace

engine::Mesh MakeBeast(const BeastLook& look, int level) { return Beast(look, level).Make(); }
engine::Mesh MakeBeastFace(const BeastLook& look, Mood mood) { return Beast(look, 0).MakeFace(mood); }

}  // namespace npc
