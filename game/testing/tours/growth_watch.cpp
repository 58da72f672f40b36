/*
 * Looks for things that pile up: nodes, bodies, listeners and memory. Look measures at each
 * arrival in a new scene and, within a scene, keeps the lowest values of each stretch of time.
 * Growth searches both series for an amount that keeps passing its earlier peak. For arrivals this
 * is a Fault at once, for stretches only when the next check finds it again. On the way the sizes
 * and a census go into the diary.
 */
#include <fmt/format.h>

#include <map>
#include <span>

#include "engine/app/application.h"
#include "engine/engine.h"
#include "engine/physics/rigid_body.h"
#include "engine/scene/scene.h"
#include "game/player/player_handler.h"
#include "game/scene/damage/i_damage.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/objects/runtime_pool_cleanup.h"
#include "game/state/events/event_machine.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/state/modes/game_machine.h"
#include "game/state/modes/player_machine.h"
#include "game/story/missions/missions_handler.h"
#include "game/testing/tours/sight.h"
#include "game/testing/tours/watchdogs.h"

namespace game::test::tours {
namespace {

constexpr size_t kRises = 5;    // in a row
constexpr double kRise = 1.02;  // each by this factor at least
constexpr int kLooks = 24;      // in a stretch
constexpr std::pair<const char*, int Sizes::*> kMeasures[] = {{"nodes", &Sizes::nodes},
                                                              {"bodies", &Sizes::bodies},
                                                              {"listeners", &Sizes::listeners},
                                                              {"kilobytes", &Sizes::kilobytes}};

template <class... Events>
int Listeners(const Events&... events) {
  return (events.Count() + ...);
}

// Of the events that live long and to which things listen that come and go.
int ListenersOf(const scene::GamePlayHandler& game) {
  const engine::Application& application = engine::TheApplication();
  const state::EventMachine& hub = *game.EventMachine;
  const state::InventoryState& inventory = game.InventoryMachine->State;
  const player::PlayerHandler& player = *game.PlayerHandler;
  const story::MissionsHandler& missions = *game.MissionsHandler;
  const state::ExplorationState& roaming = game.PlayerMachine->ExplorationState;
  // Of these objects an event is watched only if it is named here or below, so a new one has to be
  // added by hand.
  int count =
      Listeners(application.OnFocus, application.OnPause, game.OnApplicationFocusEvent,
                game.OnApplicationPauseEvent) +
      Listeners(hub.OnOrderComplete, hub.OnOrderQuitAccepted, hub.OnTargetChanged, hub.OnMissionWidgetClicked,
                hub.OnItemPicked, hub.OnNpcDied, hub.OnStuntCompleted, hub.OnDrivingStarted,
                hub.OnRacePrepared, hub.OnRacesExited) +
      Listeners(inventory.OnCreatedEvent, inventory.OnChangedEvent, inventory.OnRemovedEvent) +
      Listeners(player.OnPlayerTeleportedEvent, player.OnCameraChangedEvent, player.OnPlayerVehicleEnterEvent,
                player.OnPlayerVehicleExitEvent, player.OnPlayerDeadEvent) +
      Listeners(missions.OnCompleteEvent, missions.OnUpdateLoopEvent, missions.OnLateUpdateEvent) +
      Listeners(roaming.OnWalkingEvent, roaming.OnDrivingEvent, roaming.OnPauseEvent, roaming.OnUnPauseEvent);
  for (const state::BaseState* mode : std::initializer_list<const state::BaseState*>{
           &roaming, &game.PlayerMachine->CutSceneState, &game.Machine->WantedState,
           &game.Machine->KilledState, &game.Machine->ArrestedState}) {
    count += Listeners(mode->OnEnterStateEvent, mode->OnExitStateEvent);
  }
  return count;
}

Sizes Measure(const scene::GamePlayHandler& game) {
  Sizes sizes{.listeners = ListenersOf(game), .kilobytes = int(engine::TheApplication().Memory().heap >> 10)};
  for (auto& scene : engine::TheScenes().All()) {
    for (auto& root : scene->Roots()) {
      root->Visit([&](const engine::Node& node) {
        ++sizes.nodes;
        sizes.bodies += node.GetComponent<engine::RigidBody>() != nullptr;
        // People and cars come back from their pools many times.
        if (auto* life = node.GetComponent<scene::IDamage>())
          sizes.listeners += Listeners(life->OnDead, life->OnDamaged, life->OnReset);
        return true;
      });
    }
  }
  return sizes;
}

// Of the objects that there are many of, what stands in the scene or in one of its folders.
std::string Census(const Sizes& sizes) {
  constexpr size_t kNamed = 14;
  std::map<std::string, std::pair<int, int>> kinds;  // nodes and objects
  for (auto& scene : engine::TheScenes().All()) {
    for (auto& root : scene->Roots()) {
      // Car, Car12 and Car/3 all count as Car. A name that starts with a digit or a slash falls
      // under an empty one.
      auto& [nodes, objects] = kinds[root->name.substr(0, root->name.find_first_of("/0123456789"))];
      ++objects;
      root->Visit([&nodes = nodes](const engine::Node&) { return ++nodes, true; });
    }
  }
  std::vector<std::pair<std::string, std::pair<int, int>>> largest(kinds.begin(), kinds.end());
  // By nodes, and by objects where those are equal, the most first.
  std::ranges::sort(largest, [](auto& one, auto& other) { return one.second > other.second; });
  std::string text;
  // These can be the lowest values of a past stretch, while the kinds were counted just now, so
  // the two needn't add up.
  for (auto [name, measure] : kMeasures) text += fmt::format("{} {}, ", sizes.*measure, name);
  text += "now most in";
  for (const auto& [name, count] : std::span(largest).first(std::min(kNamed, largest.size())))
    text += fmt::format(" {} x {} ({})", count.second, name, count.first);
  return text;
}

}  // namespace

void GrowthWatch::Look() {
  scene::GamePlayHandler* game = RunningGame();
  if (!game) return;
  if (!_scene) {
    // The stretches start afresh with each scene, but _arrivals goes on through them, as it
    // compares the beginning of one scene with those of others.
    _scene = game, _arrival = diary.Seconds(), _isSuspicious = false;
    _stretches.clear();
    _arrivals.push_back(Measure(*game));
    if (std::string growth = Growth(_arrivals); !growth.empty())
      throw Fault{"at each arrival in the city " + growth};
  }
  if (!Every(_stretch / kLooks)) return;
  const Sizes now = Measure(*game);
  // The first look finds no stretches and opens one at once. After that the nth ends n times
  // _stretch after the arrival, so a late look doesn't shift the ones that follow.
  if (diary.Seconds() - _arrival >= _stretch * double(_stretches.size())) {
    if (!_stretches.empty()) diary.lastSizes = _stretches.back();
    diary.census = Census(_stretches.empty() ? now : _stretches.back());
    // Checked before the new stretch is added, so that only finished ones are judged.
    CheckScene();
    // At the very first look lastSizes is still zero, so this takes hold once a stretch is
    // finished, and then stays.
    if (diary.firstSizes.nodes == 0) diary.firstSizes = diary.lastSizes;
    _stretches.push_back(now);
  }
  // Each amount keeps its own lowest value, so a crowd that comes and goes within a stretch
  // doesn't look like growth.
  for (auto [name, measure] : kMeasures)
    _stretches.back().*measure = std::min(_stretches.back().*measure, now.*measure);
}

// The first of a series is taken before anything has been used. Pools are emptied whenever the screen is covered, and
// fill again: a rise counts when it passes all that was before.
bool GrowthWatch::KeepsGrowing(const std::vector<int>& series) {
  // Five rises need five values, one before them to compare with, and the first, which is left
  // out: seven in all.
  if (series.size() < kRises + 2) return false;
  for (auto next = series.end() - kRises; next != series.end(); ++next) {
    // 900, 100, 103, 106, 110, 113, 117 keeps growing: 900 is skipped, 103 passes 102, 106 passes
    // 105.06 and so on. With 108 in place of 110 it doesn't, as more than 108.12 was needed.
    if (*next <= *std::max_element(series.begin() + 1, next) * kRise) return false;
  }
  return true;
}

// Empty when nothing does.
std::string GrowthWatch::Growth(const std::vector<Sizes>& series) {
  for (auto [name, measure] : kMeasures) {
    std::vector<int> counts;
    for (const Sizes& sizes : series) counts.push_back(sizes.*measure);
    if (KeepsGrowing(counts)) return fmt::format("the {} keep growing: {}", name, fmt::join(counts, ", "));
  }
  return "";
}

// A long way through many districts fills the pools. What lies idle there is thrown away first: a leak grows on without.
void GrowthWatch::CheckScene() {
  const std::string growth = Growth(_stretches);
  // The exchange gives the last verdict and stores the new one before the right side reads it, so
  // it takes two in a row. Suspicion comes after seven finished stretches at the earliest, the
  // fault after eight.
  if (std::exchange(_isSuspicious, !growth.empty()) && _isSuspicious)
    throw Fault{"within one scene " + growth};
  if (_isSuspicious) scene::RuntimePoolCleanup::TrimUnused();
}

}  // namespace game::test::tours
