#pragma once

#include "game/adventures/boss/adventure_boss_settings.h"
#include "game/npc/beasts/beast_template.h"

namespace adventures {

// A beast that is an island's boss (content/adventures/bosses.json).
class AdventureBossTemplate : public npc::BeastTemplate {
 public:
  AdventureBossSettings boss;
  void Fields(engine::Archive& a) override;

 protected:
  void AddBody(engine::Node& root, npc::NpcBrain& brain, const npc::MadeBody& made) const override;
};

}  // namespace adventures
