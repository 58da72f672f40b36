#include "game/profile/profile_configs.h"

#include "engine/data/archive.h"
#include "game/core/catalogues/catalogues.h"
#include "game/state/inventory/items.h"

ENGINE_ASSET(profile::CollectionsSettings);
ENGINE_ASSET(profile::MemesData);
ENGINE_ASSET(profile::LevelingData);

namespace profile {

void CollectionsSettings::Fields(engine::Archive& a) { a("CharactersCatalogs", CharactersCatalogs); }
void MemesData::Fields(engine::Archive& a) { a("cards", cards)("reward", reward); }
void LevelingData::Fields(engine::Archive&) {}

}  // namespace profile
