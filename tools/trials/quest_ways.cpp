// Somebody follows each quest of the day from his home, right after a start, and tries to do there what it asks for:
//
//   quest_ways [--from PLACE] [--seed N] [ID...]      a place of the city in place of his home; by their rules' ids, all
//                                                     that lead somewhere unless told otherwise
//
// For each it tells how far the way was, what he could press at its end, how far the quest came, and whether the story
// had its way back a second after the quest had ended.

#include <fmt/core.h>
#include <fmt/ranges.h>

#include <set>

#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/math/measures.h"
#include "engine/scene/scene.h"
#include "engine/ui/controls.h"
#include "game/core/start/provider_container.h"
#include "game/map/mini_map_module.h"
#include "game/map/navigation/navigator_module.h"
#include "game/passes/quests/daily_quests_provider.h"
#include "game/passes/sbp_provider.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/services/adverts/house/house_adverts.h"
#include "game/story/missions/i_mission.h"
#include "game/story/missions/missions_handler.h"
#include "game/testing/jobs/job_shift.h"
#include "game/testing/saved_game.h"
#include "game/testing/story/wayfinder.h"
#include "game/vehicles/features/seats/vehicle_enterable_view.h"
#include "game/world/city/city.h"

namespace {

using engine::Vec3;
using game::test::Wayfinder;

std::set<std::string> Buttons() {
  std::set<std::string> names;
  for (auto& root : engine::TheScenes().Active().Roots()) {
    for (auto* control : root->GetBelow<engine::Selectable>()) {
      const std::string& name = control->GetNode().name;
      const bool isOnMap = name.starts_with("Icon ");
      if (!isOnMap && game::test::CanTap(name)) names.insert(name);
    }
  }
  return names;
}

class Follower {
 public:
  static inline std::string from = "home_exit";
  static inline unsigned long long seed = 1;

  explicit Follower(std::string id) : _id(std::move(id)) {
    game::test::SavedGame::Rich().Store();
    services::HouseAdverts::isOpen = true;  // some things are lent for one
    _shift.emplace(_run);
    _way.emplace(_run, _shift->walker, _shift->driver);
    Quests().CreateCheckupBundle(true);
    _shift->walker.PutAt(_shift->walker.City().Find(from));
    _run.Seconds(0.1);
  }

  static std::vector<std::string> All() {
    Follower any("");
    std::vector<std::string> ids;
    for (const passes::QuestPtr& quest : any.Quests().GetTrackers())
      if (any.Quests().CanBeActivated(*quest)) ids.push_back(quest->GetRuleId());
    return ids;
  }

  void Go() {
    fmt::print("{}: ", _id);
    if (!Quests().ToggleTargetToTracker(&Quest())) return fmt::print("leads nowhere\n");
    _run.Seconds(_id == "mission" ? 12 : 1);
    const auto before = Buttons();
    if (!_way->Target()) return fmt::print("NO LINE\n");
    fmt::print("{:.0f} m on foot", Wayfinder::LengthOf(_way->Way()));
    Walk();
    engine::Node* target = Navigator().ActiveTarget();
    fmt::print("; {} left", target ? fmt::format("{:.1f} m to {}", Away(*target), target->name) : "nothing");
    if (target && target->GetInParents<vehicles::VehicleEnterableView>()) {
      Drive(target->GetInParents<vehicles::VehicleEnterableView>()->GetNode());
    } else {
      if (target) GoUpTo(*target);
      PressWhatIsNew(before);
    }
    for (int i = 0; i < 20 && game::test::CanTap("CloseAdvert"); ++i) _run.Seconds(1);
    const auto& progress = Quest().GetProgress();
    fmt::print("; counted {} of {}", progress.GetPlayerCount(), progress.GetTargetCount());
    if (!_shift->jobs.ExplorationState.IsActive()) return fmt::print("; at work\n");
    for (const char* close : {"Continue", "Close"})  // the game stands still behind it
      if (game::test::CanTap(close)) _run.Tap(close);
    Quest().Skip();
    _run.Seconds(1);
    const story::IMission* mission = _shift->game.MissionsHandler->GetCurrentMission();
    const bool isBack = mission && Navigator().ActiveTargetId() == mission->GetTargets()->Id &&
                        (Navigator().IsLeading() || Navigator().HasEnded());
    fmt::print("; {}\n", isBack ? "the story leads on" : "THE STORY IS LOST");
  }

