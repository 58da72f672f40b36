#pragma once

#include "game/core/forward.h"
#include "game/state/save_machine.h"

namespace passes {

class SbpDailyQuestsProvider;

// Not built yet: there is no starter pass.
class SbpProvider {
 public:
  SbpProvider(state::SaveMachine&, state::EventMachine&, state::InventoryMachine&, shop::GiftsProvider&,
              state::Storage<SbpStorage>&, SbpServiceData*, core::RegistrationProvider&,
              core::SessionTimerProvider&, state::CountersProvider&, services::AdvertsProvider&,
              story::TutorialProvider&, state::Storage<SbpDqStorage>&, SbpDqServiceData*,
              profile::MemesProvider&, story::MissionsProvider&, shop::ShopProvider&,
              profile::ProfileLevelingProvider&, core::SettingsProvider&, shop::UniteShopProvider&,
              skins::SkinCoinRewards&) {}
  void Initialize() {}
  void Dispose() {}
  SbpDailyQuestsProvider* dailyQuestsProvider = nullptr;
};

}  // namespace passes
