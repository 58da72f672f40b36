#include <fmt/format.h>

#include <csignal>

#include "engine/content/content.h"
#include "engine/content/prefs.h"
#include "engine/engine.h"
#include "game/core/base/enums.h"
#include "game/core/start/provider_container.h"
#include "game/machines/arcade/arcade_provider.h"
#include "game/profile/exp_gain_data.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/payments/paycheck_handler.h"
#include "game/shop/gifts/gifts_provider.h"
#include "game/shop/gifts/gifts_service_data.h"
#include "game/skins/items/gacha/skin_gacha_provider.h"
#include "game/state/events/event_machine.h"
#include "game/state/inventory/coin_ammo_processor.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/state/inventory/items.h"
#include "game/state/storage/trade.h"
#include "game/story/missions/kinds/collection_missions.h"
#include "game/testing/story/story_player.h"
#include "game/testing/tours/sight.h"
#include "game/testing/tours/watchdogs/fortune.h"
#include "game/testing/tours/watchdogs/watchdogs.h"

namespace game::test::tours {
namespace {

core::ProviderContainer& Services() { return *core::ProviderContainer::Instance; }

int HeldMoney() { return Services().InventoryMachine->GetMoneyAmount(); }
int HeldTokens() { return Services().InventoryMachine->GetTokenAmount(); }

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

// Outside of trades he must be told of it. Who hears of a payment within one may have been told too.
bool PurseWatch::Flow::Explains(int now) const {
  const int silent = now - held - traded;
  return silent == 0 || silent == announced || silent == announced - traded;
}

void PurseWatch::Flow::Check(int now, const char* what) {
  if (now < 0) throw Fault{fmt::format("he has {} {}", now, what)};
  if (!Explains(now)) {
    throw Fault{fmt::format("he has got {:+} {}, and the game has announced {:+} and traded {:+}", now - held,
                            what, announced, traded)};
  }
  *this = {.held = now};
}

void PurseWatch::Look() {
  if (!core::ProviderContainer::Instance || !Services().InventoryProcessors) return;
  const Belongings now = WhatHeHas();
  if (!_start) {
    for (const std::string& change :
         {diary.ledger.Loss(now), diary.ledger.Surplus(now), diary.ledger.Mixture(now)}) {
      if (!change.empty()) throw Fault{"a restart has left him " + change};
    }
    _money = {.held = HeldMoney()}, _tokens = {.held = HeldTokens()};
    _hasTraded = false;
  } else {
    const int asked = std::exchange(_asked, MoneyAsked());
    // He may be paid for the mission in the frame in which he hands it over.
    Flow afterwards = _money;
    afterwards.held -= asked;
    if (!_money.Explains(HeldMoney()) && afterwards.Explains(HeldMoney())) _money = afterwards;
    _money.Check(HeldMoney(), "money");
    _tokens.Check(HeldTokens(), "tokens");
    CheckGoods(now);
  }
  Listen();
  diary.ledger.Write(_before = now);
  if (Every(1)) CheckSave();
}

// What he keeps for good does not get less while he plays, and no trade makes him richer.
void PurseWatch::CheckGoods(const Belongings& now) {
  const Belongings& before = _before;
  const bool hasTraded = std::exchange(_hasTraded, false);
  for (const auto& [name, field] : {std::pair("things", &Belongings::things),
                                    {"missions won", &Belongings::missionsWon},
                                    {"experience", &Belongings::experience},
                                    {"of his profile's experience", &Belongings::level},
                                    {"skins and skin coins", &Belongings::skins},
                                    {"stars", &Belongings::stars}}) {
    const bool isSold = field == &Belongings::things && hasTraded;
    if (now.*field < before.*field && !isSold)
      throw Fault{fmt::format("he suddenly has {} {} in place of {}", now.*field, name, before.*field)};
  }
  const int money = now.money - before.money, tokens = now.tokens - before.tokens,
            things = now.things - before.things;
  diary.trades +=
      money != 0 || tokens != 0 || things != 0 || now.marks != before.marks || now.claims != before.claims;
  diary.prizes += now.marks / 1000 != before.marks / 1000;
  Income& hour = diary.ThisHour();
  const bool gives = money < 0 || tokens < 0 || things < 0;
  if (!gives) hour.money += money, hour.tokens += tokens;
  // Between what a token costs, in the largest pack on sale, and what anybody pays for one.
  constexpr int kWorthOfToken = 16;  // money
  const int gain = now.wealth - before.wealth + kWorthOfToken * (now.upgrades - before.upgrades);
  if (hasTraded && gives && gain > 0) {
    throw Fault{fmt::format("a trade has made him {} richer: money {:+}, tokens {:+}, things {:+}", gain,
                            money, tokens, things)};
  }
}

void PurseWatch::Listen() {
  auto give = [this](const state::ItemObject* item, int amount) {
    if (item == Services().InventoryMachine->GetMoneyItem()) _money.announced += amount;
    if (item == Services().InventoryMachine->GetTokenItem()) _tokens.announced += amount;
  };
  if (!_start) {
    _start = &Services();
    // He may be killed before the frame of a purchase ends. What is written in its middle counts for nothing.
    engine::ThePreferences().OnCommitted.Add(this, [this] {
      if (!core::ProviderContainer::Instance || !Services().InventoryProcessors) return;
      if (!state::WriteHold::IsHeld() && _money.Explains(HeldMoney()) && _tokens.Explains(HeldTokens()))
        diary.ledger.Write(WhatHeHas());
    });
    state::EventMachine& events = *Services().EventMachine;
    events.OnItemPicked.Add(this, give);
    events.OnMissionItemPicked.Add(this, give);
    events.OnExpGained.Add(
        this, [this](const profile::ExpGainData& gain) { diary.ThisHour().experience += int(gain.Amount); });
    Services().SkinGachaProvider->OnCoinsAddedEvent.Add(
        this, [this](int coins, const std::string&) { diary.ThisHour().skinCoins += coins; });
    Services().ArcadeProvider->OnTransactionEvent.Add(
        this, [this](const machines::ArcadeTransactionData& payment) {
          (payment.Currency == core::CurrencyType::Soft ? _money : _tokens).announced += payment.Amount;
        });
    Services().GiftsProvider->OnGiftAppliedEvent.Add(this, [this, give](const shop::GiftDayItem& gift) {
      for (const shop::DayContent& content : gift.items) give(content.AsItem(), content.count);
      diary.ThisHour().gifts += int(gift.GetMoneyValue());
    });
    // A trade is written as one, and the coin shooter fires money.
    auto follow = [this](state::InventorySlot& slot, int amount) {
      const bool isTrade = state::WriteHold::IsHeld();
      _hasTraded = _hasTraded || isTrade;
      if (isTrade && diary.changesToLive > 0 && --diary.changesToLive == 0) {
        diary.isKilled = true;
        std::raise(SIGKILL);
      }
      if (!isTrade && !state::CoinAmmoProcessor::IsSyncingMoney()) return;
      if (slot.Item == Services().InventoryMachine->GetMoneyItem()) _money.traded += amount;
      if (slot.Item == Services().InventoryMachine->GetTokenItem()) _tokens.traded += amount;
    };
    state::InventoryState& inventory = Services().InventoryMachine->State;
    inventory.OnChangedEvent.Add(this, follow);
    inventory.OnCreatedEvent.Add(this, [follow](state::InventorySlot& slot) { follow(slot, slot.Amount); });
    inventory.OnRemovedEvent.Add(this, [follow](state::InventorySlot& slot) { follow(slot, 0); });
  }
  scene::GamePlayHandler* game = scene::GamePlayHandler::Instance;
  if (_scene || !game || !game->PaycheckHandler) return;
  _scene = game;
  game->PaycheckHandler->OnSoftTransactionEvent.Add(
      this, [this](auto&, int amount) { _money.announced += amount; });
  game->PaycheckHandler->OnTokenTransactionEvent.Add(
      this, [this](auto&, int amount) { _tokens.announced += amount; });
}

void PurseWatch::CheckSave() const {
  if (std::string loss = diary.ledger.Loss(WhatIsSaved()); !loss.empty())
    throw Fault{"after 2 s his save still has " + loss};
}

}  // namespace game::test::tours
