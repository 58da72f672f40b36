#include "game/profile/memes_provider.h"

#include "game/state/inventory/items.h"
#include "game/state/saved_game/memes_data.h"

namespace profile {

bool MemesProvider::IsCollected(const state::NonConsumableObject* card) const {
  return _storage.GetData().HasItem(card->id);
}

void MemesProvider::RemoveCards(const std::vector<state::NonConsumableObject*>& cards) {
  for (const state::NonConsumableObject* card : cards) _storage.GetData().RemoveItem(card->id);
  _storage.RequestFlush();
}

}  // namespace profile
