/*
 * Gathers the settings of the gameplay features in one asset, so that the root of the scene
 * reaches them all through a single reference; the effects handler, for one, gets its data from
 * here. Fields names each reference for the archive, and Check writes the asset out through that
 * same list to find those that are not set. A reference therefore has to be entered in Fields to
 * take part in either, and there is no second list to keep in step.
 */
#include "game/scene/gameplay/game_manager_data.h"

#include "engine/data/archive.h"
#include "game/adventures/verity/verity_feature_settings.h"
#include "game/core/catalogues/catalogues.h"
#include "game/map/mini_map_manager_data.h"
#include "game/minigames/jobs/job_manager_data.h"
#include "game/minigames/jobs/kitchen/kitchen_settings.h"
#include "game/npc/ai/npc_ai_pool_manager_data.h"
#include "game/npc/spawning/spawn_settings.h"
#include "game/player/movement/player_settings.h"
#include "game/player/player_detector_manager_data.h"
#include "game/player/player_manager_data.h"
#include "game/player/sounds/fps_sfx_manager_data.h"
#include "game/profile/awards/achievement_rules.h"
#include "game/scene/ambience/ambience_manager_data.h"
#include "game/scene/damage/damage_manager_data.h"
#include "game/scene/day_night/day_night_cycle_manager_data.h"
#include "game/scene/effects/effects_manager_data.h"
#include "game/scene/payments/coins_manager_data.h"
#include "game/scene/payments/paycheck_manager_data.h"
#include "game/scene/victims/victim_bonus_manager_data.h"
#include "game/scene/victims/zombie_handler_data.h"
#include "game/scene/water/water_configs.h"
#include "game/skins/wardrobe/skin_customization_manager_data.h"
#include "game/state/inventory/items.h"
#include "game/state/saved_game/save_settings.h"
#include "game/story/scenarios/scenario_data.h"
#include "game/story/scenarios/sleep/sleep_settings.h"
#include "game/ui/phone/apps_settings.h"
#include "game/vehicles/features/extras/vehicle_music_player_data.h"
#include "game/vehicles/features/garage/garage_manager_data.h"
#include "game/vehicles/features/garage/manual_spawner_manager_data.h"
#include "game/wanted/pumpkin/pumpkin_handler_data.h"
#include "game/weapons/special/fun_guns_manager_data.h"
#include "game/world/culling/auto_culling_manager_data.h"
#include "game/world/culling/npc_optimization_manager_data.h"
#include "game/world/world_settings.h"

ENGINE_ASSET(scene::GameManagerData);

namespace scene {

// To add a feature's settings, declare the pointer in the class and enter it here. Left out here,
// it is neither filled from the stored data nor reported by Check, and the first to notice is the
// feature that uses it.
void GameManagerData::Fields(engine::Archive& a) {
  // The names are the keys of the stored data and match the members letter for letter, including
  // the last three, which begin with a capital. Changing a key means changing the data with it.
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
  // Written out, the asset becomes a list of names and values, which spares a test for each
  // pointer. This rests on a set reference being written as some text and an unset one as none.
  engine::Json fields = engine::Archive::Write(*this);
  // The loop doesn't stop at the first gap, so one run names all that is missing.
  for (auto& [name, value] : fields.Members()) {
    // The message carries the key from Fields: without the effects settings it reads
    // "effectsManagerData is missing". What follows from it is up to the caller, as nothing is
    // thrown here.
    if (value.AsText().empty()) report(name + " is missing");
  }
}

}  // namespace scene
