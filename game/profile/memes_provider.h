#pragma once
// The picture cards that hide in the city. Each pays money at its first find, joins the inventory and counts as a deed.

#include <functional>
#include <vector>

#include "engine/base/event.h"
#include "game/core/base/forward.h"
#include "game/core/screens/subscriptions.h"
#include "game/state/storage/storage.h"

namespace state {
struct InventoryData;
struct MemesData;
}  // namespace state

namespace profile {

// A card in the list of all.
struct MemeItemData {
  state::NonConsumableObject* Item;
  bool Unlocked;
  int Order;  // from 1
};

class MemesProvider : public engine::Tracked {
 public:
  using Card = state::NonConsumableObject;

  MemesProvider(state::Storage<state::MemesData>& storage, MemesData* data)
      : _storage(storage), _data(*data) {}
  // What he has found is in the inventory again, also where another device or a fault has lost it.
  void Initialize(core::ProviderContainer& registry, services::AdvertsProvider& adverts,
                  state::EventMachine& events, state::InventoryMachine& inventory);
  void AddListeners();
  void RemoveListeners();

  engine::Event<Card*> OnMemeCardPickedEvent;
  engine::Event<const state::ItemObject&> OnMemeCardRemovedEvent;  // it lies in the city again
  engine::Event<Card*> OnMemeShowPickedCardEvent, OnMemeShowCardEvent;
  engine::Event<Card*> OnMemeShowHintEvent;
  engine::Event<Card*> OnCardOpenedEvent, OnCardClosedEvent;  // told by the view of one card
  engine::Event<> OnShowCollectionEvent, OnShowCollectionSilentEvent;
  engine::Event<bool>& OnHintAvailabilityChangedEvent() const;

  bool IsCollected(const Card* card) const;
  int CollectedCardsCount() const;
  int TotalCardsCount() const;
  std::vector<Card*> GetLockedCards() const;  // without those that no hint may name
  int GetActiveCardsCount() const { return int(GetLockedCards().size()); }
  Card* GetAnyLocked() const;  // null: he has them all
  bool IsHintAvailable() const;
  // Those that he has, the newest first, and then the others.
  std::vector<MemeItemData> GetMemes() const;
  const MemesData& GetData() const { return _data; }

  void RemoveCards(const std::vector<Card*>& cards);
  void ShowMemeCard(Card* card);
  // An advert pays for it; `onSuccess` comes before the hint.
  void RequestLocationHint(std::function<void()> onSuccess);
  void ShowMemeCardCloseInterstitial(const std::function<void()>& onComplete);
  void ShowMemeScreenCloseInterstitial(std::function<void()> onComplete);

 private:
  void OnMemeCardPicked(Card* card);

  state::Storage<state::MemesData>& _storage;
  const MemesData& _data;
  services::AdvertsProvider* _adverts = nullptr;
  state::EventMachine* _events = nullptr;
  state::InventoryMachine* _inventory = nullptr;
  state::Storage<state::InventoryData>* _inventoryStorage = nullptr;
  core::Subscriptions _listening;
};

}  // namespace profile
