#pragma once
// The configuration of the whole application: one asset for each service and for some parts of the gameplay scene.

#include "engine/content/asset.h"
#include "game/core/base/forward.h"

namespace core {

class ServiceContainerData : public engine::Asset {
 public:
  ::core::ConsentServiceData* consentData = nullptr;
  ::shop::ShopData* shopData = nullptr;
  ::profile::MemesData* memesData = nullptr;
  ::state::InventorySettings* inventorySettings = nullptr;
  ::state::EventsSettings* eventsSettings = nullptr;
  ::core::SceneData* sceneData = nullptr;
  ::core::SettingsData* settingsData = nullptr;
  ::core::AdaptiveDifficultyData* adaptiveDifficultyData = nullptr;
  ::core::ScreenResolutionData* screenResolutionData = nullptr;
  ::core::MediaServiceData* mediaServiceData = nullptr;
  ::skins::SkinServiceData* skinServiceData = nullptr;
  ::services::AppsFlyerServiceData* appsFlyerServiceData = nullptr;
  ::core::AdvertsServiceData* advertsServiceData = nullptr;
  ::state::InventoryMapperData* inventoryMapperServiceData = nullptr;
  ::ui::PreviewServiceData* previewServiceData = nullptr;
  ::services::BreakPauseServiceData* breakPauseServiceData = nullptr;
  ::shop::TimerServiceData* timerServiceData = nullptr;
  ::profile::VoteServiceData* voteServiceData = nullptr;
  ::profile::HamsterServiceData* hamsterServiceData = nullptr;
  ::state::PlayerServiceData* playerServiceData = nullptr;
  engine::ContentReference<::passes::BpServiceData> battlePassServiceDataRef;
  ::passes::SbpServiceData* sbpServiceData = nullptr;
  ::shop::GiftsServiceData* giftsServiceData = nullptr;
  ::story::MissionsServiceData* missionsServiceData = nullptr;
  engine::ContentReference<::passes::DailyQuestsServiceData> dailyQuestsServiceDataRef;
  ::passes::SbpDqServiceData* sbpDqServiceData = nullptr;
  ::npc::PedestriansManagerData* pedestriansManagerData = nullptr;
  ::npc::RidersManagerData* ridersManagerData = nullptr;
  ::npc::BoatsManagerData* boatsManagerData = nullptr;
  ::shop::DiscountOfferServiceData* discountOfferServiceData = nullptr;
  ::passes::EventActionServiceData* eventActionServiceData = nullptr;
  ::minigames::CollectorManagerData* collectorManagerData = nullptr;
  ::minigames::MiniGameServiceData* miniGameServiceData = nullptr;
  ::pets::ProgressionServiceData* progressionServiceData = nullptr;
  ::machines::DreamMachineSettings* dreamMachineSettings = nullptr;
  ::profile::LevelingData* levelingData = nullptr;
  ::shop::SegmentationSettingsData* segmentationSettingsData = nullptr;
  ::shop::RentServiceData* rentServiceData = nullptr;
  // Loaded after the start; read them by the methods below.
  engine::ContentReference<::shop::RentInventoryConfig> rentInventoryConfigRef;
  engine::ContentReference<::wanted::ZonesSettings> zonesSettingsRef;
  engine::ContentReference<::world::HidingActivitiesConfig> hidingActivitiesConfigRef;
  ::wanted::WantedManagerData* wantedManagerData = nullptr;
  ::npc::NpcServiceData* npcServiceData = nullptr;
  ::core::AtlasServiceData* atlasServiceData = nullptr;
  ::machines::ArcadeMachineServiceData* arcadeMachineServiceData = nullptr;
  ::vehicles::RepairServiceData* RepairServiceData = nullptr;
  ::vehicles::NitroServiceData* NitroServiceData = nullptr;
  ::minigames::RampageSettings* RampageSettings = nullptr;
  ::minigames::DumpstersSettings* DumpstersSettings = nullptr;
  ::pets::PetsSettings* PetsSettings = nullptr;
  ::adventures::PetEggsConfig* PetEggsConfig = nullptr;
  ::adventures::AdventuresConfig* AdventuresConfig = nullptr;
  ::minigames::InvasionsSettings* InvasionsSettings = nullptr;
  ::story::TutorialsData* TutorialsData = nullptr;
  ::shop::NewMonetizationData* NewMonetizationData = nullptr;
  ::profile::ProfileLevelingData* ProfileLevelingData = nullptr;
  ::profile::CollectionsSettings* CollectionsSettings = nullptr;
  ::services::TikTokServiceData* TikTokServiceData = nullptr;
  ::minigames::RacesSettings* RacesSettings = nullptr;
  ::skins::ItemSkinsConfig* ItemSkinsConfig = nullptr;

  // Null until the deferred configurations have been loaded. Who reads too early must cope, and is reported once.
  shop::RentInventoryConfig* RentInventoryConfig() const;
  wanted::ZonesSettings* ZonesSettings() const;
  world::HidingActivitiesConfig* HidingActivitiesConfig() const;
  void SetDeferredConfigs(shop::RentInventoryConfig* rentInventoryConfig,
                          wanted::ZonesSettings* zonesSettings,
                          world::HidingActivitiesConfig* hidingActivitiesConfig);

  void Fields(engine::Archive& a) override;
  void Check(const std::function<void(std::string)>& report) const override;

 private:
  shop::RentInventoryConfig* _rentInventoryConfig = nullptr;
  wanted::ZonesSettings* _zonesSettings = nullptr;
  world::HidingActivitiesConfig* _hidingActivitiesConfig = nullptr;
};

}  // namespace core
