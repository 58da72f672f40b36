#include "game/passes/seasons/pass_season.h"

#include <fmt/format.h>

#include "engine/data/archive.h"
#include "game/shop/gifts/gift_day_item.h"
#include "game/state/inventory/items.h"

ENGINE_ASSET(passes::SbpSeasonData);

namespace passes {

void SbpLevelData::Fields(engine::Archive& a) {
  a("requiredXp", requiredXp)("regularReward", regularReward)("premiumReward", premiumReward)(
      "regularRewardAlt", regularRewardAlt, engine::MayBeMissing)("premiumRewardAlt", premiumRewardAlt,
                                                                  engine::MayBeMissing);
}

void SbpSeasonData::Fields(engine::Archive& a) {
  a("id", id)("title", title)("creative", creative)("levels", levels);
}

void SbpSeasonData::Check(const std::function<void(std::string)>& report) const {
  if (levels.empty()) report("levels: it needs at least one");
  for (size_t i = 0; i < levels.size(); ++i) {
    const SbpLevelData& level = levels[i];
    if (i > 0 && level.requiredXp <= 0) report(fmt::format("Level {} asks for no points.", i));
    if (!level.premiumReward) report(fmt::format("Level {} has no premium reward.", i));
    for (const shop::GiftPickupItem* reward :
         {level.regularReward, level.premiumReward, level.regularRewardAlt, level.premiumRewardAlt}) {
      if (reward && (!reward->item || !reward->gift || reward->gift->items.size() < 2 ||
                     reward->gift->items[0].item != reward->item))
        report(reward->Key() + " must hold its marker first and then the thing.");
    }
    // It could be had again as soon as it is his.
    const shop::GiftPickupItem* regular = level.regularReward;
    if (regular && regular->gift && regular->gift->items.size() > 1) {
      const state::ItemObject* thing = regular->gift->items[1].AsItem();
      if (!thing || !thing->IsConsumable())
        report(regular->Key() + " is a regular reward, and those can only be things that are used up.");
    }
  }
}

}  // namespace passes
