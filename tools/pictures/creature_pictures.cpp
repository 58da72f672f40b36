// Pictures of beasts, giants and pets in the street, for those who make them:
//   creature_pictures FOLDER [row UNIT,UNIT... | walk UNIT | blow UNIT | pets UNIT,UNIT... | pet ITEM | down ITEM |
//                             fight ITEM | ride ITEM | wheel ITEM | hour HOUR | invade KIND | stand KIND]...
// UNIT is one of content/units/creatures.json, ITEM a pet of content/items/pets.json, both without their folder.

#include <fmt/core.h>

#include <cmath>
#include <sstream>

#include "engine/content/content.h"
#include "engine/render/cameras/virtual_camera.h"
#include "engine/render/renderer.h"
#include "game/core/catalogues/unit_settings.h"
#include "game/map/mini_map_module.h"
#include "game/minigames/rampage/invasion/invasion_data.h"
#include "game/minigames/rampage/invasion/invasion_handler.h"
#include "game/minigames/rampage/invasion/invasion_unit_controller.h"
#include "game/npc/brain/npc_brain.h"
#include "game/npc/puppet/puppet.h"
#include "game/npc/spawning/spawn_manager.h"
#include "game/npc/units/human_bot_unit.h"
#include "game/pets/body/pet_bot_unit.h"
#include "game/pets/body/pet_view.h"
#include "game/pets/mind/pet_controller.h"
#include "game/pets/upgrades/progression_screen_data.h"
#include "game/player/health/player_health.h"
#include "game/player/player_handler.h"
#include "game/scene/day_night/day_night_cycle_handler.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/shop/rent/inventory/rent_inventory_provider.h"
#include "game/state/events/event_machine.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/state/inventory/items.h"
#include "game/testing/driver.h"
#include "game/testing/story/story_player.h"
#include "game/world/city/city.h"

namespace {

using engine::Vec2;
using engine::Vec3;

struct Studio {
  explicit Studio(std::string folder) : folder(std::move(folder)) {
    engine::TheRenderer().skipsFrames = true;
    walker.PutAt({-140, 0, -5}, 0);
    run.Seconds(14);  // the street has told what it had to tell
    health = game.PlayerHandler->GetHealthManager();
    hurt.Add(health->OnDamage, [this] {
      const engine::Node* by = health->LastAttacker();
      fmt::print("The player has {} left after {}\n", health->Health(), by ? by->name : "somebody");
    });
  }
  void Snap(const std::string& name, double after) {
    run.Seconds(after);
    engine::TheRenderer().SavePicture(fmt::format("{}/{}.png", folder, name));
    run.engine.Frames(1);
  }
  npc::HumanBotUnit& Spawn(const std::string& name, Vec2 away, float yaw) {
    auto* settings = engine::TheContent().Find<core::UnitSettings>("units/" + name);
    if (!settings) throw engine::InvalidOperation("There is no unit " + name);
    const Vec3 at = walker.Feet() + Vec3(away.x, 0, away.y);
    auto task = game.Find<npc::SpawnManager>()->Npc.PoolAsync(settings, at, engine::Quat::Yaw(yaw));
    run.engine.RunUntil([&] { return task.IsDone(); }, 5);
    npc::HumanBotUnit& unit = *task.Result();
    unit.SetBehaviour(npc::Behaviour::Passive);
    return unit;
  }

  // From its right, a little in front, as large as the picture holds it.
  void Watch(engine::Node& whom, float height, Vec3 from = {1.6f, 0.5f, 1.3f}) {
    if (eye) eye->Destroy();
    eye = engine::Node::Create("Eye", &whom);
    eye->SetLocalPosition(from * height + Vec3(0, 0.3f, 0));
    eye->LookAt(whom.Position() + Vec3(0, 0.45f * height, 0));
    eye->AddComponent<engine::VirtualCamera>();
  }
  void Watch(npc::HumanBotUnit& unit, Vec3 from = {1.6f, 0.5f, 1.3f}) {
    const float head = unit.Puppet()->Head().Body().WorldCenterOfMass().y - unit.Position().y;
    Watch(*unit.Model(), std::max(0.9f, 1.3f * head), from);
  }

  void Row(const std::string& names) {
    std::istringstream list(names);
    float x = 0;
    npc::HumanBotUnit* middle = nullptr;
    for (std::string name; std::getline(list, name, ','); x += 1.3f) {
      auto& unit = Spawn(name, {x, 3}, 0);
      if (x < 4) middle = &unit;
    }
    Watch(*middle->Model(), 1, {0.8f, 1, 4.5f});
    Snap("row", 1.5);
  }
  void Walk(const std::string& name) {
    npc::HumanBotUnit& unit = Spawn(name, {-2, 2.5f}, 90);
    unit.WalkTo(walker.Feet() + Vec3(20, 0, 2.5f), 0.5f);
    Watch(unit);
    for (int i = 0; i < 4; ++i) Snap(fmt::format("walk_{}{}", name, i), 0.45);
    unit.Kill();
    Snap("dead_" + name, 4);
  }
  void Blow(const std::string& name) {
    npc::HumanBotUnit& unit = Spawn(name, {0, 4}, 180);
    unit.SetBehaviour(npc::Behaviour::Aggressive);
    Watch(unit);
    for (int i = 0; i < 6; ++i) Snap(fmt::format("blow_{}{}", name, i), 0.3);
  }

