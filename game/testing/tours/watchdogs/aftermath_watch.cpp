// Nobody has to tell it of a new marker, ring, sign, sound or screen: it learns what came with what.

#include <fmt/format.h>

#include <algorithm>

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/scene/scene.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/testing/tours/sight.h"
#include "game/testing/tours/watchdogs/causes.h"
#include "game/testing/tours/watchdogs/conspicuous.h"
#include "game/testing/tours/watchdogs/watchdogs.h"

namespace game::test::tours {
namespace {

constexpr double kGlance = 0.5, kTimeToGo = 20;  // seconds
const Causes kScenery{"the scene"};

}  // namespace

void AftermathWatch::Look() {
  scene::GamePlayHandler* game = RunningGame();
  if (!game || !game->IsGamePlayReady() || !Every(kGlance)) return;
  if (_scene.Get() != game) _scene = game, _shown.clear(), _hasBegun = false;
  // Until then a window may hide his display.
  const bool isBeginning = !std::exchange(_hasBegun, _hasBegun || HasControl());
  const Causes events = WhatGoesOn(*game);
  Causes all = WhatTheStoryWants();
  all.insert(all.end(), events.begin(), events.end());

  // In a pause nothing can go away, and what comes belongs to what went on before it.
  const bool isPaused = engine::TheClock().TimeScale() < 1;

  for (auto& [node, newcomer] : _shown) newcomer.isShown = false;
  for (engine::Node* node : WhatCatchesTheEye()) {
    Newcomer& newcomer = _shown[node];
    // The story takes its markers on from one step to the next.
    constexpr float kMoved = 1;  // m
    const bool isTakenOn =
        IsOfTheStory(*node) && engine::Vec3::Distance(newcomer.place, node->Position()) > kMoved;
    if (!newcomer.node || isTakenOn) {
      newcomer.node = *node, newcomer.place = node->Position();
      // The story always wants something, which would excuse all that comes with a job.
      newcomer.causes = isBeginning                                         ? kScenery
                        : events.empty() || isPaused || IsOfTheStory(*node) ? all
                                                                            : events;
    }
    newcomer.isShown = true;
  }
  std::erase_if(_shown, [](const auto& entry) {
    const Newcomer& newcomer = entry.second;
    return !newcomer.node || (!newcomer.isShown && newcomer.causes != kScenery);
  });
  if (HasControl() && !isPaused) LookForStrays(all);
}

void AftermathWatch::LookForStrays(const Causes& causes) {
  std::string stray;
  for (auto& [node, newcomer] : _shown) {
    const bool hasCause = newcomer.causes == kScenery ||
                          std::ranges::find_first_of(newcomer.causes, causes) != newcomer.causes.end();
    if (hasCause) {
      newcomer.leftFor = 0;
    } else if ((newcomer.leftFor += kGlance) > kTimeToGo) {
      // The same one in every run, whatever the addresses.
      const engine::Vec3 place = node->Position();
      const std::string what =
          fmt::format("{} at {:.0f} {:.0f} has stayed, though nothing goes on of what it came with ({})",
                      PathOf(*node), place.x, place.z, fmt::join(newcomer.causes, ", "));
      if (stray.empty() || what < stray) stray = what;
    }
  }
  if (!stray.empty()) throw Fault{stray};
}

}  // namespace game::test::tours
