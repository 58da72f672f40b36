#include "game/shop/offers/discount_offer_data_provider.h"

#include <algorithm>

#include "engine/base/errors.h"
#include "game/core/config/config.h"
#include "game/core/config/config_provider.h"
#include "game/core/diagnostics/crash_logger.h"
#include "game/core/text/strings.h"
#include "game/core/time/session_timer_provider.h"
#include "game/shop/catalogue/shop_data.h"
#include "game/shop/gifts/gifts_provider.h"
#include "game/shop/offers/discount_offer_group_data.h"
#include "game/shop/offers/discount_offer_storage.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/state/saved_game/save_machine.h"
#include "game/state/storage/trade.h"

namespace shop {

using core::DateTime;

static DateTime ParseDate(const std::string& text) {
  DateTime date;
  if (!DateTime::Parse(text, DiscountOfferDataProvider::DateTimeFormat, date))
    throw engine::FormatError("The date of a sale is not like 28-11-2024 00:00:01: " + text);
  date.kind = DateTime::Kind::Local;
  return date;
}

DiscountOfferDataProvider::DiscountOfferDataProvider(DiscountOfferServiceData* data,
                                                     state::Storage<DiscountOfferStorage>& storage,
                                                     GiftsProvider& gifts, state::InventoryMachine& inventory,
                                                     state::SaveMachine& save, ShopData* shopData,
                                                     core::SessionTimerProvider& sessionTimer)
    : _data(data),
      _storage(storage),
      _gifts(gifts),
      _inventory(inventory),
      _save(save),
      _shopData(shopData),
      _sessionTimer(sessionTimer) {
  _sessionTimer.OnSessionMinuteChangedEvent.Add(this, &DiscountOfferDataProvider::OnMinute);
}
void DiscountOfferDataProvider::Dispose() {
  _sessionTimer.OnSessionMinuteChangedEvent.Remove(this, &DiscountOfferDataProvider::OnMinute);
}

void DiscountOfferDataProvider::Initialize() {
  _offer = nullptr;
  _config = core::ConfigProvider::Config ? &core::ConfigProvider::Config->DiscountOfferConfig : nullptr;
  if (!_config || !_data || _config->eventId.empty() || _config->groupId.empty() ||
      _config->startDateTime.empty() || _config->finishDateTime.empty() || _config->discountPercent < 1)
    return;
  try {
    const int64_t now = DateTime::Now().UnixSeconds();
    if (ParseDate(_config->startDateTime).UnixSeconds() > now ||
        ParseDate(_config->finishDateTime).UnixSeconds() < now)
      return;
    auto found = std::ranges::find(_data->offers, _config->groupId, &DiscountOfferGroupData::id);
    if (found != _data->offers.end()) _offer = *found;
  } catch (...) {
    core::CrashLogger::LogException(std::current_exception());
  }
}

int DiscountOfferDataProvider::GetDiscountPercent() const {
  return HasOffer() ? _config->discountPercent : 0;
}
bool DiscountOfferDataProvider::IsEventActivated() const {
  return HasOffer() && _storage.GetData().currentEventId == _config->eventId;
}
void DiscountOfferDataProvider::ActivateEvent() {
  if (!HasOffer()) return;
  _storage.GetData().currentEventId = _config->eventId;
  _storage.Flush();
  OnActivatedEvent();
}
bool DiscountOfferDataProvider::IsGiftReceived() const {
  return HasOffer() && _offer->giftsGroup && _inventory.HasPersistentItem(_offer->giftsGroup->id);
}
bool DiscountOfferDataProvider::MainOfferEnabled() const { return _config && _config->showMainOffer; }
bool DiscountOfferDataProvider::PurchaseOfferEnabled() const { return _config && _config->showPurchaseOffer; }

std::string DiscountOfferDataProvider::GetTimer() const {
  core::TimeSpan left;
  if (HasOffer()) {
    try {
      int64_t seconds = ParseDate(_config->finishDateTime).UnixSeconds() - DateTime::Now().UnixSeconds();
      left = core::TimeSpan::FromSeconds(std::max<int64_t>(seconds, 0));
    } catch (...) {
      core::CrashLogger::LogException(std::current_exception());
    }
  }
  return core::Strings::GetShortTimer(left);
}
engine::Color DiscountOfferDataProvider::GetRarityColor(state::ItemRarity rarity) const {
  return _shopData->GetRarityColor(rarity);
}

void DiscountOfferDataProvider::OnProductPurchaseComplete() {
  if (!HasOffer() || !_offer->giftsGroup || IsGiftReceived()) return;
  {
    state::Trade trade{_save.InventoryStorage};
    _gifts.ApplyDiscountGift(*_offer->giftsGroup);
    _save.SilentSave();
  }
  OnGiftsReceivedEvent();
}

}  // namespace shop
