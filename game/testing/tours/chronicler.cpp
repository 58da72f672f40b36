/*
 * Notes after each frame where the player is and what he is about, and folds the course of the
 * game into a running print. When AfterFrame meets a game that it doesn't follow yet, it calls
 * Listen, which hooks counters to the game's events; from then on the events fill the tallies by
 * themselves. The handlers write straight into the diary, so it has to outlive the game.
 */
#include "game/testing/tours/chronicler.h"

#include <bit>

#include "engine/base/rng.h"
#include "engine/engine.h"
#include "game/minigames/mini_game_machine.h"
#include "game/minigames/orders/order_complete_data.h"
#include "game/minigames/races/rewards/race_analytics.h"
#include "game/player/player_handler.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/payments/paycheck_handler.h"
#include "game/services/analytics_event.h"
#include "game/state/events/event_machine.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/state/modes/game_machine.h"
#include "game/story/missions/missions_handler.h"
#include "game/testing/story/story_player.h"
#include "game/testing/tours/sight.h"

namespace game::test::tours {
namespace {

Deed DeedOf(core::MiniGameType job) {
  switch (job) {
    case core::MiniGameType::Taxi:
      return Deed::Rides;
    case core::MiniGameType::Ambulance:
      return Deed::Patients;
    case core::MiniGameType::Kitchen:
      return Deed::Pizzas;
    default:
      return Deed::Hunts;
  }
}

// The order decides: a job hides a story step that is current at the same time, and a game that
// isn't ready counts as Elsewhere.
Situation SituationIn(const scene::GamePlayHandler* game) {
  if (!game || !game->IsGamePlayReady()) return Situation::Elsewhere;
  if (!game->MiniGameMachine->ExplorationState.IsActive()) return Situation::Job;
  return CurrentStoryStep() ? Situation::Mission : Situation::Street;
}

}  // namespace

void Chronicler::AfterFrame() {
  ++_diary.frames;
  scene::GamePlayHandler* game = RunningGame();
  _diary.situation = SituationIn(game);
  if (game) {
    // Listen sets _scene, so a game gets its handlers once; a second set would count each deed
    // twice.
    if (!_scene) Listen(*game);
    const Vec3 at = _diary.place = game->PlayerHandler->GetMovingTransform()->Position();
    // The game's dice tell of what happens out of his sight.
    for (uint32_t word :
         {std::bit_cast<uint32_t>(at.x), std::bit_cast<uint32_t>(at.y), std::bit_cast<uint32_t>(at.z),
          uint32_t(game->InventoryMachine->GetMoneyAmount()), engine::Rng(engine::TheRandom()).Next()}) {
      // Multiplying after each word makes their order count too, and each print depends on those
      // before it. The random word is drawn from a copy, so looking doesn't use up a number of the
      // game's.
      _print = (_print ^ word) * 0x100000001b3;
    }
  }
  // A slot is overwritten until its frames are over: frames 1 to 499 go to slot 0, 500 to 999 to
  // slot 1. From frame 1,023,500 on, the last slot takes them all.
  _diary.prints[std::min<size_t>(_diary.frames / Diary::kFramesPerPrint, _diary.prints.size() - 1)] = _print;
}

void Chronicler::Listen(scene::GamePlayHandler& game) {
  _scene = &game;
  // The handler takes whatever arguments the event passes, and keeps a reference to the diary but
  // a copy of the deed.
  auto count = [&](auto& event, Deed deed) {
    event.Add(&game, [&diary = _diary, deed](auto&&...) { diary.Count(deed); });
  };
  count(game.MissionsHandler->OnClosingEvent, Deed::Missions);
  count(game.MissionsHandler->OnFailedEvent, Deed::FailedMissions);
  count(game.MiniGameMachine->CollectorState.OnFinishCollectingEvent, Deed::Collections);
  count(game.EventMachine->OnGarbageRecycled, Deed::Recyclings);
  count(game.PlayerHandler->OnPlayerVehicleEnterEvent, Deed::Vehicles);
  count(game.EventMachine->OnStuntCompleted, Deed::Stunts);
  count(game.Machine->WantedState.OnEnterStateEvent, Deed::Chases);
  count(game.Machine->ExplorationState.OnVanishedEvent, Deed::Escapes);
  count(game.Machine->ArrestedState.OnEnterStateEvent, Deed::Arrests);
  count(game.Machine->KilledState.OnEnterStateEvent, Deed::Deaths);
  count(game.PaycheckHandler->OnItemPurchased, Deed::Purchases);

  state::EventMachine& events = *game.EventMachine;
  events.OnNpcDied.Add(&game, [&diary = _diary](bool byPlayer, auto&&...) {
    if (byPlayer) diary.Count(Deed::Victims);
  });
  events.OnOrderComplete.Add(
      &game, [&diary = _diary](const auto& order) { diary.Count(DeedOf(order.MiniGameType)); });
  events.OnRaceAnalytics.Add(&game, [&diary = _diary](const services::Event& race) {
    if (race.Name == "race_cancel") diary.Count(Deed::LeftRaces);
    // Only a finished race has its parameters read, and the first of them must be there.
    if (race.Name != "race_finish") return;
    diary.Count(race.Parameters.front().StringValue == minigames::RaceAnalytics::RaceTypeCar
                    ? Deed::CarRaces
                    : Deed::AirRaces);
  });
}

}  // namespace game::test::tours
