/*
 * Draws a shot as a line that fades out. SetEnds places it, SetAlpha lights it, and OnUpdate then
 * dims it until the line switches itself off. The colours read at creation stay the reference, so
 * that repeated fades do not wear them down.
 */
#include "game/weapons/kit/trail_faide.h"

#include "engine/base/clock.h"
#include "engine/content/content.h"
#include "engine/engine.h"
#include "engine/render/effects.h"
#include "engine/scene/node.h"

namespace weapons {
namespace {

constexpr float kUnseen = 1.0f / 255;

void BuildShotTrail(engine::Node& node) {
  auto& line = node.AddComponent<engine::LineRenderer>();
  line.width = 0.02f;
  line.endWidth = 0.12f;
  line.color = engine::Color::Hex(0xFFF3DC, 0.9f);
  line.endColor = engine::Color::Hex(0xFFC531, 0.5f);
  node.AddComponent<TrailFaide>();
}
ENGINE_TEMPLATE("weapons/shot_trail", BuildShotTrail);

}  // namespace

void TrailFaide::OnCreated() {
  _lineRenderer = &GetNode().Require<engine::LineRenderer>();
  _sourceStartColor = _lineRenderer->color;
  _sourceEndColor = _lineRenderer->endColor;
  SetAlpha(0);
}

void TrailFaide::SetEnds(engine::Vec3 from, engine::Vec3 to) { _lineRenderer->points = {from, to}; }

void TrailFaide::SetAlpha(float value) {
  // A share of what is left never reaches zero, so the tail is cut: from 1 at 60 frames a second,
  // a frame keeps 5/6, and the 31st falls below 1/255.
  _alpha = value < kUnseen ? 0 : value;
  _lineRenderer->color = _sourceStartColor.WithAlpha(_sourceStartColor.a * _alpha);
  _lineRenderer->endColor = _sourceEndColor.WithAlpha(_sourceEndColor.a * _alpha);
  _lineRenderer->SetEnabled(_alpha > 0);
}

void TrailFaide::OnUpdate() {
  if (_alpha > 0) SetAlpha(engine::Lerp(_alpha, 0, engine::TheClock().DeltaTime() * Speed));
}

}  // namespace weapons
