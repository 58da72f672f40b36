#include <fmt/format.h>

#include "engine/content/content.h"
#include "engine/content/prefs.h"
#include "engine/data/archive.h"
#include "engine/data/base64.h"
#include "engine/engine.h"
#include "game/core/config/config_provider.h"
#include "game/core/start/provider_container.h"
#include "game/minigames/races/races_storage.h"
#include "game/minigames/rewards/mastering_handler.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/payments/paycheck_handler.h"
#include "game/shop/catalogue/product_item_data.h"
#include "game/shop/catalogue/shop_data.h"
#include "game/shop/catalogue/shop_provider.h"
#include "game/shop/catalogue/timed_products_provider.h"
#include "game/shop/gifts/gifts_provider.h"
#include "game/shop/gifts/gifts_service_data.h"
#include "game/shop/offers/discount_offer_group_data.h"
#include "game/state/events/event_machine.h"
#include "game/state/inventory/coin_ammo_processor.h"
#include "game/state/inventory/inventory_data.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/state/inventory/items.h"
#include "game/state/player_record/player_data.h"
#include "game/state/saved_game/save_machine.h"
#include "game/story/missions/kinds/collection_missions.h"
#include "game/story/missions/missions_storage.h"
#include "game/testing/story/story_player.h"
#include "game/testing/tours/sight.h"
#include "game/testing/tours/watchdogs/watchdogs.h"

