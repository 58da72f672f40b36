#pragma once
// How an island's adventure stands in the city. Its points are the city's places whose names begin with its id:
// "frost_guide" is the point "guide", and "frost_band", with a count of 5, are "band_1" to "band_5" on a circle. The arena,
// with gate, machine and mushrooms, goes by "frost_arena"; its yaw looks out of the gate.

#include <string>
#include <vector>

#include "engine/content/asset.h"
#include "engine/math/vec.h"
#include "game/core/base/forward.h"

namespace adventures {

class BiomeSettings;

class BiomeLayout : public engine::Asset {
 public:
  BiomeSettings* settings = nullptr;
  int look = 0;                      // variant of the island's things
  std::vector<engine::Vec2> border;  // x and z of its corners; what lies between them belongs to it
  core::TemplateReference environment;
  void Fields(engine::Archive& a) override;
  void Check(const std::function<void(std::string)>& report) const override;
};

}  // namespace adventures
