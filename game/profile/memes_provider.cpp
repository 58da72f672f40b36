#include "game/profile/memes_provider.h"

#include <algorithm>

#include "game/profile/profile_configs.h"
#include "game/state/inventory/items.h"
#include "game/state/saved_game/memes_data.h"

namespace profile {

bool MemesProvider::IsCollected(const state::NonConsumableObject* card) const {
  return _storage.GetData().HasItem(card->id);
}

int MemesProvider::GetActiveCardsCount() const {
  return int(std::ranges::count_if(_data->cards, [this](auto* card) { return !IsCollected(card); }));
}

void MemesProvider::RemoveCards(const std::vector<state::NonConsumableObject*>& cards) {
  for (const state::NonConsumableObject* card : cards) _storage.GetData().RemoveItem(card->id);
  _storage.RequestFlush();
}

}  // namespace profile
