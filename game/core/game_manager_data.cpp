/*
 * Ties the settings of the gameplay scene to archive keys and checks that they are filled in.
 * Fields is the one list of these keys, and Check walks over the written form of the same list. A
 * part added to Fields is therefore checked with no further code, while a member left out of
 * Fields is neither stored nor reported. The long list of includes brings in the types that the
 * header only declares.
 */
#include "game/core/game_manager_data.h"

#include "engine/data/archive.h"
#include "game/adventures/verity_feature_settings.h"
#include "game/core/ambience_manager_data.h"
#include "game/core/auto_culling_manager_data.h"
#include "game/core/catalogues.h"
#include "game/core/coins_manager_data.h"
#include "game/core/damage_manager_data.h"
#include "game/core/day_night_cycle_manager_data.h"
#include "game/core/effects_manager_data.h"
#include "game/core/fps_sfx_manager_data.h"
#include "game/core/fun_guns_manager_data.h"
#include "game/core/garage_manager_data.h"
#include "game/core/mini_map_manager_data.h"
#include "game/core/npc_optimization_manager_data.h"
#include "game/core/paycheck_manager_data.h"
#include "game/core/player_manager_data.h"
#include "game/core/player_settings.h"
#include "game/core/skin_customization_manager_data.h"
#include "game/core/spawn_settings.h"
#include "game/core/victim_bonus_manager_data.h"
#include "game/minigames/job_manager_data.h"
#include "game/npc/npc_ai_pool_manager_data.h"
#include "game/player/player_detector_manager_data.h"
#include "game/profile/profile_configs.h"
#include "game/scene/water_configs.h"
#include "game/scene/zombie_handler_data.h"
#include "game/state/items.h"
#include "game/state/save_settings.h"
#include "game/story/scenario_data.h"
#include "game/ui/apps_settings.h"
#include "game/vehicles/manual_spawner_manager_data.h"
#include "game/vehicles/vehicle_music_player_data.h"
#include "game/wanted/pumpkin_handler_data.h"
#include "game/world/world_settings.h"

ENGINE_ASSET(core::GameManagerData);

namespace core {

// Each pair gives the key in the stored data and the member behind it. The key is the contract
// with the data: a member can be renamed as long as its string stays. FunGunsManagerData,
// WaterEffectsConfig and FloatingBodiesConfig start with a capital, unlike the other keys, and
// have to be spelled so in the data too.
void GameManagerData::Fields(engine::Archive& a) {
  a("autoCullingData", autoCullingData)("npcOptimizationManagerData", npcOptimizationManagerData)(
      "effectsManagerData", effectsManagerData)("damageManagerData", damageManagerData)(
      "inventorySettings", inventorySettings)("fpsSfxManagerData", fpsSfxManagerData)(
      "playerManagerData", playerManagerData)("miniMapManagerData", miniMapManagerData)(
      "paycheckManagerData", paycheckManagerData)("victimBonusManagerData", victimBonusManagerData)(
      "dayNightCycleManagerData", dayNightCycleManagerData)("sleepSettings", sleepSettings)(
      "ambienceManagerData", ambienceManagerData)("taxiPassengersManagerData", taxiPassengersManagerData)(
      "ambulancePatientsManagerData", ambulancePatientsManagerData)(
      "vehicleStaticSpawnerSettings", vehicleStaticSpawnerSettings)("garageVehicleStaticSpawnerSettings",
                                                                    garageVehicleStaticSpawnerSettings)(
      "sellersStaticSpawnerSettings", sellersStaticSpawnerSettings)("pedestriansStaticSpawnerSettings",
                                                                    pedestriansStaticSpawnerSettings)(
      "gangstersStaticSpawnerSettings", gangstersStaticSpawnerSettings)("saveSettings", saveSettings)(
      "garageManagerData", garageManagerData)("prisonersManagerData", prisonersManagerData)(
      "kitchenManagerData", kitchenManagerData)("playerDetectorManagerData", playerDetectorManagerData)(
      "npcAiPoolManagerData", npcAiPoolManagerData)("achievementsManagerData", achievementsManagerData)(
      "vehicleMusicPlayerData", vehicleMusicPlayerData)("rigAnimatorSettings", rigAnimatorSettings)(
      "introStoryData", introStoryData)("outroStoryData", outroStoryData)("skinCustomizationManagerData",
                                                                          skinCustomizationManagerData)(
      "manualSpawnerManagerData", manualSpawnerManagerData)("appsSettings", appsSettings)(
      "worldSettings", worldSettings)("zombieHandlerData", zombieHandlerData)(
      "vehiclesCatalog", vehiclesCatalog)("pedestriansCatalog", pedestriansCatalog)(
      "coinsManagerData", coinsManagerData)("pumpkinHandlerData", pumpkinHandlerData)(
      "verityFeatureSettings", verityFeatureSettings)("FunGunsManagerData", FunGunsManagerData)(
      "WaterEffectsConfig", WaterEffectsConfig)("FloatingBodiesConfig", FloatingBodiesConfig);
}

// The scene cannot be built without them.
void GameManagerData::Check(const std::function<void(std::string)>& report) const {
  // Writing the asset to Json turns the members into named values, so the loop needs no list of
  // its own. The asset itself is only read, which lets Check be const.
  engine::Json fields = engine::Archive::Write(*this);
  for (auto& [name, value] : fields.Members()) {
    // An entry whose written text is empty counts as missing and is reported by its key, for
    // instance "zombieHandlerData is missing". The loop goes on after a report, so one run names
    // all the gaps and not just the first.
    if (value.AsText().empty()) report(name + " is missing");
  }
}

}  // namespace core
