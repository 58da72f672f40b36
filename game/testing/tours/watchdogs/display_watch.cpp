#include "game/player/player_handler.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/testing/tours/sight.h"
#include "game/testing/tours/watchdogs/causes.h"
#include "game/testing/tours/watchdogs/conspicuous.h"
#include "game/testing/tours/watchdogs/watchdogs.h"

namespace game::test::tours {

void DisplayWatch::Look() {
  constexpr double kGlance = 0.5, kTimeToCome = 20;  // seconds
  constexpr int kLooksToLearn = 20;
  scene::GamePlayHandler* game = RunningGame();
  if (!game || !game->IsGamePlayReady() || !Every(kGlance)) return;
  if (_scene.Get() != game) _scene = game, _pieces.clear(), _quietLooks = 0;
  if (!HasControl() || !WhatGoesOn(*game).empty()) return;
  const std::set<std::string> shown = WhatTheDisplayShows();
  if (_quietLooks == 0) {
    for (const std::string& piece : shown) _pieces[piece];
  }
  if (++_quietLooks < kLooksToLearn)
    std::erase_if(_pieces, [&](const auto& piece) { return !shown.contains(piece.first); });
  for (auto& [piece, since] : _pieces)
    Bear(!shown.contains(piece), since, kTimeToCome, piece + " has been missing on his display");
}

}  // namespace game::test::tours
