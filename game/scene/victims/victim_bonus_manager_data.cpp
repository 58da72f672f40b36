/*
 * Registers the victim bonus settings as a content asset and ties each field to the key under
 * which the archive holds it.
 */
#include "game/scene/victims/victim_bonus_manager_data.h"

#include "engine/data/archive.h"

ENGINE_ASSET(scene::VictimBonusManagerData);

namespace scene {

void Bonus::Fields(engine::Archive& a) { a("values", values); }
void VictimBonusManagerData::Fields(engine::Archive& a) {
  a("bonuses", bonuses)("bigBonuses", bigBonuses)("chance", chance)("bigBonusChance", bigBonusChance)(
      "spawnVerticalOffset", spawnVerticalOffset);
}

}  // namespace scene
