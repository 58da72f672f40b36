/*
 * Lets a tilted band of light sweep over a picture whose pattern isn't flat. Show attaches the
 * component, a mask and the band on first need and later only switches the band and sets its
 * pause; OnUpdate moves and fades it by the unscaled clock.
 */
#include "game/skins/items/gleam.h"

#include <cmath>

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/ui/canvas.h"
#include "engine/ui/make.h"

namespace skins {
namespace {
constexpr float kRun = 0.7f;  // seconds
constexpr float kShinePause = 2.6f, kGlowPause = 0.9f;
constexpr float kTilt = -22;  // degrees
}  // namespace

void Gleam::Show(engine::Image& picture, const ItemSkinPattern* pattern) {
  engine::Node& node = picture.GetNode();
  auto* gleam = node.GetComponent<Gleam>();
  const bool isShown = pattern && pattern->effect != ItemSkinEffect::Flat;
  // Pictures that never needed a gleam stay without the extra components.
  if (!gleam && !isShown) return;
  if (!gleam) {
    gleam = &node.AddComponent<Gleam>();
    node.AddComponent<engine::Mask>();
    engine::make::Picture("Gleam", 0, 0).Keep(gleam->_band).Build(node);
    gleam->_band->blocksTouches = false;
    gleam->_band->GetNode().SetLocalRotation(engine::Quat::FromEuler(0, 0, kTilt));
  }
  gleam->_band->GetNode().SetActive(isShown);
  if (isShown) gleam->_pause = pattern->effect == ItemSkinEffect::Shine ? kShinePause : kGlowPause;
}

void Gleam::OnUpdate() {
  if (!_band->IsActive()) return;
  const engine::Vec2 size = GetNode().Require<engine::Box>().ActualSize();
  // Counted in sweeps: 0 to 1 is the crossing, anything above is the pause. For Shine the cycle is
  // 0.7 + 2.6 = 3.3 s, so it climbs to about 4.7.
  const float run = std::fmod(engine::TheClock().UnscaledTime(), kRun + _pause) / kRun;
  auto& box = _band->GetNode().Require<engine::Box>();
  box.SetSize({size.x * 0.2f, size.y * 1.5f});
  // Goes from -0.75 to +0.75 of the width, starting and ending outside the picture.
  box.SetPosition({size.x * 1.5f * (run - 0.5f), 0});
  _band->color = engine::Color(1, 1, 1, run < 1 ? 0.45f * std::sin(run * engine::kPi) : 0);
}

}  // namespace skins
