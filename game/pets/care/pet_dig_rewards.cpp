/*
 * Draws one reward by weight from those that the caller's test lets through, and holds the share
 * of nothing at nothingChance where the list allows it. TryGetReward filters and sums first, then
 * works out two scale factors, then walks the same list until the random number is used up. What
 * the player can take is decided by the test alone, so this code needs no knowledge of him.
 */
#include "game/pets/care/pet_dig_rewards.h"

#include <algorithm>

#include "engine/base/rng.h"
#include "engine/data/archive.h"
#include "engine/engine.h"
#include "game/shop/gifts/gifts_service_data.h"

ENGINE_ASSET(pets::PetDigRewardsConfig);

namespace pets {

namespace {

bool IsUsable(const shop::GiftPickupItem* pickup) { return pickup && pickup->gift; }

}  // namespace

bool PetDigReward::HasGiftPickups() const { return std::ranges::any_of(GiftPickups, IsUsable); }

bool PetDigReward::IsConfigured() const {
  // Keeps every drawable weight at 1 or more, so the sum in TryGetReward is above 0 exactly when
  // something is eligible.
  if (Weight < 1) return false;
  if (IsNothing()) return true;
  return Amount >= 1 && (Type == PetRewardType::CurrentWeaponAmmo || HasGiftPickups());
}

// Empty slots and pickups without a gift are left out before the pick, so they take no share of
// it. Null when none remains.
shop::GiftPickupItem* PetDigReward::GetRandomGiftPickup() const {
  std::vector<shop::GiftPickupItem*> usable;
  std::ranges::copy_if(GiftPickups, std::back_inserter(usable), IsUsable);
  return usable.empty() ? nullptr : usable[size_t(engine::TheRandom().Range(0, int(usable.size())))];
}

void PetDigReward::Fields(engine::Archive& a) {
  a("Type", Type)("GiftPickups", GiftPickups)("Amount", Amount, engine::AtLeast(0))("Weight", Weight);
  a("BalancesNothingChance", BalancesNothingChance);
}

// An empty test counts as a refusal, since calling an empty std::function would throw.
bool PetDigRewardsConfig::CanReceive(const PetDigReward& reward, const CanReceiveTest& test) {
  return reward.IsConfigured() && test && test(reward);
}

bool PetDigRewardsConfig::HasAvailableRewards(const CanReceiveTest& test) const {
  return std::ranges::any_of(rewards, [&](const PetDigReward& reward) { return CanReceive(reward, test); });
}

// The scaled weights still add up to the plain ones.
const PetDigReward* PetDigRewardsConfig::TryGetReward(const CanReceiveTest& test) const {
  std::vector<const PetDigReward*> eligible;
  float all = 0, nothing = 0, balancing = 0;
  for (const PetDigReward& reward : rewards) {
    if (!CanReceive(reward, test)) continue;
    eligible.push_back(&reward);
    const float weight = float(reward.Weight);
    all += weight;
    if (reward.IsNothing()) nothing += weight;
    if (!reward.IsNothing() && reward.BalancesNothingChance) balancing += weight;
  }
  if (all <= 0) return nullptr;
  float ofNothing = 1, ofBalancing = 1;
  // The share left for the balancing rewards. With weights of 10 for nothing, 40 balancing and 50
  // others, and a chance of 0.23, it is 0.4 + 0.1 - 0.23 = 0.27. The factors become 2.3 and 0.675,
  // so the weights turn into 23, 27 and 50, again 100.
  const float left = balancing / all + nothing / all - nothingChance;
  // If either kind is missing, or the balancing ones can't give up enough, both factors stay 1 and
  // the plain weights decide.
  if (balancing > 0 && nothing > 0 && left > 0) {
    ofNothing = nothingChance / (nothing / all);
    ofBalancing = left / (balancing / all);
  }
  float drawn = engine::TheRandom().Range(0.0f, 1.0f) * all;
  for (const PetDigReward* reward : eligible) {
    drawn -= float(reward->Weight) * (reward->IsNothing()             ? ofNothing
                                      : reward->BalancesNothingChance ? ofBalancing
                                                                      : 1);
    if (drawn < 0) return reward;
  }
  // Rounding can leave a rest of 0 or more after the last step. The last eligible reward takes it,
  // and the list can't be empty here.
  return eligible.back();
}

void PetDigRewardsConfig::Fields(engine::Archive& a) {
  a("nothingChance", nothingChance)("rewards", rewards);
}

void PetDigRewardsConfig::Check(const std::function<void(std::string)>& report) const {
  if (nothingChance < 0 || nothingChance > 1) report("nothingChance must lie between 0 and 1");
}

}  // namespace pets
