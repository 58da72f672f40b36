#include "game/world/city/city_data.h"

namespace world {

ENGINE_ASSET(world::CityPart);
ENGINE_ASSET(world::CityLand);

void CityLand::Check(const std::function<void(std::string)>& report) const {
  if (islands.empty()) report("islands: there is no land");
  for (size_t i = 0; i < islands.size(); ++i) {
    if (islands[i].coast.size() < 3)
      report("islands[" + std::to_string(i) + "].coast: a coast needs three corners");
  }
}

}  // namespace world
