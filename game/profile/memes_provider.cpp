#include "game/profile/memes_provider.h"

#include <algorithm>

#include "engine/base/rng.h"
#include "engine/engine.h"
#include "game/core/start/provider_container.h"
#include "game/profile/profile_configs.h"
#include "game/services/adverts/adverts_placements.h"
#include "game/services/adverts/adverts_provider.h"
#include "game/state/events/event_machine.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/state/inventory/items.h"
#include "game/state/saved_game/memes_data.h"
#include "game/state/saved_game/save_machine.h"
#include "game/state/storage/trade.h"

namespace profile {

using services::AdvertsPlacements;

void MemesProvider::Initialize(core::ProviderContainer& registry, services::AdvertsProvider& adverts,
                               state::EventMachine& events, state::InventoryMachine& inventory) {
  _adverts = &adverts, _events = &events, _inventory = &inventory;
  _inventoryStorage = registry.SaveMachine->InventoryStorage;
  for (int id : _storage.GetData().GetItems()) {
    state::ItemObject* card = inventory.Settings().GetById(id);
    if (!card || inventory.GetItemAmount(card) > 0) continue;
    state::Trade trade{_inventoryStorage};  // the street loads what is stored
    inventory.AddItem(card, 1);
  }
}

void MemesProvider::AddListeners() {
  _listening.Add(_events->OnMemeCardPicked, this, &MemesProvider::OnMemeCardPicked);
  _listening.Add(_events->OnMemeShowCollection, [this] { OnShowCollectionEvent(); });
  _listening.Add(_events->OnMemeShowCard, [this](Card* card) { OnMemeShowCardEvent(card); });
}
void MemesProvider::RemoveListeners() { _listening.Clear(); }

// --- what he has ---

engine::Event<bool>& MemesProvider::OnHintAvailabilityChangedEvent() const {
  return _adverts->OnRewardedAvailabilityChangedEvent;
}
bool MemesProvider::IsCollected(const Card* card) const { return _storage.GetData().HasItem(card->id); }
int MemesProvider::CollectedCardsCount() const { return _storage.GetData().GetItemsCount(); }
int MemesProvider::TotalCardsCount() const { return int(_data.cards.size()); }

std::vector<MemesProvider::Card*> MemesProvider::GetLockedCards() const {
  std::vector<Card*> locked;
  for (Card* card : _data.cards) {
    if (!IsCollected(card) && !_data.IsExcludedFromHinting(card)) locked.push_back(card);
  }
  return locked;
}
MemesProvider::Card* MemesProvider::GetAnyLocked() const {
  const std::vector<Card*> locked = GetLockedCards();
  return locked.empty() ? nullptr : locked[size_t(engine::TheRandom().Range(0, int(locked.size())))];
}
bool MemesProvider::IsHintAvailable() const { return GetAnyLocked() && _adverts->IsRewardedAvailable(); }

std::vector<MemeItemData> MemesProvider::GetMemes() const {
  std::vector<Card*> pool(_data.cards.begin(), _data.cards.end());
  std::vector<MemeItemData> memes;
  const std::vector<int>& found = _storage.GetData().GetItems();
  for (auto id = found.rbegin(); id != found.rend(); ++id) {
    auto card = std::ranges::find(pool, *id, [](const Card* each) { return each->id; });
    if (card == pool.end()) continue;
    memes.push_back({*card, true, int(memes.size()) + 1});
    pool.erase(card);
  }
  for (Card* card : pool) memes.push_back({card, false, int(memes.size()) + 1});
  return memes;
}

// --- finding one ---

void MemesProvider::OnMemeCardPicked(Card* card) {
  {
    state::Trade trade{&_storage, _inventoryStorage};
    state::MemesData& found = _storage.GetData();
    if (!found.IsEarned(card->id)) {
      found.AddEarning(card->id);
      _inventory->ChangeMoneyAmount(_data.earnPerMeme);
    }
    found.AddItem(card->id);
    _inventory->AddItem(card, 1);
  }
  if (!_data.IsExcludedFromHinting(card)) OnMemeShowPickedCardEvent(card);
  OnMemeCardPickedEvent(card);
  _events->FireProfileLevelingMemeCardPicked();
}

// It has been paid for, and stays in the inventory.
void MemesProvider::RemoveCards(const std::vector<Card*>& cards) {
  for (const Card* card : cards) {
    if (!IsCollected(card)) continue;
    _storage.GetData().RemoveItem(card->id);
    OnMemeCardRemovedEvent(*card);
  }
}

void MemesProvider::ShowMemeCard(Card* card) {
  if (_inventory->GetItemAmount(card) >= 1) OnMemeShowCardEvent(card);
}

// --- adverts ---

void MemesProvider::RequestLocationHint(std::function<void()> onSuccess) {
  _adverts->ShowRewarded(AdvertsPlacements::PlacementMemeHint,
                         [self = engine::Ref(*this), onSuccess = std::move(onSuccess)] {
                           if (onSuccess) onSuccess();
                           if (Card* card = self ? self->GetAnyLocked() : nullptr)
                             self->OnMemeShowHintEvent(card);
                         });
}
void MemesProvider::ShowMemeCardCloseInterstitial(const std::function<void()>& onComplete) {
  _adverts->ShowInterstitial(AdvertsPlacements::PlacementMemeCardClose, nullptr, core::InterStyle::Gift);
  onComplete();
}
void MemesProvider::ShowMemeScreenCloseInterstitial(std::function<void()> onComplete) {
  _adverts->ShowInterstitial(AdvertsPlacements::PlacementMemeScreenClose, std::move(onComplete),
                             core::InterStyle::Instant);
}

}  // namespace profile
