/*
 * Makes a pack of guards out of the spawn group beside a nest. ReserveGroups switches those groups
 * off ahead of spawning; the constructor finds them by the same search, takes only the places and
 * settings of their units, and builds the packs. From then on the frame update and the player's
 * damage event are passed on to the packs. A nest without a group near it simply gets no pack.
 */
#include "game/adventures/pet_eggs/guards/pet_egg_guards.h"

#include "game/adventures/pet_eggs/pet_egg_view.h"
#include "game/npc/spawning/groups/spawn_group.h"
#include "game/npc/units/unit_data.h"
#include "game/player/health/player_damage.h"
#include "game/player/movement/default_movement.h"
#include "game/player/player_handler.h"
#include "game/scene/objects/game_objects.h"

namespace adventures {

using npc::UniversalSpawnGroup;

// The one beside the nest.
UniversalSpawnGroup* PetEggGuards::FindGroup(engine::Vec3 point) {
  UniversalSpawnGroup* nearest = nullptr;
  // The search radius is the first distance to beat, so a group at exactly 12 m still counts.
  // Groups at 9 m and 5 m give the second; with none in range the result is null.
  float least = GroupSearchRadius;
  for (UniversalSpawnGroup* group : scene::GameObjects::GetSceneObjects<UniversalSpawnGroup>()) {
    float distance = engine::Vec3::Distance(group->GetPosition(), point);
    if (distance <= least) least = distance, nearest = group;
  }
  return nearest;
}

void PetEggGuards::ReserveGroups(const std::vector<engine::Ref<engine::Node>>& nests) {
  for (const auto& nest : nests) {
    // A nest whose node is gone counts as having no group.
    if (UniversalSpawnGroup* group = nest ? FindGroup(nest->Position()) : nullptr) group->SetEnabled(false);
  }
}

PetEggGuards::PetEggGuards(const Links& links, const std::vector<Nest>& nests)
    : _links(links), _highlighter(links.config.Guards.attackerHighlight), _corpses(links.npcManager) {
  engine::Node& player = links.playerHandler.GetPlayerController()->GetNode();
  _playerDamage = player.GetFirstBelow<player::PlayerDamage>(true);
  for (const Nest& nest : nests) {
    UniversalSpawnGroup* group = FindGroup(nest.point->Position());
    if (!group) continue;
    group->SetEnabled(false);
    std::vector<PetEggGuardPack::Spot> spots;
    for (const npc::UnitData* unit : group->GetUnits()) {
      engine::Vec3 at = unit->GetNode().Position();
      // Home looks away from the nest, with the height left out so that the guard stands upright:
      // a unit 2 m east of the nest and 1 m above it faces due east.
      spots.push_back(
          {unit->Settings(), {at, engine::Quat::LookRotation((at - nest.point->Position()).Flat())}});
    }
    // The pack keeps references to _highlighter and _corpses. Both are declared before _packs and
    // so outlive it; keep that order.
    _packs.push_back(std::make_unique<PetEggGuardPack>(
        spots, PetEggGuardPack::Links{*nest.point, *nest.egg, links.carrier, links.playerHandler,
                                      _playerDamage.Get(), links.npcManager, links.config.Guards,
                                      links.config.Pickup, _highlighter, _corpses}));
  }
  // Without the damage component the packs still work, they just don't hear who hurt the player.
  if (!_playerDamage) return;
  _listening.Add(_playerDamage->OnDamaged, [this] {
    for (auto& pack : _packs) pack->OnPlayerDamaged(_playerDamage->GetLastAttacker());
  });
}

void PetEggGuards::UpdateFrame() {
  engine::Vec3 player = _links.playerHandler.GetMovingTransform()->Position();
  float runSpeed = _links.playerHandler.GetPlayerController()->defaultMovement->runSpeed;
  for (auto& pack : _packs) pack->UpdateFrame(player, runSpeed);
  _corpses.UpdateFrame();
}

void PetEggGuards::Dispose() {
  // Listening ends first, so that a late hit can't reach a pack already put to sleep.
  _listening.Clear();
  for (auto& pack : _packs) pack->Sleep();
  _corpses.ReleaseAll();
}

}  // namespace adventures
