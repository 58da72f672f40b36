#include "engine/ui/canvas.h"

#include <algorithm>

#include "engine/engine.h"
#include "engine/render/cameras/camera.h"
#include "engine/render/effects.h"
#include "engine/scene/node.h"
#include "engine/ui/controls.h"
#include "engine/ui/graphic.h"
#include "engine/ui/pictures/painter.h"
#include "engine/ui/ui.h"

namespace engine {

void Canvas::OnEnabled() {
  Box::OnEnabled();
  TheUi().Add(*this);
}
void Canvas::OnDisabled() {
  TheUi().Remove(*this);
  Box::OnDisabled();
}
void Canvas::SetOrder(int order) {
  _order = order;
  if (IsActive()) TheUi().MarkOrder();
}

float Canvas::Scale() {
  constexpr float kUsual = 16 / 9.0f, kLong = 20 / 9.0f;
  const Vec2 screen = TheUi().ScreenSize();
  const float height = Lerp(kHeight, kLeastHeight, InverseLerp(kUsual, kLong, screen.x / screen.y));
  return std::min(screen.y / height, screen.x / kLeastWidth);
}

void Canvas::Fit() {
  if (ParentBox()) return;
  Vec2 screen = TheUi().ScreenSize();
  Rect safe = safeArea ? TheUi().SafeArea() : Rect{0, 0, screen.x, screen.y};
  if (_inWorld) {
    screen = {-1, -1};
    safe = {};
    _actual = Size();
  }
  if (screen == _screen && safe == _safe) return;
  _screen = screen;
  _safe = safe;
  if (!_inWorld) _actual = {safe.width / Scale(), screen.y / Scale()};
  _layoutStale = true;
}

void Canvas::ForceLayout() {
  if (ParentBox()) {
    if (Canvas* top = GetCanvas(); top && top != this) top->ForceLayout();
    return;
  }
  if (_layingOut || !IsActive()) return;
  Fit();
  _layingOut = true;
  for (int i = 0; i < 8 && (_layoutStale || _belowStale); ++i) Settle();  // what is laid out may ask for more
  _layingOut = false;
}

Vec2 Canvas::ToPixels(Vec2 p) const {
  if (_inWorld) {
    const Camera* camera = Camera::Main();
    Vec3 seen = camera ? camera->ToScreen(GetNode().ToWorld({p.x, p.y, 0})) : Vec3();
    return {seen.x, seen.y};
  }
  float scale = Scale();
  return Vec2((p.x + _actual.x * _pivot.x) * scale + _safe.x, (p.y + _actual.y * _pivot.y) * scale);
}

bool Canvas::FromPixels(Vec2 pixels, Vec2& p) const {
  if (_inWorld) {
    const Camera* camera = Camera::Main();
    if (!camera) return false;
    Ray ray = camera->ScreenRay(pixels);
    const Node& node = GetNode();
    float towards = Vec3::Dot(ray.direction, node.Forward());
    float distance = towards == 0 ? -1 : Vec3::Dot(node.Position() - ray.origin, node.Forward()) / towards;
    if (distance <= 0) return false;
    Vec3 hit = node.ToLocal(ray.At(distance));
    p = {hit.x, hit.y};
    return true;
  }
  float scale = Scale();
  p = Vec2((pixels.x - _safe.x) / scale - _actual.x * _pivot.x, pixels.y / scale - _actual.y * _pivot.y);
  return true;
}

// --- pictures ----------------------------------------------------------------------------------------------

void Canvas::Paint(Painter& painter) {
  Canvas& top = ParentBox() && GetCanvas() ? *GetCanvas() : *this;
  Flat place;
  float alpha = 1;
  if (top._inWorld) {
    const Camera* camera = Camera::Main();
    Node& node = top.GetNode();
    auto* sheet = node.GetComponent<PaintedSheet>();
    painter.world = sheet ? sheet : &node.AddComponent<PaintedSheet>();
    if (&top == this) painter.world->parts.clear();
    if (!camera) return;
    Vec3 middle = camera->ToScreen(node.Position());
    if (middle.z <= camera->near) return;
    // Letters are drawn in steps of size, not anew for every metre.
    float pixels =
        std::fabs(camera->ToScreen(node.Position() + camera->GetNode().Up() * node.Scale().y).y - middle.y);
    // What slips past the eye is huge on a screen without edges, and each new size would be drawn and kept.
    constexpr float kSharpFrom = 2;  // m
    pixels *= middle.z / std::max(Vec3::Distance(node.Position(), camera->GetNode().Position()), kSharpFrom);
    // What is a speck by now fades away.
    constexpr float kGone = 6, kWhole = 10;  // pixels along its longer side
    alpha = Clamp01((std::max(top._actual.x, top._actual.y) * pixels - kGone) / (kWhole - kGone));
    if (alpha <= 0) return;
    painter.resolution = std::exp2(std::ceil(std::log2(std::max(pixels, 0.05f)) * 2) / 2);
  } else {
    painter.world = nullptr;
    painter.resolution = Scale();
    Vec2 corner = top.ToPixels({});
    place = {Scale(), 0, 0, Scale(), corner.x, corner.y};
  }
  for (Box* box = ParentBox(); box; box = box->ParentBox()) {
    box->FindParts();
    if (box->_fade) alpha *= box->_fade->alpha;
  }
  PaintBox(painter, *this, place * ToCanvas(), alpha);
}

void Canvas::PaintBox(Painter& painter, Box& box, const Flat& place, float alpha) {
  box.FindParts();
  if (box._fade) alpha *= box._fade->alpha;
  if (alpha <= 0.001f) return;
  Rect area{-box._actual.x * box._pivot.x, -box._actual.y * box._pivot.y, box._actual.x, box._actual.y};
  painter.place = place;
  painter.alpha = alpha;
  if (!box._graphics.empty() && !painter.IsCutOff(area)) {
    for (Graphic* graphic : box._graphics) graphic->Draw(painter, area);
  }
  if (box._mask) painter.PushClip(area);
  for (Box* child : box.ChildBoxes()) {
    if (!child->IsCanvas()) PaintBox(painter, *child, place * child->Local(), alpha);
  }
  if (box._mask) painter.PopClip();
}

// --- touches -----------------------------------------------------------------------------------------------

namespace {

// Not in the corners that a round button or panel leaves free.
bool IsOnShape(const Graphic& graphic, const Rect& area, Vec2 point) {
  const auto* panel = dynamic_cast<const Image*>(&graphic);
  if (!panel || panel->GetSprite() || panel->texture) return true;
  const Vec2 away = point - area.Center();
  const int column = away.x > 0;
  if (!panel->roundCorners[away.y > 0 ? column : 3 - column]) return true;
  const float radius = std::min({panel->radius, area.width / 2, area.height / 2});
  const Vec2 beyond(std::max(std::fabs(away.x) - area.width / 2 + radius, 0.0f),
                    std::max(std::fabs(away.y) - area.height / 2 + radius, 0.0f));
  return radius <= 0 || beyond.Length() <= radius;
}

}  // namespace

Box* Canvas::Touched(Vec2 pixels) {
  for (Box* box = ParentBox(); box; box = box->ParentBox()) {
    box->FindParts();
    if (box->_fade && !box->_fade->blocksTouches) return nullptr;
  }
  Vec2 point;
  Canvas* top = GetCanvas();
  if (!top || !top->FromPixels(pixels, point)) return nullptr;
  return TouchedIn(*this, ToCanvas().Inverse() * point);
}

// The last one drawn is the first one touched.
Box* Canvas::TouchedIn(Box& box, Vec2 point) {
  box.FindParts();
  if (box._fade && !box._fade->blocksTouches) return nullptr;
  Rect area{-box._actual.x * box._pivot.x, -box._actual.y * box._pivot.y, box._actual.x, box._actual.y};
  bool inside = area.Contains(point);
  if (box._mask && !inside) return nullptr;
  auto& children = box.ChildBoxes();
  for (size_t i = children.size(); i-- > 0;) {
    Box* child = children[i];
    if (child->IsCanvas()) continue;
    if (Box* found = TouchedIn(*child, child->Local().Inverse() * point)) return found;
  }
  if (!inside || (box.touchFilter && !box.touchFilter(point))) return nullptr;
  bool blocks = box.blocksTouches || std::ranges::any_of(box._graphics, [&](const Graphic* graphic) {
                  return graphic->blocksTouches && IsOnShape(*graphic, area, point);
                });
  return blocks ? &box : nullptr;
}

// --- groups ------------------------------------------------------------------------------------------------

namespace {
void TellBox(Component& part) {
  if (Box* box = part.GetNode().GetComponent<Box>()) box->PartsChanged();
}
}  // namespace

void CanvasGroup::SetInteractable(bool value) {
  if (interactable == value) return;
  interactable = value;
  for (Selectable* below : GetNode().GetBelow<Selectable>()) below->Refresh();
}
void CanvasGroup::OnEnabled() { TellBox(*this); }
void CanvasGroup::OnDisabled() { TellBox(*this); }
void Mask::OnEnabled() { TellBox(*this); }
void Mask::OnDisabled() { TellBox(*this); }

}  // namespace engine
