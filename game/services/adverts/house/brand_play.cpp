#include "game/services/adverts/house/brand_play.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "engine/anim/ease.h"
#include "game/core/screens/pen_face.h"

namespace services {
namespace {

using core::DrawFace;
using core::Mood;
using core::Pen;
using engine::Clamp01;
using engine::Color;
using engine::Lerp;
using engine::Vec2;

constexpr float kFeet = 236, kHill = 330;  // units above the lower edge
constexpr float kHop = BrandPlay::kHop, kAnswer = BrandPlay::kAnswer;
constexpr Color kInk = BrandPlay::kInk;

struct Shown {
  const Actor* actor;
  Vec2 at;  // of its feet
  float turn = 0;
  Vec2 scale{1, 1};
  Mood mood = {};
  bool behind = false;  // the hill
};

void DrawActor(const Pen& stage, const Shown& shown, float size) {
  const Actor& actor = *shown.actor;
  size *= actor.size;
  const float legs = actor.legs * size / 400;
  const Pen pen = stage.At(shown.at, shown.turn, shown.scale);
  for (float side : {-1.0f, 1.0f}) {
    if (legs <= 0) break;
    const Vec2 hip(side * size * 0.1f, legs + size * 0.1f), foot(side * size * 0.13f, size * 0.04f);
    pen.Line(hip, foot, size * 0.045f, kInk);
    pen.Line(foot, foot + Vec2(size * 0.07f, 0), size * 0.085f, Color::Hex(0xE4433A));
  }
  const Vec2 middle(0, legs + size * 0.46f), eyes(actor.eyes.x - 50, 50 - actor.eyes.y);
  pen.Picture(actor.picture, middle, size, actor.tint);
  DrawFace(pen, middle + eyes * (size / 100), actor.eye * size / 100, shown.mood);
}

// Small pictures burst out around somebody and float there.
void DrawBurst(const Pen& pen, const std::string& picture, float time) {
  for (int i = 0; i < 10 && time > 0; ++i) {
    const float angle = (float(i) * 22 - 9) * engine::kDegToRad, far = 520 + 300 * float(i * 7 % 4) / 3;
    const Vec2 way = Vec2(std::cos(angle) * 1.15f, std::sin(angle) * 0.8f) * far * (1 - std::exp(-6 * time));
    const float size = 0.7f + 0.6f * float(i * 5 % 3) / 2;
    pen.At(way + Vec2(0, 14 * std::sin(time * 5 + float(i))), float(i * 37 % 50) - 25, {size, size})
        .Picture(picture, {}, 130);
  }
}

void DrawConfetti(const Pen& pen, Vec2 size, float time) {
  constexpr uint32_t kColors[] = {0xFFC531, 0xFF5FA2, 0x42D9E8, 0x58B947, 0xFFFFFF};
  for (int i = 0; i < 70 && time > 0; ++i) {
    const float x = float(i * 37 % 70) / 70 - 0.5f, own = float(i * 23 % 31) / 31;
    pen.At({size.x * x, size.y * (0.62f - own * 0.6f - time * (0.35f + 0.3f * own))},
           float(i) * 40 + time * 300, {1, std::cos(time * 9 + float(i))})
        .Box({-20, -12, 40, 24}, Color::Hex(kColors[i % 5]), 5);
  }
}

// Everybody hops over the hill, one after the other.
std::vector<Shown> HoppingCast(const Brand& brand, float time) {
  const int count = int(brand.actors.size());
  std::vector<Shown> cast;
  for (int i = 0; i < count; ++i) {
    const float since = time - kHop - float(i) * 0.16f, hop = Clamp01(since / 0.7f), rest = since - 0.7f;
    const float squash = hop < 1 ? -0.08f : 0.3f * std::exp(-5 * rest) * std::cos(rest * 16);
    Shown one{&brand.actors[size_t(i)],
              {(float(i) - float(count - 1) / 2) * (count > 2 ? 430.0f : 520.0f), 0}};
    one.at.y = Lerp(-560, 0, hop) + 260 * std::sin(hop * engine::kPi);
    one.behind = hop < 0.55f;
    one.turn = (1 - hop) * (i % 2 ? -26.0f : 26.0f) + 3 * hop * std::sin(time * 6 + float(i) * 2);
    one.scale = {1 + squash, 1 - squash};
    one.mood = {{std::sin(time * 2.2f + float(i)), 0.1f}, 1, hop < 1 ? 0.9f : 0.15f};
    cast.push_back(one);
  }
  return cast;
}

// What goes wrong, `since` the answer; `in` runs from 0 to 1 as they take their places.
void Play(Gag gag, std::vector<Shown>& cast, float since, float in) {
  static const Actor pie{"fun/splat", {50, 50}, 40, 0, 1, {}};
  const Shown one = cast.front(), other = cast.back();
  Shown &first = cast.front(), &last = cast.back();
  auto near = [in](Shown& who) { who.at.y -= 130 * in, who.scale = Vec2(1, 1) * (1 + 0.32f * in); };
  auto bounce = [since](float speed) { return std::fabs(std::sin(since * speed)); };
  switch (gag) {
    case Gag::Burp:
      near(first);
      first.turn = 5 * std::sin(since * 40) - 6 * in;
      first.mood = {{0, 1}, 0.8f, 1};
      break;
    case Gag::Shiver:
      near(first);
      first.at.x += 12 * std::sin(since * 75);
      first.mood = {{0, -0.2f}, 0.45f, 0, true};
      break;
    case Gag::Crash:
      first = {one.actor, {Lerp(one.at.x, -175, in), -40}, 20 * in, {1.35f - 0.25f * in, 1.35f}};
      last = {other.actor, {Lerp(other.at.x, 175, in), -40}, -20 * in, {0.25f * in - 1.35f, 1.35f}};
      first.mood = {{1, 0.8f}, 0.7f, 0.9f}, last.mood = {{0.6f, -0.8f}, 0.7f, 0.9f};
      break;
    case Gag::Flop:
      first = {one.actor, {-190, 190 * in - 40}, -62 * in, {1.25f, 1.25f}, {{-1, 0.4f}, 0.5f, 0, true}, true};
      break;
    case Gag::Snore:
      near(first);
      first.scale = first.scale * (1 + 0.07f * std::sin(since * 4));
      first.mood = {{}, 1, 0, true, true};
      break;
    case Gag::Crowd:
      for (int i = 0; i < 15; ++i) {
        const float row = float(i / 5), column = float(i % 5) - 2 + (i / 5 == 1 ? 0.4f : 0);
        const float fall = engine::ease::Bounce(Clamp01((since - float(i * 3 % 5) * 0.06f) / 0.5f));
        cast.push_back({one.actor, {column * 330, Lerp(1000, 180 - row * 100, fall)}});
        cast.back().scale = {i % 3 == 1 ? -0.72f : 0.72f, 0.72f};
        cast.back().mood = {{std::sin(float(i) * 2), std::cos(float(i) * 3)}, 1, -1};
      }
      cast.erase(cast.begin());
      break;
    case Gag::Gulp:
      first.at.y = -215 * in;
      first.scale = {1 + 0.55f * in, 1 + 0.55f * in};
      first.mood = {{0.1f, 1}, 1, 0.55f + 0.45f * bounce(11)};
      break;
    case Gag::Upside:
      first = {one.actor, {0, 600 * in}, 180 * in + 5 * std::sin(since * 14), {1.15f, 1.15f}};
      first.mood = {{0, -1}, 0.7f, 0, true};
      break;
    case Gag::Giant:
      first.mood = last.mood = {{0.5f, 1}, 0.6f, 0, true};
      first.at.x = -470, last.at = {-470, 320};
      cast.insert(cast.begin(), {other.actor, {230, Lerp(-900, -85, in)}, 0, {2.1f, 2.1f}});
      cast[0].mood = {{-1, -0.5f}, 0.8f, 0.9f}, cast[0].behind = true;
      break;
    case Gag::Splat:
      first.mood = {{1, 0}, 1, 1}, last.mood = {{-1, 0}, 1, 1};
      cast.push_back({&pie, {cast[1].at.x, Lerp(900, 90, in)}, 0, {1, 1}, {{0, 0.2f}, 0.5f, -1}});
      break;
    case Gag::Dash:
      cast = {other, other, other, one};
      for (int i = 0; i < 3; ++i) {
        const float size = 0.5f + 0.1f * float(i), x = Lerp(other.at.x, -700 + float(i) * 250, in);
        cast[size_t(i)] = {other.actor, {x, 90 - float(i) * 40}, 0, {size, size}, {{1, 0}, 0.7f, 0, true}};
      }
      cast[3] = {one.actor, {330 * in, 0}, 10 * in, {1.2f, 1.2f}, {{-1, 0.2f}, 1, 1}};
      break;
    case Gag::Stink:
      first = {one.actor, {-170, -60 * in}, 0, {1.3f, 1.3f}, {{0.5f, 0.8f}, 1, 0.6f}};
      last = {other.actor, {310, 90 * bounce(9) - 40}, 0, {1.5f, 1.5f}, {{-1, 0.3f}, 1, 1}};
      break;
  }
}

// Who stands where, those behind first.
std::vector<Shown> Cast(const BrandPlay& play) {
  std::vector<Shown> cast = HoppingCast(*play.brand, play.time);
  if (play.time >= kAnswer) {
    const float since = play.time - kAnswer;
    Play(play.brand->gag, cast, since, engine::ease::OutBack(Clamp01(since / 0.35f)));
  }
  for (Shown& shown : cast) {
    shown.at.y += 160 * play.hop;
    if (play.time < play.glad) continue;
    shown.at.y += 30 * std::fabs(std::sin((play.time - play.glad) * 9 + shown.at.x));
    shown.mood = {shown.mood.look, 1, shown.mood.laugh < 0 ? -1.0f : 1.0f};
  }
  return cast;
}

void DrawSky(const Pen& pen, Vec2 size, const Brand& brand, float hill, float time) {
  pen.Box({-size.x / 2, -size.y / 2, size.x, size.y}, Color::Lerp(brand.dark, brand.light, 0.7f), brand.dark);
  for (int i = 0; i < 12; ++i) {
    auto tip = [&](float angle) {
      angle = (angle + float(i) * 30 + time * 6) * engine::kDegToRad;
      return Vec2(std::cos(angle), std::sin(angle)) * 1900;
    };
    pen.At({0, hill}).Shape({{}, tip(0), tip(15)}, Color(1, 1, 1, 0.13f));
  }
}

}  // namespace

void BrandPlay::Draw(const Pen& pen, Vec2 size) const {
  const float low = -size.y / 2, count = float(brand->actors.size());
  const float hill = low + Lerp(200, kHill, engine::ease::InOut(Clamp01((time - kHop + 0.2f) / 0.4f)));
  const float scale = std::min(size.x / 1800, size.y / 1080), big = count > 2 ? 400 : count > 1 ? 470 : 520;
  DrawSky(pen, size, *brand, hill, time);
  const Pen stage = pen.At({0, low + kFeet}, 0, {scale, scale});
  const std::vector<Shown> cast = Cast(*this);
  for (size_t i = 0; i < cast.size() && time < kHop; ++i) {  // only eyes look over the hill
    const bool blinks = std::fmod(time + float(i) * 0.7f, 1.9f) < 0.12f;
    const float up = 34 + 10 * std::sin(time * 3 + float(i)) + 90 * hop;
    DrawFace(pen, {cast[i].at.x * scale, hill + up}, 160, {{std::sin(time * 2), 0.7f}, 1, -1, false, blinks});
  }
  for (const Shown& shown : cast)
    if (time >= kHop && shown.behind) DrawActor(stage, shown, big);
  pen.Disc({0, hill - 2600}, 2600, Color::Lerp(brand->light, {}, 0.5f));
  pen.Disc({0, hill - 2626}, 2600, Color::Lerp(brand->light, {}, 0.15f));
  if (!brand->bits.empty()) DrawBurst(stage.At({0, 250}), brand->bits, time - kAnswer);
  for (const Shown& shown : cast)
    if (time >= kHop && !shown.behind) DrawActor(stage, shown, big);
  DrawConfetti(pen, size, time - glad);
}

void BrandPlay::Peek(const Pen& pen, const Actor& from, Vec2 eyes, float size, Vec2 look, float laugh) {
  Actor actor = from;
  actor.legs = 0, actor.size = 1;
  const Vec2 off = Vec2(actor.eyes.x - 50, 96 - actor.eyes.y) * (size / 100);
  DrawActor(pen, {&actor, eyes - off, 0, {1, 1}, {look, 1, laugh}}, size);
}

}  // namespace services
