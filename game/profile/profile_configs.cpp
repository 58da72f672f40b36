/*
 * Lists the fields of the meme asset for the archive, has none to list for the leveling asset, and
 * tells which cards are kept out of hinting.
 */
#include "game/profile/profile_configs.h"

#include <algorithm>

#include "engine/data/archive.h"
#include "game/core/catalogues/catalogues.h"
#include "game/state/inventory/items.h"

ENGINE_ASSET(profile::MemesData);
ENGINE_ASSET(profile::LevelingData);

namespace profile {

void MemesData::Fields(engine::Archive& a) {
  a("cards", cards)("cardsExcludedFromHinting", cardsExcludedFromHinting)("earnPerMeme", earnPerMeme);
  a("hintWorker", hintWorker)("hintRadius", hintRadius)("hintDuration", hintDuration);
  a("hintMaxOffset", hintMaxOffset);
}
bool MemesData::IsExcludedFromHinting(const state::ItemObject* card) const {
  // Compares addresses: the card must be the very object in the list, not one equal to it.
  return std::ranges::count(cardsExcludedFromHinting, card) > 0;
}
void LevelingData::Fields(engine::Archive&) {}

}  // namespace profile
