#include "engine/ui/box.h"

#include <algorithm>
#include <cmath>

#include "engine/scene/node.h"
#include "engine/ui/canvas.h"
#include "engine/ui/graphic.h"
#include "engine/ui/layout.h"

namespace engine {
namespace {

void CollectBoxes(const Node& node, std::vector<Box*>& out) {
  for (auto& child : node.Children()) {
    if (!child->IsActive()) continue;
    Box* box = child->GetComponent<Box>();
    if (!box) {
      CollectBoxes(*child, out);
    } else if (box->IsActive()) {
      out.push_back(box);
    }
  }
}

}  // namespace

Box::~Box() {
  for (Box* child : _childBoxes) child->_parent = nullptr;
}

// --- place -------------------------------------------------------------------------------------------------

void Box::SetAnchors(Vec2 min, Vec2 max) {
  _anchorMin = min;
  _anchorMax = max;
  MarkLayout();
}
void Box::SetPivot(Vec2 pivot) {
  _pivot = pivot;
  MarkLayout();
}
void Box::SetSize(Vec2 size) {
  if (_size == size) return;
  _size = size;
  MarkLayout();
}
void Box::SetPosition(Vec2 position) {
  Vec2 step = position - _position;
  _position = position;
  if (!_hasWritten) return;
  // Nothing else depends on it, so there is no need for a new layout.
  _written += step;
  Vec3 at = GetNode().LocalPosition();
  if (at.x != _written.x || at.y != _written.y) GetNode().SetLocalPosition({_written.x, _written.y, at.z});
}
void Box::SetPlace(Place place, Vec2 position) {
  _pivot = _anchorMin = _anchorMax = PlaceOf(place);
  _position = position;
  _hasWritten = false;
  MarkLayout();
}
void Box::Fill(float left, float top, float right, float bottom) {
  _anchorMin = {0, 0};
  _anchorMax = {1, 1};
  _size = {-left - right, -top - bottom};
  _position = {left * (1 - _pivot.x) - right * _pivot.x, bottom * (1 - _pivot.y) - top * _pivot.y};
  _hasWritten = false;
  fitsWidth = fitsHeight = false;
  MarkLayout();
}

Vec2 Box::Moves() const {
  if (!_hasWritten) return {};
  Vec3 at = GetNode().LocalPosition();
  return Vec2(at.x, at.y) - _written;
}

// --- tree --------------------------------------------------------------------------------------------------

void Box::OnEnabled() {
  Node* above = GetNode().Parent();
  _parent = above ? above->GetInParents<Box>() : nullptr;
  if (_parent) _parent->_childrenStale = true;
  _partsStale = _childrenStale = true;
  MarkLayout();
}
void Box::OnDisabled() {
  if (!_parent) return;
  std::erase(_parent->_childBoxes, this);
  if (_parent->_group) _parent->MarkLayout();
  _parent = nullptr;
}
void Box::OnTreeChanged() {
  if (!IsActive()) return;
  OnDisabled();
  OnEnabled();
}

const std::vector<Box*>& Box::ChildBoxes() {
  if (_childrenStale) {
    _childrenStale = false;
    _childBoxes.clear();
    CollectBoxes(GetNode(), _childBoxes);
  }
  return _childBoxes;
}

void Box::FindParts() {
  if (!_partsStale) return;
  _partsStale = false;
  _graphics.clear();
  _group = nullptr;
  _fade = nullptr;
  _mask = nullptr;
  for (auto& component : GetNode().Components()) {
    if (!component->IsActive()) continue;
    if (auto* graphic = dynamic_cast<Graphic*>(component.get())) {
      _graphics.push_back(graphic);
    } else if (auto* group = dynamic_cast<LayoutGroup*>(component.get())) {
      _group = group;
    } else if (auto* fade = dynamic_cast<CanvasGroup*>(component.get())) {
      _fade = fade;
    } else if (auto* mask = dynamic_cast<Mask*>(component.get())) {
      _mask = mask;
    }
  }
}

Canvas* Box::GetCanvas() const {
  const Box* top = this;
  while (top->_parent) top = top->_parent;
  return top->IsCanvas() ? const_cast<Canvas*>(static_cast<const Canvas*>(top)) : nullptr;
}

// --- layout ------------------------------------------------------------------------------------------------

// Tells as many of those above as may change with it.
void Box::MarkLayout() {
  _layoutStale = true;
  _measured[0].width = _measured[1].width = -2;
  bool reaches = true;
  for (Box* box = _parent; box; box = box->_parent) {
    if (!reaches && box->_belowStale) break;
    box->_belowStale = true;
    if (!reaches) continue;
    box->FindParts();
    box->_measured[0].width = box->_measured[1].width = -2;
    if (box->_group) box->_layoutStale = true;
    reaches = box->_group || box->fitsWidth || box->fitsHeight;
    if (reaches) box->_layoutStale = true;
  }
}

Vec2 Box::Measure(float width) {
  for (Measured& known : _measured) {
    if (known.width == width) return known.size;
  }
  FindParts();
  Vec2 size;
  if (_group) {
    size = _group->Measure(*this, width);
  } else {
    for (Graphic* graphic : _graphics) {
      Vec2 asked = graphic->Measure(width);
      size = {std::max(size.x, asked.x), std::max(size.y, asked.y)};
    }
  }
  size = {std::max(size.x, minSize.x), std::max(size.y, minSize.y)};
  _measured[width >= 0] = {width, size};
  return size;
}

void Box::SetActual(Vec2 size, Vec2 pivotInParent) {
  if (std::fabs(size.x - _actual.x) > 0.001f || std::fabs(size.y - _actual.y) > 0.001f) {
    _actual = size;
    _layoutStale = true;
  }
  Vec2 moves = Moves();  // an animation goes on where it is
  Vec2 above =
      _parent ? Vec2(_parent->_actual.x * _parent->_pivot.x, _parent->_actual.y * _parent->_pivot.y) : Vec2();
  _written = pivotInParent - above;
  _hasWritten = true;
  Vec2 now = _written + moves;
  Vec3 at = GetNode().LocalPosition();
  if (at.x != now.x || at.y != now.y) GetNode().SetLocalPosition({now.x, now.y, at.z});
}

void Box::PlaceFreely() {
  Vec2 room = _parent->_actual, span = _anchorMax - _anchorMin;
  Vec2 size = room * span + _size;
  if (fitsWidth) size.x = Measure(-1).x;
  if (fitsHeight) size.y = Measure(size.x).y;
  size = {std::max(size.x, 0.0f), std::max(size.y, 0.0f)};
  SetActual(size, room * (_anchorMin + span * _pivot) + _position);
}

void Box::Settle() {
  if (!_layoutStale && !_belowStale) return;
  FindParts();
  bool all = _layoutStale;
  _layoutStale = _belowStale = false;
  // Each by itself: an error in one must leave the rest of the tree laid out, and its marks true.
  if (all && _group) Guard(GetNode().name, [&] { _group->Arrange(*this); });
  for (size_t i = 0; i < ChildBoxes().size(); ++i) {
    Box* child = _childBoxes[i];
    if ((all || child->_layoutStale) && (!_group || child->ignoresGroup)) {
      Guard(child->GetNode().name, [&] { child->PlaceFreely(); });
    }
    child->Settle();
  }
}

void Box::EnsureLayout() {
  if (Canvas* canvas = GetCanvas()) canvas->ForceLayout();
}

Vec2 Box::ActualSize() {
  EnsureLayout();
  return _actual;
}
Rect Box::LocalRect() {
  EnsureLayout();
  return {-_actual.x * _pivot.x, -_actual.y * _pivot.y, _actual.x, _actual.y};
}

Flat Box::Local() const {
  const Node& node = GetNode();
  Vec3 at = node.LocalPosition(), scale = node.LocalScale();
  Quat turn = node.LocalRotation();
  if (turn == Quat()) return {scale.x, 0, 0, scale.y, at.x, at.y};
  Vec3 right = turn * Vec3(scale.x, 0, 0), up = turn * Vec3(0, scale.y, 0);
  return {right.x, right.y, up.x, up.y, at.x, at.y};
}

Flat Box::ToCanvas() const {
  Flat all;
  for (const Box* box = this; box->_parent; box = box->_parent) all = box->Local() * all;
  return all;
}

Vec2 Box::ToScreen(Vec2 local) {
  Canvas* canvas = GetCanvas();
  if (!canvas) return {};
  canvas->ForceLayout();
  return canvas->ToPixels(ToCanvas() * local);
}
Vec2 Box::FromScreen(Vec2 pixels) {
  Canvas* canvas = GetCanvas();
  if (!canvas) return {};
  canvas->ForceLayout();
  Vec2 on;
  return canvas->FromPixels(pixels, on) ? ToCanvas().Inverse() * on : Vec2(1e9f, 1e9f);
}
Rect Box::ScreenRect() {
  Rect area = LocalRect();
  Vec2 low(1e9f, 1e9f), high(-1e9f, -1e9f);
  for (Vec2 corner : {Vec2(area.x, area.y), Vec2(area.Right(), area.y), Vec2(area.x, area.Top()),
                      Vec2(area.Right(), area.Top())}) {
    Vec2 p = ToScreen(corner);
    low = {std::min(low.x, p.x), std::min(low.y, p.y)};
    high = {std::max(high.x, p.x), std::max(high.y, p.y)};
  }
  return {low.x, low.y, high.x - low.x, high.y - low.y};
}

}  // namespace engine
