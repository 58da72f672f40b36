#include <algorithm>

#include "engine/testing/bench.h"
#include "game/adventures/adventure_handler.h"
#include "game/core/catalogues/unit_settings.h"
#include "game/npc/spawning/spawn_manager.h"
#include "game/npc/spawning/unit_manager.h"
#include "game/npc/units/human_bot_unit.h"
#include "game/player/player_handler.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/testing/islander.h"
#include "game/testing/saved_game.h"

namespace adventures {
namespace {

// A band of an island with an arrow over each head, and all else that an adventure does in a frame.
ENGINE_BENCH(adventure_wave) {
  engine::test::GameRun run;
  game::test::SavedGame::Armed("items/rifle").Store();
  game::test::Islander islander(run, "mushroom");
  islander.TalkToGuide();
  islander.Hands().Player().SetImmortal(true);
  const engine::Node& band = *islander.Island().GetPoint("band_1");
  islander.Hands().PutAt(band.Position() + engine::Vec3(0, 0, 12), 180);
  run.Seconds(3);
  auto units = scene::GamePlayHandler::Instance->Find<npc::SpawnManager>()->Npc.Spawned();
  if (std::ranges::count_if(units, [](npc::HumanBotUnit* unit) {
        return unit->Template() && unit->Template()->unitType == core::UnitType::Rampage;
      }) < 5) {
    throw engine::InvalidOperation("The band has not come.");
  }
  engine::test::Figure("adventure_wave",
                       engine::test::Milliseconds([&] { islander.Adventures().UpdateFrame(); }), "ms");
}

}  // namespace
}  // namespace adventures
