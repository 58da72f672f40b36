// Pictures of the dumpsters:  dumpster_pictures FOLDER [work|all]
// "work" plays the tutorial; "all" visits each dumpster and says how much garbage came to rest round it.

#include <cstdio>

#include "engine/render/renderer.h"
#include "game/minigames/jobs/dumpsters/tutorial/dumpster_tutorial_handler.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/testing/jobs/binman.h"
#include "game/testing/street_ready.h"
#include "game/testing/street_watch.h"
#include "game/world/city/city.h"

namespace {

using engine::Vec3;
using engine::test::GameRun;
using game::test::Binman;
using minigames::Dumpster;
using Shot = std::function<void(const std::string& name)>;

void Work(GameRun& run, Binman& binman, const Shot& shot) {
  scene::GamePlayHandler::Instance->DumpsterTutorial->Start();
  const Dumpster& dumpster = *binman.system.DumpstersHandler.TryGetNearestDumpster();
  run.Seconds(3);
  shot("tutorial");
  run.Tap("ContinueDumpsters");
  run.Seconds(20);
  for (int i = 0; i < 3; ++i) binman.BringOnePiece(dumpster);
  shot("filled");
  binman.Press(dumpster);
  Vec3 aside = dumpster.Transform().ToWorld({-3, 0, 4});
  binman.WalkTo({aside.x, aside.z});
  binman.AimAt(dumpster.Transform().ToWorld({0, 1, 1}));
  shot("shaking");
  run.WaitFor("the lid", [&] { return !dumpster.IsRecycling(); });
  run.Seconds(2.2);
  shot("paying");
}

void All(GameRun& run, Binman& binman, const Shot& shot) {
  for (const auto& dumpster : binman.system.DumpstersHandler.Dumpsters()) {
    Vec3 place = dumpster->Position(), view = dumpster->Transform().ToWorld({-2, 0, 6});
    binman.PutAt({view.x, binman.City().GroundHeight({view.x, view.z}), view.z}, 0);
    binman.AimAt(place + Vec3::Up());
    run.engine.Frames(80, 0.25);
    auto pieces = std::ranges::count_if(binman.system.GarbageHandler.Spawned(), [&](const auto& garbage) {
      return Vec3::Distance(garbage->GetTransform().Position(), place) < 14;
    });
    std::printf("dumpster %d at height %.1f: %d pieces\n", dumpster->Id, place.y, int(pieces));
    shot("dumpster_" + std::to_string(dumpster->Id));
  }
}

}  // namespace

int main(int count, char** arguments) {
  if (count < 2) return std::puts("dumpster_pictures FOLDER [work|all]"), 2;
  const bool all = count > 2 && std::string(arguments[2]) == "all";
  GameRun run([&](engine::EngineOptions& options) {
    options.draws = true, options.width = all ? 480 : 960, options.height = all ? 270 : 540;
  });
  game::test::KeepStreetsEmpty();
  game::test::WaitForStreet(run);
  run.Seconds(1);
  engine::TheRenderer().skipsFrames = true;
  Binman binman(run);
  (all ? All : Work)(run, binman, [&](const std::string& name) {
    engine::TheRenderer().SavePicture(std::string(arguments[1]) + "/" + name + ".png");
    run.engine.Frames(1);
  });
}
