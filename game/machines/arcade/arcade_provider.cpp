/*
 * Moves tokens, money, spins and prizes between the saved arcade record and the inventory. Where
 * both change, a Trade spans the two storages and is closed with Done before a listener hears of
 * it. A spin is split in two: PlaySpin settles it, and TellPrize announces it later, when the
 * wheel has shown the result. Initialize has to come before anything that pays, gives or looks at
 * items.
 */
#include "game/machines/arcade/arcade_provider.h"

#include <algorithm>

#include "game/core/base/enums.h"
#include "game/core/time/deadline.h"
#include "game/core/time/times.h"
#include "game/machines/arcade/arcade_config.h"
#include "game/machines/arcade/arcade_machine_storage.h"
#include "game/state/events/event_machine.h"
#include "game/state/inventory/inventory_data.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/state/saved_game/save_machine.h"
#include "game/state/storage/trade.h"

namespace machines {

using core::CurrencyType;

// Keeps plain pointers and owns neither; both have to outlive their use here.
void ArcadeProvider::Initialize(state::InventoryMachine& inventory, state::EventMachine& events) {
  _inventory = &inventory;
  _events = &events;
}

// Gives a changeable record even to const methods, which NextPrize makes use of.
ArcadeMachineStorage& ArcadeProvider::Record() const { return _save.GameMachineStorage->GetData(); }

// Looks before it takes, so a refusal changes nothing; exactly enough is enough. Saving and
// telling are left to the callers.
bool ArcadeProvider::Pay(int tokens) {
  if (_inventory->GetTokenAmount() < tokens) {
    _events->FireNotEnoughTokens();
    return false;
  }
  _inventory->ChangeTokenAmount(-tokens);
  return true;
}

bool ArcadeProvider::BuyGame(const MiniGameConfig& game) {
  // A free game is neither saved nor reported as a transaction.
  if (game.Price == 0) return true;
  if (!Pay(game.Price)) return false;
  _save.SilentSave();
  OnTransactionEvent({-game.Price, "play_" + game.Name(), CurrencyType::Token});
  return true;
}

int ArcadeProvider::GetRecordByType(ArcadeTypes type) const { return Record().records.Get(type); }

// The record changes only for a higher score, not for an equal one. Whoever wants to know whether
// it was beaten has to read the old one before this call.
int ArcadeProvider::FinishGame(const MiniGameConfig& game, int score) {
  const int money = score * game.ScoreToGoldMultiplier;
  {
    state::Trade trade{_save.GameMachineStorage, _save.InventoryStorage};
    if (score > GetRecordByType(game.ArcadeType)) Record().records[game.ArcadeType] = score;
    if (money > 0) _inventory->ChangeMoneyAmount(money);
    trade.Done();
  }
  if (money > 0) OnTransactionEvent({money, "won_" + game.Name(), CurrencyType::Soft});
  return money;
}

// --- the wheel -------------------------------------------------------------------------------------------------------

int ArcadeProvider::GetSpinsAmount() const { return Record().spinsAmount; }
int ArcadeProvider::GetLifetimeSpinAmount() const { return Record().totalSpinsPlayed; }
int ArcadeProvider::GetForcedSpinIndex() const { return Record().forcedSpinIndex; }

bool ArcadeProvider::BuySpins(int price, int spins) {
  {
    state::Trade trade{_save.GameMachineStorage, _save.InventoryStorage};
    // Leaves the trade without Done, at a point where nothing has been taken yet. The price is for
    // all the spins together.
    if (!Pay(price)) return false;
    Record().spinsAmount += spins;
    trade.Done();
  }
  OnTransactionEvent({-price, "buy_spins_fortune", CurrencyType::Token});
  return true;
}

int ArcadeProvider::GetRemainingTimeToFreeSpin() const {
  const int64_t wait = Record().NextFreeSpin - core::Times::UtcNowDateTimeSeconds();
  // A deadline that has passed gives 0, and one too far off for an int gives INT32_MAX instead of
  // wrapping round.
  return int(std::clamp<int64_t>(wait, 0, INT32_MAX));
}
// The wait runs from now and not from the old deadline, so a week away brings one spin, not seven.
// Whether it is due is for the caller to ask first.
void ArcadeProvider::ResetDailySpin() {
  ++Record().spinsAmount;
  Record().NextFreeSpin = core::Times::UtcNowDateTimeSeconds() + FreeSpinCooldown;
  _save.GameMachineStorage->Flush();
}
void ArcadeProvider::CheckFreeSpinTime() {
  if (core::MendDeadline(Record().NextFreeSpin, core::Times::UtcNowDateTimeSeconds(), FreeSpinCooldown))
    _save.GameMachineStorage->RequestFlush();
}

// Moves the saved index past what he already owns and leaves it there: from 0, with the first two
// items owned, it becomes 2. An index equal to the list's size means that no prize is left.
int ArcadeProvider::NextPrize(const WheelConfig& wheel) const {
  int& index = Record().contentIndex;
  while (index < int(wheel.ContentList.size()) &&
         _inventory->HasPersistentItem(wheel.ContentList[size_t(index)]))
    ++index;
  return index;
}
bool ArcadeProvider::HasPrizesLeft(const WheelConfig& wheel) const {
  return NextPrize(wheel) < int(wheel.ContentList.size());
}

state::ItemObject* ArcadeProvider::PlaySpin(const WheelConfig& wheel, const SectorContent& sector) {
  state::Trade trade{_save.GameMachineStorage, _save.InventoryStorage};
  ArcadeMachineStorage& record = Record();
  record.spinsAmount = std::max(0, record.spinsAmount - 1);
  ++record.totalSpinsPlayed;
  // Counts every spin, forced or not, so it runs on past the end of the fixed results.
  ++record.forcedSpinIndex;
  state::ItemObject* prize = nullptr;
  switch (sector.SectionType) {
    case WheelSectionType::Soft:
      _inventory->ChangeMoneyAmount(sector.Amount);
      break;
    case WheelSectionType::Memcoins:
      _inventory->ChangeTokenAmount(sector.Amount);
      break;
    case WheelSectionType::Content:
      // Asking also moves contentIndex on to an item he lacks, so this has to come before the line
      // that uses the index.
      if (!HasPrizesLeft(wheel)) break;
      prize = wheel.ContentList[size_t(record.contentIndex++)];
      _inventory->AddItem(prize, 1, state::InventoryGrantSource::Reward);
  }
  trade.Done();
  return prize;
}

// Changes nothing in the save. A prize sector that gave no item is passed over in silence.
void ArcadeProvider::TellPrize(const WheelConfig& wheel, const SectorContent& sector,
                               state::ItemObject* prize) {
  if (prize) return OnItemWon(prize);
  if (sector.SectionType == WheelSectionType::Content) return;
  OnTransactionEvent(
      {sector.Amount, "won_" + wheel.Name(),
       sector.SectionType == WheelSectionType::Soft ? CurrencyType::Soft : CurrencyType::Token});
}

}  // namespace machines
