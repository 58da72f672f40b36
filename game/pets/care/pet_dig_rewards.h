#pragma once
// What a dog digs up: a weighted draw with a fixed share of nothing.

#include <functional>
#include <vector>

#include "engine/content/asset.h"
#include "engine/data/enum.h"
#include "game/core/base/forward.h"

namespace shop {
class GiftPickupItem;
}

namespace pets {

ENGINE_ENUM(PetRewardType, GiftPickup, CurrentWeaponAmmo, Nothing);

struct PetDigReward {
  PetRewardType Type = PetRewardType::GiftPickup;
  std::vector<shop::GiftPickupItem*> GiftPickups;  // one of them
  int Amount = 1;                                  // rounds
  int Weight = 1;                                  // below 1 it is never drawn
  bool BalancesNothingChance = false;              // gives way, so that nothing keeps its share

  bool IsNothing() const { return Type == PetRewardType::Nothing; }
  bool HasGiftPickups() const;
  bool IsConfigured() const;
  shop::GiftPickupItem* GetRandomGiftPickup() const;
  void Fields(engine::Archive& a);
};

class PetDigRewardsConfig : public engine::Asset {
 public:
  using CanReceiveTest = std::function<bool(const PetDigReward&)>;

  float nothingChance = 0.23f;
  std::vector<PetDigReward> rewards;

  bool HasAvailableRewards(const CanReceiveTest& test) const;
  static bool CanReceive(const PetDigReward& reward, const CanReceiveTest& test);
  const PetDigReward* TryGetReward(const CanReceiveTest& test) const;  // null when there is none
  void Fields(engine::Archive& a) override;
  void Check(const std::function<void(std::string)>& report) const override;
};

}  // namespace pets