  pets::PetController& Get(const std::string& name) {
    auto* item = engine::TheContent().Find<state::ItemObject>("items/" + name);
    if (!item) throw engine::InvalidOperation("There is no pet " + name);
    game.InventoryMachine->AddItem(item, 1);
    auto& pets = *game.Find<pets::PetController>();
    if (!run.engine.RunUntil([&] { return pets.Unit() != nullptr; }, 20))
      fmt::print("{} does not come\n", name);
    return pets;
  }
  void Pet(const std::string& name) {
    pets::PetController& pets = Get(name);
    Watch(*pets.Unit()->Transform(), std::max(1.0f, 1.5f * pets.Unit()->View()->GetParentColliderSize().y));
    Snap(name, 4);
    pets.Perform(pets::PetAction::Dig);
    Snap(name + "_digs", 0.8);
    pets.Unit()->Kill();
    Snap(name + "_dead", 2.5);
  }
  // Side by side, each looking this way.
  void Pets(const std::string& names) {
    std::istringstream list(names);
    float x = -2.6f;
    for (std::string name; std::getline(list, name, ','); x += 1.5f) {
      auto* settings = engine::TheContent().Find<core::UnitSettings>("units/" + name);
      if (!settings) throw engine::InvalidOperation("There is no unit " + name);
      const Vec3 at = walker.Feet() + Vec3(x, 0, 5);
      auto task = game.Find<npc::SpawnManager>()->Pet.PoolAsync(settings, at, engine::Quat::Yaw(200));
      run.engine.RunUntil([&] { return task.IsDone(); }, 5);
      task.Result()->Brain()->SetEnabled(false);
      task.Result()->Teleport(at, engine::Quat::Yaw(200));
    }
    eye = engine::Node::Create("Eye");
    eye->SetPosition(walker.Feet() + Vec3(0.4f, 1.6f, -0.5f));
    eye->LookAt(walker.Feet() + Vec3(0.7f, 0.8f, 5));
    eye->AddComponent<engine::VirtualCamera>();
    Snap("pets", 0.6);
  }
  // Out cold: what he is told, and where he sees it.
  void Down(const std::string& name) {
    pets::PetController& pets = Get(name);
    pets.Unit()->Kill();
    Snap(name + "_down", 1.5);
    game.RentInventoryProvider->ShowScreen(shop::RentInventoryType::Pets);
    Snap(name + "_inventory", 1.5);
    game.RentInventoryProvider->Dispose();
    game.EventMachine->FireProgressionScreenShown({"pictures", core::ProgressionTypes::Pet});
    Snap(name + "_upgrades", 2);
    run.Tap("Progression/Close");
    game.EventMachine->FireRacesEntered();  // it stays
    walker.PutAt(walker.Feet() + Vec3(0, 0, 40), 180);
    game.EventMachine->FireRacesExited();
    Snap(name + "_left", 3);
    game.MiniMapModule->FullScreen();
    Snap(name + "_map", 1.5);
    game.MiniMapModule->MiniScreen();
  }
  void Fight(const std::string& name) {
    pets::PetController& pets = Get(name);
    npc::HumanBotUnit& foe = Spawn("gangster", {2, 8}, 180);
    foe.SetBehaviour(npc::Behaviour::Aggressive);
    foe.OverrideCombatTarget(game.PlayerHandler->GetAttacker());
    run.engine.RunUntil([&] { return pets.Unit()->CurrentTarget() != nullptr; }, 10);
    Watch(*pets.Unit()->Transform(), 1.2f, {1.8f, 0.6f, 0.6f});
    for (int i = 0; i < 6; ++i) Snap(fmt::format("{}_fights{}", name, i), 0.4);
  }
  void Wheel(const std::string& name) {
    pets::PetController& pets = Get(name);
    game::test::Driver eyes(run, walker);
    run.engine.RunUntil(
        [&] {
          eyes.LookAt(pets.GetAttacker()->Position() + Vec3(0, 0.3f, 0));
          return game::test::CanTap("Command");
        },
        20);
    Snap(name + "_command", 0);
    run.Tap("Command");
    Snap(name + "_wheel", 0.4);
  }
  void Hour(const std::string& hour) {
    game.DayNightCycleHandler->SetDayPercent(
        scene::DayNightCycleHandler::HoursToPercent(std::stof(hour) - 7));
    run.Seconds(0.5);
  }
  void Ride(const std::string& name) {
    pets::PetController& pets = Get(name);
    run.Seconds(3);
    if (!pets.Ride()) fmt::print("{} cannot be ridden now\n", name);
    run.Seconds(1);
    Snap(name + "_ride0", 0.9);
    Watch(*pets.Unit()->Transform(), 3.2f, {1.3f, 0.35f, 1.6f});
    run.finger.Press("Rise");
    Snap(name + "_flies", 2.5);
    run.finger.Release();
    pets.Unit()->Kill();
    Snap(name + "_falls", 0.5);
    Snap(name + "_crashed", 5);
  }

