#include "game/skins/items/picker/item_skin_cells.h"

#include <algorithm>

#include "game/core/screens/pieces.h"
#include "game/core/start/provider_container.h"
#include "game/core/text/ln.h"
#include "game/core/text/word_ids.h"
#include "game/skins/items/gleam.h"
#include "game/skins/items/item_skin_icons.h"
#include "game/skins/items/item_skins_config.h"
#include "game/skins/items/item_skins_provider.h"
#include "game/state/inventory/items.h"

namespace skins {

namespace make = engine::make;
using core::Ln;
using core::WordIDs;

namespace {
constexpr float kWidth = 222, kHeight = 228, kWords = 84, kGap = 12;
}

make::Element ItemSkinCells::Make() {
  return make::Element("Patterns").Height(kHeight + 24).Do([](engine::Node& node) {
    auto& self = node.AddComponent<ItemSkinCells>();
    make::Scroll("Scroll", make::Row(kGap).Pad({12, 12}).Keep(self._row), true)
        .Keep(self._scroll)
        .Fill()
        .Build(node);
  });
}

void ItemSkinCells::Show(const state::ItemObject& item, const ItemSkinPattern* equipped) {
  core::ProviderContainer& services = *core::ProviderContainer::Instance;
  const ItemSkinsProvider& skins = *services.ItemSkinsProvider;
  std::vector<const ItemSkinPattern*> patterns{nullptr};
  for (const ItemSkinPattern& pattern : skins.Config().patterns) patterns.push_back(&pattern);
  std::stable_sort(patterns.begin() + 1, patterns.end(),
                   [](auto* a, auto* b) { return a->rarity < b->rarity; });

  for (const Cell& cell : std::exchange(_cells, {})) cell.card->GetNode().Destroy();
  _selected = -1;
  for (size_t i = 0; i < patterns.size(); ++i) {
    const ItemSkinPattern* pattern = patterns[i];
    auto& card = core::pieces::ItemCard("Pattern" + std::to_string(i), kWidth, kHeight, kWords)
                     .Build(*_row)
                     .Require<core::ItemCardView>();
    card.SetRarity(pattern ? core::Rarity(int(pattern->rarity)) : core::Rarity::Common);
    if (const engine::Sprite* picture = services.ItemSkinIcons->Draw(item, pattern))
      card.icon->SetSprite(picture);
    Gleam::Show(*card.icon, pattern);
    card.button->OnClick.Add(this, [this, i] { OnClickedEvent(_cells[i]); });
    _cells.push_back({pattern, pattern && !skins.IsOwned(&item, pattern), card});
  }
  SetEquipped(equipped);
  _scroll->StopMovement();
  _scroll->SetNormalized({0, 1});
}

void ItemSkinCells::SetEquipped(const ItemSkinPattern* pattern) {
  for (Cell& cell : _cells) {
    cell.isWorn = cell.pattern == pattern;
    cell.card->SetSign(cell.isWorn     ? core::ItemSign::Worn
                       : cell.isLocked ? core::ItemSign::Locked
                                       : core::ItemSign::None);
    ShowWords(cell);
  }
}

void ItemSkinCells::SetSelected(const Cell* selected) {
  _selected = selected ? int(selected - _cells.data()) : -1;
  for (const Cell& cell : _cells) {
    cell.card->SetSelected(&cell == selected);
    ShowWords(cell);
  }
}

// Whoever picks a locked one reads what wins it.
void ItemSkinCells::ShowWords(const Cell& cell) {
  const bool isAsked = cell.isLocked && _selected == &cell - _cells.data();
  cell.card->SetTexts(cell.pattern ? cell.pattern->DisplayName() : Ln::Get(WordIDs::skin_original),
                      cell.isWorn ? Ln::Get(WordIDs::shop_equipped)
                      : isAsked   ? Ln::Get(WordIDs::currency_skin_coin)
                                  : "");
}

void ItemSkinCells::Step(int by) {
  if (_cells.empty()) return;
  Cell& cell = _cells[size_t(std::clamp(_selected + by, 0, int(_cells.size()) - 1))];
  _scroll->ScrollTo(cell.card->GetNode().Require<engine::Box>());
  OnClickedEvent(cell);
}

}  // namespace skins
