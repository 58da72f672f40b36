#include "game/skins/items/picker/item_skin_preview_strip_view.h"

#include "game/core/start/provider_container.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/skins/items/item_skins_provider.h"
#include "game/skins/items/pattern_tile.h"
#include "game/skins/items/player_item_skins_handler.h"

namespace skins {
namespace {

ItemSkinApplier* Applier() {
  auto* game = scene::GamePlayHandler::Instance;
  return game && game->PlayerItemSkinsHandler ? &game->PlayerItemSkinsHandler->Applier() : nullptr;
}

}  // namespace

engine::make::Element ItemSkinPreviewStripView::Make() {
  return ItemSkinCells::Make().Hidden().Do([](engine::Node& node) {
    auto& self = node.AddComponent<ItemSkinPreviewStripView>();
    self._cells = node.Require<ItemSkinCells>();
    self._cells->OnClickedEvent.Add(&self, &ItemSkinPreviewStripView::Select);
  });
}

bool ItemSkinPreviewStripView::TryShow(state::ItemObject* item, engine::Node* model) {
  Hide();
  const ItemSkinsProvider& skins = *core::ProviderContainer::Instance->ItemSkinsProvider;
  if (!item || !model || !Applier() || !skins.ShowsSkinButton(item)) return false;
  _item = item;
  _model = model;
  GetNode().SetActive(true);
  const ItemSkinPattern* equipped = skins.GetEquipped(item);
  _cells->Show(*item, equipped);
  for (const ItemSkinCells::Cell& cell : _cells->Cells()) {
    if (cell.pattern == equipped) Select(const_cast<ItemSkinCells::Cell&>(cell));
  }
  return true;
}

void ItemSkinPreviewStripView::Select(ItemSkinCells::Cell& cell) {
  if (!_model || !_item) return;
  _cells->SetSelected(&cell);
  const auto fit = FitOf(*_item);
  if (cell.pattern && fit) {
    Applier()->Apply(*_model, *fit, *cell.pattern);
  } else {
    Applier()->Revert(_model.Get());
  }
}

void ItemSkinPreviewStripView::Hide() {
  if (_model && Applier()) Applier()->Revert(_model.Get());
  _model.Clear();
  _item = nullptr;
  GetNode().SetActive(false);
}

}  // namespace skins
