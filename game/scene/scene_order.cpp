#include "game/scene/scene_order.h"

namespace scene {

// What stands in the scene before anything in it wakes.
const std::vector<std::string> SceneOrder::kParts = {"RespawnPoints", "Light", "Player", "Hud", "Screens"};

// The order in which the scene is built. A constructor may use what stands before it.
const std::vector<std::string> SceneOrder::kBuild = {
    "GameMachine", "DialogueController", "CameraManualUpdater", "AnalyticsHandler", "SpawnManager",
    "VehiclesStaticSpawner", "DreamMachineGarages", "GarageVehiclesStaticSpawner", "SellersStaticSpawner",
    "PedestriansStaticSpawner", "GangstersStaticSpawner", "TimeScaleHandler", "CullingHandler",
    "AdaptiveQualityHandler", "RidersHandler", "BoatTrafficHandler", "FloatingBodiesHandler",
    "PedestriansHandler", "PedestrianStunHandler", "TaxiPassengersHandler", "AmbulancePatientsHandler",
    "PrisonersHandler", "KitchenHandler", "CollectorHandler", "NpcOptimizationHandler", "EffectsHandler",
    "PhysicsHandler", "ZombieHandler", "GamePlayScenarioHandler", "VictimsHandler", "WantedHandler",
    "UIGameHandler", "SFXManager", "PlayerModelHandler", "PlayerHandler", "MiniMapModule",
    "MissionArrowModule", "PaycheckHandler", "CoinsHandler", "KillRewardHandler", "VictimBonusHandler",
    "DayNightCycleHandler", "SleepScenario", "AmbienceHandler", "DynamicWorldUIHandler",
    "PlayerVehicleStuntsObserver", "PlayerKillsObserver", "PlayerLifetimeObserver", "PlayerFinderModule",
    "NpcAiPoolController", "GarageHandler", "AchievementsTracker", "PlayerImmortalFeature",
    "PlayerMapLimiter", "PlayerLocationObserver", "PlayerVehicleSeatControl", "MemesHintController",
    "VehicleMusicPlayer", "PlayerVehicleObserver", "MissionsHandler", "CityScannerScenario",
    "IntroStoryScenario", "OutroStoryScenario", "RigAnimator", "MasteringHandler",
    "SkinCustomizationHandler", "ManualSpawnerController", "SmartphoneModule", "WorldModule",
    "PerformanceHandler", "PlayerWalkingCamera", "PlayerWeaponObserver", "WeaponSavingHandler",
    "PathHandler", "UIManager", "PlayerUIControlsStateManager", "VehicleControlUiView", "GarageLoader",
    "SpawnLoader", "PlayerLoader", "GiftsController", "RentProvider", "RentSpawnProvider",
    "RentAdOfferProvider", "DailyQuestsController", "SbpDqController", "CountersHandler",
    "OfferImpressionProvider", "DiscountOfferHandler", "UniteShopHandler", "BpHandler", "NpcInfoHandler",
    "NpcProactiveHandler", "MiniGameHandler", "ProgressionHandler", "DreamMachineHandler",
    "ProgressionScreenHandler", "ArcadeScreenHandler", "EventActionHandler", "MiniGameMachine",
    "VerityQuestHandler", "DroppedLootBoxHandler", "RampageHandler", "RampageRewardsScreenHandler",
    "RampageWeaponsScreenHandler", "PumpkinHandler", "DamageHandler", "HamsterActionsController",
    "SbpHandler", "AdvertsGameplayController", "VehiclePickupValidator", "MiniGameUnlocker",
    "PetEggsHandler", "AdventureHandler", "PetController", "PetsInfoHandler", "PetsHandler",
    "InvasionUnitController", "RentInventoryProvider", "VehicleRepairService", "NitroReloadService",
    "DumpstersSystemController", "DumpsterTutorialHandler", "ZonesHandler", "InvasionHandler",
    "ArcadeHandler", "GameStartOffersHandler", "PlayerNearestInterestPointObserver",
    "HidingActivitiesHandler", "CollectionsHandler", "RacesHandler",
};

// Everybody gets the others.
const std::vector<std::string> SceneOrder::kInitialize = {
    "UIManager", "PlayerModelHandler", "PlayerHandler", "WaterSplashSound", "VehicleControlUiView",
    "SFXManager", "PlayerWalkingCamera", "WeaponPickerPresenter", "WeaponPickerHintPresenter",
    "PlayerWeaponObserver", "PlayerVehicleObserver", "PlayerItemSkinsHandler", "SkinGachaPresenter",
    "ItemSkinPickerPresenter", "RabbitHandler", "MapItemSkinsHandler", "UIGameHandler", "CullingHandler",
    "EffectsHandler", "DamageHandler", "GamePlayScenarioHandler", "PathHandler", "MiniMapModule",
    "NpcOptimizationHandler", "PedestrianStunHandler", "PedestriansHandler", "TaxiPassengersHandler",
    "AmbulancePatientsHandler", "PrisonersHandler", "KitchenHandler", "CollectorHandler", "RampageHandler",
    "RampageRewardsScreenHandler", "RampageWeaponsScreenHandler", "RidersHandler", "BoatTrafficHandler",
    "FloatingBodiesHandler", "VictimsHandler", "WantedHandler", "PaycheckHandler", "CoinsHandler",
    "VictimBonusHandler", "DayNightCycleHandler", "AmbienceHandler", "VehiclesStaticSpawner",
    "GarageVehiclesStaticSpawner", "SellersStaticSpawner", "PedestriansStaticSpawner",
    "GangstersStaticSpawner", "GarageHandler", "PlayerFinderModule", "NpcAiPoolController",
    "AchievementsTracker", "PlayerImmortalFeature", "PlayerMapLimiter", "PlayerVehicleSeatControl",
    "PlayerKillsObserver", "PlayerLifetimeObserver", "MemesHintController", "VehicleMusicPlayer",
    "PlayerLocationObserver", "MissionsHandler", "CityScannerScenario", "SleepScenario",
    "IntroStoryScenario", "OutroStoryScenario", "RigAnimator", "SkinCustomizationHandler",
    "ManualSpawnerController", "SmartphoneModule", "WorldModule", "PerformanceHandler", "GiftsController",
    "RentProvider", "RentSpawnProvider", "RentAdOfferProvider", "DailyQuestsController", "SbpDqController",
    "CountersHandler", "OfferImpressionProvider", "UniteShopHandler", "DreamMachineHandler", "BpHandler",
    "SbpHandler", "NpcInfoHandler", "NpcProactiveHandler", "MiniGameHandler", "ProgressionHandler",
    "ProgressionScreenHandler", "InvasionHandler", "ArcadeScreenHandler", "AnalyticsHandler", "SpawnLoader",
    "PumpkinHandler", "StartupNotificationsHandler", "PlayerInputObserver", "GarageLoader",
    "DialogueController", "DumpstersSystemController", "PetController", "ZonesHandler", "ArcadeHandler",
    "HidingActivitiesHandler", "RacesHandler", "CollectionsHandler",
};

// Who begins to listen when.
const std::vector<std::string> SceneOrder::kAddListeners = {
    "NpcSwimEffects", "MiniGameMachine", "DialogueController", "PlayerMachine", "PlayerInputObserver",
    "StartupNotificationsHandler", "AdaptiveQualityHandler", "DamageHandler", "EffectsHandler",
    "GamePlayScenarioHandler", "PlayerHandler", "MiniMapModule", "UIGameHandler", "VictimsHandler",
    "WantedHandler", "PoliceSwitch", "UIManager", "SFXManager", "PlayerWalkingCamera", "PaycheckHandler",
    "KillRewardHandler", "VictimBonusHandler", "AmbienceHandler", "TaxiPassengersHandler",
    "PrisonersHandler", "KitchenHandler", "CollectorHandler", "RampageHandler",
    "RampageRewardsScreenHandler", "RampageWeaponsScreenHandler", "AmbulancePatientsHandler",
    "DynamicWorldUIHandler", "PlayerVehicleStuntsObserver", "PlayerKillsObserver", "PlayerLifetimeObserver",
    "PlayerWeaponObserver", "WeaponPickerPresenter", "WeaponPickerHintPresenter", "PlayerFinderModule",
    "NpcAiPoolController", "PlayerImmortalFeature", "PlayerMapLimiter", "PlayerLocationObserver",
    "PlayerVehicleSeatControl", "MemesHintController", "VehicleMusicPlayer", "PlayerVehicleObserver",
    "PlayerItemSkinsHandler", "RentedSkins", "SkinGachaPresenter", "ItemSkinPickerPresenter",
    "RabbitHandler", "MapItemSkinsHandler", "CullingHandler", "MissionsHandler", "CityScannerScenario",
    "SleepScenario", "IntroStoryScenario", "OutroStoryScenario", "SkinCustomizationHandler",
    "SmartphoneModule", "PerformanceHandler", "WorldModule", "GiftsController", "CountersHandler",
    "OfferImpressionProvider", "RentSpawnProvider", "RentAdOfferProvider", "HamsterActionsController",
    "VehiclesStaticSpawner", "GarageVehiclesStaticSpawner", "SellersStaticSpawner",
    "PedestriansStaticSpawner", "GangstersStaticSpawner", "AchievementsTracker", "UniteShopHandler",
    "BpHandler", "SbpHandler", "MiniGameHandler", "ProgressionHandler", "DreamMachineHandler",
    "DreamMachineRecovery", "ProgressionScreenHandler", "NpcInfoHandler", "NpcProactiveHandler",
    "MiniGameUnlocker", "VehicleRepairService", "NitroReloadService", "DumpstersSystemController",
    "PetController", "PetsInfoHandler", "PetsHandler", "ZonesHandler", "InvasionHandler",
    "ArcadeScreenHandler", "ArcadeHandler", "AnalyticsHandler", "GarageLoader", "SpawnLoader",
    "PlayerLoader", "AdvertsGameplayController", "HidingActivitiesHandler", "CollectionsHandler",
};

// Who stops listening when.
const std::vector<std::string> SceneOrder::kRemoveListeners = {
    "NpcSwimEffects", "MiniGameMachine", "DialogueController", "PlayerMachine", "PlayerInputObserver",
    "StartupNotificationsHandler", "AdaptiveQualityHandler", "DamageHandler", "EffectsHandler",
    "PlayerWalkingCamera", "SFXManager", "UIManager", "GamePlayScenarioHandler", "PlayerHandler",
    "MiniMapModule", "UIGameHandler", "VictimsHandler", "PedestrianStunHandler", "WantedHandler",
    "PoliceSwitch", "PaycheckHandler", "KillRewardHandler", "VictimBonusHandler", "AmbienceHandler",
    "TaxiPassengersHandler", "AmbulancePatientsHandler", "PrisonersHandler", "KitchenHandler",
    "CollectorHandler", "RampageHandler", "RampageRewardsScreenHandler", "RampageWeaponsScreenHandler",
    "DynamicWorldUIHandler", "PlayerVehicleStuntsObserver", "PlayerKillsObserver", "PlayerLifetimeObserver",
    "PlayerWeaponObserver", "WeaponPickerPresenter", "WeaponPickerHintPresenter", "PlayerFinderModule",
    "NpcAiPoolController", "PlayerImmortalFeature", "PlayerMapLimiter", "PlayerLocationObserver",
    "WaterCaches", "PlayerVehicleSeatControl", "MemesHintController", "VehicleMusicPlayer",
    "PlayerVehicleObserver", "PlayerItemSkinsHandler", "RentedSkins", "SkinGachaPresenter",
    "ItemSkinPickerPresenter", "RabbitHandler", "MapItemSkinsHandler", "CullingHandler", "MissionsHandler", "CityScannerScenario",
    "SleepScenario", "DayNightCycleHandler", "IntroStoryScenario", "OutroStoryScenario",
    "SkinCustomizationHandler", "SmartphoneModule", "PerformanceHandler", "WorldModule", "GiftsController",
    "CountersHandler", "OfferImpressionProvider", "RentSpawnProvider", "RentAdOfferProvider",
    "HamsterActionsController", "VehiclesStaticSpawner", "GarageVehiclesStaticSpawner",
    "SellersStaticSpawner", "PedestriansStaticSpawner", "GangstersStaticSpawner", "AchievementsTracker",
    "UniteShopHandler", "BpHandler", "SbpHandler", "MiniGameHandler", "ProgressionHandler",
    "DreamMachineRecovery", "DreamMachineHandler", "ProgressionScreenHandler", "NpcInfoHandler",
    "NpcProactiveHandler", "MiniGameUnlocker", "VehicleRepairService", "NitroReloadService",
    "DumpstersSystemController", "PetController", "PetsInfoHandler", "PetsHandler", "ZonesHandler",
    "InvasionHandler", "ArcadeScreenHandler", "ArcadeHandler", "AnalyticsHandler", "GarageLoader",
    "SpawnLoader", "PlayerLoader", "AdvertsGameplayController", "HidingActivitiesHandler",
    "CollectionsHandler",
};

// What starts before the player sees the scene, one in each frame.
const std::vector<std::string> SceneOrder::kStartSteps = {
    "AdaptiveQualityHandler", "CullingHandler", "UIGameHandler", "CoinsHandler", "DayNightCycleHandler",
    "AmbienceHandler", "AnalyticsHandler", "ManualSpawnerController", "PlayerWeaponObserver",
    "PetEggGuards", "AdventureHandler", "PetController",
};

// What starts once the game runs, 0.25 s apart.
const std::vector<std::string> SceneOrder::kBackground = {
    "NpcOptimizationHandler", "WantedHandler", "VehiclesStaticSpawner", "GarageVehiclesStaticSpawner",
    "SellersStaticSpawner", "PedestriansStaticSpawner", "GangstersStaticSpawner", "PedestriansHandler",
    "RidersHandler", "BoatTrafficHandler", "TaxiPassengersHandler", "AmbulancePatientsHandler",
    "PrisonersHandler", "NpcProactiveHandler", "DiscountOfferHandler",
};

// What can wait: from 5 s on, 2 s apart.
const std::vector<std::string> SceneOrder::kDeferred = {
    "ProgressionHandler", "DumpstersSystemController", "DroppedLootBoxHandler", "PumpkinHandler",
    "RacesHandler", "PetEggsHandler", "InvasionHandler", "VerityQuestHandler",
};

// Ticked every frame, after those that registered themselves.
const std::vector<std::string> SceneOrder::kUpdaters = {
    "RidersHandler", "RacesHandler", "BoatTrafficHandler", "FloatingBodiesHandler", "AdventureHandler",
    "PlayerWalkingCamera", "WorldModule", "PlayerVehicleObserver", "AdaptiveQualityHandler",
    "PetController", "PetEggsHandler", "InvasionUnitController", "PlayerNearestInterestPointObserver",
    "RampageHandler", "TimeScaleHandler", "VerityQuestHandler", "DamageHandler",
    "WeaponPickerHintPresenter",
};

// Ticked before every physics step.
const std::vector<std::string> SceneOrder::kFixedUpdaters = {
    "FloatingBodiesHandler",
};

// Ticked after all frame updates.
const std::vector<std::string> SceneOrder::kLateUpdaters = {
    "PlayerWalkingCamera", "MissionsHandler", "PlayerModelHandler", "CameraManualUpdater", "MiniMapModule",
    "AdaptiveQualityHandler",
};

// Who gives back what it holds when the scene is left.
const std::vector<std::string> SceneOrder::kDispose = {
    "DailyQuestsController", "SbpDqController", "UIManager", "WeaponPickerPresenter", "UIGameHandler",
    "SmartphoneModule", "RentProvider", "VehiclesStaticSpawner", "GarageVehiclesStaticSpawner",
    "DreamMachineGarages", "SellersStaticSpawner", "PedestriansStaticSpawner", "GangstersStaticSpawner",
    "DiscountOfferHandler", "WeaponSavingHandler", "VehiclePickupValidator", "ProgressionHandler",
    "DreamMachineHandler", "RentInventoryProvider", "NitroReloadService", "DumpstersSystemController",
    "DumpsterTutorialHandler", "PetsInfoHandler", "PetController", "PetEggsHandler", "AdventureHandler",
    "UniteShopHandler", "InvasionHandler", "DroppedLootBoxHandler", "PlayerModelHandler",
    "VerityQuestHandler", "RacesHandler",
};

}  // namespace scene
