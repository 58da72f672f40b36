#pragma once
// The skin machine: a skin coin buys a spin, and each spin gives a skin that the player did not have yet.

#include <array>
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/event.h"
#include "game/core/base/forward.h"
#include "game/skins/items/gacha/skin_gacha_roller.h"
#include "game/skins/items/item_skin.h"
#include "game/state/storage/storage.h"

namespace skins {

struct ItemSkinsStorage;

struct SkinGachaSpin {
  std::vector<ItemSkin> Strip;  // what runs past
  int ResultIndex = 0;
  bool IsFirst = false;   // the very first one of a player, which is fixed
  int PitySpinsLeft = 0;  // until one as rare as PityRarity comes for certain, with this one; 0: no promise
  ItemSkinRarity PityRarity = ItemSkinRarity::Common;
  std::array<float, kItemSkinRarities> Chances{};  // percent, by rarity

  const ItemSkin& Result() const { return Strip[size_t(ResultIndex)]; }
};

class SkinGachaProvider {
 public:
  static constexpr const char* DebugSource = "debug";

  SkinGachaProvider(state::Storage<ItemSkinsStorage>& storage, ItemSkinsProvider& skins,
                    std::function<bool(state::ItemObject*)> isOwned);

  engine::Event<int, const std::string&> OnCoinsAddedEvent;  // how many, and where from
  engine::Event<int> OnCoinsChangedEvent;                    // how many he has
  engine::Event<const SkinGachaSpin&> OnSpunEvent;

  bool Enabled() const;
  bool IsActive() const;  // and there is a skin that he has not
  int Coins() const;
  int CoinsWanted() const;  // that he could still spend
  bool WantsCoins() const { return CoinsWanted() > 0; }
  // At most as many as are wanted. Written at once.
  void AddCoins(int amount, const std::string& source);
  // With what he holds or drives in mind. Nothing when there is no coin or no skin left. Written at once.
  std::optional<SkinGachaSpin> Spin(const state::ItemObject* inHand);

  void DebugSetCoins(int coins);
  void DebugResetFirstSpin();
  std::optional<ItemSkinRarity> DebugForcedRarity;

 private:
  using Candidates = SkinGachaRoller::Strip;

  Candidates CollectCandidates(const state::ItemObject* inHand) const;
  std::optional<SkinGachaCandidate> FindFirstSpinCandidate(const Candidates& candidates) const;
  bool EnsureRarityOnStrip(Candidates& strip, const Candidates& candidates, ItemSkinRarity lowest,
                           ItemSkinRarity highest) const;
  void KeepPromise(Candidates& strip, const Candidates& candidates) const;
  void EnsurePityArray();

  state::Storage<ItemSkinsStorage>& _storage;
  ItemSkinsProvider& _skins;
  std::function<bool(state::ItemObject*)> _isOwned;
};

}  // namespace skins
