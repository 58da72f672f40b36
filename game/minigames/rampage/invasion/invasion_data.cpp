#include "game/minigames/rampage/invasion/invasion_data.h"

#include "engine/data/archive.h"
#include "game/core/catalogues/unit_settings.h"
#include "game/core/text/word_ids.h"
#include "game/shop/gifts/gift_day_item.h"

ENGINE_ASSET(minigames::InvasionData);

namespace minigames {

void InvasionRules::Fields(engine::Archive& a) {
  a("KaijuType", KaijuType)("Place", Place)("Icon", Icon, engine::MayBeMissing)("Name", Name)("HazardLevel",
                                                                                              HazardLevel);
  a("Location", Location)("Health", Health, engine::AtLeast(1))(
      "HealthChunk", HealthChunk, engine::AtLeast(1))("SoftReward", SoftReward, engine::AtLeast(0));
  a("TokenReward", TokenReward, engine::AtLeast(0))("PatrolDistanceFromSpawn", PatrolDistanceFromSpawn);
  a("CloseAttackRange", CloseAttackRange)("SpecialAttackRange", SpecialAttackRange);
  a("SpecialAttackCooldown", SpecialAttackCooldown)("SpecialAttackCastTime", SpecialAttackCastTime);
  a("KaijuSettings", KaijuSettings, engine::MayBeMissing)("PickUpItem", PickUpItem);
}

void InvasionData::Fields(engine::Archive& a) {
  const InvasionData* like = nullptr;
  if (a.IsReading()) a("like", like, engine::MayBeMissing);
  if (like) static_cast<InvasionRules&>(*this) = *like;
  InvasionRules::Fields(a);
}

void InvasionData::Check(const std::function<void(std::string)>& report) const {
  if (!KaijuSettings) report("KaijuSettings: it has no unit");
  if (!PickUpItem) report("PickUpItem: its box would be empty");
  if (HealthChunk <= 0 || Health % std::max(1, HealthChunk))
    report("Health must be a multiple of HealthChunk");
  if (KaijuType == KaijuTypes::Deer && SpecialAttackCastTime < 2)
    report("SpecialAttackCastTime: the tongue needs 2 s to reach anybody");
}

}  // namespace minigames
