#pragma once

#include "game/core/base/forward.h"
#include "game/passes/quests/daily_quests_provider.h"
#include "game/passes/quests/sbp_dq_storage.h"

namespace passes {

// The starter pass's daily quests.
class SbpDqProvider : public DailyQuestsProvider {
 public:
  SbpDqProvider(state::SaveMachine& save, SbpDqServiceData& data, state::InventoryMachine& inventory,
                core::SessionTimerProvider& timer, shop::GiftsProvider& gifts, profile::MemesProvider& memes,
                story::MissionsProvider& missions);
  const SbpDqServiceData& Data() const { return _data; }

 private:
  const SbpDqServiceData& _data;
};

}  // namespace passes
