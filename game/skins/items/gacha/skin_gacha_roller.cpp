/*
 * Holds the odds of the skin machine, with no state of its own: the caller passes in candidates,
 * rules, counters and random source. BuildStrip draws the cells by basket and rarity, RollRarity
 * chooses a rarity among those on the strip, and PickSlot finds a cell of it. TryGetPity and
 * DisplayChance describe the same strip for the player, and UpdatePity moves the counters on once
 * the result is known.
 */
#include "game/skins/items/gacha/skin_gacha_roller.h"

#include <algorithm>
#include <array>

namespace skins {
namespace {

using Strip = SkinGachaRoller::Strip;
using Present = std::array<bool, kItemSkinRarities>;

// The candidates by basket and rarity.
class Groups {
 public:
  // `without` keeps the forced skin out of the draw; BuildStrip puts it in by itself, so it can't
  // appear twice.
  explicit Groups(const Strip& candidates, const SkinGachaCandidate* without) {
    for (const SkinGachaCandidate& candidate : candidates) {
      if (!without || !(candidate == *without))
        Of(candidate.Basket, int(candidate.Rarity)).push_back(candidate);
    }
  }
  bool HasHand() const {
    return std::ranges::any_of(_groups[size_t(SkinGachaBasket::Hand)],
                               [](const Strip& g) { return !g.empty(); });
  }
  // One of this rarity, from this basket or a later one. It is gone then.
  std::optional<SkinGachaCandidate> TryTake(SkinGachaBasket basket, int rarity, engine::Rng& rng) {
    // The search only goes forward, Hand to Owned to Other. A slot meant for Other never falls
    // back on owned items.
    for (size_t from = size_t(basket); from < _groups.size(); ++from) {
      Strip& group = _groups[from][size_t(rarity)];
      if (group.empty()) continue;
      const auto taken = size_t(rng.Range(0, int(group.size())));
      SkinGachaCandidate candidate = group[taken];
      // The last one fills the gap; order inside a group doesn't matter, since the draw is random.
      group[taken] = group.back();
      group.pop_back();
      return candidate;
    }
    return {};
  }
  // The wished rarity, else the most common one that is left.
  std::optional<SkinGachaCandidate> TakeAny(SkinGachaBasket basket, int wished, engine::Rng& rng) {
    auto taken = TryTake(basket, wished, rng);
    // The wished rarity is tried in all later baskets first, so rarity outweighs basket: a Hand
    // slot wishing for an Epic takes one from Other before a Common from Hand.
    for (int rarity = 0; !taken && rarity < kItemSkinRarities; ++rarity) taken = TryTake(basket, rarity, rng);
    return taken;
  }

 private:
  Strip& Of(SkinGachaBasket basket, int rarity) { return _groups[size_t(basket)][size_t(rarity)]; }

