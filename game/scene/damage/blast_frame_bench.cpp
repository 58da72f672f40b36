// What a grenade among thirty people costs, without drawing: the blast itself, and the frames in which they fly.

#include <algorithm>
#include <chrono>

#include "engine/content/content.h"
#include "engine/testing/bench.h"
#include "game/core/catalogues/unit_settings.h"
#include "game/npc/spawning/spawn_manager.h"
#include "game/npc/units/human_bot_unit.h"
#include "game/player/player_handler.h"
#include "game/scene/damage/damage_handler.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/testing/street_watch.h"
#include "game/testing/walker.h"

namespace scene {
namespace {

using engine::Vec3;

double MillisecondsOf(const std::function<void()>& work) {
  auto start = std::chrono::steady_clock::now();
  work();
  return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count();
}

ENGINE_BENCH(blast_frame) {
  engine::test::GameRun run;
  game::test::KeepStreetsEmpty();
  game::test::Walker walker(run);
  GamePlayHandler& game = *GamePlayHandler::Instance;
  const Vec3 spot(-121, 0.1f, 20);
  walker.PutAt(spot - Vec3(0, 0, 15), 0);
  auto* kind = engine::TheContent().Find<core::UnitSettings>("units/tourist");
  for (int i = 0; i < 30; ++i) {
    Vec3 place = spot + Vec3(float(i % 6) - 2.5f, 0, float(i / 6) - 2);
    auto spawning = game.Find<npc::SpawnManager>()->Npc.PoolAsync(kind, place, {});
    run.WaitFor("a tourist", [&] { return spawning.IsDone(); });
  }
  run.Seconds(1);

  auto blast = [&] {
    game.DamageHandler->TryDamageByExplosion(spot + Vec3(0, 0.3f, 0), walker.Player().GetMovingTransform(),
                                             ExplosionType::Grenade);
  };
  engine::test::Figure("blast_itself", MillisecondsOf(blast), "ms");
  std::vector<double> frames;
  for (int i = 0; i < 60; ++i) frames.push_back(MillisecondsOf([&] { run.engine.Frames(1, 1 / 60.0); }));
  std::ranges::sort(frames);
  engine::test::Figure("blast_frame", frames[frames.size() / 2], "ms");
}

}  // namespace
}  // namespace scene
