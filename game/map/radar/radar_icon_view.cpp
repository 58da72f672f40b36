#include "game/map/radar/radar_icon_view.h"

#include "engine/scene/node.h"
#include "engine/ui/box.h"
#include "engine/ui/controls.h"
#include "engine/ui/graphic.h"
#include "engine/ui/text/label.h"
#include "game/core/text/localised_text.h"
#include "game/map/radar/radar_icon_color_animation.h"
#include "game/map/targets/radar_place_data.h"

namespace map {

void RadarIconView::Bind(IRadarTarget& target) {
  _target = target;
  _animation = GetNode().GetFirstBelow<RadarIconColorAnimation>(true);
  const RadarPlaceIconData& icon = *target.Icon();
  bool hasSprite = !icon.Sprite.key.empty();
  if (Image && hasSprite) Image->SetSprite(icon.Sprite);
  if (Tinted && (hasSprite || !icon.Template))
    Tinted->color = icon.Color;  // else the template keeps its look
  if (Title) Title->GetNode().Require<core::LocalisedText>().SetWord(icon.Title);
  _colorOverride.reset();
  if (auto* behaviour = dynamic_cast<RadarTargetBehaviour*>(&target)) SetColor(behaviour->ColorOverride());
  SetRaycastEnabled(false);
  if (Button) {
    Button->OnClick.Remove(this, &RadarIconView::OnClick);
    Button->OnClick.Add(this, &RadarIconView::OnClick);
  }
  SetScale(1);
  SetDetailsVisible(false);
}

void RadarIconView::SetColor(std::optional<engine::Color> color) {
  if (color == _colorOverride) return;
  _colorOverride = color;
  if (Tinted && _target && _target->Icon()) Tinted->color = color.value_or(_target->Icon()->Color);
}

void RadarIconView::SetRaycastEnabled(bool enabled) {
  enabled = enabled && _target && _target->IsInteractable();
  if (_raycastEnabled == enabled) return;
  _raycastEnabled = enabled;
  if (Tinted) Tinted->blocksTouches = enabled;
  if (Button) Button->SetInteractable(enabled);
}

void RadarIconView::SetPosition(engine::Vec2 position) {
  if ((position - Rect->Position()).SqrLength() > 0.01f) Rect->SetPosition(position);
}

void RadarIconView::SetRotation(float degrees) {
  engine::Quat turn = engine::Quat::AngleAxis(degrees, engine::Vec3::Forward());
  if (!(turn == GetNode().LocalRotation())) GetNode().SetLocalRotation(turn);
}

void RadarIconView::SetVisible(bool visible) { GetNode().SetActive(visible); }

void RadarIconView::OnEnabled() {
  if (_animationPlaying == true && _animation) _animation->Play();  // hiding has stopped it
}

void RadarIconView::SetAnimationPlaying(bool playing) {
  if (_animationPlaying == playing) return;
  _animationPlaying = playing;
  if (_animation) _animation->SetPlaying(playing);
}

void RadarIconView::SetScale(float scale) {
  if (_target && _target->Icon()) SetSize(engine::Vec2(1, 1) * (_target->Size() * scale));
}

void RadarIconView::SetSize(engine::Vec2 size) {
  if ((size - _size).SqrLength() <= 0.0001f) return;
  _size = size;
  Rect->SetSize(size);
  if (Look) {
    Look->SetLocalScale({size.x / kLookSize, size.y / kLookSize, 1});
  } else if (Tinted) {
    Tinted->radius = std::min(size.x, size.y) / 2;
  }
}

void RadarIconView::SetDetailsVisible(bool visible) {
  _detailsVisible = visible;
  ShowDetails();
}

void RadarIconView::SetNameCovered(bool covered) {
  _nameCovered = covered;
  ShowDetails();
}

void RadarIconView::ShowDetails() {
  if (DetailsRoot) DetailsRoot->SetActive(_detailsVisible && !_nameCovered);
}

engine::Rect RadarIconView::Middle() const {
  const engine::Vec2 middle = Rect->Position(), size = _size * 0.7f;
  return {middle.x - size.x / 2, middle.y - size.y / 2, size.x, size.y};
}

std::optional<engine::Rect> RadarIconView::NameArea() const {
  if (!_detailsVisible || !Title || !IsActive()) return std::nullopt;
  const engine::Vec2 middle = Rect->Position(), size = Title->GetBox().ActualSize();
  return engine::Rect{middle.x - size.x / 2, middle.y - _size.y / 2 - size.y, size.x, size.y};
}

}  // namespace map
