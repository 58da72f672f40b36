#pragma once
// The quick choice of a weapon, opened by a tap on the one that he holds. Meanwhile the world runs slowly.

#include <map>
#include <optional>
#include <vector>

#include "game/core/base/forward.h"
#include "game/core/screens/subscriptions.h"
#include "game/weapons/picker/weapon_picker_view.h"

namespace weapons {

class FPItemInfoUI;
class ItemManager;
class ItemSettings;

class WeaponPickerPresenter : public engine::Tracked {
 public:
  static constexpr float SlowTimeScale = 0.2f, SlowVolume = 0.5f;

  WeaponPickerPresenter(WeaponPickerView& view, FPItemInfoUI& itemInfo, ItemManager& itemManager,
                        state::InventoryObject& inventory, core::TimeScaleProvider& timeScaleProvider);

  engine::Event<int, int> OnOpenedEvent;  // how many items, in how many categories
  engine::Event<core::WeaponCategory> OnListOpenedEvent;
  engine::Event<state::ItemObject&, core::WeaponCategory, bool> OnSelectedEvent;  // true: from the list
  engine::Event<WeaponPickerCloseReason, bool> OnClosedEvent;  // without a choice; true: the list was open

  void AddListeners();
  void RemoveListeners();
  void Dispose() { RestoreTime(); }

 private:
  struct CategoryGroup {
    core::WeaponCategory Category;
    std::vector<state::ItemObject*> Items;
  };

  void Toggle();
  void Open();
  void Close(std::optional<WeaponPickerCloseReason> reason);
  void OnCloseRequested(WeaponPickerCloseReason reason) { Close(reason); }
  void OnBeforePause() { Close(WeaponPickerCloseReason::Pause); }
  void OnHiddenChanged();
  void OnWeaponChanged(ItemSettings* settings);

  int BuildGroups();
  const CategoryGroup* GroupOfCell(int cell) const;
  state::ItemObject& LastUsedOf(const CategoryGroup& group) const;
  int IndexOfHeld(const CategoryGroup& group) const;  // -1 when it is not in it
  WeaponPickerTileData TileOf(const state::ItemObject& item, bool showsAmmo) const;
  void ShowCategories();
  void ShowWeapons(int cell);
  void OnCategoryClicked(int cell);
  void OnWeaponClicked(int index);
  void Equip(state::ItemObject& item, bool fromList);

  void SlowDown();
  void RestoreTime();

  engine::Ref<WeaponPickerView> _view;
  engine::Ref<FPItemInfoUI> _itemInfo;
  engine::Ref<ItemManager> _itemManager;
  state::InventoryObject& _inventory;
  core::TimeScaleProvider& _timeScaleProvider;
  std::vector<CategoryGroup> _groups;
  std::map<core::WeaponCategory, int> _lastUsed;  // item ids
  const CategoryGroup* _expandedGroup = nullptr;
  bool _choiceMade = false, _slowed = false;
  float _fixedDeltaTime = 0, _volume = 1;  // as they were before
  core::Subscriptions _listening;
};

}  // namespace weapons
