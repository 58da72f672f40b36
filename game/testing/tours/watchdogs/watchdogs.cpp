// The watchdogs of the log, of places, of control and of leftovers.

#include "game/testing/tours/watchdogs/watchdogs.h"

#include <fmt/format.h>

#include <cmath>

#include "engine/app/application.h"
#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/physics/character_capsule.h"
#include "engine/scene/scene.h"
#include "engine/testing/test_engine.h"
#include "engine/ui/box.h"
#include "engine/ui/controls.h"
#include "game/adventures/adventure_handler.h"
#include "game/adventures/biome_settings.h"
#include "game/core/start/provider_container.h"
#include "game/map/mini_map_module.h"
#include "game/map/targets/radar_place_data.h"
#include "game/map/targets/radar_target_registry.h"
#include "game/minigames/jobs/dumpsters/tutorial/dumpster_tutorial_handler.h"
#include "game/minigames/jobs/kitchen/kitchen_places.h"
#include "game/minigames/mini_game_machine.h"
#include "game/minigames/races/races_handler.h"
#include "game/npc/spawning/spawn_manager.h"
#include "game/npc/units/car_unit.h"
#include "game/passes/quests/i_quest_tracker.h"
#include "game/passes/sbp_provider.h"
#include "game/player/player_handler.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/screens/ui_game_handler.h"
#include "game/state/modes/game_machine.h"
#include "game/state/modes/play_time.h"
#include "game/story/missions/i_mission.h"
#include "game/story/missions/missions_handler.h"
#include "game/testing/story/pupil.h"
#include "game/testing/story/story_player.h"
#include "game/testing/tours/sight.h"
#include "game/testing/tours/watchdogs/causes.h"
#include "game/testing/tours/watchdogs/conspicuous.h"
#include "game/testing/tours/watchdogs/locks.h"
#include "game/vehicles/features/seats/i_enterable_vehicle.h"
#include "game/weapons/picker/weapon_picker_view.h"
#include "game/world/city/city.h"
#include "game/world/city/pieces/city_view.h"

