#include "game/core/service_container_data.h"

#include <set>

#include "engine/base/errors.h"
#include "engine/data/archive.h"
#include "game/adventures/adventures_config.h"
#include "game/adventures/pet_eggs_config.h"
#include "game/core/atlas_service_data.h"
#include "game/core/boats_manager_data.h"
#include "game/core/crash_logger.h"
#include "game/core/events_settings.h"
#include "game/core/pedestrians_manager_data.h"
#include "game/core/riders_manager_data.h"
#include "game/core/scene_data.h"
#include "game/core/service_data.h"
#include "game/core/settings_data.h"
#include "game/machines/machine_configs.h"
#include "game/minigames/collector_manager_data.h"
#include "game/minigames/dumpsters_settings.h"
#include "game/minigames/invasions_settings.h"
#include "game/minigames/mini_game_service_data.h"
#include "game/minigames/races_settings.h"
#include "game/minigames/rampage_settings.h"
#include "game/npc/npc_service_data.h"
#include "game/passes/pass_service_data.h"
#include "game/pets/pets_settings.h"
#include "game/pets/progression_service_data.h"
#include "game/profile/hamster_service_data.h"
#include "game/profile/profile_configs.h"
#include "game/services/service_configs.h"
#include "game/shop/discount_offer_service_data.h"
#include "game/shop/gifts_service_data.h"
#include "game/shop/new_monetization_data.h"
#include "game/shop/rent_service_data.h"
#include "game/shop/segmentation_settings_data.h"
#include "game/shop/shop_data.h"
#include "game/shop/timer_service_data.h"
#include "game/skins/item_skins_config.h"
#include "game/skins/skin_service_data.h"
#include "game/state/inventory_mapper_data.h"
#include "game/state/items.h"
#include "game/state/player_service_data.h"
#include "game/story/missions_service_data.h"
#include "game/story/tutorials_data.h"
#include "game/ui/preview_service_data.h"
#include "game/vehicles/nitro_service_data.h"
#include "game/vehicles/repair_service_data.h"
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
      "battlePassServiceDataRef", battlePassServiceDataRef)("sbpServiceData", sbpServiceData)(
      "giftsServiceData", giftsServiceData)("missionsServiceData", missionsServiceData)(
      "dailyQuestsServiceDataRef", dailyQuestsServiceDataRef)("sbpDqServiceData", sbpDqServiceData)(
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
    if (name == "battlePassServiceDataRef" || name == "dailyQuestsServiceDataRef") continue;  // nobody reads them
    if (value.AsText().empty()) report(name + " is missing");
  }
}

}  // namespace core
