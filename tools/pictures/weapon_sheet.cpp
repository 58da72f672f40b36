// Pictures of weapons in the player's hands, in the street: at rest, attacking, and aimed or reloading.
//
//   weapon_sheet FOLDER [NAME ...]        all of them, or items such as "pistol"; "picker" shows the picker,
//                                         "crowd" what the fun weapons do to people, and a selfie

#include <fmt/core.h>

#include "engine/content/content.h"
#include "engine/render/renderer.h"
#include "engine/ui/ui.h"
#include "game/core/catalogues/unit_settings.h"
#include "game/npc/spawning/spawn_manager.h"
#include "game/npc/units/human_bot_unit.h"
#include "game/scene/damage/damage_handler.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/state/inventory/items.h"
#include "game/state/modes/player_machine.h"
#include "game/testing/saved_game.h"
#include "game/testing/shooter.h"
#include "game/testing/street_watch.h"
#include "game/weapons/kit/item_manager.h"
#include "game/weapons/special/crowd/balloon_weapons_handler.h"
#include "game/weapons/special/crowd/npc_area_effects.h"
#include "game/weapons/view/held_item_data.h"

namespace {

using engine::test::GameRun;
using game::test::Shooter;

class Sheet {
 public:
  explicit Sheet(std::string folder) : _folder(std::move(folder)) {
    engine::TheRenderer().skipsFrames = true;
  }

  void Take(const std::string& name) {
    engine::TheRenderer().SavePicture(_folder + "/" + name + ".png");
    _game.engine.Frames(1);
  }

  void Weapon(const weapons::HeldItemData& data) {
    fmt::print("{}\n", data.model);
    _shooter.Items().SwitchToItemID(data.item->id);
    _game.Seconds(1);
    Take(data.model + "_1_rest");
    if (data.item->canAim) {
      _game.Tap("Aim");
      _game.Seconds(0.5);
      Take(data.model + "_3_aimed");
      _game.Tap("Aim");
      _game.Seconds(0.4);
    }
    _game.finger.Press("Fire");
    if (data.kind == weapons::HeldKind::Melee || data.item->fireByEvent) _game.Seconds(0.14);
    Take(data.model + "_2_attack");
    _game.finger.Release();
    _game.Seconds(data.item->timeBetweenShots);
    if (data.item->canReload) {
      _game.Tap("Reload");
      _game.Seconds(data.item->reloadDuration * 0.27);
    }
    if (data.item->canReload || data.kind == weapons::HeldKind::RemoteMineThrowing)
      Take(data.model + "_4_next");
  }

  void Picker() {
    _game.Tap("HeldIcon");
    _game.Seconds(0.2);
    Take("picker_1_categories");
    _game.Tap("Picker/Special/List");
    _game.Seconds(0.2);
    Take("picker_2_list");
    _game.Tap("Picker/Weapon0");
    _game.Seconds(0.5);
  }

  void Crowd() {
    const engine::Vec3 lawn{0, 0.15f, -60}, middle = lawn + engine::Vec3(0, 0, 5);
    _shooter.PutAt(lawn, 0);
    scene::GamePlayHandler& game = *scene::GamePlayHandler::Instance;
    auto* unit = engine::TheContent().Find<core::UnitSettings>("units/worker");
    for (float x : {-1.5f, 0.0f, 1.5f})
      game.Find<npc::SpawnManager>()->Npc.PoolPrefab(unit, middle + engine::Vec3(x, 0, 0),
                                                     engine::Quat::Yaw(180));
    _game.Seconds(0.2);
    scene::DamageHandler& damage = *game.DamageHandler;
    auto show = [&](const char* name, double after, double rest) {
      _game.Seconds(after);
      Take(name);
      _game.Seconds(rest);
    };
    damage.FartWeaponsHandler->FartExplode(middle);
    show("crowd_1_fart", 1.5, 2.6);
    damage.VomitWeaponsHandler->VomitExplode(middle);
    show("crowd_2_vomit", 1.5, 2.6);
    damage.DancingWeaponsHandler->DancingExplode(middle, 10);
    show("crowd_3_dance", 1.5, 9);
    damage.BalloonWeaponsHandler->BalloonExplode(middle);
    show("crowd_4_balloons", 0.3, 0);
    game.PlayerMachine->SelfieWalking();
    show("crowd_5_selfie", 1.5, 0);
  }

 private:
  static GameRun& Armed(GameRun& game) {
    game::test::KeepStreetsEmpty();  // or he is arrested before he has shown them all
    game::test::SavedGame::Armed().Store();
    return game;
  }

  std::string _folder;
  GameRun _game{[](engine::EngineOptions& options) {
    options.draws = true;
    options.width = 960, options.height = 540;
  }};
  Shooter _shooter{Armed(_game)};
};

}  // namespace

int main(int count, char** arguments) {
  if (count < 2) return fmt::print(stderr, "weapon_sheet FOLDER [NAME ...]\n"), 2;
  std::vector<std::string> names(arguments + 2, arguments + count);
  auto isWanted = [&](const std::string& name) {
    return names.empty() || std::ranges::count(names, name) > 0;
  };
  Sheet sheet(arguments[1]);
  if (isWanted("picker")) sheet.Picker();
  for (const auto& data : engine::TheContent().Find<weapons::HandsData>("weapons/hands")->items) {
    if (isWanted(data.model)) sheet.Weapon(data);
  }
  if (isWanted("crowd")) sheet.Crowd();
}
