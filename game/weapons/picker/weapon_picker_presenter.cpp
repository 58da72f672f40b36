#include "game/weapons/picker/weapon_picker_presenter.h"

#include <algorithm>
#include <cmath>

#include "engine/audio/audio.h"
#include "engine/base/clock.h"
#include "engine/engine.h"
#include "game/core/start/provider_container.h"
#include "game/core/text/numbers.h"
#include "game/core/time/time_scale_provider.h"
#include "game/player/camera/player_walking_camera.h"
#include "game/player/hud/ui_manager.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/state/inventory/items.h"
#include "game/weapons/hud/fp_item_info_ui.h"
#include "game/weapons/kit/i_weapon_status.h"
#include "game/weapons/kit/item_manager.h"
#include "game/weapons/kit/item_settings.h"
#include "game/weapons/kit/weapon_category_order.h"

namespace weapons {

using Self = WeaponPickerPresenter;
using state::ItemObject;

namespace {
bool IsTimeScale(float scale) { return std::fabs(engine::TheClock().TimeScale() - scale) < 1e-6f; }
}  // namespace

WeaponPickerPresenter::WeaponPickerPresenter(WeaponPickerView& view, FPItemInfoUI& itemInfo,
                                             ItemManager& itemManager, state::InventoryObject& inventory,
                                             core::TimeScaleProvider& timeScaleProvider)
    : _view(view),
      _itemInfo(itemInfo),
      _itemManager(itemManager),
      _inventory(inventory),
      _timeScaleProvider(timeScaleProvider) {}

void WeaponPickerPresenter::AddListeners() {
  _listening.Add(_itemInfo->onItemIconClick, this, &Self::Toggle);
  _listening.Add(_itemManager->OnWeaponChangedEvent, this, &Self::OnWeaponChanged);
  _listening.Add(_itemManager->OnHiddenChangedEvent, this, &Self::OnHiddenChanged);
  _listening.Add(_timeScaleProvider.OnBeforePauseEvent, this, &Self::OnBeforePause);
  _listening.Add(_view->OnCategoryClickedEvent, this, &Self::OnCategoryClicked);
  _listening.Add(_view->OnCategoryExpandEvent, this, &Self::ShowWeapons);
  _listening.Add(_view->OnWeaponClickedEvent, this, &Self::OnWeaponClicked);
  _listening.Add(_view->OnBackClickedEvent, this, &Self::ShowCategories);
  _listening.Add(_view->OnCloseRequestedEvent, this, &Self::OnCloseRequested);
}

void WeaponPickerPresenter::RemoveListeners() {
  Close({});
  _listening.Clear();
}

// --- opening and closing ---

void WeaponPickerPresenter::Toggle() { _view->IsOpen() ? Close(WeaponPickerCloseReason::Icon) : Open(); }

void WeaponPickerPresenter::Open() {
  if (_itemManager->IsHidden() || _timeScaleProvider.Paused() || engine::TheClock().TimeScale() <= 0) return;
  int items = BuildGroups();
  if (_groups.empty()) return;
  _choiceMade = false;
  _view->Open();
  ShowCategories();
  SlowDown();
  OnOpenedEvent(items, int(_groups.size()));
}

void WeaponPickerPresenter::Close(std::optional<WeaponPickerCloseReason> reason) {
  bool listWasOpen = std::exchange(_expandedGroup, nullptr) != nullptr;
  RestoreTime();
  if (!_view || !_view->IsOpen()) return;
  _view->Close();
  if (reason && !_choiceMade) OnClosedEvent(*reason, listWasOpen);
}

void WeaponPickerPresenter::OnHiddenChanged() {
  if (_itemManager->IsHidden()) Close(WeaponPickerCloseReason::Hidden);
}

// With shorter steps, or bodies would move in jerks.
void WeaponPickerPresenter::SlowDown() {
  if (_slowed || !IsTimeScale(1)) return;
  engine::Clock& clock = engine::TheClock();
  _slowed = true;
  _fixedDeltaTime = clock.FixedDeltaTime();
  _volume = engine::TheAudio().MasterVolume();
  clock.SetTimeScale(SlowTimeScale);
  clock.SetFixedDeltaTime(_fixedDeltaTime * SlowTimeScale);
  engine::TheAudio().SetMasterVolume(_volume * SlowVolume);
}

void WeaponPickerPresenter::RestoreTime() {
  if (!std::exchange(_slowed, false)) return;
  engine::Clock& clock = engine::TheClock();
  // What somebody else has changed meanwhile stays: a new quality brings its own steps.
  if (clock.FixedDeltaTime() == _fixedDeltaTime * SlowTimeScale) clock.SetFixedDeltaTime(_fixedDeltaTime);
  if (IsTimeScale(SlowTimeScale)) clock.SetTimeScale(1);
  engine::TheAudio().SetMasterVolume(_volume);
}

// --- what he has ---

void WeaponPickerPresenter::OnWeaponChanged(ItemSettings* settings) {
  const ItemObject* item = settings ? settings->item : nullptr;
  if (item && item->isFirstPersonItem) _lastUsed[WeaponCategoryOrder::Get(item)] = item->id;
}

int WeaponPickerPresenter::BuildGroups() {
  std::vector<ItemObject*> ordered;
  WeaponCategoryOrder::FillFirstPersonItems(_inventory.GetItems(), ordered);
  _groups.clear();
  for (ItemObject* item : ordered) {
    WeaponCategory category = WeaponCategoryOrder::Get(item);
    if (_groups.empty() || _groups.back().Category != category) _groups.push_back({category, {}});
    _groups.back().Items.push_back(item);
    if (item->id == _itemManager->GetCurrentItemId()) _lastUsed[category] = item->id;
  }
  return int(ordered.size());
}

const Self::CategoryGroup* WeaponPickerPresenter::GroupOfCell(int cell) const {
  auto found =
      std::ranges::find(_groups, WeaponCategoryOrder::Grid.at(size_t(cell)), &CategoryGroup::Category);
  return found == _groups.end() ? nullptr : &*found;
}

ItemObject& WeaponPickerPresenter::LastUsedOf(const CategoryGroup& group) const {
  auto last = _lastUsed.find(group.Category);
  auto found = last == _lastUsed.end() ? group.Items.end()
                                       : std::ranges::find(group.Items, last->second, &ItemObject::id);
  return found == group.Items.end() ? *group.Items.front() : **found;
}

int WeaponPickerPresenter::IndexOfHeld(const CategoryGroup& group) const {
  auto found = std::ranges::find(group.Items, _itemManager->GetCurrentItemId(), &ItemObject::id);
  return found == group.Items.end() ? -1 : int(found - group.Items.begin());
}

WeaponPickerTileData WeaponPickerPresenter::TileOf(const ItemObject& item, bool showsAmmo) const {
  WeaponPickerTileData tile{.Icon = item.Icon(), .Category = WeaponCategoryOrder::Get(&item)};
  const auto& statuses = _itemManager->GetWeaponsStatuses();
  auto status = std::ranges::find(statuses, item.id, &IWeaponStatus::GetId);
  if (status == statuses.end() || !(*status)->HasAmmo()) return tile;
  int shots = (*status)->GetTotalAmmoCount();
  if (showsAmmo) tile.Ammo = core::Number(shots);
  tile.Empty = shots < 1;
  return tile;
}

// --- choosing ---

void WeaponPickerPresenter::ShowCategories() {
  _expandedGroup = nullptr;
  WeaponPickerView::Tiles tiles;
  for (WeaponCategory category : WeaponCategoryOrder::Grid) {
    const CategoryGroup* group = GroupOfCell(int(tiles.size()));
    if (!group) {
      tiles.push_back({.Category = category, .Placeholder = true});
      continue;
    }
    WeaponPickerTileData& tile = tiles.emplace_back(TileOf(LastUsedOf(*group), false));
    tile.Count = int(group->Items.size());
    tile.Selected = IndexOfHeld(*group) >= 0;
    tile.Expandable = tile.Count > 1;
  }
  _view->ShowCategories(tiles);
}

void WeaponPickerPresenter::ShowWeapons(int cell) {
  const CategoryGroup* group = GroupOfCell(cell);
  if (!group) return;
  _expandedGroup = group;
  WeaponPickerView::Tiles tiles;
  for (const ItemObject* item : group->Items) tiles.push_back(TileOf(*item, true));
  int held = IndexOfHeld(*group);
  if (held >= 0) tiles[size_t(held)].Selected = true;
  _view->ShowWeapons(LastUsedOf(*group).Icon(), tiles, held);
  OnListOpenedEvent(group->Category);
}

void WeaponPickerPresenter::OnCategoryClicked(int cell) {
  const CategoryGroup* group = GroupOfCell(cell);
  if (!group) return;
  if (IndexOfHeld(*group) >= 0 && group->Items.size() > 1) return ShowWeapons(cell);
  Equip(LastUsedOf(*group), false);
}

void WeaponPickerPresenter::OnWeaponClicked(int index) {
  if (_expandedGroup) Equip(*_expandedGroup->Items.at(size_t(index)), true);
}

void WeaponPickerPresenter::Equip(ItemObject& item, bool fromList) {
  _choiceMade = true;
  OnSelectedEvent(item, WeaponCategoryOrder::Get(&item), fromList);
  if (item.id != _itemManager->GetCurrentItemId()) _inventory.Show(&item);
  Close({});
}

static const scene::SceneObject<WeaponPickerPresenter> row("WeaponPickerPresenter",
                                                           [](scene::GamePlayHandler& game) {
                                                             return std::make_unique<WeaponPickerPresenter>(
                                                                 *game.UIManager->WeaponPicker,
                                                                 *game.UIManager->FPItemInfoUI,
                                                                 *game.PlayerWalkingCamera->ItemManager(),
                                                                 *game.InventoryMachine->Settings().inventory,
                                                                 *game.ProviderContainer->TimeScaleProvider);
                                                           });

}  // namespace weapons
