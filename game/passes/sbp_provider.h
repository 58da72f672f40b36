#pragma once

#include "game/passes/pass_provider.h"
#include "game/passes/quests/sbp_dq_provider.h"
#include "game/passes/seasons/sbp_data_provider.h"
#include "game/state/storage/storage.h"

namespace shop {
enum class PurchaseResponse : int;
}

namespace passes {

struct SbpStorage;

// The starter pass. Levels of it can be bought.
class SbpProvider : public PassProvider {
 public:
  SbpProvider(state::SaveMachine& save, state::EventMachine& events, state::InventoryMachine& inventory,
              shop::GiftsProvider& gifts, state::Storage<SbpStorage>& storage, SbpServiceData* data,
              core::RegistrationProvider& registration, core::SessionTimerProvider& timer,
              state::CountersProvider& counters, services::AdvertsProvider&, story::TutorialProvider&,
              state::Storage<SbpDqStorage>&, SbpDqServiceData* quests, profile::MemesProvider& memes,
              story::MissionsProvider& missions, shop::ShopProvider& shop,
              profile::ProfileLevelingProvider& levels, core::SettingsProvider&,
              shop::UniteShopProvider& uniteShop, skins::SkinCoinRewards& skinCoins);
  void Initialize();
  void Dispose();
  SbpProvider* AsStarterPass() override { return this; }

  // A product was granted while a season runs; with what he had open of the window.
  engine::Event<const shop::ProductItemData&, const PassScreenEvent&> OnProductItemPurchasedEvent;

  const SbpServiceData& GetData() const { return dataProvider.GetData(); }
  shop::ShopProvider& GetShopProvider() const { return _shop; }
  void ShowBalance();  // closes the window and leads to where money is had
  // Refuses when no level is left to buy.
  shop::PurchaseResponse BuyLevels(const shop::ProductItemData& product);

  SbpDqProvider dailyQuestsProvider;
  SbpDataProvider dataProvider;

 private:
  state::SaveMachine& _save;
  state::Storage<SbpStorage>& _storage;
  shop::ShopProvider& _shop;
  shop::UniteShopProvider& _uniteShop;
  core::Subscriptions _listening;
};

}  // namespace passes
