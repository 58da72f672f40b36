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
  SbpProvider(state::SaveMachine&, state::EventMachine&, state::InventoryMachine&, shop::GiftsProvider&,
              state::Storage<SbpStorage>&, SbpServiceData*, core::RegistrationProvider&,
              core::SessionTimerProvider&, state::CountersProvider&, services::AdvertsProvider&,
              story::TutorialProvider&, state::Storage<SbpDqStorage>& questsStorage, SbpDqServiceData*,
              profile::MemesProvider&, story::MissionsProvider&, shop::ShopProvider&,
              profile::ProfileLevelingProvider&, core::SettingsProvider&, shop::UniteShopProvider&,
              skins::SkinCoinRewards&)
      : dailyQuestsProvider(questsStorage) {}
  void Initialize() {}
  engine::Event<const SbpScreenEvent&> OnScreenCreatedEvent, OnScreenDisposedEvent;
  ui::ButtonPresenterPtr CreateEntryButtonPresenter(engine::Node& view) {
    view.SetActive(false);
    return nullptr;
  }
  ui::ButtonPresenterPtr CreateQuestEntryButtonPresenter(engine::Node& view) {
    view.SetActive(false);
    return nullptr;
  }
  void Dispose() {}

  SbpDataProvider dataProvider;
  SbpDqProvider dailyQuestsProvider;
};

}  // namespace passes
