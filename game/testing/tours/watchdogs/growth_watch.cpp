#include <fmt/format.h>

#include <algorithm>
#include <map>
#include <span>
#include <unordered_map>

#include "engine/app/application.h"
#include "engine/engine.h"
#include "engine/physics/rigid_body.h"
#include "engine/scene/scene.h"
#include "game/core/loading/scene_provider.h"
#include "game/core/start/provider_container.h"
#include "game/scene/damage/i_damage.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/objects/runtime_pool_cleanup.h"
#include "game/testing/tours/sight.h"
#include "game/testing/tours/watchdogs/growth_counts.h"
#include "game/testing/tours/watchdogs/watchdogs.h"

namespace game::test::tours {
namespace {

constexpr size_t kRises = 5;    // in a row
constexpr size_t kReturns = 2;  // to the menu in a row, each with more than ever before
constexpr double kRise = 1.02;  // each by this factor at least
constexpr int kLooks = 24;      // in a stretch
constexpr char kSpareMemory[] = "megabytes beside those of nodes";
constexpr std::pair<const char*, int Sizes::*> kMeasures[] = {{"nodes", &Sizes::nodes},
                                                              {"bodies", &Sizes::bodies},
                                                              {"listeners", &Sizes::listeners},
                                                              {"kilobytes", &Sizes::kilobytes}};

Sizes Measure(const scene::GamePlayHandler& game, GrowthWatch::Counts& details) {
  details = ListenersOf(game);
  Sizes sizes{.kilobytes = int(engine::TheApplication().Memory().heap >> 10)};
  for (const auto& [event, count] : details) sizes.listeners += count;
  details.merge(WhatGoesOnByItself());
  int& mostOfOneLife = details["listeners of one life"];
  struct Kind {
    int objects = 0, nodes = 0, bodies = 0, components = 0;  // all but the first of the largest
  };
  std::unordered_map<std::string_view, Kind> kinds;  // by name, without its number
  for (auto& scene : engine::TheScenes().All()) {
    for (auto& root : scene->Roots()) {
      const Sizes before = sizes;
      int components = 0;
      root->Visit([&](const engine::Node& node) {
        ++sizes.nodes;
        components += int(node.Components().size());
        sizes.bodies += node.GetComponent<engine::RigidBody>() != nullptr;
        // People and cars come back from their pools many times.
        if (auto* life = node.GetComponent<scene::IDamage>()) {
          const int own = life->OnDead.Count() + life->OnDamaged.Count() + life->OnReset.Count();
          sizes.listeners += own;
          mostOfOneLife = std::max(mostOfOneLife, own);
        }
        return true;
      });
      const std::string_view name = root->name;
      Kind& kind = kinds[name.substr(0, name.find_first_of("0123456789"))];
      ++kind.objects;
      kind.nodes = std::max(kind.nodes, sizes.nodes - before.nodes);
      kind.bodies = std::max(kind.bodies, sizes.bodies - before.bodies);
      kind.components = std::max(kind.components, components);
    }
  }
  // With what hangs on them; the rest is what the caches hold, and what is lost.
  constexpr int kKilobytesOfANode = 3;
  const int megabytes = (sizes.kilobytes - kKilobytesOfANode * sizes.nodes) / 1024;
  details[kSpareMemory] = megabytes / 2 * 2;              // caches fill by one in each stretch
  constexpr int kNodesAtFirstUse = 10, kAtFirstUse = 50;  // a screen gets some only when it first needs them
  for (const auto& [name, kind] : kinds) {
    if (name == "City") continue;  // what is loaded of it goes by where he stands
    details[fmt::format("objects called {}", name)] = kind.objects;
    details[fmt::format("times {} nodes of one {}", kNodesAtFirstUse, name)] = kind.nodes / kNodesAtFirstUse;
    details[fmt::format("bodies of one {}", name)] = kind.bodies;
    details[fmt::format("times {} components of one {}", kAtFirstUse, name)] = kind.components / kAtFirstUse;
  }
  return sizes;
}

// Of the objects that there are many of, what stands in the scene or in one of its folders.
std::string Census(const Sizes& sizes) {
  constexpr size_t kNamed = 14;
  std::map<std::string, std::pair<int, int>> kinds;  // nodes and objects
  for (auto& scene : engine::TheScenes().All()) {
    for (auto& root : scene->Roots()) {
      auto& [nodes, objects] = kinds[root->name.substr(0, root->name.find_first_of("/0123456789"))];
      ++objects;
      root->Visit([&nodes = nodes](const engine::Node&) { return ++nodes, true; });
    }
  }
  std::vector<std::pair<std::string, std::pair<int, int>>> largest(kinds.begin(), kinds.end());
  std::ranges::sort(largest, [](auto& one, auto& other) { return one.second > other.second; });
  std::string text;
  for (auto [name, measure] : kMeasures) text += fmt::format("{} {}, ", sizes.*measure, name);
  text += "now most in";
  for (const auto& [name, count] : std::span(largest).first(std::min(kNamed, largest.size())))
    text += fmt::format(" {} x {} ({})", count.second, name, count.first);
  return text;
}

// What a stretch had in each of its looks.
void KeepLeast(GrowthWatch::Counts& counts, const GrowthWatch::Counts& now) {
  for (auto& [name, count] : counts) {
    auto same = now.find(name);
    count = same == now.end() ? 0 : std::min(count, same->second);
  }
}

}  // namespace

void GrowthWatch::Look() {
  scene::GamePlayHandler* game = RunningGame();
  if (!game) return LookAtMenu();
  _looksAtMenu = 0;
  Counts details;
  if (!_scene) {
    _scene = game, _arrival = diary.Seconds(), _isSuspicious = false;
    _stretches.clear(), _details.clear(), _spareMemory.clear();
    _arrivals.push_back(Measure(*game, details));
    if (std::string growth = Growth(_arrivals); !growth.empty())
      throw Fault{"at each arrival in the city " + growth};
  }
  if (!Every(_stretch / kLooks)) return;
  const Sizes now = Measure(*game, details);
  if (diary.Seconds() - _arrival >= _stretch * double(_stretches.size())) {
    if (!_stretches.empty()) {
      diary.lastSizes = _stretches.back();
      // Of the memory the middle: its least says more about where he was than about what is lost.
      std::ranges::nth_element(_spareMemory, _spareMemory.begin() + long(_spareMemory.size() / 2));
      _details.back()[kSpareMemory] = _spareMemory[_spareMemory.size() / 2];
      _spareMemory.clear();
    }
    diary.census = Census(_stretches.empty() ? now : _stretches.back());
    CheckScene();
    if (diary.firstSizes.nodes == 0) diary.firstSizes = diary.lastSizes;
    _stretches.push_back(now);
    _details.push_back(details);
  }
  for (auto [name, measure] : kMeasures)
    _stretches.back().*measure = std::min(_stretches.back().*measure, now.*measure);
  KeepLeast(_details.back(), details);
  _spareMemory.push_back(details[kSpareMemory]);
}

// Whatever he did in the city, it leaves nothing behind. A restart begins anew.
void GrowthWatch::LookAtMenu() {
  core::ProviderContainer* program = core::ProviderContainer::Instance;
  const bool isThere = program && program->InventoryProcessors && !program->SceneProvider->IsLoading();
  if (!isThere || scene::GamePlayHandler::Instance) return;
  if (_program != program) _program = program, _looksAtMenu = 0, _returns.clear(), _arrivals.clear();
  ++_looksAtMenu;
  if (_looksAtMenu == 1) scene::RuntimePoolCleanup::TrimUnused();  // gone by the next frame
  if (_looksAtMenu != 2) return;
  _returns.push_back(WhatOutlivesTheCity());
  if (std::string growth = SlowGrowth(_returns, kReturns); !growth.empty())
    throw Fault{"at each return to the menu " + growth};
}

// The first of a series is taken before anything has been used. Pools are emptied whenever the screen is covered, and
// fill again: a rise counts when it passes all that was before.
bool GrowthWatch::KeepsGrowing(const std::vector<int>& series, double rise, size_t rises) {
  if (series.size() < rises + 2) return false;
  for (auto next = series.end() - long(rises); next != series.end(); ++next) {
    if (*next <= *std::max_element(series.begin() + 1, next) * rise) return false;
  }
  return true;
}

// Empty when nothing does.
std::string GrowthWatch::Growth(const std::vector<Sizes>& series) {
  for (auto [name, measure] : kMeasures) {
    std::vector<int> counts;
    for (const Sizes& sizes : series) counts.push_back(sizes.*measure);
    if (KeepsGrowing(counts, kRise, kRises))
      return fmt::format("the {} keep growing: {}", name, fmt::join(counts, ", "));
  }
  return "";
}

// A leak that is lost among all that comes and goes in the city shows in the one thing that it fills.
std::string GrowthWatch::SlowGrowth(const std::vector<Counts>& series, size_t rises) {
  if (series.empty()) return "";
  for (const auto& [name, last] : series.back()) {
    std::vector<int> counts;
    for (const Counts& stretch : series) {
      auto same = stretch.find(name);
      counts.push_back(same == stretch.end() ? 0 : same->second);
    }
    if (KeepsGrowing(counts, 1, rises))
      return fmt::format("the {} keep growing: {}", name, fmt::join(counts, ", "));
  }
  return "";
}

// A long way through many districts fills the pools. What lies idle there is thrown away first: a leak grows on without.
void GrowthWatch::CheckScene() {
  std::string growth = Growth(_stretches);
  if (growth.empty()) growth = SlowGrowth(_details, kRises);
  if (std::exchange(_isSuspicious, !growth.empty()) && _isSuspicious)
    throw Fault{"within one scene " + growth};
  if (_isSuspicious) scene::RuntimePoolCleanup::TrimUnused();
}

}  // namespace game::test::tours
