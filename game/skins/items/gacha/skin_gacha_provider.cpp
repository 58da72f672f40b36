/*
 * Turns skin coins into skins and keeps the player's coins, spin count, first-spin flag and pity
 * counters in ItemSkinsStorage. A spin collects the unowned skins, has SkinGachaRoller lay out a
 * strip, picks the cell it stops at, then grants that skin and pays for it. The outcome is settled
 * and flushed before the events go out, so listeners only show what is already stored. The same
 * counters steer the roll, fill the promise shown to the player and are moved on after each spin.
 */
#include "game/skins/items/gacha/skin_gacha_provider.h"

#include <algorithm>

#include "engine/engine.h"
#include "game/skins/items/item_skins_config.h"
#include "game/skins/items/item_skins_provider.h"
#include "game/skins/items/item_skins_storage.h"

namespace skins {

SkinGachaProvider::SkinGachaProvider(state::Storage<ItemSkinsStorage>& storage, ItemSkinsProvider& skins,
                                     std::function<bool(state::ItemObject*)> isOwned)
    : _storage(storage), _skins(skins), _isOwned(std::move(isOwned)) {
  EnsurePityArray();
}

bool SkinGachaProvider::Enabled() const { return _skins.Enabled(); }
bool SkinGachaProvider::IsActive() const { return Enabled() && _skins.HasUnownedSkins(); }
int SkinGachaProvider::Coins() const { return _storage.GetData().coins; }
// One coin for each skin still missing, less the coins in hand: with 40 skins, 30 owned and 4
// coins it is 6. The result stays at 0 when debug coins exceed the need.
int SkinGachaProvider::CoinsWanted() const {
  return IsActive() ? std::max(0, _skins.TotalSkins() - _skins.OwnedSkins() - Coins()) : 0;
}

void SkinGachaProvider::AddCoins(int amount, const std::string& source) {
  if (amount <= 0 || !IsActive()) return;
  // With 6 wanted, a gift of 10 becomes 6, and listeners hear 6. Debug coins skip this cap, but
  // not the check that the machine is active.
  if (source != DebugSource) amount = std::min(amount, CoinsWanted());
  if (amount < 1) return;
  _storage.GetData().coins += amount;
  _storage.Flush();
  OnCoinsAddedEvent(amount, source);
  OnCoinsChangedEvent(Coins());
}

std::optional<SkinGachaSpin> SkinGachaProvider::Spin(const state::ItemObject* inHand) {
  if (Coins() <= 0 || !IsActive()) return {};
  EnsurePityArray();
  const Candidates candidates = CollectCandidates(inHand);
  if (candidates.empty()) return {};

  const ItemSkinsConfig& config = _skins.Config();
  const SkinGachaRules& rules = config.rules;
  engine::Rng& rng = engine::TheRandom();
  // A reference into the storage, so UpdatePity below changes the saved counters themselves.
  std::vector<int>& spinsSince = _storage.GetData().spinsSince;
  std::optional<SkinGachaCandidate> first;
  // Empty when no fitting skin is left; the spin is then rolled like a later one.
  if (!_storage.GetData().firstSpinDone && !DebugForcedRarity) first = FindFirstSpinCandidate(candidates);
  Candidates strip = SkinGachaRoller::BuildStrip(candidates, rules, rng, first ? &*first : nullptr);

  SkinGachaSpin spin;
  ItemSkinRarity rarity = config.firstSpinRarity;
  if (first) {
    spin.ResultIndex = int(std::ranges::find(strip, *first) - strip.begin());
  } else {
    // A forced rarity with no unowned skin left falls through to the normal roll.
    if (DebugForcedRarity && EnsureRarityOnStrip(strip, candidates, *DebugForcedRarity, *DebugForcedRarity)) {
      rarity = *DebugForcedRarity;
    } else {
      // Must come before the roll: RollRarity passes over a due promise when the strip has nothing
      // that rare.
      KeepPromise(strip, candidates);
      rarity = SkinGachaRoller::RollRarity(strip, spinsSince, rules, rng);
    }
    spin.ResultIndex = SkinGachaRoller::PickSlot(strip, rarity, rng);
  }
  spin.IsFirst = first.has_value();
  // Read before UpdatePity, so the spins left still count this one.
  if (auto pity = SkinGachaRoller::TryGetPity(strip, spinsSince, rules))
    spin.PityRarity = pity->rarity, spin.PitySpinsLeft = pity->spinsLeft;
  for (int r = 0; r < kItemSkinRarities; ++r)
    spin.Chances[size_t(r)] = SkinGachaRoller::DisplayChance(strip, ItemSkinRarity(r), rules);
  for (const SkinGachaCandidate& cell : strip)
    spin.Strip.push_back({config.pool[size_t(cell.Item)].item, &config.patterns[size_t(cell.Pattern)]});

  // Skin, coin and counters all change before the single Flush, so one save holds the whole trade.
  // AddOwnedWithoutSave leaves the writing to it, and NotifySkinAdded waits until it is done.
  const ItemSkin won = spin.Result();
  _skins.AddOwnedWithoutSave(won.Item, won.Pattern);
  ItemSkinsStorage& data = _storage.GetData();
  --data.coins, ++data.spins;
  // Set by whichever spin comes first, even if no fixed skin was found for it.
  data.firstSpinDone = true;
  SkinGachaRoller::UpdatePity(spinsSince, rarity);
  _storage.Flush();
  _skins.NotifySkinAdded(won.Item, won.Pattern);
  OnCoinsChangedEvent(Coins());
  OnSpunEvent(spin);
  return spin;
}

SkinGachaProvider::Candidates SkinGachaProvider::CollectCandidates(const state::ItemObject* inHand) const {
  Candidates candidates;
  const ItemSkinsConfig& config = _skins.Config();
  // Candidates keep the index into the pool, so entries without an item are skipped but still
  // counted.
  for (size_t i = 0; i < config.pool.size(); ++i) {
    state::ItemObject* item = config.pool[i].item;
    if (!item) continue;
    // The hand goes first: an item that is held lands there even if it is owned too.
    const SkinGachaBasket basket = item == inHand   ? SkinGachaBasket::Hand
                                   : _isOwned(item) ? SkinGachaBasket::Owned
                                                    : SkinGachaBasket::Other;
    for (size_t p = 0; p < config.patterns.size(); ++p) {
      if (!_skins.IsOwned(item, &config.patterns[p]))
        candidates.push_back({int(i), int(p), config.patterns[p].rarity, basket});
    }
  }
  return candidates;
}

std::optional<SkinGachaCandidate> SkinGachaProvider::FindFirstSpinCandidate(
    const Candidates& candidates) const {
  const ItemSkinsConfig& config = _skins.Config();
  Candidates fitting;
  for (const SkinGachaCandidate& candidate : candidates) {
    if (config.pool[size_t(candidate.Item)].item == config.firstSpinItem &&
        candidate.Rarity == config.firstSpinRarity)
      fitting.push_back(candidate);
  }
  if (fitting.empty()) return {};
  // Several patterns of the wanted rarity may fit the item; each has the same chance.
  return fitting[size_t(engine::TheRandom().Range(0, int(fitting.size())))];
}

// Puts one of these rarities onto the strip when it has none. False when there is none left.
bool SkinGachaProvider::EnsureRarityOnStrip(Candidates& strip, const Candidates& candidates,
                                            ItemSkinRarity lowest, ItemSkinRarity highest) const {
  auto fits = [&](const SkinGachaCandidate& candidate) {
    return candidate.Rarity >= lowest && candidate.Rarity <= highest;
  };
  if (std::ranges::any_of(strip, fits)) return true;
  auto found = std::ranges::find_if(candidates, fits);
  if (found == candidates.end() || strip.empty()) return false;
  // Overwrites a random cell, so the strip keeps its length but loses what stood there.
  strip[size_t(engine::TheRandom().Range(0, int(strip.size())))] = *found;
  return true;
}

// A promise that is due needs such a skin on the strip: else the player would wait longer than he was told.
void SkinGachaProvider::KeepPromise(Candidates& strip, const Candidates& candidates) const {
  const auto& thresholds = _skins.Config().rules.pityThresholds;
  // From the rarest down, and one success is enough: a Legendary put here also meets a due Epic or
  // Rare. If none that rare is left, the next lower promise gets its turn.
  for (int r = kItemSkinRarities - 1; r > 0; --r) {
    if (thresholds[size_t(r)] <= 0 || _storage.GetData().spinsSince[size_t(r)] + 1 < thresholds[size_t(r)])
      continue;
    if (EnsureRarityOnStrip(strip, candidates, ItemSkinRarity(r), ItemSkinRarity::Legendary)) return;
  }
}

// The roller indexes the counters by rarity without a size check, so they need their full length
// before a spin. A list that is too short starts again from zeros.
void SkinGachaProvider::EnsurePityArray() {
  std::vector<int>& spinsSince = _storage.GetData().spinsSince;
  if (spinsSince.size() < kItemSkinRarities) spinsSince.assign(kItemSkinRarities, 0);
}

void SkinGachaProvider::DebugSetCoins(int coins) {
  _storage.GetData().coins = std::max(0, coins);
  _storage.Flush();
  OnCoinsChangedEvent(Coins());
}
void SkinGachaProvider::DebugResetFirstSpin() {
  _storage.GetData().firstSpinDone = false;
  _storage.GetData().spinsSince.assign(kItemSkinRarities, 0);
  _storage.Flush();
}

}  // namespace skins
