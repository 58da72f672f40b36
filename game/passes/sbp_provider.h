#pragma once

#include "engine/base/event.h"
#include "engine/scene/node.h"
#include "game/core/base/forward.h"
#include "game/passes/sbp_data_provider.h"
#include "game/passes/sbp_dq_provider.h"
#include "game/state/storage/storage.h"
#include "game/ui/button_presenter.h"

namespace passes {

struct SbpScreenEvent;
struct SbpStorage;

// Not built yet: there is no starter pass.
class SbpProvider {
 public:
  SbpProvider(state::SaveMachine& save, state::EventMachine&, state::InventoryMachine& inventory,
              shop::GiftsProvider& gifts, state::Storage<SbpStorage>&, SbpServiceData*,
              core::RegistrationProvider&, core::SessionTimerProvider& timer, state::CountersProvider&,
              services::AdvertsProvider&, story::TutorialProvider&, state::Storage<SbpDqStorage>&,
              SbpDqServiceData* quests, profile::MemesProvider& memes, story::MissionsProvider& missions,
              shop::ShopProvider&, profile::ProfileLevelingProvider&, core::SettingsProvider&,
              shop::UniteShopProvider&, skins::SkinCoinRewards&)
      : dailyQuestsProvider(save, *quests, inventory, timer, gifts, memes, missions) {}
  void Initialize() { dailyQuestsProvider.Initialize(dataProvider); }
  engine::Event<const SbpScreenEvent&> OnScreenCreatedEvent, OnScreenDisposedEvent;
  ui::ButtonPresenterPtr CreateEntryButtonPresenter(engine::Node& view) {
    view.SetActive(false);
    return nullptr;
  }
  ui::ButtonPresenterPtr CreateQuestEntryButtonPresenter(engine::Node& view) {
    view.SetActive(false);
    return nullptr;
  }
  void Dispose() { dailyQuestsProvider.Dispose(); }

  SbpDataProvider dataProvider;
  SbpDqProvider dailyQuestsProvider;
};

}  // namespace passes
