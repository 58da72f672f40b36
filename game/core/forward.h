/*
 * Declares classes without their bodies, so that headers can use them in pointers, references and
 * templates without including each other. A file that opens such a type up, by calling a member,
 * deriving from it, deleting an object or turning its pointer into a pointer to a base, has to
 * include the header that defines it. Besides the names there are aliases for content references
 * and the word enum with its size fixed.
 */
#pragma once
// The names that many headers need only as names, by namespace. Assets and services are classes.

#include "engine/content/reference.h"

namespace engine {
// A reference parameter such as the one of Fields needs the name alone; the files that define
// Fields call the archive and include archive.h.
class Archive;
// A header that derives from Asset, such as food_list.h, needs the whole class and includes
// asset.h.
class Asset;
class EnumNames;
// This class and the four below it are arguments of the ContentReference aliases, so their names
// have to come first.
class Node;
class Sprite;
class AudioClip;
class Material;
class AnimationClip;
}  // namespace engine

namespace core {

// How assets name pictures, sounds and models without loading them.
using SpriteReference = engine::ContentReference<engine::Sprite>;
using SoundReference = engine::ContentReference<engine::AudioClip>;
using MaterialReference = engine::ContentReference<engine::Material>;
using AnimationReference = engine::ContentReference<engine::AnimationClip>;
using TemplateReference = engine::ContentReference<engine::Node>;

// Every word that a player reads; the list is in word_ids.h. Headers need only this much.
enum class WordIDs : int;
// Returned by reference, so EnumNames may stay incomplete here. The enum above has int as its
// fixed type, so its size is known and headers can hold it by value.
const engine::EnumNames& NamesOf(WordIDs);
// A default for fields such as FoodItem::title where the enumerators are not visible. The number
// is written by hand and has to follow the list: nothing here compares the two.
inline constexpr WordIDs kEmptyWord = WordIDs(972);  // WordIDs::empty_string

// Assets.
class AdaptiveDifficultyData;
// The compiler sees no base class in these lines, so a pointer to one of them does not convert to
// engine::Asset* until the full header is included.
class AdvertsServiceData;
class AmbienceClips;
class AmbienceManagerData;
class AtlasServiceData;
class AutoCullingManagerData;
class AutoCullingSettings;
class BoatsManagerData;
class CharactersCatalog;
class CoinsManagerData;
class ColorValue;
class ConsentServiceData;
class DamageManagerData;
class DayNightCycleManagerData;
class DestructibleMaterial;
class DriverSettings;
class EffectsCollection;
class EffectsManagerData;
class EventsSettings;
class ExplosionParameters;
class FacesCatalog;
class FoodItem;
class FoodList;
class FpsSfxManagerData;
class FunGunsManagerData;
class GameManagerData;
class GarageManagerData;
// EffectsManagerData has a method of this name, which hides the class inside it; there the type is
// written ::core::ImpactsCatalog.
class ImpactsCatalog;
class JumpAssistData;
class MaterialPairsCatalog;
class MediaServiceData;
class MemeInfo;
class MiniMapManagerData;
class NpcOptimizationManagerData;
class PathSettings;
class PaycheckManagerData;
class PedestrianSpeed;
class PedestrianStunConfig;
class PedestriansManagerData;
class PedestriansSettings;
class PetsCatalog;
class PlaceSettings;
class PlayerImmortalSettings;
class PlayerManagerData;
class PlayerMapLimiterSettings;
class ReactionsSettings;
class RidersManagerData;
class RidersSettings;
class RigAnimatorSettings;
class SceneData;
class ScreenResolutionData;
class ServiceContainerData;
class SettingsData;
class SkinCustomizationManagerData;
class SoundInfo;
class SoundsCatalog;
class SpawnGroupSettings;
class StaticSpawnerSettings;
class UnitReleaseSettings;
class UnitSettings;
class VehicleCameraData;
class VehiclesCatalog;
class VictimBonusManagerData;
class WorkerSettings;
// Extractor keys its map by the address of a WorldId, so two objects with equal Key() texts would
// be two places.
class WorldId;

// Services.
class AdaptiveDifficultyProvider;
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

// The namespace is part of the type: the same name declared in core would be a different class,
// and the mix-up shows only where the two meet.
class AmmunitionObject;
class ConsumableObject;
class EquipementObject;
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
class NitroServiceData;
class RepairServiceData;
class TrafficObservationProvider;
class VehicleEjectionConfig;
}  // namespace vehicles

namespace npc {
class NpcInfoProvider;
class NpcProactiveProvider;
class NpcServiceData;
}  // namespace npc

namespace wanted {
// A std::unique_ptr to one of these needs the full class at the point where it destroys the
// object.
class WantedManagerData;
class WantedSettings;
class ZonesSettings;
}  // namespace wanted

namespace world {
class HidingActivitiesConfig;
class HidingActivitiesProvider;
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
class SkinGachaProvider;
class SkinKit;
class SkinProvider;
class SkinServiceData;
}  // namespace skins

namespace shop {
class DiscountOfferPopupProvider;
class DiscountOfferProvider;
class DiscountOfferServiceData;
class GiftsProvider;
class GiftsServiceData;
class NewMonetizationData;
class NewMonetizationProvider;
// FoodList in core points to these as shop::ProductItemData; a namespace shop inside core would
// capture that lookup.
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
// A misspelled name compiles here as a new class that nothing defines, and the error comes later,
// where the type is used.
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
