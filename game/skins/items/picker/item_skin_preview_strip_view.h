#pragma once
// Below something on the preview stage: a tap tries a pattern on it, also one that he does not own. Nothing is changed.
//
//   ItemSkinPreviewStripView::Make().Keep(_strip)
//   _strip->TryShow(item, preview.Model());     and Hide before the model goes

#include "engine/ui/make.h"
#include "game/core/base/forward.h"
#include "game/skins/items/picker/item_skin_cells.h"

namespace skins {

class ItemSkinPreviewStripView : public engine::Component {
 public:
  static engine::make::Element Make();

  bool TryShow(state::ItemObject* item, engine::Node* model);  // false: it has no patterns
  void Hide();
  void OnDestroyed() override { Hide(); }

 private:
  void Select(ItemSkinCells::Cell& cell);

  engine::Ref<ItemSkinCells> _cells;
  state::ItemObject* _item = nullptr;
  engine::Ref<engine::Node> _model;
};

}  // namespace skins
