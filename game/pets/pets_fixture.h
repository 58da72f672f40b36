#pragma once
// A player in the street who gets a pet, for the tests and benchmarks of pets.

#include <optional>

#include "engine/content/content.h"
#include "game/pets/mind/pet_controller.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/state/inventory/items.h"
#include "game/testing/driver.h"
#include "game/testing/saved_game.h"
#include "game/testing/story/story_player.h"

namespace pets::test {

using engine::Vec2;
using engine::Vec3;

struct PetOwner {
  scene::GamePlayHandler& Game() const { return *scene::GamePlayHandler::Instance; }
  PetController& Pets() const { return *Game().Find<PetController>(); }
  state::InventoryMachine& Inventory() const { return *Game().InventoryMachine; }
  static state::ItemObject* Item(const char* key) {
    return engine::TheContent().Find<state::ItemObject>(key);
  }
  PetBotUnit& Get(const char* item) {
    Inventory().AddItem(Item(item), 1);
    return Wait();
  }
  PetBotUnit& Wait() {
    run.WaitFor("the pet", [&] { return Pets().Unit() != nullptr; });
    return *Pets().Unit();
  }
  float Distance() const { return Vec3::Distance(Pets().GetAttacker()->Position(), walker->Feet()); }
  void Start(const game::test::SavedGame& save = {}) {
    save.Store();
    game::test::KeepStoryAway();
    walker.emplace(run);
    walker->PutAt({-99.5f, 0.1f, 97}, 0);
    driver.emplace(run, *walker);
  }
  // He goes to his pet and looks at it until it offers this.
  bool LookFor(const char* button) {
    const bool isOffered = run.engine.RunUntil(
        [&] {
          driver->LookAt(Pets().GetAttacker()->Position() + Vec3(0, 0.4f, 0));
          Distance() > 3 ? walker->Push({0, 1}) : walker->LetGo();
          return game::test::CanTap(button);
        },
        30);
    driver->LetGo();
    walker->LetGo();
    return isOffered;
  }

  engine::test::GameRun run;
  std::optional<game::test::Walker> walker;
  std::optional<game::test::Driver> driver;
};

}  // namespace pets::test
