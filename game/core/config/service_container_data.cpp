#include "game/core/config/service_container_data.h"

#include <set>

#include "engine/base/errors.h"
#include "engine/data/archive.h"
#include "game/adventures/adventures_config.h"
#include "game/adventures/pet_eggs/pet_eggs_config.h"
#include "game/core/assets/atlas_service_data.h"
#include "game/core/device/service_data.h"
#include "game/core/diagnostics/crash_logger.h"
#include "game/core/loading/scene_data.h"
#include "game/core/settings/settings_data.h"
#include "game/machines/arcade/arcade_config.h"
#include "game/machines/dreams/dream_machine_settings.h"
#include "game/minigames/jobs/collector_manager_data.h"
#include "game/minigames/jobs/dumpsters/dumpsters_settings.h"
#include "game/minigames/mini_game_service_data.h"
#include "game/minigames/races/races_settings.h"
#include "game/minigames/rampage/invasions_settings.h"
#include "game/minigames/rampage/rampage_settings.h"
#include "game/npc/proactive/npc_service_data.h"
#include "game/npc/traffic/boats_manager_data.h"
#include "game/npc/traffic/pedestrians_manager_data.h"
#include "game/npc/traffic/riders_manager_data.h"
#include "game/passes/pass_service_data.h"
#include "game/pets/pets_settings.h"
#include "game/pets/upgrades/progression_service_data.h"
#include "game/profile/collections/collections_settings.h"
#include "game/profile/community/vote_service_data.h"
#include "game/profile/hamster_service_data.h"
#include "game/profile/leveling/profile_leveling_data.h"
#include "game/profile/profile_configs.h"
#include "game/services/service_configs.h"
#include "game/shop/catalogue/shop_data.h"
#include "game/shop/catalogue/timer_service_data.h"
#include "game/shop/gifts/gifts_service_data.h"
#include "game/shop/offers/discount_offer_service_data.h"
#include "game/shop/rent/rent_service_data.h"
#include "game/shop/segments/new_monetization_data.h"
#include "game/shop/segments/segmentation_settings_data.h"
#include "game/skins/characters/skin_service_data.h"
#include "game/skins/items/item_skins_config.h"
#include "game/state/events/events_settings.h"
#include "game/state/inventory/items.h"
#include "game/state/player_record/inventory_mapper_data.h"
#include "game/state/player_record/player_service_data.h"
#include "game/story/missions/missions_service_data.h"
#include "game/story/tutorial/tutorials_data.h"
#include "game/ui/preview/preview_service_data.h"
#include "game/vehicles/features/extras/nitro_service_data.h"
#include "game/vehicles/features/extras/repair_service_data.h"
#include "game/wanted/wanted_settings.h"

ENGINE_ASSET(core::ServiceContainerData);

namespace core {
namespace {

// Once for each asset and run of the process.
template <class T>
T* Deferred(T* value, const char* name) {
  static std::set<std::string> prematureReadsLogged;
  if (!value && prematureReadsLogged.insert(name).second) {
    CrashLogger::LogException(std::make_exception_ptr(engine::InvalidOperation(
        "[DeferredConfigs] " + std::string(name) + " accessed before deferred configs are ready")));
  }
  return value;
}

}  // namespace

shop::RentInventoryConfig* ServiceContainerData::RentInventoryConfig() const {
  return Deferred(_rentInventoryConfig, "RentInventoryConfig");
}
wanted::ZonesSettings* ServiceContainerData::ZonesSettings() const {
  return Deferred(_zonesSettings, "ZonesSettings");
}
world::HidingActivitiesConfig* ServiceContainerData::HidingActivitiesConfig() const {
  return Deferred(_hidingActivitiesConfig, "HidingActivitiesConfig");
}
void ServiceContainerData::SetDeferredConfigs(shop::RentInventoryConfig* rentInventoryConfig,
                                              wanted::ZonesSettings* zonesSettings,
                                              world::HidingActivitiesConfig* hidingActivitiesConfig) {
  _rentInventoryConfig = rentInventoryConfig;
  _zonesSettings = zonesSettings;
  _hidingActivitiesConfig = hidingActivitiesConfig;
}

void ServiceContainerData::Fields(engine::Archive& a) {
  a("consentData", consentData)("shopData", shopData)("memesData", memesData)(
      "inventorySettings", inventorySettings)("eventsSettings", eventsSettings)("sceneData", sceneData)(
      "settingsData", settingsData)("adaptiveDifficultyData", adaptiveDifficultyData)(
      "screenResolutionData", screenResolutionData)("mediaServiceData", mediaServiceData)(
      "skinServiceData", skinServiceData)("appsFlyerServiceData", appsFlyerServiceData)(
      "advertsServiceData", advertsServiceData)("inventoryMapperServiceData", inventoryMapperServiceData)(
      "previewServiceData", previewServiceData)("breakPauseServiceData", breakPauseServiceData)(
      "timerServiceData", timerServiceData)("voteServiceData", voteServiceData)(
      "hamsterServiceData", hamsterServiceData)("playerServiceData", playerServiceData)(
      "battlePassServiceDataRef", battlePassServiceDataRef, engine::MayBeMissing)(
      "sbpServiceData", sbpServiceData)("giftsServiceData", giftsServiceData)(
      "missionsServiceData", missionsServiceData)("dailyQuestsServiceDataRef", dailyQuestsServiceDataRef,
                                                  engine::MayBeMissing)("sbpDqServiceData", sbpDqServiceData)(
      "pedestriansManagerData", pedestriansManagerData)("ridersManagerData", ridersManagerData)(
      "boatsManagerData", boatsManagerData)("discountOfferServiceData", discountOfferServiceData)(
      "eventActionServiceData", eventActionServiceData)("collectorManagerData", collectorManagerData)(
      "miniGameServiceData", miniGameServiceData)("progressionServiceData", progressionServiceData)(
      "dreamMachineSettings", dreamMachineSettings)("levelingData", levelingData)(
      "segmentationSettingsData", segmentationSettingsData)("rentServiceData", rentServiceData)(
      "rentInventoryConfigRef", rentInventoryConfigRef)("zonesSettingsRef", zonesSettingsRef)(
      "hidingActivitiesConfigRef", hidingActivitiesConfigRef)("wantedManagerData", wantedManagerData)(
      "npcServiceData", npcServiceData)("atlasServiceData", atlasServiceData)(
      "arcadeMachineServiceData", arcadeMachineServiceData)("RepairServiceData", RepairServiceData)(
      "NitroServiceData", NitroServiceData)("RampageSettings", RampageSettings)(
      "DumpstersSettings", DumpstersSettings)("PetsSettings", PetsSettings)("PetEggsConfig", PetEggsConfig)(
      "AdventuresConfig", AdventuresConfig)("InvasionsSettings", InvasionsSettings)(
      "TutorialsData", TutorialsData)("NewMonetizationData", NewMonetizationData)(
      "ProfileLevelingData", ProfileLevelingData)("CollectionsSettings", CollectionsSettings)(
      "TikTokServiceData", TikTokServiceData)("RacesSettings", RacesSettings)("ItemSkinsConfig",
                                                                              ItemSkinsConfig);
}

// An empty slot would end the start, or fail at a service's first use.
void ServiceContainerData::Check(const std::function<void(std::string)>& report) const {
  engine::Json fields = engine::Archive::Write(*this);
  for (auto& [name, value] : fields.Members()) {
    if (name == "battlePassServiceDataRef" || name == "dailyQuestsServiceDataRef")
      continue;  // nobody reads them
    if (value.AsText().empty()) report(name + " is missing");
  }
}

}  // namespace core
