#include "game/passes/pass_service_data.h"

#include "engine/data/archive.h"

ENGINE_ASSET(passes::SbpServiceData);
ENGINE_ASSET(passes::SbpDqServiceData);
ENGINE_ASSET(passes::EventActionServiceData);
ENGINE_ASSET(passes::BpServiceData);
ENGINE_ASSET(passes::DailyQuestsServiceData);

namespace passes {

void SbpServiceData::Fields(engine::Archive& a) { a("unlocksAtProfileLevel", unlocksAtProfileLevel); }
void SbpDqServiceData::Fields(engine::Archive& a) {
  a("maxMissionsCount", maxMissionsCount)("maxLootBoxesCount", maxLootBoxesCount)(
      "maxMemesCount", maxMemesCount)("variationsCash", variationsCash)(
      "variationsSpendCash", variationsSpendCash)("variationsKillsCount", variationsKillsCount)(
      "variationsDestroyCount", variationsDestroyCount)("variationsWantedCount", variationsWantedCount)(
      "variationsStunt", variationsStunt)("variationsPlayTime", variationsPlayTime)(
      "variationsDistance", variationsDistance)("variationsOrders", variationsOrders)(
      "variationsGetState", variationsGetState)("variationsStuntCount", variationsStuntCount)(
      "variationsPumpkinCount", variationsPumpkinCount)("readyDelay", readyDelay);
}
void EventActionServiceData::Fields(engine::Archive& a) { a("attractorPrefabRef", attractorPrefabRef); }
void BpServiceData::Fields(engine::Archive&) {}
void DailyQuestsServiceData::Fields(engine::Archive&) {}

}  // namespace passes
