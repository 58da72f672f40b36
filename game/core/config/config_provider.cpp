#include "game/core/config/config_provider.h"

#include "engine/base/errors.h"
#include "game/core/config/service_container_data.h"
#include "game/core/device/service_data.h"
#include "game/core/diagnostics/startup_timeline.h"
#include "game/core/time/date_time.h"
#include "game/npc/spawning/spawn_settings.h"
#include "game/npc/traffic/pedestrians_manager_data.h"
#include "game/npc/traffic/riders_manager_data.h"
#include "game/profile/hamster_service_data.h"
#include "game/services/service_configs.h"
#include "game/shop/offers/discount_offer_service_data.h"
#include "game/state/inventory/items.h"
#include "game/state/player_record/player_service_data.h"
#include "game/vehicles/features/extras/nitro_service_data.h"
#include "game/vehicles/features/extras/repair_service_data.h"
#include "game/wanted/wanted_settings.h"

namespace core {
namespace {

// The asset of a slot; an empty one names itself.
template <class T>
const T& Need(const T* asset, const char* slot) {
  if (!asset) throw engine::NullReference(std::string("The configuration has no ") + slot + ".");
  return *asset;
}

std::vector<int> IdsOf(const std::vector<state::ItemObject*>& items) {
  std::vector<int> ids;
  for (const state::ItemObject* item : items) ids.push_back(Need(item, "such item").id);
  return ids;
}

template <class Settings>
SpawnSettings CopySpawn(const Settings& settings, int totalSpawnLimit) {
  return {totalSpawnLimit,
          settings.minSpawnCount,
          settings.maxSpawnCount,
          settings.minSpawnDelay,
          settings.maxSpawnDelay,
          settings.playerMaxHoldingTime,
          settings.playerDistanceDelta};
}

AdConfig MakeAdConfig(const AdvertsServiceData& adverts, const services::BreakPauseServiceData& breakPause,
                      const state::PlayerServiceData& player) {
  AdConfig config;
  config.InterstitialEnabled = adverts.interEnabled;
  config.InterstitialStyles = adverts.interStyles;
  config.InterstitialCooldownFirstRun = adverts.interCooldownFirstRun;
  config.InterstitialCooldownRepeatRun = adverts.interCooldownRepeatRun;
  config.InterstitialCooldownBetween = adverts.interCooldownBetween;
  config.InterstitialCooldownRewarded = adverts.interCooldownRewarded;
  config.BannerEnabled = adverts.bannerEnabled;
  config.BannerShowCooldown = adverts.bannerShowCooldown;
  config.BreakPauseDuration = breakPause.duration;
  config.RwPickupWalkingDuration = player.rwPickupWalkingDuration;
  config.RwPickupDrivingDuration = player.rwPickupDrivingDuration;
  config.RwPickupDrivingCooldown = double(adverts.rwPickupDrivingCooldown);
  config.RwPaidCancelledAsCompleted = adverts.rwPaidCancelledAsCompleted;
  return config;
}

shop::SegmentationConfig MakeSegmentation(const shop::SegmentationSettingsData& data) {
  return {data.sessionNumber,
          data.segmentationPlaytime,
          data.countAdvertisementHigh,
          data.countAdvertisementLow,
          data.countDaysInterstitialAdvertisingDisabled,
          data.countDaysBannerAdvertisingDisabled,
          data.triggerPaid};
}

}  // namespace

ConfigProvider::ConfigProvider(const ServiceContainerData& data)
    : _config(std::make_unique<::core::Config>()) {
  ::core::Config& c = *_config;

  const auto& player = Need(data.playerServiceData, "playerServiceData");
  c.PremiumConfig = CreatePremiumConfig(player);
  c.RentVehiclesPremiumActive = player.vehiclesPremiumActive;
  c.RentVehiclesPremiumTries = player.vehiclesPremiumTries;
  c.RentWeaponsPremiumActive = player.weaponsPremiumActive;
  c.RentWeaponsPremiumTries = player.weaponsPremiumTries;
  c.ShowGameplayPromo = player.showGameplayPromo;
  c.ShowMenuSession = player.showMenuSession;
  c.ShowDailyRewardSession = player.showDailyRewardSession;
  c.ShowOfferSession = player.showOfferSession;
  c.AmmoMultiplier = player.ammoMultiplier;
  c.ShowReceiveItemScreen = player.showReceiveItemScreen;
  c.ShowRespawnScreen = player.showRespawnScreen;
  c.ShowJobBoard = player.showJobBoard;
  c.AmmoReloadWithExtend = player.ammoReloadWithExtend;
  c.AmmoReloadShowConfirm = player.ammoReloadShowConfirm;

  const auto& partner = Need(data.hamsterServiceData, "hamsterServiceData");
  c.HamsterEnabled = partner.active;
  c.HamsterConfig.actionsPerKey = partner.defaultActionsCount;
  c.HamsterTrackCooldown = partner.trackCooldown;
  c.HamsterFirstRunCooldown = partner.firstRunCooldown;
  c.HamsterFirstSessionTrackCooldown = partner.firstSessionTrackCooldown;

  const auto& pedestrians = Need(Need(data.pedestriansManagerData, "pedestriansManagerData").settings,
                                 "pedestriansManagerData.settings");
  const auto& riders =
      Need(Need(data.ridersManagerData, "ridersManagerData").settings, "ridersManagerData.settings");
  c.SpawnConfig.pedestrians = CopySpawn(pedestrians, pedestrians.totalSpawnLimit);
  c.SpawnConfig.vehicles = CopySpawn(riders, riders.totalCount);

  c.MiniGameConfig = CreateMiniGameConfig(Need(data.miniGameServiceData, "miniGameServiceData"));
  c.CollectorConfig = Need(data.collectorManagerData, "collectorManagerData");

  const auto& segmentation = Need(data.segmentationSettingsData, "segmentationSettingsData");
  c.SegmentationEnabled = segmentation.active;
  c.SegmentationConfig = MakeSegmentation(segmentation);
  c.SegmentationSegments = {CreateSegmentRemoteData(segmentation.GetSegment("iap")),
                            CreateSegmentRemoteData(segmentation.GetSegment("ad_rw_high")),
                            CreateSegmentRemoteData(segmentation.GetSegment("ad_rw_low")),
                            CreateSegmentRemoteData(segmentation.GetSegment("ad_rw_regular"))};

  c.RentConfig = CreateRentConfig(Need(data.rentServiceData, "rentServiceData"));
  c.WantedConfig = wanted::WantedRemoteConfig::Create(
      Need(Need(data.wantedManagerData, "wantedManagerData").settings, "wantedManagerData.settings"));
  c.AdConfig = MakeAdConfig(Need(data.advertsServiceData, "advertsServiceData"),
                            Need(data.breakPauseServiceData, "breakPauseServiceData"), player);
  c.AdvancedNpcConfig = Need(data.npcServiceData, "npcServiceData");
  c.AdaptiveQualityConfig = Need(data.settingsData, "settingsData").adaptiveQualitySettings;
  c.RampageConfig = minigames::RampageRemoteConfig::Create(
      Need(Need(data.RampageSettings, "RampageSettings").Data, "RampageSettings.Data"));
  c.DumpstersConfig = minigames::DumpstersRemoteConfig::Create(
      Need(Need(data.DumpstersSettings, "DumpstersSettings").Data, "DumpstersSettings.Data"));
  c.ProgressionRemoteConfig =
      pets::ProgressionRemoteConfig::Create(Need(data.progressionServiceData, "progressionServiceData"));
  const auto& pets = Need(Need(data.PetsSettings, "PetsSettings").Data, "PetsSettings.Data");
  c.PetsRemoteConfig = {pets.Enabled, pets.EnabledTeleportInHospitalAndPrison};
  if (data.discountOfferServiceData)
    c.DiscountOfferConfig = data.discountOfferServiceData->ConfigFor(DateTime::Now());
  c.NewMonetizationData = Need(data.NewMonetizationData, "NewMonetizationData").defaultRemoteData;

  c.RepairServiceEnabled = Need(data.RepairServiceData, "RepairServiceData").RepairServiceEnabled;
  const auto& nitro = Need(data.NitroServiceData, "NitroServiceData");
  c.NitroReloadServiceEnabled = nitro.NitroReloadServiceEnabled;
  c.NitroStuntsFillEnabled = nitro.NitroStuntsFillEnabled;
  c.NitroReloadWithExtend = nitro.NitroWithExtend;
  c.NitroReloadShowConfirm = nitro.NitroShowConfirm;

  Config = _config.get();
}

ConfigProvider::~ConfigProvider() {
  if (Config != _config.get()) return;
  Config = nullptr;
  IsReady = false;
}

engine::Task<> ConfigProvider::LoadConfig() {
  engine::Guard("ConfigProvider.LoadConfig", [this] { OnConfigUpdatedEvent(); });
  IsReady = true;
  StartupTimeline::Note("configReady", "default");
  return engine::Task<>::Done();
}

PremiumConfig ConfigProvider::CreatePremiumConfig(const state::PlayerServiceData& data) {
  return {IdsOf(data.allowedRentItems), IdsOf(data.allowedPremiumItems)};
}

minigames::MiniGameRemoteConfig ConfigProvider::CreateMiniGameConfig(
    const minigames::MiniGameServiceData& data) {
  constexpr float kMultipliers[] = {1.0f, 1.5f, 2.0f, 2.1f, 2.3f, 2.4f, 2.5f};
  auto levels = [&](std::initializer_list<int> experience) {
    std::vector<minigames::LevelDescription> rows;
    for (int xp : experience) rows.push_back({xp, kMultipliers[rows.size()]});
    return rows;
  };
  minigames::MiniGameRemoteData job;
  job.levels = levels({250, 350, 500, 600, 700, 800, 1000});
  job.starsToXp = {5, 10, 20, 50, 100};
  job.rewardsLevels = {2, 4, 7};
  minigames::MiniGameRemoteData kitchen;
  kitchen.menu = true;
  kitchen.levels = levels({200, 250, 300, 350, 400, 450, 500});
  kitchen.starsToXp = job.starsToXp;
  return {
      job, job, job, kitchen, data.adRewardMultiplier, data.isUnlockerEnabled, data.showInterWithoutCooldown};
}

shop::RentRemoteConfig ConfigProvider::CreateRentConfig(const shop::RentServiceData& data) {
  shop::RentRemoteConfig config{data.spawnOfferDuration, data.spawnOfferDelay, {}};
  for (const shop::RentSpawnCollection& collection : data.spawnCollections) {
    auto& made = config.spawnCollections.emplace_back();
    made.level = collection.level;
    for (const shop::RentSpawnCollectionItem& entry : collection.items) {
      made.items.push_back({Need(entry.item, "such item to rent").id, entry.count});
    }
  }
  return config;
}

shop::SegmentRemoteData ConfigProvider::CreateSegmentRemoteData(const shop::SegmentData& data) {
  return {data.enabled,
          data.useTimers,
          data.adInterstitialEnabled,
          data.adInterstitialCooldownBetween,
          data.adInterstitialCooldownRepeatRun,
          data.adBannerEnabled};
}

shop::SegmentRemoteData AdConfig::DefaultSegmentRemoteData() const {
  return {true,
          false,
          InterstitialEnabled,
          int(InterstitialCooldownBetween),
          int(InterstitialCooldownRepeatRun),
          BannerEnabled};
}

}  // namespace core
