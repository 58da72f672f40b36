#include "engine/ui/scroll.h"

#include <cmath>

#include "engine/anim/smooth.h"
#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/scene/node.h"
#include "engine/ui/box.h"
#include "engine/ui/canvas.h"

namespace engine {

Vec2 ScrollView::ViewSize() const { return GetNode().Require<Box>().ActualSize(); }
Vec2 ScrollView::ContentSize() const { return content ? content->ActualSize() : Vec2(); }

// Positive: a gap shows at the left or the bottom; negative: at the right or the top.
Vec2 ScrollView::Overshoot(Vec2 position) const {
  if (!content) return {};
  Box& view = GetNode().Require<Box>();
  Rect frame = view.LocalRect();
  Vec2 size = content->ActualSize(), pivot = content->Pivot();
  Vec2 step = position - content->Position();
  Vec3 at = content->GetNode().LocalPosition();
  Vec2 low(at.x + step.x - size.x * pivot.x, at.y + step.y - size.y * pivot.y);
  // A content shorter than the view rests at the left and at the top.
  auto gap = [](float low, float size, float frameLow, float frameSize, bool restsLow) {
    if (size <= frameSize) return restsLow ? low - frameLow : low + size - (frameLow + frameSize);
    if (low > frameLow) return low - frameLow;
    float high = low + size - (frameLow + frameSize);
    return high < 0 ? high : 0.0f;
  };
  return {horizontal ? gap(low.x, size.x, frame.x, frame.width, true) : 0,
          vertical ? gap(low.y, size.y, frame.y, frame.height, false) : 0};
}

void ScrollView::MoveTo(Vec2 position) {
  if (!content || position == content->Position()) return;
  content->SetPosition(position);
  OnScrolled(Normalized());
}

Vec2 ScrollView::Normalized() const {
  if (!content) return {};
  Rect frame = GetNode().Require<Box>().LocalRect();
  Vec2 size = content->ActualSize(), pivot = content->Pivot();
  Vec3 at = content->GetNode().LocalPosition();
  auto share = [](float hidden, float room) { return room <= 0.01f ? 0.0f : hidden / room; };
  return {share(frame.x - (at.x - size.x * pivot.x), size.x - frame.width),
          share(frame.y - (at.y - size.y * pivot.y), size.y - frame.height)};
}

void ScrollView::SetNormalized(Vec2 wanted) {
  if (!content) return;
  Vec2 now = Normalized(), room = ContentSize() - ViewSize();
  Vec2 step((now.x - wanted.x) * std::max(0.0f, room.x), (now.y - wanted.y) * std::max(0.0f, room.y));
  _speed = {};
  _gliding = false;
  MoveTo(content->Position() + Vec2(horizontal ? step.x : 0, vertical ? step.y : 0));
}

Vec2 ScrollView::SnapPosition(Box& child) const {
  GetNode().Require<Box>().ActualSize();  // lays out what has changed
  Vec3 whole = GetNode().ToLocal(content->GetNode().Position()),
       part = GetNode().ToLocal(child.GetNode().Position());
  return {whole.x - part.x, whole.y - part.y};
}

void ScrollView::ScrollTo(Box& child, bool atOnce) {
  if (!content) return;
  Rect frame = GetNode().Require<Box>().LocalRect();
  Rect area = child.LocalRect();
  Vec3 low = GetNode().ToLocal(child.GetNode().ToWorld({area.x, area.y, 0}));
  Vec2 step(frame.Center().x - (low.x + area.width / 2), frame.Center().y - (low.y + area.height / 2));
  Vec2 to = content->Position() + Vec2(horizontal ? step.x : 0, vertical ? step.y : 0);
  to = to - Overshoot(to);
  _speed = {};
  _gliding = !atOnce;
  _target = to;
  if (atOnce) MoveTo(to);
}

void ScrollView::OnPointerDown(const Pointer&) {
  _speed = {};
  _gliding = false;
}
void ScrollView::OnDragBegin(const Pointer&) { _dragging = true; }
void ScrollView::OnDrag(const Pointer& pointer) {
  if (!content) return;
  Box& view = GetNode().Require<Box>();
  Vec2 step = view.FromScreen(pointer.position) - view.FromScreen(pointer.position - pointer.delta);
  Vec2 to = content->Position() + Vec2(horizontal ? step.x : 0, vertical ? step.y : 0);
  Vec2 over = Overshoot(to);
  if (movement == Movement::Clamped) to = to - over;
  if (movement == Movement::Elastic) {  // the farther out, the harder it gets
    Vec2 size = ViewSize();
    auto soft = [](float step, float over, float size) {
      return over * step > 0 ? step * std::max(0.1f, 0.55f - std::fabs(over) / std::max(size, 1.0f)) : step;
    };
    to = content->Position() +
         Vec2(horizontal ? soft(step.x, over.x, size.x) : 0, vertical ? soft(step.y, over.y, size.y) : 0);
  }
  float delta = std::max(TheClock().UnscaledDeltaTime(), 0.001f);
  _speed = Vec2::Lerp(_speed, (to - content->Position()) / delta, 0.4f);
  MoveTo(to);
}
void ScrollView::OnDragEnd(const Pointer&) { _dragging = false; }
void ScrollView::OnWheel(float steps) {
  if (!content) return;
  Vec2 from = _gliding ? _target : content->Position();
  Vec2 to = from + (vertical ? Vec2(0, -steps * 120) : Vec2(steps * 120, 0));
  _target = to - Overshoot(to);
  _gliding = true;
  _speed = {};
}
void ScrollView::OnDisabled() {
  _dragging = _gliding = false;
  _speed = {};
}

void ScrollView::OnUpdate() {
  float delta = TheClock().UnscaledDeltaTime();
  if (!content || _dragging || delta <= 0) return;
  Vec2 at = content->Position();
  if (_gliding) {
    Vec2 to = SmoothDamp(at, _target, _speed, 0.12f, delta);
    if (Vec2::Distance(to, _target) < 0.5f) to = _target, _speed = {}, _gliding = false;
    return MoveTo(to);
  }
  if (_speed == Vec2() && Overshoot(at) == Vec2()) return;
  Vec2 over = Overshoot(at);
  if (movement == Movement::Elastic && over != Vec2()) {
    Vec2 to = SmoothDamp(at, at - over, _speed, 0.08f, delta);
    if (over.Length() < 0.5f) to = at - over, _speed = {};
    return MoveTo(to);
  }
  _speed = _speed * std::pow(0.08f, delta);  // it rolls on for a while
  if (_speed.Length() < 8) _speed = {};
  Vec2 to = at + _speed * delta;
  if (movement == Movement::Clamped) to = to - Overshoot(to);
  MoveTo(to);
}

}  // namespace engine
