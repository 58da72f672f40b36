#pragma once
// The weapon picker on the screen: a grid of categories, or the list of one of them. It tells what is tapped and
// decides nothing. weapon_picker_look.cpp builds it.

#include <functional>
#include <map>
#include <vector>

#include "engine/data/enum.h"
#include "game/core/assets/icon_scope.h"
#include "game/weapons/picker/weapon_picker_tile_view.h"

namespace engine {
class Box;
class LayoutGroup;
class ScrollView;
}  // namespace engine

namespace weapons {

ENGINE_ENUM(WeaponPickerCloseReason, Outside, Idle, Hidden, Icon, Pause);

class WeaponPickerView : public engine::Component {
 public:
  using Tiles = std::vector<WeaponPickerTileData>;

  float closeAfterIdleSeconds = 4;
  float bottomMargin = 8, weaponsPanelMaxHeight = 440, scrollInsets = 0;  // units
  engine::Ref<engine::Node> overlay;                                      // all that is seen
  engine::Ref<engine::Box> categoriesPanel, weaponsPanel;
  engine::Ref<engine::LayoutGroup> categoriesContent, weaponsContent;
  engine::Ref<engine::ScrollView> weaponsScroll;
  engine::Ref<engine::Image> backIcon;
  std::map<core::WeaponCategory, const engine::Sprite*> categoryIcons;
  std::function<WeaponPickerCategoryCellView&(engine::Node& parent)> makeCell;
  std::function<WeaponPickerTileView&(engine::Node& parent)> makeTile;

  engine::Event<int> OnCategoryClickedEvent, OnCategoryExpandEvent, OnWeaponClickedEvent;  // by index
  engine::Event<> OnBackClickedEvent;
  engine::Event<WeaponPickerCloseReason> OnCloseRequestedEvent;

  bool IsOpen() const { return _isOpen; }
  void Open();
  void Close();
  void ShowCategories(const Tiles& tiles);
  void ShowWeapons(const core::IconSource& backIconSource, const Tiles& tiles, int selectedIndex);
  void RequestClose(WeaponPickerCloseReason reason) { OnCloseRequestedEvent(reason); }
  void Touch();  // he has done something, so it stays open

  void OnDisabled() override;
  void OnUpdate() override;

 private:
  void AddCell();
  void AddTile();
  void KeepIcons(const Tiles& tiles);
  float RoomBelowTop(engine::Box& panel) const;
  void FitCategories();
  void FitWeapons(int count, int selectedIndex);

  std::vector<engine::Ref<WeaponPickerCategoryCellView>> _categoryCells;
  std::vector<engine::Ref<WeaponPickerTileView>> _weaponTiles;
  core::IconScope _icons{"WeaponPicker"};
  core::IconScope _keptIcons;  // of the categories, so that it opens without loading
  std::map<std::string, core::IconSource> _kept;
  float _lastInteractionTime = 0;  // unscaled
  engine::Vec2 _mouse;
  bool _isOpen = false;
};

// With its upper right corner so far from that of the screen.
WeaponPickerView& BuildWeaponPicker(engine::Node& parent, engine::Vec2 corner);

}  // namespace weapons
