#pragma once
// The arithmetic of the skin machine: what stands on its strip, and at which rarity it stops.

#include <optional>
#include <vector>

#include "engine/base/rng.h"
#include "game/skins/items/gacha/skin_gacha_rules.h"
#include "game/skins/items/item_skin.h"

namespace skins {

// Where the item stands for the player.
enum class SkinGachaBasket { Hand, Owned, Other };

struct SkinGachaCandidate {
  int Item = 0, Pattern = 0;  // their places in ItemSkinsConfig's pool and patterns
  ItemSkinRarity Rarity = ItemSkinRarity::Common;
  SkinGachaBasket Basket = SkinGachaBasket::Other;
  bool operator==(const SkinGachaCandidate& other) const {
    return Item == other.Item && Pattern == other.Pattern;
  }
};

// `spinsSince` goes by rarity: spins since the last skin that was as rare or rarer.
class SkinGachaRoller {
 public:
  using Strip = std::vector<SkinGachaCandidate>;
  struct Pity {
    ItemSkinRarity rarity = ItemSkinRarity::Common;
    int spinsLeft = 0;  // with this one
  };

  // The forced one is on it for certain.
  static Strip BuildStrip(const Strip& candidates, const SkinGachaRules& rules, engine::Rng& rng,
                          const SkinGachaCandidate* forced = nullptr);
  // Rare skins come for certain after enough spins without one.
  static ItemSkinRarity RollRarity(const Strip& strip, const std::vector<int>& spinsSince,
                                   const SkinGachaRules& rules, engine::Rng& rng);
  static int PickSlot(const Strip& strip, ItemSkinRarity rarity, engine::Rng& rng);  // -1: there is none
  // What is promised next; nothing when the strip has nothing of the kind.
  static std::optional<Pity> TryGetPity(const Strip& strip, const std::vector<int>& spinsSince,
                                        const SkinGachaRules& rules);
  static void UpdatePity(std::vector<int>& spinsSince, ItemSkinRarity result);
  static float DisplayChance(const Strip& strip, ItemSkinRarity rarity,
                             const SkinGachaRules& rules);  // percent

  template <class T>
  static void Shuffle(std::vector<T>& list, engine::Rng& rng) {
    for (int i = int(list.size()) - 1; i > 0; --i)
      std::swap(list[size_t(i)], list[size_t(rng.Range(0, i + 1))]);
  }
};

}  // namespace skins
