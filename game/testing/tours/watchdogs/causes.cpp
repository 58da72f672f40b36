/*
 * Turns the state of the game into a list of plain names for what is going on, so that
 * AftermathWatch can compare what a thing came with against what goes on now. One list comes from
 * the game's machines, handlers and scene, the other from the story and its tutorial. Nothing is
 * kept between calls. The names are matched as text, so a cause must be spelt alike each time, and
 * none may be called "the scene", which the watch keeps for itself.
 */
#include "game/testing/tours/watchdogs/causes.h"

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/scene/scene.h"
#include "game/adventures/adventure_handler.h"
#include "game/adventures/pet_eggs/pet_egg_carrier.h"
#include "game/adventures/pet_eggs/pet_eggs_handler.h"
#include "game/core/catalogues/unit_settings.h"
#include "game/minigames/mini_game_machine.h"
#include "game/npc/spawning/spawn_manager.h"
#include "game/npc/spawning/unit_manager.h"
#include "game/npc/units/human_bot_unit.h"
#include "game/player/player_handler.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/state/inventory/items.h"
#include "game/state/modes/game_machine.h"
#include "game/state/modes/player_machine.h"
#include "game/story/missions/i_mission.h"
#include "game/testing/story/pupil.h"
#include "game/testing/story/story_player.h"
#include "game/ui/phone/smartphone_module.h"
#include "game/vehicles/features/seats/i_enterable_vehicle.h"
#include "game/wanted/zones/jet/zone_jet_chase.h"
#include "game/wanted/zones/zones_handler.h"

namespace game::test::tours {

bool HasEnemies(scene::GamePlayHandler& game) {
  // A hunter's order counts at once, before anyone is chasing him.
  if (game.MiniGameMachine->HunterState.IsOrder()) return true;
  const auto& zones = *game.Find<wanted::ZonesHandler>();
  // A zone that is not found counts as unguarded, and soldiers who are merely at their posts do
  // not count.
  auto isGuarded = [&](wanted::ZoneType type) {
    const wanted::ZoneModel* zone = zones.Find(type);
    return zone && std::ranges::any_of(zone->Soldiers().Soldiers(),
                                       [](auto& soldier) { return soldier->IsChasingPlayer(); });
  };
  // Gangs idle at their glows, and bands on the islands.
  const auto& people = game.Find<npc::SpawnManager>()->Npc.Spawned();
  // The template is tested before its type is read, as a unit may have none.
  const bool hasGang = std::ranges::any_of(people, [](npc::HumanBotUnit* unit) {
    return unit->IsActive() && unit->Template() && unit->Template()->unitType == core::UnitType::Rampage;
  });
  return hasGang || zones.JetChase().Jet() || isGuarded(wanted::ZoneType::MilitaryBase) ||
         isGuarded(wanted::ZoneType::Airport);
}

Causes WhatGoesOn(scene::GamePlayHandler& game) {
  Causes causes;
  // Adds the name if the condition holds. Both arguments are worked out in any case, so a name
  // must be obtainable even when it is not added.
  auto add = [&](bool goesOn, const std::string& what) {
    if (goesOn) causes.push_back(what);
  };
  const player::PlayerHandler& player = *game.PlayerHandler;
  // Goes through the enumeration itself, so a new kind of job is covered without a change here. A
  // value without a state is skipped by the null test.
  for (const auto& [value, name] : NamesOf(core::MiniGameType()).All()) {
    const state::BaseState* job = game.MiniGameMachine->GetState(core::MiniGameType(value));
    add(job && job->IsActive(), name);
  }
  // Any state but exploration goes by this name.
  add(!game.Machine->ExplorationState.IsActive(), "the police");
  add(HasEnemies(game), "enemies");
  add(!game.PlayerMachine->ExplorationState.IsActive(),
      engine::NameOf(game.PlayerMachine->GetCurrentState()));
  add(player.GetCurrentVehicle(), "his vehicle");
  add(game.Find<adventures::AdventureHandler>()->IsActive(), "an adventure");
  const auto* egg = game.Find<adventures::PetEggsHandler>()->Carrier();
  add(egg && egg->Held(), "an egg");
  // On foot but not in the normal walking state is taken for holding up the camera, and is listed
  // under the phone.
  const bool isAtCamera = player.IsWalker() && !game.PlayerMachine->WalkingNormalState.IsActive();
  const auto* phone = game.Find<ui::SmartphoneModule>();
  add(isAtCamera || (phone && phone->IsOpen()), "his phone");  // also while it is still on its way up
  add(player.IsSwimming(), "swimming");
  // What he has chosen on the map, and what he has called.
  for (const char* own : {"Radar GPS Destination", "Called vehicle"})
    add(engine::TheScenes().Active().Find(own), own);
  // Slowed time counts as well: a scale of 0.5 is a pause here, as it is in AftermathWatch.
  add(player.IsPaused() || engine::TheClock().TimeScale() < 1, "a pause");
  return causes;
}

// Gives no more than two names, the mission step and the pupil's step, and an empty list when
// neither is there.
Causes WhatTheStoryWants() {
  Causes causes;
  if (story::IMission* step = CurrentStoryStep()) causes.push_back(step->GetID());
  if (!Pupil::Step().empty()) causes.push_back(Pupil::Step());
  return causes;
}

}  // namespace game::test::tours
