#pragma once
// The names that many headers need only as names, by namespace. Assets and services are classes.
// This list is closed, since half of the game is compiled again when it changes: declare a new name in the header
// that needs it.

#include "engine/content/reference.h"

namespace engine {
class Archive;
class Asset;
class EnumNames;
class Node;
class Sprite;
class AudioClip;
class Material;
}  // namespace engine

namespace core {

// How assets name pictures, sounds and models without loading them.
using SpriteReference = engine::ContentReference<engine::Sprite>;
using SoundReference = engine::ContentReference<engine::AudioClip>;
using MaterialReference = engine::ContentReference<engine::Material>;
using TemplateReference = engine::ContentReference<engine::Node>;

// Every word that a player reads; the list is in word_ids.h. Headers need only this much.
enum class WordIDs : int;
const engine::EnumNames& NamesOf(WordIDs);
inline constexpr WordIDs kEmptyWord = WordIDs(972);  // WordIDs::empty_string

// Assets.
class AdaptiveDifficultyData;
class AdvertsServiceData;
class AmbienceClips;
class AtlasServiceData;
class CharactersCatalog;
class ColorValue;
class ConsentServiceData;
class EffectsCollection;
class FacesCatalog;
class ImpactsCatalog;
class MaterialPairsCatalog;
class MediaServiceData;
class MemeInfo;
class PedestrianSpeed;
class PetsCatalog;
class PlaceSettings;
class SceneData;
class ScreenResolutionData;
class ServiceContainerData;
class SettingsData;
class SoundInfo;
class SoundsCatalog;
class UnitSettings;
class VehiclesCatalog;
class WorkerSettings;
class WorldId;

// Services.
class AdaptiveQualityProvider;
class AtlasProvider;
class Config;
class ConfigProvider;
class ConsentProvider;
class DeferredConfigsProvider;
class GameConfigProvider;
class GameServicesProvider;
class ICoroutineHandler;
class LoadingPriorityProvider;
class MediaProvider;
class MemoryObserverProvider;
class PlatformProvider;
class ProviderContainer;
class RegistrationProvider;
class ReviewProvider;
class SceneProvider;
class ScreenResolutionProvider;
class ScreenShareProvider;
class SessionTimerProvider;
class SettingsProvider;
class TimeScaleProvider;

}  // namespace core

namespace state {

class AmmunitionObject;
class ConsumableObject;
class EquipementObject;
class EventsSettings;
class InventoryMapperData;
class InventoryObject;
class InventorySettings;
class InventorySlot;
class ItemObject;
class MemeCardObject;
class NonConsumableObject;
class PetObject;
class PlayerSFX;
class PlayerServiceData;
class PurchasableObject;
class SaveSettings;
class SkinObject;
class VehicleObject;
class WeaponObject;
class ZoneObject;

class CounterObserverService;
class CountersProvider;
class EventMachine;
class GameMachine;
class InventoryMachine;
class InventoryMapperProvider;
class InventoryProcessors;
class PlayerMachine;
class PlayerProvider;
class SaveMachine;

}  // namespace state

namespace vehicles {
class DriverSettings;
class GarageManagerData;
class JumpAssistData;
class NitroServiceData;
class RepairServiceData;
class TrafficObservationProvider;
class VehicleCameraData;
class VehicleEjectionConfig;
}  // namespace vehicles

namespace npc {
class BoatsManagerData;
class NpcInfoProvider;
class NpcProactiveProvider;
class NpcServiceData;
class PathSettings;
class PedestrianStunConfig;
class PedestriansManagerData;
class PedestriansSettings;
class ReactionsSettings;
class RidersManagerData;
class RidersSettings;
class SpawnGroupSettings;
class StaticSpawnerSettings;
class UnitReleaseSettings;
}  // namespace npc

namespace wanted {
class WantedManagerData;
class WantedSettings;
class ZonesSettings;
}  // namespace wanted

