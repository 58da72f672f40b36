// What a grenade among thirty people costs, without drawing: the blast itself, and the frames in which they fly.

#include "engine/content/content.h"
#include "engine/testing/bench.h"
#include "engine/testing/frame_times.h"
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
using engine::test::MillisecondsOnce;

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
  engine::test::Figure("blast_itself", MillisecondsOnce(blast), "ms");
  engine::test::FrameTimes frames;
  run.engine.Frames(60, 1 / 60.0);
  engine::test::Figure("blast_frame", frames.Median(), "ms");
}

}  // namespace
}  // namespace scene
