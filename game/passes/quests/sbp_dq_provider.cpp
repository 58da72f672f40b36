#include "game/passes/quests/sbp_dq_provider.h"

#include "game/core/config/config.h"
#include "game/core/config/config_provider.h"
#include "game/passes/pass_service_data.h"
#include "game/state/saved_game/save_machine.h"

namespace passes {

SbpDqProvider::SbpDqProvider(state::SaveMachine& save, SbpDqServiceData& data,
                             state::InventoryMachine& inventory, core::SessionTimerProvider& timer,
                             shop::GiftsProvider& gifts, profile::MemesProvider& memes,
                             story::MissionsProvider& missions)
    : DailyQuestsProvider({.storage = *save.SbpDqStorage,
                           .record = [&save]() -> QuestsStorage& { return save.SbpDqStorage->GetData(); },
                           .inventoryStorage = *save.InventoryStorage,
                           .inventory = inventory,
                           .timer = timer,
                           .data = data,
                           .config = core::ConfigProvider::Config->QuestsConfig},
                          {data, core::ConfigProvider::Config->QuestsConfig, gifts, memes, missions},
                          std::make_unique<WeightedDrawing>(data)),
      _data(data) {}

}  // namespace passes
