#include "game/shop/rent/rent_inventory_config.h"

#include "engine/data/archive.h"

ENGINE_ASSET(shop::RentInventoryConfig);

namespace shop {

void RentInventoryConfig::Fields(engine::Archive&) {}

}  // namespace shop
