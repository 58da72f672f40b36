#pragma once
// All packs of guards. Each comes from the group of people that stands beside its nest in the city's data; the city's own
// spawners leave these groups alone.

#include <memory>
#include <vector>

#include "game/adventures/enemies/adventure_corpses.h"
#include "game/adventures/pet_eggs/guards/pet_egg_guard_pack.h"
#include "game/core/screens/subscriptions.h"
#include "game/map/navigation/object_highlighter.h"

namespace npc {
class UniversalSpawnGroup;
}
namespace player {
class PlayerDamage;
}

namespace adventures {

class PetEggGuards {
 public:
  static constexpr float GroupSearchRadius = 12;  // metres from the nest

  struct Nest {
    engine::Ref<engine::Node> point;
    engine::Ref<PetEggView> egg;
  };
  struct Links {
    const PetEggsConfig& config;
    npc::UnitManager<npc::HumanBotUnit>& npcManager;
    player::PlayerHandler& playerHandler;
    PetEggCarrier& carrier;
  };
  PetEggGuards(const Links& links, const std::vector<Nest>& nests);

  // Before anybody is spawned.
  static void ReserveGroups(const std::vector<engine::Ref<engine::Node>>& nests);
  void UpdateFrame();
  void Dispose();
  const std::vector<std::unique_ptr<PetEggGuardPack>>& Packs() const { return _packs; }

 private:
  static npc::UniversalSpawnGroup* FindGroup(engine::Vec3 point);

  const Links _links;
  const map::ObjectHighlighter _highlighter;
  AdventureCorpses _corpses;
  engine::Ref<player::PlayerDamage> _playerDamage;
  std::vector<std::unique_ptr<PetEggGuardPack>> _packs;
  core::Subscriptions _listening;
};

}  // namespace adventures
