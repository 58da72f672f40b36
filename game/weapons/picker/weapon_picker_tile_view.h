#pragma once
// The pieces of the weapon picker: a tile that shows one weapon, and the cell of a category around such a tile.

#include <string>

#include "engine/base/event.h"
#include "engine/scene/node.h"
#include "engine/ui/pointer.h"
#include "game/core/assets/icon_source.h"
#include "game/core/base/enums.h"

namespace core {
class IconScope;
}
namespace engine {
class CanvasGroup;
class Image;
class Label;
}  // namespace engine
namespace ui {
class RoundedRectGraphic;
}

namespace weapons {

struct WeaponPickerTileData {
  core::IconSource Icon;
  std::string Ammo;  // empty: none is shown
  int Count = 0;     // weapons in its category
  core::WeaponCategory Category = core::WeaponCategory::None;
  bool Placeholder = false;  // he has no weapon of the category
  bool Selected = false, Empty = false, Expandable = false;
};

// Which corners of a cell are round.
struct Corners {
  bool topLeft = false, topRight = false, bottomRight = false, bottomLeft = false;
  // Only those of the whole block.
  static Corners OfCell(int index, int count, int columns);
  bool operator==(const Corners&) const = default;
};

// A tile that cannot be expanded leaves drags to the list that it lies in.
class WeaponPickerTileView : public engine::Component, public engine::PointerHandler {
 public:
  static constexpr float HoldToExpandSeconds = 0.35f;
  static constexpr float SwipeToExpandScreenShare = 0.04f;  // of its height
  static constexpr float EmptyAlpha = 0.4f;

  engine::Ref<ui::RoundedRectGraphic> background, selection;
  engine::Ref<engine::Image> icon;
  engine::Ref<engine::Label> ammo;
  engine::Ref<engine::Node> ammoRow;
  engine::Ref<engine::CanvasGroup> content;
  int Index = 0;
  engine::Event<WeaponPickerTileView&> OnClickedEvent, OnExpandEvent;
  engine::Event<> OnInteractedEvent;

  void Set(int index, const WeaponPickerTileData& data, core::IconScope& icons);
  void SetCorners(const Corners& corners);
  void Expand();

  void OnPointerDown(const engine::Pointer&) override;
  void OnPointerUp(const engine::Pointer&) override { _pressed = false; }
  void OnPointerClick(const engine::Pointer&) override;
  engine::Vec2 DragWays() const override { return _expandable ? kAllWays : engine::Vec2(); }
  void OnDrag(const engine::Pointer& pointer) override;
  void OnDragEnd(const engine::Pointer& pointer) override { OnPointerClick(pointer); }
  void OnDisabled() override { _pressed = false; }
  void OnUpdate() override;

 private:
  bool _expandable = false, _pressed = false, _expanded = false;
  float _pressTime = 0;  // unscaled
};

class WeaponPickerCategoryCellView : public engine::Component {
 public:
  engine::Ref<WeaponPickerTileView> Tile;
  engine::Ref<ui::RoundedRectGraphic> listPlate, placeholderShape;  // the first one is the list's button
  engine::Ref<engine::Image> categoryIcon, placeholderIcon;
  engine::Ref<engine::Label> count;
  engine::Ref<engine::Node> separatorLeft, separatorRight;
  engine::Event<int> OnListClickedEvent;

  void Set(int index, const WeaponPickerTileData& data, core::IconScope& icons, const engine::Sprite* icon);
  void SetCorners(const Corners& corners);
  void SetSeparators(bool left, bool right);
  void OnListClicked() { OnListClickedEvent(Tile->Index); }
};

}  // namespace weapons