 private:
  passes::DailyQuestsProvider& Quests() const {
    return core::ProviderContainer::Instance->SbpProvider->GetQuests();
  }
  passes::IQuestTracker& Quest() const {
    for (const passes::QuestPtr& quest : Quests().GetTrackers())
      if (quest->GetRuleId() == _id) return *quest;
    throw engine::KeyNotFound("There is no quest " + _id + ".");
  }
  map::NavigatorModule& Navigator() const { return _shift->game.MiniMapModule->Navigator(); }
  float Away(const engine::Node& target) const {
    return Vec3::Distance(target.Position(), _shift->driver.Position());
  }
  static double Now() { return engine::TheClock().UnscaledTime(); }

  // The last stretch only, when it is far.
  void Walk() {
    constexpr float kFar = 150, kStretch = 60;  // metres
    auto path = _way->Way();
    if (Wayfinder::LengthOf(path) > kFar) {
      while (Wayfinder::LengthOf(path) > kStretch) path.erase(path.begin());
      _shift->walker.PutAt(path.front(), 0);
      _run.Seconds(3);
      fmt::print(", put {:.0f} m before its end", kStretch);
    }
    for (const double end = Now() + 70; Now() < end && _way->Target();) {
      path = _way->Way();
      if (Wayfinder::LengthOf(path) < 1) break;
      _way->WalkAlong(path);
    }
    _way->LetGo();
    _run.Seconds(0.5);
  }

  // Where the line ends he sees what it has led to.
  void GoUpTo(const engine::Node& target) {
    const engine::Ref<const engine::Node> seen(target);
    const Vec3 place = target.Position();
    _shift->walker.WalkTo(engine::OnMap(place), 5, 1.2f);
    for (int i = 0; i < 50 && seen; ++i) {
      _shift->driver.LookAt(place + Vec3::Up() * 0.8f);
      _shift->walker.Frame();
    }
    _way->LetGo();
    fmt::print(", {:.1f} m", Vec3::Distance(place, _shift->walker.Feet()));
  }

  void Drive(engine::Node& vehicle) {
    _shift->driver.PutBeside(vehicle);
    if (!_shift->driver.GetIn(vehicle)) return fmt::print("; COULD NOT GET IN");
    _run.Seconds(2);
    engine::Node* target = _way->Target();
    if (!target && Navigator().IsEnabled() && Navigator().HasArrived())
      return fmt::print("; at the wheel beside {}", Navigator().ActiveTarget()->name);
    if (!target) return fmt::print("; at the wheel, no way on");
    fmt::print("; at the wheel {:.0f} m to {}", Wayfinder::LengthOf(_way->Way()), target->name);
    constexpr float kNear = 18;  // metres
    float side = 1;
    for (const double end = Now() + 120;
         Now() < end && Navigator().ActiveTarget() && !Quest().IsFinished();) {
      const engine::Node& next = *Navigator().ActiveTarget();
      _way->Target() && Away(next) > kNear ? _way->DriveAlong(_way->Way(), 60, 45)
                                           : DriveThrough(next, side = -side);
    }
    _shift->driver.Stop(3);
    _way->LetGo();
  }

  // With a run-up, from its front or its back.
  void DriveThrough(const engine::Node& thing, float side) {
    std::vector<engine::Vec2> way;
    for (float at : {12, 0, -6}) way.push_back(engine::OnMap(thing.ToWorld({0, 0, at * side})));
    _shift->driver.Follow(way, 45, 12, 2);
  }

  void PressWhatIsNew(const std::set<std::string>& before) {
    std::vector<std::string> fresh;
    std::ranges::set_difference(Buttons(), before, std::back_inserter(fresh));
    fmt::print("; can press [{}]", fmt::join(fresh, ", "));
    for (const char* use : {"Interact", "Use", "Start", "Buy"}) {
      if (!game::test::CanTap(use)) continue;
      _run.finger.Tap(use);
      return _run.Seconds(4);
    }
  }

  const std::string _id;
  engine::test::GameRun _run{[](engine::EngineOptions& options) { options.seed = seed; }};
  std::optional<game::test::JobShift> _shift;
  std::optional<Wayfinder> _way;
};

}  // namespace

int main(int count, char** arguments) {
  engine::log::SetConsoleLevel(engine::log::Level::Error);
  std::vector<std::string> ids(arguments + 1, arguments + count);
  while (ids.size() > 1 && ids[0].starts_with("--")) {
    ids[0] == "--from" ? void(Follower::from = ids[1]) : void(Follower::seed = std::stoull(ids[1]));
    ids.erase(ids.begin(), ids.begin() + 2);
  }
  for (const std::string& id : ids.empty() ? Follower::All() : ids) {
    Follower(id).Go();
    std::fflush(stdout);
  }
}