  std::array<std::array<Strip, kItemSkinRarities>, 3> _groups;
};

// The default slots 8, 4, 2, 1 fill 15 cells exactly. A longer strip is filled up with Common; a
// shorter one loses its rarest targets, as they stand at the end when it is cut. The shuffle then
// spreads the rarities over the baskets.
std::vector<int> TargetRarities(const SkinGachaRules& rules, engine::Rng& rng) {
  std::vector<int> targets;
  for (int rarity = 0; rarity < kItemSkinRarities; ++rarity)
    targets.insert(targets.end(), size_t(std::max(rules.raritySlots[size_t(rarity)], 0)), rarity);
  targets.resize(size_t(rules.stripLength), int(ItemSkinRarity::Common));
  SkinGachaRoller::Shuffle(targets, rng);
  return targets;
}

Present PresentOn(const Strip& strip) {
  Present present{};
  for (const SkinGachaCandidate& cell : strip) present[size_t(cell.Rarity)] = true;
  return present;
}

bool AnyAtLeast(const Present& present, int lowest) {
  return std::any_of(present.begin() + lowest, present.end(), [](bool is) { return is; });
}

// Without a Legendary on the strip its share goes to a table of its own, not just out of the sum.
const std::array<float, 4>& WeightsFor(const Present& present, const SkinGachaRules& rules) {
  return present[size_t(ItemSkinRarity::Legendary)] ? rules.chances : rules.chancesWithoutLegendary;
}

// Rarities missing from the strip add nothing, so the weights needn't sum to 100.
float Sum(const Present& present, const std::array<float, 4>& weights, int lowest) {
  float sum = 0;
  for (int r = lowest; r < kItemSkinRarities; ++r) sum += present[size_t(r)] ? weights[size_t(r)] : 0;
  return sum;
}

}  // namespace

Strip SkinGachaRoller::BuildStrip(const Strip& candidates, const SkinGachaRules& rules, engine::Rng& rng,
                                  const SkinGachaCandidate* forced) {
  Strip strip;
  if (candidates.empty()) return strip;
  // Too few to choose from: every candidate is shown, repeated in turn. With 6 candidates and 15
  // cells, cell 6 equals cell 0. The forced one is among them and needs no extra care.
  if (int(candidates.size()) <= rules.stripLength) {
    Strip all = candidates;
    Shuffle(all, rng);
    for (int i = 0; i < rules.stripLength; ++i) strip.push_back(all[size_t(i) % all.size()]);
    return strip;
  }

  Groups groups(candidates, forced);
  const bool hasHand = groups.HasHand();
  const std::vector<int> targets = TargetRarities(rules, rng);
  for (int slot = 0; slot < rules.stripLength; ++slot) {
    // By default slots 0-3 are for the hand, 4-6 for owned items, 7-14 for the rest. With nothing
    // for the hand, 0-6 all go to owned items.
    const SkinGachaBasket basket = slot < rules.handSlots && hasHand           ? SkinGachaBasket::Hand
                                   : slot < rules.handSlots + rules.ownedSlots ? SkinGachaBasket::Owned
                                                                               : SkinGachaBasket::Other;
    // When the basket and those after it are used up the slot is dropped, so the strip can be
    // shorter than stripLength.
    if (auto taken = groups.TakeAny(basket, targets[size_t(slot)], rng)) strip.push_back(*taken);
  }
  if (forced) {
    // Taking the place of a cell of equal rarity keeps the mix; failing that, the first cell gives
    // way.
    auto place = std::ranges::find(strip, forced->Rarity, &SkinGachaCandidate::Rarity);
    if (strip.empty()) {
      strip.push_back(*forced);
    } else {
      *(place == strip.end() ? strip.begin() : place) = *forced;
    }
  }
  // Cells were filled basket by basket, and this hides that order.
  Shuffle(strip, rng);
  return strip;
}

ItemSkinRarity SkinGachaRoller::RollRarity(const Strip& strip, const std::vector<int>& spinsSince,
                                           const SkinGachaRules& rules, engine::Rng& rng) {
  const Present present = PresentOn(strip);
  int lowest = 0;
  // The rarest due promise sets the floor. With a threshold of 10, nine spins without a Rare make
  // this the tenth, and 9 + 1 >= 10 rules out Common.
  for (int r = kItemSkinRarities - 1; r > 0 && lowest == 0; --r) {
    const int threshold = rules.pityThresholds[size_t(r)];
    if (threshold > 0 && spinsSince[size_t(r)] + 1 >= threshold && AnyAtLeast(present, r)) lowest = r;
  }

  std::vector<int> possible;
  for (int r = lowest; r < kItemSkinRarities; ++r) {
    if (present[size_t(r)]) possible.push_back(r);
  }
  if (possible.empty()) return ItemSkinRarity::Common;
  const std::array<float, 4>& weights = WeightsFor(present, rules);
  const float sum = Sum(present, weights, lowest);
  // All weights on hand are zero: each present rarity gets the same chance.
  if (sum <= 0) return ItemSkinRarity(possible[size_t(rng.Range(0, int(possible.size())))]);
  // Walks along the weights. With Epic due and a Legendary on the strip they are 10 and 5, sum 15:
  // a roll of 0.8 gives 12, less 10 leaves 2, less 5 is below 0, so Legendary.
  float value = rng.Value() * sum;
  for (int r : possible) {
    value -= weights[size_t(r)];
    if (value < 0) return ItemSkinRarity(r);
  }
  // Reached only when rounding leaves the value at 0 or above.
  return ItemSkinRarity(possible.back());
}

int SkinGachaRoller::PickSlot(const Strip& strip, ItemSkinRarity rarity, engine::Rng& rng) {
  std::vector<int> slots;
  for (size_t i = 0; i < strip.size(); ++i) {
    if (strip[i].Rarity == rarity) slots.push_back(int(i));
  }
  return slots.empty() ? -1 : slots[size_t(rng.Range(0, int(slots.size())))];
}

// The promise that is nearest, measured by how much of its wait is over.
std::optional<SkinGachaRoller::Pity> SkinGachaRoller::TryGetPity(const Strip& strip,
                                                                 const std::vector<int>& spinsSince,
                                                                 const SkinGachaRules& rules) {
  const Present present = PresentOn(strip);
  std::optional<Pity> pity;
  float nearest = -1;
  for (int r = 1; r < kItemSkinRarities; ++r) {
    const int threshold = rules.pityThresholds[size_t(r)], since = spinsSince[size_t(r)];
    if (threshold <= 0 || !AnyAtLeast(present, r)) continue;
    const float share = float(since) / float(threshold);
    // On a tie the rarer one wins, as it comes later. Counters 5, 15, 20 against 10, 25, 40 give
    // 0.5, 0.6, 0.5: Epic is shown, with 10 spins left.
    if (share < nearest) continue;
    nearest = share;
    pity = Pity{ItemSkinRarity(r), std::max(1, threshold - since)};
  }
  return pity;
}

// An Epic resets Rare and Epic and adds one to Legendary. Common has no promise, so its counter is
// left alone.
void SkinGachaRoller::UpdatePity(std::vector<int>& spinsSince, ItemSkinRarity result) {
  for (int r = 1; r < kItemSkinRarities; ++r)
    spinsSince[size_t(r)] = int(result) >= r ? 0 : spinsSince[size_t(r)] + 1;
}

float SkinGachaRoller::DisplayChance(const Strip& strip, ItemSkinRarity rarity, const SkinGachaRules& rules) {
  const Present present = PresentOn(strip);
  if (!present[size_t(rarity)]) return 0;
  const std::array<float, 4>& weights = WeightsFor(present, rules);
  const float sum = Sum(present, weights, 0);
  return sum > 0 ? weights[size_t(rarity)] / sum * 100 : 0;
}

}  // namespace skins
