#include "game/npc/ai/npc_ai_pool_manager_data.h"

#include "engine/data/archive.h"
#include "game/core/time/worker_settings.h"

ENGINE_ASSET(npc::NpcAiPoolManagerData);

namespace npc {

void NpcAiPoolManagerData::Fields(engine::Archive& a) {
  a("monitoring", monitoring)("maxDistance", maxDistance);
}

}  // namespace npc
