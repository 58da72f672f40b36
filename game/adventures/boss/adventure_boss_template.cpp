#include "game/adventures/boss/adventure_boss_template.h"

#include "engine/data/archive.h"
#include "game/adventures/boss/adventure_boss.h"
#include "game/npc/brain/npc_brain.h"

ENGINE_ASSET(adventures::AdventureBossTemplate);

namespace adventures {

void AdventureBossTemplate::Fields(engine::Archive& a) {
  BeastTemplate::Fields(a);
  boss.Fields(a);
}

void AdventureBossTemplate::AddBody(engine::Node& root, npc::NpcBrain& brain,
                                    const npc::MadeBody& made) const {
  BeastTemplate::AddBody(root, brain, made);
  brain.GetNode().AddComponent<AdventureBoss>(brain, boss);
}

}  // namespace adventures
