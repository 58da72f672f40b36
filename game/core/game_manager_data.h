/*
 * Gathers in one asset the pointers to the settings of the gameplay scene. They start as null,
 * Fields ties them to their keys in the data, and Check reports those that are still empty. Most
 * of the types are only declared, so whoever includes this header does not pull in the headers of
 * all the parts; code that looks inside one of them has to include its header as well.
 */
#pragma once
// The settings of the gameplay scene: one asset for each part that the scene builds.

#include "engine/content/asset.h"
#include "game/core/forward.h"

namespace adventures {
// A declaration is enough for a pointer member. It has to stand in the namespace of the real
// class, since in another one it would declare a second, unrelated type.
class VerityFeatureSettings;
}  // namespace adventures
namespace minigames {
class AmbulancePatientsManagerData;
class KitchenManagerData;
class PrisonersManagerData;
class TaxiPassengersManagerData;
}  // namespace minigames
namespace npc {
class NpcAiPoolManagerData;
}  // namespace npc
namespace player {
class PlayerDetectorManagerData;
}  // namespace player
namespace profile {
class AchievementsManagerData;
}  // namespace profile
namespace scene {
class FloatingBodiesConfig;
class WaterEffectsConfig;
class ZombieHandlerData;
}  // namespace scene
namespace story {
class IntroStoryScenarioData;
class OutroStoryScenarioData;
class SleepSettings;
}  // namespace story
namespace ui {
class AppsSettings;
}  // namespace ui
namespace vehicles {
class ManualSpawnerManagerData;
class VehicleMusicPlayerData;
}  // namespace vehicles
namespace wanted {
class PumpkinHandlerData;
}  // namespace wanted
namespace world {
class WorldSettings;
}  // namespace world

namespace core {

// The types are written from the global namespace on because some members, such as
// FunGunsManagerData and WaterEffectsConfig, bear the name of their own type. Inside the class the
// plain name would then mean the member. The five spawner settings share one type, so the compiler
// does not notice if two of them are swapped; only their keys keep them apart.
class GameManagerData : public engine::Asset {
 public:
  ::core::AutoCullingManagerData* autoCullingData = nullptr;
  ::core::NpcOptimizationManagerData* npcOptimizationManagerData = nullptr;
  ::core::EffectsManagerData* effectsManagerData = nullptr;
  ::core::DamageManagerData* damageManagerData = nullptr;
  ::state::InventorySettings* inventorySettings = nullptr;
  ::core::FpsSfxManagerData* fpsSfxManagerData = nullptr;
  ::core::PlayerManagerData* playerManagerData = nullptr;
  ::core::MiniMapManagerData* miniMapManagerData = nullptr;
  ::core::PaycheckManagerData* paycheckManagerData = nullptr;
  ::core::VictimBonusManagerData* victimBonusManagerData = nullptr;
  ::core::DayNightCycleManagerData* dayNightCycleManagerData = nullptr;
  ::story::SleepSettings* sleepSettings = nullptr;
  ::core::AmbienceManagerData* ambienceManagerData = nullptr;
  ::minigames::TaxiPassengersManagerData* taxiPassengersManagerData = nullptr;
  ::minigames::AmbulancePatientsManagerData* ambulancePatientsManagerData = nullptr;
  ::core::StaticSpawnerSettings* vehicleStaticSpawnerSettings = nullptr;
  ::core::StaticSpawnerSettings* garageVehicleStaticSpawnerSettings = nullptr;
  ::core::StaticSpawnerSettings* sellersStaticSpawnerSettings = nullptr;
  ::core::StaticSpawnerSettings* pedestriansStaticSpawnerSettings = nullptr;
  ::core::StaticSpawnerSettings* gangstersStaticSpawnerSettings = nullptr;
  ::state::SaveSettings* saveSettings = nullptr;
  ::core::GarageManagerData* garageManagerData = nullptr;
  ::minigames::PrisonersManagerData* prisonersManagerData = nullptr;
  ::minigames::KitchenManagerData* kitchenManagerData = nullptr;
  ::player::PlayerDetectorManagerData* playerDetectorManagerData = nullptr;
  ::npc::NpcAiPoolManagerData* npcAiPoolManagerData = nullptr;
  ::profile::AchievementsManagerData* achievementsManagerData = nullptr;
  ::vehicles::VehicleMusicPlayerData* vehicleMusicPlayerData = nullptr;
  ::core::RigAnimatorSettings* rigAnimatorSettings = nullptr;
  ::story::IntroStoryScenarioData* introStoryData = nullptr;
  ::story::OutroStoryScenarioData* outroStoryData = nullptr;
  ::core::SkinCustomizationManagerData* skinCustomizationManagerData = nullptr;
  ::vehicles::ManualSpawnerManagerData* manualSpawnerManagerData = nullptr;
  ::ui::AppsSettings* appsSettings = nullptr;
  ::world::WorldSettings* worldSettings = nullptr;
  ::scene::ZombieHandlerData* zombieHandlerData = nullptr;
  ::core::VehiclesCatalog* vehiclesCatalog = nullptr;
  ::core::CharactersCatalog* pedestriansCatalog = nullptr;
  ::core::CoinsManagerData* coinsManagerData = nullptr;
  ::wanted::PumpkinHandlerData* pumpkinHandlerData = nullptr;
  ::adventures::VerityFeatureSettings* verityFeatureSettings = nullptr;
  ::core::FunGunsManagerData* FunGunsManagerData = nullptr;
  ::scene::WaterEffectsConfig* WaterEffectsConfig = nullptr;
  ::scene::FloatingBodiesConfig* FloatingBodiesConfig = nullptr;

  // A constant of the code: it has no key in Fields, so the data cannot change it.
  bool IsMobile() const { return true; }
  // A new pointer member needs its pair in here as well, or it stays null after loading.
  void Fields(engine::Archive& a) override;
  // Calls report once for each gap and with no gap not at all. The function passed in must not be
  // empty, as calling an empty std::function throws.
  void Check(const std::function<void(std::string)>& report) const override;
};

}  // namespace core