namespace world {
class AutoCullingManagerData;
class AutoCullingSettings;
class HidingActivitiesConfig;
class HidingActivitiesProvider;
class NpcOptimizationManagerData;
}  // namespace world

namespace ui {
class PreviewProvider;
class PreviewServiceData;
class UIServiceProvider;
}  // namespace ui

namespace story {
class MissionsProvider;
class MissionsServiceData;
class TutorialProvider;
class TutorialsData;
}  // namespace story

namespace minigames {
class AdaptiveDifficultyProvider;
class CollectorManagerData;
class DumpstersSettings;
class InvasionsSettings;
class MiniGameProvider;
class MiniGameServiceData;
class RacesSettings;
class RampageSettings;
}  // namespace minigames

namespace adventures {
class AdventureProvider;
class AdventuresConfig;
class PetEggsConfig;
class PetEggsProvider;
}  // namespace adventures

namespace pets {
class PetsSettings;
class ProgressionProvider;
class ProgressionServiceData;
}  // namespace pets

namespace skins {
class ItemSkinIcons;
class ItemSkinsAnalytics;
class ItemSkinsConfig;
class ItemSkinsProvider;
class SkinCoinRewards;
class SkinCustomizationManagerData;
class SkinGachaProvider;
class SkinKit;
class SkinProvider;
class SkinServiceData;
}  // namespace skins

namespace shop {
class DiscountOfferPopupProvider;
class DiscountOfferProvider;
class DiscountOfferServiceData;
class FoodItem;
class FoodList;
class GiftsProvider;
class GiftsServiceData;
class NewMonetizationData;
class NewMonetizationProvider;
class ProductItemData;
class RentInventoryConfig;
class RentServiceData;
class SegmentationProvider;
class SegmentationSettingsData;
class ShopData;
class ShopProvider;
class TimedProductsProvider;
class TimerProvider;
class TimerServiceData;
class UniteShopCategoryData;
class UniteShopProvider;
}  // namespace shop

namespace passes {
class BpProvider;
class BpServiceData;
class DailyQuestsProvider;
class DailyQuestsServiceData;
class EventActionProvider;
class EventActionServiceData;
class SbpDqServiceData;
class SbpProvider;
class SbpServiceData;
}  // namespace passes

namespace profile {
class CollectionsProvider;
class CollectionsSettings;
class HamsterProvider;
class HamsterServiceData;
class LevelingData;
class MemesData;
class MemesProvider;
class ProfileLevelingData;
class ProfileLevelingProvider;
class VoteProvider;
class VoteServiceData;
}  // namespace profile

namespace machines {
class ArcadeMachineServiceData;
class ArcadeProvider;
class DreamMachineProvider;
class DreamMachineSettings;
}  // namespace machines

namespace services {
class AdvertsProvider;
class AnalyticsProvider;
class AnrTelemetryProvider;
class AppMetricaAnalyticsProvider;
class AppmetricaProvider;
class AppsFlyerProvider;
class AppsFlyerServiceData;
class BreakPauseProvider;
class BreakPauseServiceData;
class FacebookProvider;
class FirebaseAnalyticsProvider;
class FirebaseModule;
class MaxSdkProvider;
class PingPongProvider;
class TikTokProvider;
class TikTokServiceData;
}  // namespace services

namespace scene {
class AmbienceManagerData;
class CoinsManagerData;
class DamageManagerData;
class DayNightCycleManagerData;
class DestructibleMaterial;
class EffectsManagerData;
class ExplosionParameters;
class GameManagerData;
class PaycheckManagerData;
class VictimBonusManagerData;
}  // namespace scene

namespace map {
class MiniMapManagerData;
}  // namespace map

namespace player {
class FpsSfxManagerData;
class PlayerImmortalSettings;
class PlayerManagerData;
class PlayerMapLimiterSettings;
class RigAnimatorSettings;
}  // namespace player

namespace weapons {
class FunGunsManagerData;
}  // namespace weapons
