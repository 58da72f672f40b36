#pragma once
// The sale that runs, if any: what it takes off, until when, and whether the player has had its gift.

#include <string>

#include "engine/base/event.h"
#include "engine/math/vec.h"
#include "game/core/base/forward.h"
#include "game/state/storage/storage.h"

namespace state {
enum class ItemRarity : int;
}

namespace shop {

class DiscountOfferGroupData;
struct DiscountOfferRemoteConfig;
struct DiscountOfferStorage;

class DiscountOfferDataProvider : public engine::Tracked {
 public:
  static constexpr const char* DateTimeFormat = "dd-MM-yyyy HH:mm:ss";

  DiscountOfferDataProvider(DiscountOfferServiceData* data, state::Storage<DiscountOfferStorage>& storage,
                            GiftsProvider& gifts, state::InventoryMachine& inventory,
                            state::SaveMachine& save, ShopData* shopData,
                            core::SessionTimerProvider& sessionTimer);

  engine::Event<> OnActivatedEvent, OnMinuteChangedEvent, OnGiftsReceivedEvent;

  void Initialize();  // chooses the sale; it stays for the run
  void Dispose();

  bool HasOffer() const { return _offer && _config; }
  bool HasDiscount() const { return HasOffer() && GetDiscountPercent() > 0; }
  int GetDiscountPercent() const;  // 0 without a sale
  bool IsEventActivated() const;   // the player has met it
  void ActivateEvent();
  bool IsGiftReceived() const;
  bool IsGiftsButtonActive() const { return HasOffer() && IsEventActivated() && !IsGiftReceived(); }
  bool MainOfferEnabled() const;
  bool PurchaseOfferEnabled() const;
  std::string GetTimer() const;
  const DiscountOfferGroupData* GetOffer() const { return _offer; }
  const DiscountOfferRemoteConfig* GetOfferConfig() const { return _config; }
  engine::Color GetRarityColor(state::ItemRarity rarity) const;
  void OnProductPurchaseComplete();  // the gift, once

 private:
  void OnMinute(int) { OnMinuteChangedEvent(); }

  DiscountOfferServiceData* _data;
  state::Storage<DiscountOfferStorage>& _storage;
  GiftsProvider& _gifts;
  state::InventoryMachine& _inventory;
  state::SaveMachine& _save;
  ShopData* _shopData;
  core::SessionTimerProvider& _sessionTimer;
  const DiscountOfferGroupData* _offer = nullptr;
  const DiscountOfferRemoteConfig* _config = nullptr;
};

}  // namespace shop
