#include "game/adventures/adventures_config.h"

#include <algorithm>

#include "engine/data/archive.h"
#include "game/core/text/word_ids.h"

ENGINE_ASSET(adventures::AdventuresConfig);

namespace adventures {

void AdventureArrowSettings::Fields(engine::Archive& a) { a("prefab", prefab)("margin", margin); }

BiomeSettings* AdventuresConfig::GetBiome(const std::string& id) const {
  auto found = std::ranges::find(Biomes, id, &BiomeSettings::Id);
  return found == Biomes.end() ? nullptr : *found;
}

void AdventuresConfig::Fields(engine::Archive& a) {
  a("Biomes", Biomes)("RespawnProtectionSeconds", RespawnProtectionSeconds)(
      "EnemyHealthMultiplier", EnemyHealthMultiplier)("HiddenSpawnRadius", HiddenSpawnRadius);
  a("NpcMarker", NpcMarker, engine::MayBeMissing)("EnemyArrow", EnemyArrow)("GuidePopup", GuidePopup,
                                                                            engine::MayBeMissing);
  a("TalkButton", TalkButton)("StartButton", StartButton)("ContinueButton", ContinueButton)(
      "CloseButton", CloseButton)("ExitBiomeButton", ExitBiomeButton)("DefeatTitle", DefeatTitle)(
      "RetryBossButton", RetryBossButton);
}

}  // namespace adventures
