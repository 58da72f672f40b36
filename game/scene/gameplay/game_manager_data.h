#pragma once
// The settings of the gameplay scene: one asset for each part that the scene builds.

#include "engine/content/asset.h"
#include "game/core/base/forward.h"

namespace adventures {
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

namespace scene {

class GameManagerData : public engine::Asset {
 public:
  ::world::AutoCullingManagerData* autoCullingData = nullptr;
  ::world::NpcOptimizationManagerData* npcOptimizationManagerData = nullptr;
  ::scene::EffectsManagerData* effectsManagerData = nullptr;
  ::scene::DamageManagerData* damageManagerData = nullptr;
  ::state::InventorySettings* inventorySettings = nullptr;
  ::player::FpsSfxManagerData* fpsSfxManagerData = nullptr;
  ::player::PlayerManagerData* playerManagerData = nullptr;
  ::map::MiniMapManagerData* miniMapManagerData = nullptr;
  ::scene::PaycheckManagerData* paycheckManagerData = nullptr;
  ::scene::VictimBonusManagerData* victimBonusManagerData = nullptr;
  ::scene::DayNightCycleManagerData* dayNightCycleManagerData = nullptr;
  ::story::SleepSettings* sleepSettings = nullptr;
  ::scene::AmbienceManagerData* ambienceManagerData = nullptr;
  ::minigames::TaxiPassengersManagerData* taxiPassengersManagerData = nullptr;
  ::minigames::AmbulancePatientsManagerData* ambulancePatientsManagerData = nullptr;
  ::npc::StaticSpawnerSettings* vehicleStaticSpawnerSettings = nullptr;
  ::npc::StaticSpawnerSettings* garageVehicleStaticSpawnerSettings = nullptr;
  ::npc::StaticSpawnerSettings* sellersStaticSpawnerSettings = nullptr;
  ::npc::StaticSpawnerSettings* pedestriansStaticSpawnerSettings = nullptr;
  ::npc::StaticSpawnerSettings* gangstersStaticSpawnerSettings = nullptr;
  ::state::SaveSettings* saveSettings = nullptr;
  ::vehicles::GarageManagerData* garageManagerData = nullptr;
  ::minigames::PrisonersManagerData* prisonersManagerData = nullptr;
  ::minigames::KitchenManagerData* kitchenManagerData = nullptr;
  ::player::PlayerDetectorManagerData* playerDetectorManagerData = nullptr;
  ::npc::NpcAiPoolManagerData* npcAiPoolManagerData = nullptr;
  ::profile::AchievementsManagerData* achievementsManagerData = nullptr;
  ::vehicles::VehicleMusicPlayerData* vehicleMusicPlayerData = nullptr;
  ::player::RigAnimatorSettings* rigAnimatorSettings = nullptr;
  ::story::IntroStoryScenarioData* introStoryData = nullptr;
  ::story::OutroStoryScenarioData* outroStoryData = nullptr;
  ::skins::SkinCustomizationManagerData* skinCustomizationManagerData = nullptr;
  ::vehicles::ManualSpawnerManagerData* manualSpawnerManagerData = nullptr;
  ::ui::AppsSettings* appsSettings = nullptr;
  ::world::WorldSettings* worldSettings = nullptr;
  ::scene::ZombieHandlerData* zombieHandlerData = nullptr;
  ::core::VehiclesCatalog* vehiclesCatalog = nullptr;
  ::core::CharactersCatalog* pedestriansCatalog = nullptr;
  ::scene::CoinsManagerData* coinsManagerData = nullptr;
  ::wanted::PumpkinHandlerData* pumpkinHandlerData = nullptr;
  ::adventures::VerityFeatureSettings* verityFeatureSettings = nullptr;
  ::weapons::FunGunsManagerData* FunGunsManagerData = nullptr;
  ::scene::WaterEffectsConfig* WaterEffectsConfig = nullptr;
  ::scene::FloatingBodiesConfig* FloatingBodiesConfig = nullptr;

  bool IsMobile() const { return true; }
  void Fields(engine::Archive& a) override;
  void Check(const std::function<void(std::string)>& report) const override;
};

}  // namespace scene
