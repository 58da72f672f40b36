#pragma once
// A row of cells for one item: its own look first, then all patterns, the common ones before the rare.

#include <functional>
#include <vector>

#include "engine/ui/make.h"
#include "game/core/base/forward.h"

namespace core {
class ItemCardView;
}

namespace skins {

struct ItemSkinPattern;

class ItemSkinCells : public engine::Component {
 public:
  struct Cell {
    const ItemSkinPattern* pattern = nullptr;  // null: its own look
    bool isLocked = false;                     // he doesn't own it
    engine::Ref<core::ItemCardView> card;
    bool isWorn = false;
  };

  static engine::make::Element Make();  // Keep its ItemSkinCells
  engine::Event<Cell&> OnClickedEvent;

  void Show(const state::ItemObject& item, const ItemSkinPattern* equipped);
  void SetEquipped(const ItemSkinPattern* pattern);
  void SetSelected(const Cell* cell);
  Cell* Selected() { return _selected >= 0 ? &_cells[size_t(_selected)] : nullptr; }
  void Step(int by);  // clicks the next one
  const std::vector<Cell>& Cells() const { return _cells; }

 private:
  void ShowWords(const Cell& cell);

  engine::Ref<engine::Node> _row;
  engine::Ref<engine::ScrollView> _scroll;
  std::vector<Cell> _cells;
  int _selected = -1;
};

}  // namespace skins