namespace game::test::tours {
namespace {

using scene::GamePlayHandler;

constexpr double kGlance = 0.5;     // seconds between two looks at the screen
constexpr float kBelowGround = 2;   // metres; the ground's mesh is coarser than its formula
constexpr float kBeyondEdge = 130;  // metres; the world's edge holds vehicles at 90, and a fall drifts on
constexpr float kSky = 1000;        // metres; it holds them at 490, and an ejection seat throws higher

bool IsNumber(Vec3 point) { return std::isfinite(point.x + point.y + point.z); }
bool IsNumber(const engine::Quat& turn) { return std::isfinite(turn.x + turn.y + turn.z + turn.w); }

bool IsVehicleWaitingAt(GamePlayHandler& game, Vec3 sign) {
  constexpr float kBelowItsSign = 8;  // metres
  return std::ranges::any_of(game.Find<npc::SpawnManager>()->Car.Spawned(), [&](npc::CarUnit* car) {
    const vehicles::IEnterableVehicle* seats = car->EnterableVehicle();
    return Vec3::Distance(car->Position(), sign) < kBelowItsSign && seats && !seats->HasDriver() &&
           !car->IsDead();
  });
}

const passes::IQuestTracker* FollowedQuest(GamePlayHandler& game) {
  return game.ProviderContainer->SbpProvider->dailyQuestsProvider.GetActiveTracker();
}

// Whoever leads him this way is still at it. Each feature that leads him needs a line here.
bool HasCause(const std::string& way, GamePlayHandler& game) {
  const minigames::MiniGameMachine& jobs = *game.MiniGameMachine;
  if (way == "taxi_passenger_suggest") return jobs.TaxiState.IsSearching();
  if (way == "taxi_order") return jobs.TaxiState.IsOrder();
  if (way == "ambulance_picking_order") return jobs.AmbulanceState.IsPicking();
  if (way == "ambulance_delivery_order") return jobs.AmbulanceState.IsDelivering();
  if (way == "hunter_order") return jobs.HunterState.IsOrder();
  if (way == "garbage" || way == "dumpsters" || way == "dumpster_buttons")
    return game.DumpsterTutorial && game.DumpsterTutorial->IsActive();
  if (way.starts_with("welcome/")) return !Pupil::Step().empty();
  const adventures::BiomeRoot* island = game.Find<adventures::AdventureHandler>()->Active();
  if (island && way == island->Settings->Id) return true;
  const passes::IQuestTracker* quest = FollowedQuest(game);
  if (quest && way == quest->GetRuleId()) return true;
  story::IMission* mission = game.MissionsHandler->GetCurrentMission();
  return mission && mission->GetTargets() && mission->GetTargets()->Id == way;
}

// A marker or way whose feature is not running; empty for none.
std::string StrayMarker(GamePlayHandler& game) {
  const minigames::MiniGameMachine& jobs = *game.MiniGameMachine;
  const bool works = !jobs.ExplorationState.IsActive(), isWanted = game.Machine->WantedState.IsActive();
  story::IMission* step = CurrentStoryStep();
  for (const map::IRadarTarget* target : map::RadarTargetRegistry::Items()) {
    const std::string& icon = target->Icon()->Id;
    if (!target->IsAvailable()) continue;
    bool isStray = icon == "police"                                ? !isWanted
                   : icon == "enemy"                               ? !HasEnemies(game)
                   : icon == "client" || icon == "job_destination" ? !works
                   : icon == "race_checkpoint" || icon == "race_finish" || icon == "racer"
                       ? !jobs.RacesState.IsActive()
                   : icon == "called_vehicle" ? !IsVehicleWaitingAt(game, target->Position())
                   : icon == "search_zone"    ? !works && !step
                   : icon == "mission" ? !works && !step && Pupil::Step().empty() && !FollowedQuest(game)
                                       : false;
    if (isStray)
      return fmt::format("the icon {} at {:.0f} {:.0f}", icon, target->Position().x, target->Position().z);
  }
  const map::NavigatorModule& navigator = game.MiniMapModule->Navigator();
  const std::string& way = navigator.ActiveTargetId();
  return navigator.ActiveTarget() && !HasCause(way, game) ? "the way of " + way : "";
}

// Only the list of weapons slows the game down.
bool IsSlowWithoutCause() {
  const float scale = engine::TheClock().TimeScale();
  if (scale == 0 || scale == 1) return false;
  auto* list = engine::TheScenes().Active().FindComponent<weapons::WeaponPickerView>();
  return !list || !list->IsOpen();
}

// A job that goes on without its vehicle, its room or its time; empty for none.
std::string StrayJob(GamePlayHandler& game) {
  constexpr float kFromKitchen = 25;  // metres
  const minigames::MiniGameMachine& jobs = *game.MiniGameMachine;
  const float now = state::PlayTime();
  auto isLate = [now](bool isOrder, const auto& order, float start) {
    return isOrder && now - start > order->Time;
  };
  const minigames::TaxiState& taxi = jobs.TaxiState;
  const minigames::AmbulanceState& ambulance = jobs.AmbulanceState;
  const minigames::HunterState& hunter = jobs.HunterState;
  const minigames::KitchenState& kitchen = jobs.KitchenState;
  for (const minigames::VehicleJobState* job : jobs.MiniGameStates) {
    if (job->IsActive() && !job->IsPlayerInVehicle() && !hunter.IsOrder())
      return "the job " + engine::NameOf(job->MiniGameType()) + " has gone on without its vehicle";
  }
  const Vec3 room = game.Bindings<minigames::KitchenBindings>().room->GetNode().Position();
  const bool isOut =
      kitchen.IsOutOfRoom() || Vec3::Distance(room, game.PlayerHandler->GetPosition()) > kFromKitchen;
  if (kitchen.IsActive() && isOut) return "he has been a cook outside";
  bool isAnyLate = isLate(taxi.IsOrder(), taxi.Order(), taxi.OrderStartTime()) ||
                   (ambulance.IsOrder() &&
                    isLate(true, ambulance.Order()->DeliveringOrder, ambulance.PickingStartTime())) ||
                   (hunter.IsOrder() && isLate(true, hunter.Order()->Order, hunter.OrderStartTime())) ||
                   isLate(kitchen.IsOrder(), kitchen.Order(), kitchen.OrderStartTime());
  return isAnyLate ? "an order has outlived its time" : "";
}

}  // namespace

bool Watchdog::Every(double seconds) const {
  return diary.frames % std::max(1L, std::lround(seconds / engine::test::TestEngine::kFrame)) == 0;
}

void Watchdog::Bear(bool isSo, std::optional<double>& since, double seconds, const std::string& what) const {
  if (!isSo) return since.reset();
  if (!since) since = diary.Seconds();
  if (diary.Seconds() - *since >= seconds) throw Fault{fmt::format("{} for {} s", what, seconds)};
}

void LogWatch::Look() {
  constexpr int kFlood = 500, kMinute = 60;  // lines, seconds
  if (!_error.empty()) throw Fault{"the log says: " + _error};
  if (_lines > kFlood)
    throw Fault{fmt::format("the log has got {} lines within a minute, the last: {}", _lines, _latest)};
  if (Every(kMinute)) _lines = 0;
}

void PlaceWatch::Look() {
  GamePlayHandler* game = RunningGame();
  if (!game) return;
  const Vec3 at = game->PlayerHandler->GetMovingTransform()->Position();
  if (!IsNumber(at) || !IsNumber(game->PlayerHandler->GetPosition())) throw Fault{"his place is no number"};
  if (Every(2)) {
    for (auto& root : engine::TheScenes().Active().Roots()) {
      root->Visit([](const engine::Node& node) {
        if (!IsNumber(node.LocalPosition()) || !IsNumber(node.LocalRotation()) ||
            !IsNumber(node.LocalScale()))
          throw Fault{"the place of " + node.name + " is no number"};
        return node.IsActive();
      });
    }
  }
  // The cell, the ward and the collector's field lie apart from the island.
  if (!Every(0.1) || !game->PlayerHandler->IsExplorer() || game->MiniGameMachine->CollectorState.IsActive())
    return;
  if (!_city) _city = engine::TheScenes().Active().FindComponent<world::CityView>();
  const world::City& city = _city->GetCity();
  const world::Area& land = city.Bounds();
  if (std::max({land.x0 - at.x, at.x - land.x1, land.z0 - at.z, at.z - land.z1}) > kBeyondEdge || at.y > kSky)
    throw Fault{"he is outside the world"};
  if (at.y < city.Plan().terrain.Height({at.x, at.z}) - kBelowGround) throw Fault{"he is under the ground"};
}

void ControlWatch::Look() {
  std::erase_if(_vain, [](const Vain& vain) { return !vain.button || !vain.button->IsActive(); });
  if (!Every(kGlance)) return;
  const bool hasControl = HasControl();
  if (hasControl) {
    _vain.clear();
  } else {
    for (engine::Box* way : WaysOn()) Follow(*way);
  }
  constexpr int kEnough = 3;  // presses
  for (const Vain& vain : _vain) {
    if (vain.presses >= kEnough && diary.Seconds() - vain.since >= kHelplessFor) {
      throw Fault{fmt::format("the button {} has led nowhere for {} s, though he has pressed it {} times",
                              vain.button->name, kHelplessFor, vain.presses)};
    }
  }
  Bear(!hasControl && WaysOn().empty(), _helpless, kHelplessFor,
       "he has had neither control nor a button that leads on");
  Bear(!hasControl && RunningGame(), _amongScreens, kScreensFor, "no button has led him back into the game");
}

void ControlWatch::Follow(engine::Box& way) {
  engine::Node& node = way.GetNode();
  std::erase_if(_followed, [](const auto& old) { return !old; });
  if (std::ranges::any_of(_followed, [&](const auto& old) { return old.Get() == &node; })) return;
  _followed.emplace_back(node);
  node.Require<engine::Button>().OnClick.Add(this, [this, &node] { OnPressed(node); });
}

void ControlWatch::OnPressed(engine::Node& button) {
  const size_t texts = std::hash<std::string>()(TextsOnScreen());
  auto same = std::ranges::find(_vain, &button, [](const Vain& vain) { return vain.button.Get(); });
  if (same == _vain.end()) same = _vain.insert(same, {.button = button});
  if (same->texts != texts || same->presses == 0) {
    *same = {.button = button, .since = diary.Seconds(), .texts = texts};
  }
  ++same->presses;
}

void LeftoverWatch::Look() {
  if (!Every(kGlance)) return;
  GamePlayHandler* game = RunningGame();
  const bool isPaused = IsPaused();
  Bear(isPaused && engine::TheApplication().HasFocus() && WaysOn().empty(), _paused, 6,
       "the game has been paused without a screen that ends the pause");
  Bear(game && IsSlowWithoutCause(), _slow, 6, "time has run at another pace without the list of weapons");
  // The full map hides it too, and can be closed.
  if (Every(4 * kGlance)) _isCovered = IsWorldHidden();
  const bool isHidden = game && (game->UIGameHandler->IsFaded() || (_isCovered && WaysOn().empty()));
  Bear(isHidden && !isPaused, _black, 12, "the world has been hidden");
  const bool hasControl = HasControl();
  for (const Lock& lock : Locks()) {
    Bear(hasControl && lock.isStray(*game), _locked[lock.what], 6,
         fmt::format("his stick has shown, but {},", lock.what));
  }
  const std::string marker = game && !isPaused ? StrayMarker(*game) : "";
  Bear(!marker.empty(), _marked, 15, marker + " has shown without a cause");
  // The jobs' clocks go by game time, which the list of weapons slows down.
  const bool isSlow = engine::TheClock().TimeScale() < 1;
  const std::string job = game && !isPaused && !isSlow ? StrayJob(*game) : "";
  Bear(!job.empty(), _employed, 15, job);
}

std::vector<std::unique_ptr<Watchdog>> AllWatchdogs(Diary& diary) {
  std::vector<std::unique_ptr<Watchdog>> all;
  all.push_back(std::make_unique<LogWatch>(diary));
  all.push_back(std::make_unique<PlaceWatch>(diary));
  all.push_back(std::make_unique<ControlWatch>(diary));
  all.push_back(std::make_unique<LeftoverWatch>(diary));
  all.push_back(std::make_unique<AftermathWatch>(diary));
  all.push_back(std::make_unique<DisplayWatch>(diary));
  all.push_back(std::make_unique<PurseWatch>(diary));
  all.push_back(std::make_unique<GrowthWatch>(diary));
  return all;
}

}  // namespace game::test::tours
