// The tourist among beasts, gangs and on islands.

#include "engine/math/measures.h"
#include "game/adventures/adventure_handler.h"
#include "game/adventures/biome_settings.h"
#include "game/adventures/pet_eggs/pet_egg_carrier.h"
#include "game/adventures/pet_eggs/pet_eggs_handler.h"
#include "game/core/catalogues/unit_settings.h"
#include "game/minigames/mini_game_machine.h"
#include "game/minigames/rampage/loot/rampage_loot_box.h"
#include "game/npc/spawning/spawn_manager.h"
#include "game/npc/spawning/unit_manager.h"
#include "game/npc/units/human_bot_unit.h"
#include "game/pets/body/pet_bot_unit.h"
#include "game/player/player_handler.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/objects/game_objects.h"
#include "game/skins/items/rabbit/rabbit_view.h"
#include "game/testing/fighter.h"
#include "game/testing/islander.h"
#include "game/testing/tours/sight.h"
#include "game/testing/tours/tourist.h"
#include "game/world/city/city.h"

namespace game::test::tours {
namespace {

using world::PlaceKind;

// The units belong to the spawn manager and may be gone later. The errands below therefore hand
// Fighter a function that asks again, and not a list.
std::vector<npc::HumanBotUnit*> FoesNear(Vec3 place) {
  constexpr float kSees = 35;  // metres
  std::vector<npc::HumanBotUnit*> foes;
  for (npc::HumanBotUnit* unit : RunningGame()->Find<npc::SpawnManager>()->Npc.Spawned()) {
    // The template may be null and is tested before its type is read.
    const bool isFoe =
        unit->IsActive() && unit->Template() && unit->Template()->unitType == core::UnitType::Rampage;
    if (isFoe && Vec3::Distance(unit->Position(), place) < kSees) foes.push_back(unit);
  }
  return foes;
}

}  // namespace

// Strokes, feeds and commands it, or rides it.
void Tourist::SeeToHisPet() {
  CommandPet(_hands.Any(std::array{"ride", "dig", "pet", "poop", "bank", "moving", "aggression"}));
}

// Up to eight rounds of walking to the pet and pressing what is offered. The command is the name
// of a button.
void Tourist::CommandPet(const char* command) {
  if (!StepOut()) return;
  for (int tries = 0; tries < 8 && IsOnFoot(); ++tries) {
    const auto& pets = RunningGame()->Find<npc::SpawnManager>()->Pet.Spawned();
    if (pets.empty()) return _hands.run.Seconds(1);
    // A copy, which does not follow the pet. If it has walked off, the next round reads the place
    // again, and the 5 seconds below keep him from chasing an old one for long.
    const Vec3 pet = pets.front()->Position();
    for (double end = _hands.diary.Seconds() + 5;
         Vec3::Distance(pet, Feet()) > 2.5f && _hands.diary.Seconds() < end;)
      way.WalkAlong(way.WayTo(pet));
    way.LetGo();
    AimAt(pet + Vec3::Up() * 0.4f, 0.5);
    for (const char* button : {"Feed", "Revive", "Command"}) {
      if (_hands.Tap(button)) _hands.Wait(0.2f, 1);
    }
    if (_hands.Tap(command)) _hands.Wait(0.5f, 5);
    // The ride command may have put him on the pet. IsOnFoot would then end the loop, so the ride
    // is played out here.
    if (driver.Vehicle()) return Joyride();
  }
}

bool Tourist::SeesARabbit() const {
  constexpr float kNear = 40;  // metres
  const engine::Node* rabbit = engine::TheScenes().Active().Find("Coin rabbit");
  return rabbit && Vec3::Distance(rabbit->Position(), Feet()) < kNear;
}

// It is a little slower than he is, and any hit counts.
void Tourist::CatchARabbit() {
  // Without free hands he could neither run nor hit.
  if (!StepOut()) return;
  while (SeesARabbit() && IsWalking()) {
    const Vec3 rabbit = scene::GameObjects::GetSceneObject<skins::RabbitView>()->GetNode().Position();
    // Farther than 3 metres he only runs. The path goes on 3 metres past the rabbit: from 10
    // metres away it ends 13 metres from him. The place is read again each round, so the path
    // follows the rabbit.
    if (const Vec3 there = rabbit - Feet(); there.Length() > 3) {
      Wayfinder::Path path = way.WayTo(rabbit);
      path.push_back(rabbit + there.Normalized() * 3);  // nobody slows down who wants to catch it
      way.WalkAlong(path);
      continue;
    }
    AimAt(rabbit + Vec3::Up() * 0.3f, 0.2);
    _hands.For(0.3, [&] { _hands.Hold("Fire"); });
    // Lets go, so that the next round is a new press and not one long one.
    _hands.Hold(nullptr);
  }
  LetGo();
}

void Tourist::FightAGang() {
  const minigames::MiniGameMachine& jobs = *RunningGame()->MiniGameMachine;
  // If a fight is already on, he joins it where he stands and does not walk to another.
  if (!jobs.RampageState.IsActive() && !GoTo(_hands.Any(City().FindAll(PlaceKind::Rampage))->position, 3))
    return;
  _hands.run.Seconds(4);
  // No control after these seconds means that a screen is open. Closing it is tried in six of ten
  // cases, and Deal sees to whatever is left.
  if (!HasControl()) {
    if (_hands.random.Chance(0.6f)) _hands.Tap("Close");
    Deal();
  }
  Fighter fighter(*this, [this] { return FoesNear(Feet()); });
  while (jobs.RampageState.IsActive() && IsWalking()) {
    if (IsPaused()) FindBack();
    fighter.Round();
  }
  // Also after a lost or broken-off fight; without a box it does nothing.
  OpenABox();
}

void Tourist::OpenABox() {
  const auto boxes = scene::GameObjects::GetSceneObjects<minigames::RampageLootBox>();
  // Deal comes only after the box was really used, as there is nothing to choose before.
  if (!boxes.empty() && UseThingAt(_hands.Any(boxes)->GetNode().Position(), 2)) Deal();
}

void Tourist::SailToAnIsland() {
  if (!StepOut()) return;
  Islander islander(_hands.run, _hands.Any(std::array{"mushroom", "frost", "ash"}));
  _hands.diary.Count(Deed::ShortCuts);
  islander.Play(600);
}

void Tourist::StealAnEgg() {
  auto& eggs = *RunningGame()->Find<adventures::PetEggsHandler>();
  // There may be no carrier, and then there is nothing to steal with.
  if (!eggs.Carrier()) return;
  // He may be handed the game with an egg already in his arms, and then only the way home is left.
  if (!eggs.Carrier()->Held()) {
    const Vec3 nest = _hands.Any(City().FindAll(PlaceKind::EggNest))->position;
    // Stops 9 metres short to fight the guards first. The fight may carry him off, so he walks up
    // again, to 2.8 metres, before he reaches for the egg.
    if (!GoTo(nest, 9)) return;
    Fighter fighter(*this, [this] { return FoesNear(Feet()); });
    fighter.FightOn(40);
    if (!GoTo(nest, 2.8f)) return;
    AimAt(nest + Vec3::Up() * 0.3f, 1);
    if (!Reaches("Use")) return;
    // The time is drawn and may be too short, so Held is asked again below.
    _hands.For(_hands.random.Range(3.0f, 14.0f), [&] { _hands.Hold("Use"); });
    _hands.Hold(nullptr);
  }
  // One time in five he keeps the egg and goes on to something else with it.
  if (eggs.Carrier()->Held() && _hands.random.Chance(0.8f))
    UseThingAt(City().Find("egg_base").position, 2.5f);
}

}  // namespace game::test::tours
