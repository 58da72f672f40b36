#include "game/skins/items/item_skins_config.h"

#include "engine/data/archive.h"

ENGINE_ASSET(skins::ItemSkinsConfig);

namespace skins {

void ItemSkinsConfig::Fields(engine::Archive&) {}

}  // namespace skins
