#pragma once

#include <string>

#include "engine/content/asset.h"
#include "game/core/base/forward.h"

namespace npc {

// Names the parts of the road and pavement graph.
class PathSettings : public engine::Asset {
 public:
  static constexpr int DefaultPenalty = 300;  // what a road costs a pedestrian
  std::string roadTagName = "NodeRoad";
  std::string pavementTagName = "NodePavement";
  int roadTagIndex = 1;
  int pavementTagIndex = 2;
  float pavementOffset = 10;  // metres from the centre line
  void Fields(engine::Archive& a) override;
};

}  // namespace npc
