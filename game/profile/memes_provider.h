#pragma once

#include <vector>

#include "engine/base/event.h"
#include "game/core/base/forward.h"
#include "game/state/storage/storage.h"

namespace state {
struct MemesData;
}  // namespace state

namespace profile {

// Not built yet: no meme cards are found.
class MemesProvider {
 public:
  MemesProvider(state::Storage<state::MemesData>& storage, MemesData* data)
      : _storage(storage), _data(data) {}
  void Initialize(core::ProviderContainer&, services::AdvertsProvider&, state::EventMachine&,
                  state::InventoryMachine&) {}
  engine::Event<const state::ItemObject&> OnMemeCardRemovedEvent;
  void AddListeners() {}
  void RemoveListeners() {}

  engine::Event<state::NonConsumableObject*> OnMemeCardPickedEvent;
  int GetActiveCardsCount() const;  // still to be found
  bool IsCollected(const state::NonConsumableObject* card) const;
  void RemoveCards(const std::vector<state::NonConsumableObject*>& cards);

 private:
  state::Storage<state::MemesData>& _storage;
  const MemesData* _data;
};

}  // namespace profile
