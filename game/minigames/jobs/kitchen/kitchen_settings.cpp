#include "game/minigames/jobs/kitchen/kitchen_settings.h"

#include "engine/data/archive.h"
#include "game/core/time/worker_settings.h"

ENGINE_ASSET(minigames::KitchenSettings);
ENGINE_ASSET(minigames::KitchenManagerData);

namespace minigames {

void KitchenSettings::Fields(engine::Archive& a) {
  a("waitingWorker", waitingWorker)("cookingWorker", cookingWorker);
  a("orderWorker", orderWorker)("leaveWorker", leaveWorker);
}

void KitchenManagerData::Fields(engine::Archive& a) { a("settings", settings); }

}  // namespace minigames
