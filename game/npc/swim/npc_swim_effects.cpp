// Gives everybody who is spawned the scene's foam and sound for swimming.

#include "game/npc/spawning/spawn_manager.h"
#include "game/npc/units/human_bot_unit.h"
#include "game/scene/gameplay/game_manager_data.h"
#include "game/scene/gameplay/game_play_handler.h"

namespace npc {
namespace {

// Ties the spawning of people to their swimming effects. It owns neither the manager nor the
// config, so both must outlive it, and only those spawned while it listens are served.
class NpcSwimEffects : public engine::Tracked {
 public:
  NpcSwimEffects(UnitManager<HumanBotUnit>& people, const scene::WaterEffectsConfig* effects)
      : _people(people), _effects(effects) {}
  void AddListeners() { _people.OnSpawnedEvent.Add(this, &NpcSwimEffects::OnNpcSpawned); }
  void RemoveListeners() { _people.OnSpawnedEvent.Remove(this, &NpcSwimEffects::OnNpcSpawned); }

 private:
  void OnNpcSpawned(HumanBotUnit& unit) { unit.SetSwimEffects(_effects); }

  UnitManager<HumanBotUnit>& _people;
  const scene::WaterEffectsConfig* _effects;
};

// Built from the running game, which must already have its SpawnManager, since the people are
// taken from it by reference.
const scene::SceneObject<NpcSwimEffects> row("NpcSwimEffects", [](scene::GamePlayHandler& game) {
  return std::make_unique<NpcSwimEffects>(game.Find<SpawnManager>()->Npc, game.Data->WaterEffectsConfig);
});

}  // namespace
}  // namespace npc
