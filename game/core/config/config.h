/*
 * Holds plain data in nested structs, one for each group of features, and Config puts them
 * together by value. That is why the headers of the features are included in full: a forward
 * declaration would not be enough for a member. The initial values are what a reader finds until
 * something else is filled in, and most switches start as off. Nothing here checks the numbers or
 * ties a switch to the settings beside it.
 */
#pragma once
// The switches and numbers that features read while the game runs, gathered from the assets of the
// configuration.

#include <cstdint>
#include <string>
#include <vector>

#include "game/core/base/enums.h"
#include "game/core/settings/settings_data.h"
#include "game/minigames/jobs/collector_manager_data.h"
#include "game/minigames/jobs/dumpsters/dumpsters_settings.h"
#include "game/minigames/mini_game_service_data.h"
#include "game/minigames/rampage/rampage_settings.h"
#include "game/npc/proactive/npc_service_data.h"
#include "game/passes/pass_configs.h"
#include "game/pets/pets_settings.h"
#include "game/pets/upgrades/progression_service_data.h"
#include "game/shop/gifts/gifts_service_data.h"
#include "game/shop/offers/discount_offer_service_data.h"
#include "game/shop/rent/rent_service_data.h"
#include "game/shop/segments/new_monetization_data.h"
#include "game/shop/segments/segmentation_settings_data.h"
#include "game/story/tutorial/tutorials_data.h"
#include "game/wanted/wanted_remote_config.h"

namespace core {

// Adverts; times in seconds.
struct AdConfig {
  bool InterstitialEnabled = false;
  InterStyle InterstitialStyles = InterStyle::None;
  // The cooldowns are whole seconds, while the durations further down may have fractions.
  int64_t InterstitialCooldownFirstRun = 0;
  int64_t InterstitialCooldownRepeatRun = 0;
  int64_t InterstitialCooldownBetween = 0;
  int64_t InterstitialCooldownRewarded = 0;
  bool BannerEnabled = false;
  int64_t BannerShowCooldown = 0;
  double BreakPauseDuration = 0;
  double RwPickupWalkingDuration = 0, RwPickupDrivingDuration = 0, RwPickupDrivingCooldown = 0;
  bool RwPaidCancelledAsCompleted = false;

  // For players without a segment.
  shop::SegmentRemoteData DefaultSegmentRemoteData() const;
};

struct HamsterConfig {
  std::vector<int> actionsPerKey;
};
// Two separate lists; nothing here keeps an id from being in both.
struct PremiumConfig {
  std::vector<int> rentItems, premiumItems;  // ids
};
struct MissionsConfig {
  bool itemsReward = true;
  bool fastTravel = false;
  int sessionStart = 1;
  bool showLine = true;
};

// How much of the player's health one hit may take at most, in percent.
struct WeaponDamageConfig {
  // 100 lets one hit take everything and 0 lets it take nothing. With 10, a hit on a player with
  // 200 health takes 20 at most.
  int maxPercentageDamagePlayerFromGrenade = 100;
  int maxPercentageDamagePlayerFromRocket = 10;
  int maxPercentageDamagePlayerFromPetsRocket = 0;
  int maxPercentageDamagePlayerFromIce = 10;
  int maxPercentageDamagePlayerFromMonster = 15;
  int maxPercentageDamagePlayerFromMine = 10;
};

struct DetectorSetting {
  float distance = 0;  // metres
};
struct DetectionConfig {
  // Starts with one detector of 28 metres, not with an empty list.
  std::vector<DetectorSetting> detectors = {{28}};
};

// Vehicles and pedestrians each have their own set of these numbers. All start at 0, the total
// limit too, and the struct itself keeps no order between a minimum and its maximum.
struct SpawnSettings {
  int totalSpawnLimit = 0;
  int minSpawnCount = 0, maxSpawnCount = 0;
  float minSpawnDelay = 0, maxSpawnDelay = 0;  // seconds
  float playerMaxHoldingTime = 0;              // seconds
  float playerDistanceDelta = 0;               // metres
};
struct OverridenGroup {
  std::string name, segment;
  // Four switches that can be set independently of each other.
  bool overrideSettings = false, randomize = false, spawnNextUnused = false, skipExists = false;
  std::vector<std::string> variants;
};
struct SpawnConfig {
  SpawnSettings vehicles, pedestrians;
  std::vector<OverridenGroup> overridenGroups;
};

struct PingItem {
  std::string ip;
  // Two ports at the same address, one for each kind of connection.
  int udpPort = 0, wsPort = 0;
  std::string name;
};
struct MultiplayerConnectionConfig {
  std::vector<PingItem> pingItems;
};

// Several members bear the name of their type. Inside the class that name then means the member,
// so the type is written with its namespace, even for those of core itself.
class Config {
 public:
  // Of the six values down to SkinGachaEnabled, five switches and numbers are set from the start;
  // only the radius is 0, which has a meaning of its own.
  bool WorldCellUnload = true;
  float WorldCellUnloadRadius = 0;  // metres; 0: as the quality profile says
  bool WorldUnloadUnused = true;
  int WorldUnloadUnusedMinCells = 4;
  bool AnrTelemetryEnabled = true;
  bool SkinGachaEnabled = true;