  void Invade(const std::string& name) {
    auto* data = engine::TheContent().Find<minigames::InvasionData>("invasions/" + name + "_1");
    if (!data) throw engine::InvalidOperation("There is no invasion " + name);
    game.Find<minigames::InvasionHandler>()->RemoveListeners();  // it knows nothing of this one
    auto& giant = *game.Find<minigames::InvasionUnitController>();
    const Vec3 place = walker.Feet() + Vec3(0, 0, 22);
    giant.Spawn({data, place}, data->Health, data->Health);
    run.Seconds(1);
    game.EventMachine->FireInvasionScreenShown({data, place, data->Health, "gameplay"});
    run.engine.Frames(5);
    Snap(name + "_popup", 0);
    run.Tap("Close");
    for (int i = 0; i < 16; ++i) Snap(fmt::format("{}_fights{:02}", name, i), 0.4);
    giant.SpawnHitReward(3);
    Snap(name + "_pays", 0.4);
    auto& unit = const_cast<npc::HumanBotUnit&>(*giant.Unit());
    unit.Kill(game.PlayerHandler->GetAttacker());
    Snap(name + "_dead", 2);
  }
  // At its own place, from near and far, by day and by night.
  void Stand(const std::string& name) {
    auto* data = engine::TheContent().Find<minigames::InvasionData>("invasions/" + name + "_1");
    if (!data) throw engine::InvalidOperation("There is no invasion " + name);
    game.Find<minigames::InvasionHandler>()->RemoveListeners();
    game.PlayerHandler->SetImmortal(true);
    const Vec3 place = walker.City().Find(data->Place).position;
    auto& giant = *game.Find<minigames::InvasionUnitController>();
    walker.PutAt(place + Vec3(0, 0, -20), 0);
    run.Seconds(2);
    giant.Spawn({data, place}, data->Health, data->Health);
    run.Seconds(0.6);
    for (const auto& [time, percent] : {std::pair("day", 0.3f), {"night", 0.75f}}) {
      game.DayNightCycleHandler->SetDayPercent(percent);
      for (const float turn : {0.0f, 90.0f, 180.0f, 270.0f}) {
        const float away = turn == 0 ? 20 : 300;  // houses may stand between
        const Vec3 feet = place + engine::Quat::Yaw(turn).Forward() * away;
        walker.PutAt(feet, 0);
        run.Seconds(2);
        if (eye) eye->Destroy();
        eye = engine::Node::Create("Eye");
        eye->SetPosition(feet + Vec3(0, away / 5 - 1.5f, 0));
        eye->LookAt(giant.Unit()->Position() + Vec3(0, 4, 0));
        eye->AddComponent<engine::VirtualCamera>();
        Snap(fmt::format("{}_{}_{:.0f}m{:.0f}", name, time, away, turn), 1);
      }
    }
  }

  engine::Ref<engine::Node> eye;
  player::HealthManager* health = nullptr;
  core::Subscriptions hurt;
  const std::string folder;
  engine::test::GameRun run{[](engine::EngineOptions& options) {
    options.draws = true, options.width = 1280, options.height = 720;
  }};
  game::test::WithoutStory quiet;
  game::test::Walker walker{run};
  scene::GamePlayHandler& game = *scene::GamePlayHandler::Instance;
};

}  // namespace

int main(int count, char** arguments) {
  const std::map<std::string, void (Studio::*)(const std::string&)> scenes = {
      {"row", &Studio::Row},   {"walk", &Studio::Walk},     {"blow", &Studio::Blow},
      {"pet", &Studio::Pet},   {"pets", &Studio::Pets},     {"fight", &Studio::Fight},
      {"ride", &Studio::Ride}, {"wheel", &Studio::Wheel},   {"hour", &Studio::Hour},
      {"down", &Studio::Down}, {"invade", &Studio::Invade}, {"stand", &Studio::Stand}};
  if (count < 4)
    return fmt::print(
               "creature_pictures FOLDER [row UNITS | walk UNIT | blow UNIT | pets UNITS | pet ITEM | down "
               "ITEM | fight ITEM | "
               "ride ITEM | wheel ITEM | hour HOUR | invade KIND | stand KIND]...\n"),
           1;
  Studio studio(arguments[1]);
  for (int i = 2; i + 1 < count; i += 2) (studio.*scenes.at(arguments[i]))(arguments[i + 1]);
}
