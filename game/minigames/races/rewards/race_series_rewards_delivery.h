#pragma once
// Brings a series prize into the inventory exactly once, wherever the game is killed. Three writes follow each other:
// the prize is noted as pending; the inventory gets it together with the series' number; the note is struck out.

#include <functional>

#include "game/core/base/forward.h"
#include "game/minigames/races/races_storage.h"
#include "game/state/storage/storage.h"

namespace shop {
class GiftDayItem;
}  // namespace shop
namespace state {
struct InventoryData;
}  // namespace state

namespace minigames {

struct RaceRewardsPersistence {
  static bool TryFlush(state::AnyStorage& storage);  // true when the record is on the disk
};

class RaceSeriesRewardsDelivery {
 public:
  using OnDelivered = std::function<void(const RaceSeriesRewardOperation&)>;

  RaceSeriesRewardsDelivery(state::Storage<RacesStorage>& races,
                            state::Storage<state::InventoryData>& inventoryStorage,
                            state::InventoryMachine& inventory, OnDelivered onDelivered)
      : _races(races),
        _inventoryStorage(inventoryStorage),
        _inventory(inventory),
        _onDelivered(std::move(onDelivered)) {}

  bool IsGranted(int seriesId) const;
  bool HasPending(int seriesId) const { return GetPending(seriesId) != nullptr; }
  const RaceSeriesRewardOperation* GetPending(int seriesId) const;

  bool Queue(int seriesId, const shop::GiftDayItem* gift, RacingMeetingTransport transport, int rewardId);
  bool TryDeliver(int seriesId);
  void RecoverPending();

 private:
  RacesStorage& Progress() const { return _races.GetData(); }
  std::vector<RaceSeriesRewardOperation>& Pending() const { return Progress().PendingSeriesRewards; }
  std::vector<int>& Applied() const;
  bool Apply(const RaceSeriesRewardOperation& operation);
  bool Deliver(const std::vector<RaceSeriesRewardOperation>& operations);  // any of them

  state::Storage<RacesStorage>& _races;
  state::Storage<state::InventoryData>& _inventoryStorage;
  state::InventoryMachine& _inventory;
  OnDelivered _onDelivered;
  bool _recovering = false;
};

}  // namespace minigames
