#include "game/weapons/picker/weapon_picker_view.h"

#include <algorithm>
#include <utility>

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/input/input.h"
#include "engine/ui/canvas.h"
#include "engine/ui/graphic.h"
#include "engine/ui/layout.h"
#include "engine/ui/scroll.h"

namespace weapons {

using engine::Vec3;

void WeaponPickerView::Open() {
  _icons.MarkOpened();
  _isOpen = true;
  overlay->SetActive(true);
  Touch();
}

void WeaponPickerView::Close() {
  _isOpen = false;
  if (overlay) overlay->SetActive(false);
  _icons.Dispose();
}

void WeaponPickerView::Touch() { _lastInteractionTime = engine::TheClock().UnscaledTime(); }

void WeaponPickerView::OnUpdate() {
  // Whoever moves the mouse is on his way to a weapon.
  if (engine::Vec2 mouse = engine::TheInput().MousePosition(); mouse != std::exchange(_mouse, mouse)) Touch();
  if (_isOpen && engine::TheInput().WentDown("Menu")) RequestClose(WeaponPickerCloseReason::Outside);
  if (_isOpen && engine::TheClock().UnscaledTime() - _lastInteractionTime >= closeAfterIdleSeconds)
    RequestClose(WeaponPickerCloseReason::Idle);
}

void WeaponPickerView::OnDisabled() {
  if (_isOpen) RequestClose(WeaponPickerCloseReason::Hidden);
}

float WeaponPickerView::RoomBelowTop(engine::Box& panel) const {
  return panel.ScreenRect().Top() / panel.GetCanvas()->Scale() - bottomMargin;
}

// --- categories ---

void WeaponPickerView::AddCell() {
  WeaponPickerCategoryCellView& cell = makeCell(categoriesContent->GetNode());
  cell.Tile->OnInteractedEvent.Add(this, &WeaponPickerView::Touch);
  cell.Tile->OnClickedEvent.Add(this, [this](auto& tile) { OnCategoryClickedEvent(tile.Index); });
  cell.Tile->OnExpandEvent.Add(this, [this](auto& tile) { OnCategoryExpandEvent(tile.Index); });
  cell.OnListClickedEvent.Add(this, [this](int index) { OnCategoryExpandEvent(index); });
  _categoryCells.emplace_back(cell);
}

void WeaponPickerView::ShowCategories(const Tiles& tiles) {
  categoriesPanel->GetNode().SetActive(true);
  weaponsPanel->GetNode().SetActive(false);
  while (_categoryCells.size() < tiles.size()) AddCell();
  int count = int(tiles.size()), columns = std::max(categoriesContent->columns, 1);
  auto isFilled = [&](int i) { return i < count && !tiles[size_t(i)].Placeholder; };
  for (int i = 0; i < int(_categoryCells.size()); ++i) {
    WeaponPickerCategoryCellView& cell = *_categoryCells[size_t(i)];
    cell.GetNode().SetActive(i < count);
    if (i >= count) continue;
    const WeaponPickerTileData& tile = tiles[size_t(i)];
    cell.GetNode().name = engine::NameOf(tile.Category);
    cell.Set(i, tile, _icons, categoryIcons[tile.Category]);
    cell.SetCorners(Corners::OfCell(i, count, columns));
    cell.SetSeparators(isFilled(i) && i % columns > 0 && isFilled(i - 1),
                       isFilled(i) && i % columns < columns - 1 && isFilled(i + 1));
  }
  KeepIcons(tiles);
  FitCategories();
  Touch();
}

void WeaponPickerView::KeepIcons(const Tiles& tiles) {
  std::map<std::string, core::IconSource> shown;
  for (const WeaponPickerTileData& tile : tiles) {
    if (!tile.Icon.Key().empty()) shown.emplace(tile.Icon.Key(), tile.Icon);
  }
  for (const auto& [key, icon] : shown) {
    if (!_kept.contains(key)) _keptIcons.Load(icon).Forget();
  }
  for (const auto& [key, icon] : _kept) {
    if (!shown.contains(key)) _keptIcons.Release(icon);
  }
  _kept = std::move(shown);
}

void WeaponPickerView::FitCategories() {
  engine::Node& node = categoriesPanel->GetNode();
  node.SetLocalScale(Vec3::One());
  float room = RoomBelowTop(*categoriesPanel), height = categoriesPanel->ActualSize().y;
  if (room > 0 && room < height) node.SetLocalScale({room / height, room / height, 1});
}

// --- the weapons of one ---

void WeaponPickerView::AddTile() {
  WeaponPickerTileView& tile = makeTile(weaponsContent->GetNode());
  tile.GetNode().name = "Weapon" + std::to_string(_weaponTiles.size());
  tile.OnInteractedEvent.Add(this, &WeaponPickerView::Touch);
  tile.OnClickedEvent.Add(this, [this](auto& clicked) { OnWeaponClickedEvent(clicked.Index); });
  _weaponTiles.emplace_back(tile);
}

void WeaponPickerView::ShowWeapons(const core::IconSource& backIconSource, const Tiles& tiles,
                                   int selectedIndex) {
  categoriesPanel->GetNode().SetActive(false);
  weaponsPanel->GetNode().SetActive(true);
  _icons.Bind(backIcon, backIconSource);
  while (_weaponTiles.size() < tiles.size()) AddTile();
  int count = int(tiles.size());
  for (int i = 0; i < int(_weaponTiles.size()); ++i) {
    WeaponPickerTileView& tile = *_weaponTiles[size_t(i)];
    tile.GetNode().SetActive(i < count);
    if (i >= count) continue;
    tile.Set(i, tiles[size_t(i)], _icons);
    tile.SetCorners(Corners::OfCell(i, count, weaponsContent->columns));
  }
  FitWeapons(count, selectedIndex);
  Touch();
}

void WeaponPickerView::FitWeapons(int count, int selectedIndex) {
  const engine::LayoutGroup& grid = *weaponsContent;
  int columns = std::max(grid.columns, 1), rows = (count + columns - 1) / columns;
  float content = float(rows) * grid.cell.y + float(std::max(rows - 1, 0)) * grid.spacing + scrollInsets;
  weaponsPanel->SetSize(
      {weaponsPanel->Size().x, std::min({weaponsPanelMaxHeight, RoomBelowTop(*weaponsPanel), content})});
  weaponsPanel->GetCanvas()->ForceLayout();
  int row = std::max(selectedIndex, 0) / columns;
  // From the top: a list too short to scroll would otherwise stay where the one before it was left.
  if (count > 0) weaponsScroll->ScrollTo(_weaponTiles.front()->GetNode().Require<engine::Box>(), true);
  weaponsScroll->SetNormalized({0, rows < 2 ? 1 : 1 - float(row) / float(rows - 1)});
}

}  // namespace weapons