namespace game::test::tours {
namespace {

core::ProviderContainer& Services() { return *core::ProviderContainer::Instance; }

template <class Record>
Record Stored(const char* key) {
  Record record;
  const std::string text = engine::ThePreferences().GetText(key);
  if (!text.empty()) engine::Archive::Read(engine::Json::Parse(engine::DecodeBase64(text)), record);
  return record;
}

template <class Amount>
Belongings Count(Amount amountOf, int missionsWon) {
  const state::InventoryMachine& inventory = *Services().InventoryMachine;
  Belongings his{amountOf(inventory.GetMoneyItem()), amountOf(inventory.GetTokenItem()), 0, missionsWon};
  for (const state::ItemObject* item : inventory.Settings().allItems) {
    auto* lasting = dynamic_cast<const state::NonConsumableObject*>(item);
    bool isForGood = dynamic_cast<const state::WeaponObject*>(item) ||
                     (lasting && (lasting->nonConsumableType == state::NonConsumableType::Vehicle ||
                                  lasting->nonConsumableType == state::NonConsumableType::Realty));
    his.things += isForGood && amountOf(item) > 0;
    if (dynamic_cast<const state::AmmunitionObject*>(item) && item != inventory.Settings().CoinAmmoItem)
      his.cartridges += amountOf(item);
  }
  return his;
}

Belongings Held() {
  const state::InventoryMachine& inventory = *Services().InventoryMachine;
  return Count(
      [&](const state::ItemObject* item) {
        return inventory.HasPersistentItem(item) ? inventory.GetItemAmount(item) : 0;
      },
      Services().SaveMachine->MissionsStorage->GetData().GetMission());
}

// Of all jobs, once the game has added what it owes.
int Experience(state::PlayerData record) {
  minigames::MasteringHandler jobs(
      [&](const std::string& job) -> auto& { return record.GetStats(job); },
      core::ConfigProvider::Config->MiniGameConfig);
  jobs.IncrementXp(core::MiniGameType(record.owedReward.job), record.owedReward.xp);
  int sum = 0;
  for (core::MiniGameType job : {core::MiniGameType::Taxi, core::MiniGameType::Kitchen,
                                 core::MiniGameType::Hunter, core::MiniGameType::Ambulance})
    sum += jobs.GetCurrentLevelSumXp(job);
  return sum;
}

// With what his records say, and what an open rewards screen is about to pay.
Belongings WithRecords(Belongings his, const state::PlayerData& player,
                       const minigames::RacesStorage& races) {
  his.money += player.owedReward.money + player.owedReward.bonus;
  his.tokens += player.owedReward.tokens;
  his.experience = Experience(player);
  for (const auto& [track, record] : races.Tracks) his.stars += record.BestStars;
  return his;
}

// What the story's present goal asks him to hand over.
int MoneyAsked() {
  story::IMission* step = RunningGame() ? CurrentStoryStep() : nullptr;
  auto* goal = step ? dynamic_cast<const story::MissionInventoryCountDialogueData*>(
                          engine::TheContent().Find<story::AbstractMissionData>("missions/" + step->GetID()))
                    : nullptr;
  return goal && goal->decrement && goal->item == Services().InventoryMachine->GetMoneyItem() ? goal->count
                                                                                              : 0;
}

}  // namespace

void PurseWatch::Look() {
  if (!core::ProviderContainer::Instance || !Services().InventoryProcessors) return;
  const Belongings now = Held();
  const state::SaveMachine& records = *Services().SaveMachine;
  Belongings all = WithRecords(now, records.PlayerStorage->GetData(), records.RacesStorage->GetData());
  if (const auto* game = scene::GamePlayHandler::Instance; game && game->PaycheckHandler)
    all.money += game->PaycheckHandler->GetWaitingMoney();  // saved as if it was paid
  if (!_start) {
    if (std::string loss = diary.ledger.Loss(all); !loss.empty())
      throw Fault{"a restart has left him " + loss};
    _expected = now;
  }
  if (_expected.money - now.money == std::exchange(_asked, MoneyAsked())) _expected.money = now.money;
  if (now.money != _expected.money || now.tokens != _expected.tokens) {
    throw Fault{fmt::format("his money has changed by {} and his tokens by {} more than the game announced",
                            now.money - _expected.money, now.tokens - _expected.tokens)};
  }
  if (_start) CheckGoods(all);
  Listen();
  diary.ledger.Write(all);
  if (Every(1)) CheckSave();
}

// What he keeps for good does not get less while he plays.
void PurseWatch::CheckGoods(const Belongings& now) const {
  const Belongings& before = diary.ledger.Last();
  for (const auto& [name, field] : {std::pair("things", &Belongings::things),
                                    {"missions won", &Belongings::missionsWon},
                                    {"experience", &Belongings::experience},
                                    {"stars", &Belongings::stars}}) {
    if (now.*field < before.*field)
      throw Fault{fmt::format("he suddenly has {} {} in place of {}", now.*field, name, before.*field)};
  }
}

void PurseWatch::Listen() {
  auto give = [this](const state::ItemObject* item, int amount) {
    if (item == Services().InventoryMachine->GetMoneyItem()) _expected.money += amount;
    if (item == Services().InventoryMachine->GetTokenItem()) _expected.tokens += amount;
  };
  if (!_start) {
    _start = &Services();
    Services().EventMachine->OnItemPicked.Add(this, give);
    Services().EventMachine->OnMissionItemPicked.Add(this, give);
    Services().GiftsProvider->OnGiftAppliedEvent.Add(this, [give](const shop::GiftDayItem& gift) {
      for (const shop::DayContent& content : gift.items) give(content.AsItem(), content.count);
    });
    ListenToShop(give);
    // The coin shooter fires money.
    Services().InventoryMachine->State.OnChangedEvent.Add(this,
                                                          [give](state::InventorySlot& slot, int amount) {
                                                            if (state::CoinAmmoProcessor::IsSyncingMoney())
                                                              give(slot.Item, amount);
                                                          });
  }
  scene::GamePlayHandler* game = scene::GamePlayHandler::Instance;
  if (_scene || !game || !game->PaycheckHandler) return;
  _scene = game;
  game->PaycheckHandler->OnSoftTransactionEvent.Add(this,
                                                    [this](auto&, int amount) { _expected.money += amount; });
  game->PaycheckHandler->OnTokenTransactionEvent.Add(
      this, [this](auto&, int amount) { _expected.tokens += amount; });
}

void PurseWatch::ListenToShop(const std::function<void(const state::ItemObject*, int)>& give) {
  shop::ShopProvider& shop = *Services().ShopProvider;
  auto giveEntry = [give](const state::PurchasableObject* entry) {
    if (entry) give(entry->item, entry->count);
  };
  // The price has gone by now, unless he has it for adverts.
  shop.OnBeforeProductAcceptedEvent.Add(this, [this, give, &shop](const shop::ProductItemData& product) {
    const Belongings now = Held();
    if (now.money != _expected.money || now.tokens != _expected.tokens)
      give(shop.GetData().GetCurrencyItem(product.currency), -shop.GetPrice(product));
  });
  shop.OnAfterProductAcceptedEvent.Add(this, [giveEntry](const shop::ProductItemData& product) {
    for (const shop::ProductLotData& lot : product.lots) giveEntry(lot.mainItem), giveEntry(lot.extraItem);
  });
  Services().TimedProductsProvider->OnGrantedEvent.Add(
      this, [giveEntry](const state::PurchasableObject& entry) { giveEntry(&entry); });
  Services().GiftsProvider->OnDiscountGiftAppliedEvent.Add(
      this, [give](const shop::DiscountGiftGroupData& group) {
        give(Services().InventoryMachine->GetMoneyItem(), int(group.GetMoneyValue()));
        give(Services().InventoryMachine->GetTokenItem(), int(group.GetTokenValue()));
      });
}

// What a kill at this moment would leave.
void PurseWatch::CheckSave() const {
  auto saved = Stored<state::InventoryData>("inventory.storage");
  for (const state::ItemAmount& start : Services().InventoryMachine->Settings().defaultItems)
    saved.inventory.Add(start.item->id, start.amount);  // unless it is there
  Belongings left = Count([&](const state::ItemObject* item) { return saved.inventory.Get(item->id); },
                          Stored<story::MissionsStorage>("missions.storage").GetMission());
  left = WithRecords(left, Stored<state::PlayerData>("player.storage"),
                     Stored<minigames::RacesStorage>(state::SaveMachine::RacesStorageKey));
  if (std::string loss = diary.ledger.Loss(left); !loss.empty())
    throw Fault{"after 2 s his save still has " + loss};
}

}  // namespace game::test::tours