  bool HamsterEnabled = false;
  ::core::HamsterConfig HamsterConfig;
  // Three separate times in one declaration, each with its own 0.
  int64_t HamsterTrackCooldown = 0, HamsterFirstRunCooldown = 0,
          HamsterFirstSessionTrackCooldown = 0;  // seconds
  ::core::AdConfig AdConfig;
  ::core::PremiumConfig PremiumConfig;
  passes::BattlePassRemoteConfig BattlePassConfig;
  passes::QuestsConfig QuestsConfig;
  minigames::MiniGameRemoteConfig MiniGameConfig;
  bool RentVehiclesPremiumActive = false;
  // The number of tries is kept apart from the switch above it, and weapons have their own pair
  // below.
  int64_t RentVehiclesPremiumTries = 0;
  bool RentWeaponsPremiumActive = false;
  int64_t RentWeaponsPremiumTries = 0;
  bool ShowGameplayPromo = false;
  int64_t ShowMenuSession = 0;
  int64_t ShowDailyRewardSession = 0;
  int64_t ShowOfferSession = 0;
  // A whole number that starts at 0, not 1: multiplying by it before it is filled in gives 0, and
  // a factor such as 1.5 has no place in it.
  int64_t AmmoMultiplier = 0;
  ::core::SpawnConfig SpawnConfig;
  ::core::MissionsConfig MissionsConfig;
  bool ShowReceiveItemScreen = false;
  bool ShowRespawnScreen = false;
  bool ShowJobBoard = false;
  shop::DiscountOfferRemoteConfig DiscountOfferConfig;
  minigames::CollectorRemoteConfig CollectorConfig;
  shop::DailyGiftsRemoteConfig DailyGiftsConfig;
  ::core::WeaponDamageConfig WeaponDamageConfig;
  // The switch stands outside the two structs below, so they can be filled while it is off.
  bool SegmentationEnabled = false;
  shop::SegmentationConfig SegmentationConfig;
  shop::SegmentationSegments SegmentationSegments;
  ::core::DetectionConfig DetectionConfig;
  shop::RentRemoteConfig RentConfig;
  wanted::WantedRemoteConfig WantedConfig;
  // From here to AmmoReloadShowConfirm each switch stands alone and starts as off; setting one
  // changes no other.
  bool RepairServiceEnabled = false;
  bool NitroReloadServiceEnabled = false;
  bool NitroStuntsFillEnabled = false;
  bool NitroReloadWithExtend = false;
  bool NitroReloadShowConfirm = false;
  bool AmmoReloadWithExtend = false;
  bool AmmoReloadShowConfirm = false;
  minigames::RampageRemoteConfig RampageConfig;
  npc::NpcRemoteConfig AdvancedNpcConfig;
  ::core::AdaptiveQualityConfig AdaptiveQualityConfig;
  minigames::DumpstersRemoteConfig DumpstersConfig;
  // This member and the next are named like their types in pets, so the namespace can't be dropped
  // here either.
  pets::ProgressionRemoteConfig ProgressionRemoteConfig;
  pets::PetsRemoteConfig PetsRemoteConfig;
  ::core::MultiplayerConnectionConfig MultiplayerConnectionConfig;
  story::TutorialRemoteConfig TutorialConfig;
  shop::NewMonetizationRemoteData NewMonetizationData;
  passes::SbpRemoteConfig SbpConfig;
};

}  // namespace core
