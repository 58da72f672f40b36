#include "game/weapons/picker/weapon_picker_tile_view.h"

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/ui/canvas.h"
#include "engine/ui/text/label.h"
#include "engine/ui/ui.h"
#include "game/core/assets/icon_scope.h"
#include "game/core/text/numbers.h"
#include "game/ui/widgets/plates.h"

namespace weapons {
namespace {

void Round(ui::RoundedRectGraphic& plate, const Corners& c) {
  plate.SetCorners(c.topLeft, c.topRight, c.bottomRight, c.bottomLeft);
}

}  // namespace

Corners Corners::OfCell(int index, int count, int columns) {
  columns = std::max(columns, 1);
  bool left = index % columns == 0, right = index % columns == columns - 1 || index + 1 >= count;
  bool top = index < columns, bottom = index + columns >= count;
  return {top && left, top && right, bottom && right, bottom && left};
}

void WeaponPickerTileView::Set(int index, const WeaponPickerTileData& data, core::IconScope& icons) {
  Index = index;
  _pressed = _expanded = false;
  _expandable = data.Expandable;
  icons.Bind(icon, data.Icon);
  ammo->SetText(data.Ammo);
  ammoRow->SetActive(!data.Ammo.empty());
  background->GetNode().SetActive(!data.Selected);
  selection->GetNode().SetActive(data.Selected);
  content->alpha = data.Empty ? EmptyAlpha : 1;
}

void WeaponPickerTileView::SetCorners(const Corners& corners) {
  Round(*background, corners);
  Round(*selection, corners);
}

void WeaponPickerTileView::Expand() {
  _pressed = false;
  _expanded = true;
  OnExpandEvent(*this);
}

void WeaponPickerTileView::OnPointerDown(const engine::Pointer&) {
  _pressed = true;
  _expanded = false;
  _pressTime = engine::TheClock().UnscaledTime();
  OnInteractedEvent();
}

void WeaponPickerTileView::OnPointerClick(const engine::Pointer&) {
  if (!_expanded) OnClickedEvent(*this);
}

// A finger that trembles while it holds is still holding.
void WeaponPickerTileView::OnDrag(const engine::Pointer& pointer) {
  OnInteractedEvent();
  float swipe = SwipeToExpandScreenShare * engine::TheUi().ScreenSize().y;
  if (!_expanded && engine::Vec2::Distance(pointer.position, pointer.start) >= swipe) Expand();
}

void WeaponPickerTileView::OnUpdate() {
  if (_pressed && _expandable && engine::TheClock().UnscaledTime() - _pressTime >= HoldToExpandSeconds)
    Expand();
}

// --- a category ---

void WeaponPickerCategoryCellView::Set(int index, const WeaponPickerTileData& data, core::IconScope& icons,
                                       const engine::Sprite* icon) {
  Tile->Set(index, data, icons);
  placeholderShape->GetNode().SetActive(data.Placeholder);
  Tile->GetNode().SetActive(!data.Placeholder);
  listPlate->GetNode().SetActive(!data.Placeholder);
  count->SetText(core::Number(data.Count));
  engine::Image& image = data.Placeholder ? *placeholderIcon : *categoryIcon;
  image.SetSprite(icon);
  image.SetEnabled(icon != nullptr);
}

void WeaponPickerCategoryCellView::SetCorners(const Corners& corners) {
  Tile->SetCorners({.topLeft = corners.topLeft, .topRight = corners.topRight});
  Round(*listPlate, {.bottomRight = corners.bottomRight, .bottomLeft = corners.bottomLeft});
  Round(*placeholderShape, corners);
}

void WeaponPickerCategoryCellView::SetSeparators(bool left, bool right) {
  separatorLeft->SetActive(left);
  separatorRight->SetActive(right);
}

}  // namespace weapons
