#include "game/map/guides/compass_position.h"

#include <algorithm>
#include <optional>
#include <vector>

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/render/cameras/camera.h"
#include "engine/scene/node.h"
#include "engine/ui/canvas.h"
#include "engine/ui/text/label.h"
#include "engine/ui/ui.h"
#include "game/core/base/easing.h"
#include "game/core/screens/keeps_markers_off.h"
#include "game/core/text/strings.h"

namespace map {
namespace {

using engine::Vec2;

Vec2 Approach(Vec2 value, Vec2 wanted, float rate, float snap) {
  value = core::Lerp::Value(value, wanted, rate, engine::TheClock().DeltaTime());
  return (value - wanted).SqrLength() <= snap * snap ? wanted : value;
}
float Approach(float value, float wanted, float rate, float snap) {
  return Approach(Vec2(value, 0), Vec2(wanted, 0), rate, snap).x;
}

struct Spot {
  Vec2 pixels, pivot;
  float angle;
  bool isAtEdge;
};

// Where a notch or a part of the display lies, its inner side stands in for the screen's edge.
Spot BesideTheDisplay(const MarkerRoom& room, Spot spot) {
  constexpr int kLeft = 0, kRight = 1;
  constexpr float kClearance = 0.05f;  // of the screen's height: half a marker
  constexpr float kGap = 0.015f;       // of the screen's height
  constexpr float kWidth = 0.2f;       // of the screen's height: the marker with the room for its pointer
  constexpr float kRoom = 0.08f;  // of the screen's height: in a corner its edge would cut the distance off
  constexpr float kHalfText = 0.045f;  // of the screen's height
  // Of the screen's height: above a button its distance hangs towards it, and the button's key cap sticks out.
  constexpr float kAbove = 0.085f;
  Vec2 screen = engine::TheUi().ScreenSize();
  auto stopAt = [&spot](int side, float edge) {
    spot.pixels.x = edge;
    spot.pivot.x = core::ScreenUtils::GetPivot(side).x;
    if (!std::exchange(spot.isAtEdge, true)) spot.angle = core::ScreenUtils::GetRotation(side);
  };
  engine::Rect safe = engine::TheUi().SafeArea();
  if (spot.pixels.x < safe.x) stopAt(kLeft, safe.x);
  if (spot.pixels.x > safe.Right()) stopAt(kRight, safe.Right());
  if (spot.isAtEdge && spot.pivot.y == 0.5f)
    spot.pixels.y = engine::Clamp(spot.pixels.y, kRoom * screen.y, (1 - kRoom) * screen.y);
  if (spot.pivot.x == 0.5f)
    spot.pixels.x = engine::Clamp(spot.pixels.x, kHalfText * screen.y, screen.x - kHalfText * screen.y);
  const float gap = kGap * screen.y, half = kClearance * screen.y;
  auto stopBefore = [&](const engine::Rect& rect) {
    const float center = spot.pixels.x + (0.5f - spot.pivot.x) * kWidth * screen.y;
    const bool isInLine = std::fabs(center - rect.Center().x) < rect.width / 2 + half;
    if (!isInLine || !spot.isAtEdge) return;
    if (rect.Center().y < screen.y / 2) {
      spot.pixels.y = std::max(spot.pixels.y, rect.Top() + half);
    } else if (spot.pivot.y == 1) {
      spot.pixels.y = std::min(spot.pixels.y, rect.y - gap);
    } else if (spot.pivot.y == 0.5f) {  // beside another part
      spot.pixels.y = std::min(spot.pixels.y, rect.y - gap - half);
    }
  };
  auto stopBeside = [&](const engine::Rect& rect) {
    const bool isLeft = rect.Center().x < screen.x / 2;
    // Its distance is written a little wider than the marker.
    const float edge = isLeft ? rect.Right() + gap : rect.x - gap;
    const bool isLevel = spot.pixels.y > rect.y - half && spot.pixels.y < rect.Top() + kAbove * screen.y;
    if (!isLevel || (isLeft ? spot.pixels.x > edge + half : spot.pixels.x < edge - half)) return;
    stopAt(isLeft ? kLeft : kRight, edge);
  };
  // Twice, as it may come upon the ones when it gives way to the others.
  for (int round = 0; round < 2; ++round) {
    std::ranges::for_each(room.inTheMiddle, stopBefore);
    std::ranges::for_each(room.atTheSides, stopBeside);
  }
  return spot;
}

Vec2 Center(const Spot& spot) {
  constexpr float kSize = 0.185f;  // of the screen's height
  return spot.pixels + (Vec2(0.5f, 0.5f) - spot.pivot) * kSize * engine::TheUi().ScreenSize().y;
}

// The place for a marker's middle that is free of the parts, from x on outwards to one side or else the other.
std::optional<float> FindRoom(const std::vector<engine::Rect>& parts, float x, float side, float width) {
  const float screen = engine::TheUi().ScreenSize().x;
  for (float way : {side, -side}) {
    float to = x;
    for (size_t passed = 0; passed <= parts.size() && to >= width / 2 && to <= screen - width / 2; ++passed) {
      auto inTheWay = std::ranges::find_if(parts, [&](const engine::Rect& part) {
        return std::fabs(part.Center().x - to) < (part.width + width) / 2 - 1;
      });
      if (inTheWay == parts.end()) return to;
      to = inTheWay->Center().x + way * (inTheWay->width + width) / 2;
    }
  }
  return std::nullopt;
}

// What lies behind him belongs at the very foot of the picture. In the middle of that stand the gauges, and over them it
// would lie on his own car, as if that were the goal: it steps aside, to his right (1) or left (-1). A narrow screen has
// no room there, and it stands beside the car.
void StepAside(const MarkerRoom& room, Spot& spot, float side) {
  constexpr float kWidth = 0.11f, kHeight = 0.145f;      // of the screen's height: a marker with its distance
  constexpr float kCarWidth = 0.32f, kCarHeight = 0.5f;  // likewise
  constexpr float kGap = 0.012f;                         // likewise, to a thumb's button
  const Vec2 screen = engine::TheUi().ScreenSize();
  const float width = kWidth * screen.y, gap = kGap * screen.y;
  auto partsAt = [&](float foot) {
    std::vector<engine::Rect> parts;
    for (const engine::Rect& part : room.atTheSides)
      parts.push_back({part.x - gap, part.y, part.width + 2 * gap, part.height});
    for (Vec2 marker : room.markers) parts.push_back({marker.x - width / 2 - 2, marker.y, width + 4, 1});
    if (foot == 0) parts.insert(parts.end(), room.inTheMiddle.begin(), room.inTheMiddle.end());
    std::erase_if(parts, [&](const engine::Rect& part) {
      return part.Top() < foot || part.y >= foot + kHeight * screen.y;
    });
    return parts;
  };
  std::optional<float> x = FindRoom(partsAt(0), spot.pixels.x, side, width);
  if (!x) {
    std::vector<engine::Rect> parts = partsAt(kHeight * screen.y);
    const float car = kCarWidth * screen.y;
    parts.push_back({(screen.x - car) / 2, 0, car, kCarHeight * screen.y});
    x = FindRoom(parts, spot.pixels.x, side, width);
  }
  spot.pixels.x = x.value_or(spot.pixels.x);
}

// At an edge it goes round the nearer ones: down along a side, and to the middle at the others.
Spot PlaceIn(const MarkerRoom& room, Spot spot, float sideBehind) {
  constexpr float kWidth = 0.11f, kHeight = 0.1f;  // of the screen's height: a marker with its distance
  const Vec2 screen = engine::TheUi().ScreenSize(), size(kWidth * screen.y, kHeight * screen.y);
  if (spot.isAtEdge && spot.pivot.y == 0) StepAside(room, spot, sideBehind);
  spot = BesideTheDisplay(room, spot);
  for (size_t tries = 0; spot.isAtEdge && tries < room.markers.size(); ++tries) {
    const Vec2 center = Center(spot);
    auto other = std::ranges::find_if(room.markers, [&](Vec2 at) {
      return std::fabs(at.x - center.x) < size.x && std::fabs(at.y - center.y) < size.y;
    });
    if (other == room.markers.end()) break;
    if (spot.pivot.y == 0.5f) {
      spot.pixels.y = other->y - size.y;
    } else {
      spot.pixels.x = other->x + (other->x < screen.x / 2 ? size.x : -size.x);
    }
    spot = BesideTheDisplay(room, spot);
  }
  return spot;
}

}  // namespace

MarkerRoom::MarkerRoom() {
  const float middle = engine::TheUi().ScreenSize().x / 2;
  for (const engine::Rect& rect : core::KeepsMarkersOff::Places()) {
    const bool isAtSide = rect.x >= middle || rect.Right() <= middle;
    (isAtSide ? atTheSides : inTheMiddle).push_back(rect);
  }
}

void CompassPosition::SetSizeParams(float minSize, float minSizeDistance, float maxSizeDistance) {
  _minSize = minSize, _minSizeDistance = minSizeDistance, _maxSizeDistance = maxSizeDistance;
}

// It fades in at its place, and does not come flying from where its last target was.
void CompassPosition::OnEnabled() {
  _isPlaced = false;
  _alpha = canvasGroup->alpha = 0;
}

void CompassPosition::SetData(const engine::Camera& camera, const core::FrustumIntersection& record,
                              MarkerRoom& room) {
  if (!IsActive()) return;
  engine::Vec3 pixels = camera.ToScreen(record.WorldPosition);
  // Of a goal straight behind him it keeps the side that it has, or each bend of the road would make it jump.
  constexpr float kSure = 0.05f;  // of the screen's height
  const Vec2 screen = engine::TheUi().ScreenSize();
  if (const float off = pixels.x - screen.x / 2; std::fabs(off) > kSure * screen.y)
    _sideBehind = off > 0 ? 1 : -1;
  Spot spot =
      PlaceIn(room, {{pixels.x, pixels.y}, record.Pivot, record.Rotation, record.IsIntersect}, _sideBehind);
  room.markers.push_back(Center(spot));
  pointer->SetActive(spot.isAtEdge);
  SetIconPosition(spot.pivot);
  SetPointerAngle(spot.angle);
  const Vec2 position = container->ParentBox()->FromScreen(spot.pixels), way = position - _position;
  _position = position;
  // Over its target it moves with that, however fast the view turns; it glides only from and to an edge.
  const bool wasAtEdge = std::exchange(_isAtEdge, spot.isAtEdge);
  if (_isPlaced && !wasAtEdge && !_isAtEdge) container->SetPosition(container->Position() + way);
  if (!std::exchange(_isPlaced, true)) {
    container->SetPosition(_position);
    icon->SetPivot(_pivot);
    _shownAngle = _angle;
  }

  float distance = record.TargetDistance;
  if (std::exchange(_displayedDistance, int(distance)) != int(distance))
    distanceTitle->SetText(core::Strings::FormatDistance(_displayedDistance));
  _size = engine::Lerp(1, _minSize, engine::Clamp01((distance - _maxSizeDistance) / _minSizeDistance));
  _alpha = engine::Clamp01((distance - _minDistance) / _falloffDistance);
  if (_hideCloseup && _alpha <= _hideOnAlphaPercent) GetNode().SetActive(false);
}

void CompassPosition::OnLateUpdate() {
  // Its middle glides straight to the new place. If both moved it, it would swing out of the picture in a corner.
  const Vec2 extent = icon->Size() * GetNode().LocalScale().x, pivot = icon->Pivot();
  icon->SetPivot(Approach(pivot, _pivot, IconMovingSmooth, NormalizedSnapDistance));
  const Vec2 compensated = container->Position() + (icon->Pivot() - pivot) * extent;
  _shownAngle = core::Lerp::Angle(_shownAngle, _angle, PointerRotationSmooth, engine::TheClock().DeltaTime());
  pointer->SetLocalRotation(engine::Quat::AngleAxis(_shownAngle, engine::Vec3::Forward()));
  const Vec2 wanted = _position + (icon->Pivot() - _pivot) * extent;
  container->SetPosition(Approach(compensated, wanted, ContainerPositionSmooth, PositionSnapDistance));
  float size = Approach(GetNode().LocalScale().x, _size, ContainerPositionSmooth, NormalizedSnapDistance);
  GetNode().SetLocalScale({size, size, size});
  canvasGroup->alpha = Approach(canvasGroup->alpha, _alpha, AlphaSmooth, NormalizedSnapDistance);
}

}  // namespace map
