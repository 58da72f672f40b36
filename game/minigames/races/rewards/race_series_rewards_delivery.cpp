/*
 * Takes series prizes from a stored note to the inventory. Two lists of series numbers, one in the
 * race storage and one stored with the inventory, tell how far each prize has come. Queue adds a
 * note in memory only; TryDeliver sends one prize and RecoverPending all that wait. Both go
 * through Deliver, which saves the notes, calls Apply for the items, saves the inventory and then
 * strikes out the notes.
 */
#include "game/minigames/races/rewards/race_series_rewards_delivery.h"

#include <fmt/format.h>

#include <unordered_set>

#include "engine/base/errors.h"
#include "engine/content/prefs.h"
#include "engine/engine.h"
#include "game/core/diagnostics/crash_logger.h"
#include "game/shop/gifts/gifts_service_data.h"
#include "game/state/inventory/inventory_data.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/state/inventory/inventory_object.h"
#include "game/state/inventory/items.h"

namespace minigames {

using core::CrashLogger;

namespace {

bool Has(const std::vector<int>& series, int id) { return std::ranges::count(series, id) > 0; }

}  // namespace

// Success needs both the storage's Save and the Commit of the preferences. An exception is logged
// and becomes false, so callers have one kind of failure to handle.
bool RaceRewardsPersistence::TryFlush(state::AnyStorage& storage) {
  try {
    storage.Save();
    return engine::ThePreferences().Commit(true);
  } catch (...) {
    CrashLogger::LogError("Failed to save " + storage.Key() + ": " +
                          engine::MessageOf(std::current_exception()));
    return false;
  }
}

// This list lives in the inventory's own storage so that a series number and its items are saved
// in the same write.
std::vector<int>& RaceSeriesRewardsDelivery::Applied() const {
  return _inventoryStorage.GetData().rewardedRaceSeries;
}

// A series that is applied but still has its note lacks the last write, so it does not count as
// granted yet.
bool RaceSeriesRewardsDelivery::IsGranted(int seriesId) const {
  return Has(Progress().RewardedSeries, seriesId) || (Has(Applied(), seriesId) && !HasPending(seriesId));
}

// Points into the pending list: adding or removing a note can leave the pointer dangling.
const RaceSeriesRewardOperation* RaceSeriesRewardsDelivery::GetPending(int seriesId) const {
  auto found = std::ranges::find(Pending(), seriesId, &RaceSeriesRewardOperation::SeriesId);
  return found == Pending().end() ? nullptr : &*found;
}

bool RaceSeriesRewardsDelivery::Queue(int seriesId, const shop::GiftDayItem* gift,
                                      RacingMeetingTransport transport, int rewardId) {
  // Asking again for a granted or waiting series succeeds without a second note.
  if (IsGranted(seriesId) || HasPending(seriesId)) return true;
  if (!gift || gift->items.empty()) return false;
  std::vector<RaceSeriesRewardItem> items;
  for (const shop::DayContent& content : gift->items) {
    const state::ItemObject* item = content.AsItem();
    if (!item || content.count < 1 || _inventory.Settings().GetById(item->id) != item) {
      CrashLogger::LogError(fmt::format("Race series {0} has an unsupported inventory reward.", seriesId));
      return false;
    }
    // Lines for the same item are merged, as Apply refuses an operation that names an id twice.
    // Stackable lines of 100 and 50 become 150; an item that does not stack stays at 1.
    auto entry = std::ranges::find(items, item->id, &RaceSeriesRewardItem::ItemId);
    if (entry == items.end()) entry = items.insert(entry, {item->id, 0});
    // Compared by subtraction, because the sum itself could overflow.
    if (item->stackable && entry->Amount > INT32_MAX - content.count) return false;
    entry->Amount = item->stackable ? entry->Amount + content.count : 1;
  }
  Pending().push_back({seriesId, transport, rewardId, gift->Key(), std::move(items)});
  return true;
}

// All or nothing, and listeners hear of it only afterwards: one of them may save.
bool RaceSeriesRewardsDelivery::Apply(const RaceSeriesRewardOperation& operation) {
  // The first pass only checks and collects, so a refusal at any entry leaves the inventory as it
  // was.
  std::vector<state::ItemAmount> grants;
  for (const RaceSeriesRewardItem& entry : operation.Items) {
    if (entry.Amount < 1 ||
        std::ranges::count(operation.Items, entry.ItemId, &RaceSeriesRewardItem::ItemId) > 1)
      return false;
    state::ItemObject* item = _inventory.Settings().GetById(entry.ItemId);
    if (!item) {
      CrashLogger::LogError(
          fmt::format("Race series {0} reward item {1} is unavailable.", operation.SeriesId, entry.ItemId));
      return false;
    }
    // This is the final amount, not the increase: 20 held and 50 won give 70.
    int64_t amount = item->stackable ? int64_t(_inventory.GetItemAmount(item)) + entry.Amount : 1;
    if (amount > INT32_MAX) {
      CrashLogger::LogError(
          fmt::format("Race series {0} reward exceeds the supported inventory amount.", operation.SeriesId));
      return false;
    }
    grants.push_back({item, int(amount)});
  }
  if (grants.empty()) return false;

  struct InventoryChange {
    state::InventoryObject::Slot Slot;
    int Delta;
    bool Created;
  };
  state::InventoryObject& inventory = *_inventory.Settings().inventory;
  std::vector<InventoryChange> changes;
  for (auto [item, amount] : grants) {
    // Must be asked before Append adds the slot.
    const bool created = !inventory.HasPersistentItem(item);
    auto slot = inventory.GetSlot(item);
    if (!slot) slot = inventory.Append(item, 0);
    // The change is taken before LoadAmount overwrites the old amount: from 20 to 70 it is 50.
    changes.push_back({slot, amount - slot->Amount, created});
    slot->LoadAmount(amount);
    slot->SetTemporary(false);
  }
  // Follows the items with no save in between and comes before the listeners; a save by one of
  // them then holds both the items and the number.
  Applied().push_back(operation.SeriesId);
  for (const InventoryChange& change : changes) {
    engine::Guard("Race series reward", [&] {
      if (change.Created) return inventory.OnCreated(*change.Slot);
      if (change.Delta != 0) inventory.OnChanged(*change.Slot, change.Delta);
    });
  }
  return true;
}

bool RaceSeriesRewardsDelivery::TryDeliver(int seriesId) {
  if (!HasPending(seriesId)) return IsGranted(seriesId);
  // Passes a copy, since Deliver erases the note from the pending list.
  return Deliver({*GetPending(seriesId)});
}

// Three writes for all of them.
bool RaceSeriesRewardsDelivery::Deliver(const std::vector<RaceSeriesRewardOperation>& operations) {
  // First write: if the notes cannot be saved, the inventory is left alone.
  if (!RaceRewardsPersistence::TryFlush(_races)) return false;
  std::unordered_set<int> applied(Applied().begin(), Applied().end()), delivered;
  std::vector<const RaceSeriesRewardOperation*> done;
  for (const RaceSeriesRewardOperation& operation : operations) {
    const int id = operation.SeriesId;
    // A series whose items came in an earlier try skips Apply and only has its note struck out.
    // One that Apply refuses keeps its note, and the others go on.
    if (delivered.contains(id) || (!applied.contains(id) && !Apply(operation))) continue;
    delivered.insert(id);
    done.push_back(&operation);
  }
  // Second write. If it fails the notes stay, and within this run the next try finds the numbers
  // in Applied and does not add the items again.
  if (done.empty() || !RaceRewardsPersistence::TryFlush(_inventoryStorage)) return false;

  const std::vector<int> rewardedBefore = Progress().RewardedSeries;
  const std::vector<RaceSeriesRewardOperation> pendingBefore = Pending();
  const std::unordered_set<int> rewarded(rewardedBefore.begin(), rewardedBefore.end());
  for (const auto* operation : done) {
    if (!rewarded.contains(operation->SeriesId)) Progress().RewardedSeries.push_back(operation->SeriesId);
  }
  std::erase_if(Pending(), [&](const auto& pending) { return delivered.contains(pending.SeriesId); });
  // Third write. On failure both lists go back to what they were, so the series still counts as
  // pending and a later try repeats the closing steps.
  if (!RaceRewardsPersistence::TryFlush(_races)) {
    Pending() = pendingBefore;
    Progress().RewardedSeries = rewardedBefore;
    return false;
  }
  // The pointers lead into the caller's list, not the pending one, so they outlast the erasing
  // above.
  for (const auto* operation : done) engine::Guard("Race series reward", [&] { _onDelivered(*operation); });
  return true;
}

void RaceSeriesRewardsDelivery::RecoverPending() {
  // A listener called during the delivery may ask for recovery again; that inner call returns at
  // once.
  if (std::exchange(_recovering, true)) return;
  engine::Guard("Race series recovery", [&] {
    if (!Pending().empty()) Deliver(std::vector(Pending()));
    std::vector<int>& rewarded = Progress().RewardedSeries;
    const size_t before = rewarded.size();
    std::unordered_set<int> known(rewarded.begin(), rewarded.end());
    for (const RaceSeriesRewardOperation& pending : Pending()) known.insert(pending.SeriesId);
    // Restores numbers that only the inventory's list still has. With 1, 2 and 3 applied, 1
    // rewarded and 2 pending, 3 is added, while 2 waits for its delivery.
    for (int seriesId : Applied()) {
      if (known.insert(seriesId).second) rewarded.push_back(seriesId);
    }
    if (rewarded.size() != before) RaceRewardsPersistence::TryFlush(_races);
  });
  _recovering = false;
}

}  // namespace minigames
