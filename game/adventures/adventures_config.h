#pragma once
// What all islands share.

#include "game/adventures/biome_settings.h"

namespace adventures {

struct AdventureArrowSettings {
  core::TemplateReference prefab;
  float margin = 0.5f;  // metres above the target's top
  void Fields(engine::Archive& a);
};

class AdventuresConfig : public engine::Asset {
 public:
  std::vector<BiomeSettings*> Biomes;  // the egg of one that is missing here stays locked
  float RespawnProtectionSeconds = 3;
  float EnemyHealthMultiplier = 3;
  float HiddenSpawnRadius = 12;       // metres in which enemies look for a place out of sight; 0: they don't
  core::TemplateReference NpcMarker;  // with an AdventureNpcMarker, over each guide
  AdventureArrowSettings EnemyArrow;
  core::TemplateReference GuidePopup;  // with an AdventureGuidePopup
  core::WordIDs TalkButton = core::kEmptyWord, StartButton = core::kEmptyWord;
  core::WordIDs ContinueButton = core::kEmptyWord, CloseButton = core::kEmptyWord;
  core::WordIDs ExitBiomeButton = core::kEmptyWord;
  core::WordIDs DefeatTitle = core::kEmptyWord, RetryBossButton = core::kEmptyWord;

  BiomeSettings* GetBiome(const std::string& id) const;  // null when there is none
  void Fields(engine::Archive& a) override;
};

}  // namespace adventures
