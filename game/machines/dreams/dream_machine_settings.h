#pragma once
// The vehicles that can be dreams, and what old ones are worth towards them (content/machines/machines.json).

#include <set>
#include <string>
#include <vector>

#include "engine/content/asset.h"
#include "game/core/base/forward.h"

namespace shop {
class UniteShopCategoryData;
}

namespace machines {

// Never take one out: saves hold the dream's item.
struct DreamMachineVehicleEntry {
  state::ItemObject* vehicle = nullptr;
  int softPrice = 0;  // money
  void Fields(engine::Archive& a);
};

struct DreamMachineTradeInSettings {
  shop::UniteShopCategoryData* vehicles = nullptr;  // whose own products can be traded in
  int softPerToken = 15;                            // money that a token counts
  int pricePercent = 70;                            // of the shop's price
  void Fields(engine::Archive& a);
};

class DreamMachineSettings : public engine::Asset {
 public:
  std::vector<DreamMachineVehicleEntry> vehicles;  // as they are shown
  DreamMachineTradeInSettings tradeIn;
  core::TemplateReference podiumTemplate, catalogTemplate, tradeInTemplate, resultTemplate;
  float modelDisplayDistance = 60;  // metres from the player to a podium that shows its vehicle

  void Fields(engine::Archive& a) override;
  // What is wrong with trading in, and the items that can be no dream.
  void Validate(const state::InventoryMapperProvider& mapper, std::vector<std::string>& errors,
                std::set<int>& invalidIds) const;
};

}  // namespace machines
