#pragma once

#include "game/npc/brain/npc_targets.h"
#include "game/player/health/player_health.h"

namespace player {

// People take notice of the player again when he has been healed.
class PlayerNpcAiObserver : public engine::Tracked {
 public:
  explicit PlayerNpcAiObserver(HealthManager& health) : _health(health) {}
  void AddListeners() { _health->OnHeal.Add(this, &PlayerNpcAiObserver::OnHeal); }
  void RemoveListeners() {
    if (_health) _health->OnHeal.Remove(this, &PlayerNpcAiObserver::OnHeal);
  }

 private:
  void OnHeal() { npc::NpcTargets::ClearIgnored(); }
  engine::Ref<HealthManager> _health;
};

}  // namespace player
