#pragma once
// What the story's enemies say while they fight, in a bubble over their heads. The Drabs apologise.

#include <vector>

#include "engine/content/asset.h"
#include "game/core/base/forward.h"

namespace npc {
class NpcBrain;
}

namespace story {

class RemarksData : public engine::Asset {
 public:
  std::vector<core::UnitSettings*> speakers;
  std::vector<core::WordIDs> words;
  float duration = 2.2f;             // seconds that a bubble stands
  float minPause = 3, maxPause = 7;  // seconds between two of one speaker
  float height = 0.42f;              // metres above his head
  void Fields(engine::Archive& a) override;
  void Check(const std::function<void(std::string)>& report) const override;
};

// Nothing happens for a unit that has no remarks, or that has got them in an earlier life.
void GiveRemarks(npc::NpcBrain& brain, const core::UnitSettings* unit);

}  // namespace story
