// How hard the police are, for those who tune them:
//   chases STARS [SEED [X Z]]      the player stands still; tells who comes, and how and when it ends
//   chases STARS SEED X Z FOLDER   nobody harms or arrests him; takes pictures at night, unless it is "-"

#include <fmt/core.h>

#include "engine/render/cameras/camera.h"
#include "engine/render/renderer.h"
#include "game/npc/units/unit_data.h"
#include "game/player/health/player_damage.h"
#include "game/player/health/player_health.h"
#include "game/scene/day_night/day_night_cycle_handler.h"
#include "game/wanted/pursuit_fixture.h"

namespace {

using engine::Vec3;
using wanted::test::Pursuit;

constexpr int kLongest = 60, kLastPicture = 24;  // s
constexpr float kNight = 18;                     // hours after the day begins

void Tell(const Pursuit& chase, int second) {
  std::string units;
  auto add = [&](const auto& unit) {
    if (unit->IsDead()) return;
    units += fmt::format(" {} ({:.0f}, {:.0f}) {:.0f} m {},", unit->GetTemplate()->Key().substr(6),
                         unit->GetPosition().x, unit->GetPosition().z,
                         Vec3::Distance(unit->GetPosition(), chase.walker.Feet()),
                         engine::NameOf(unit->TargetMode()));
  };
  std::ranges::for_each(chase.units.Pedestrians(), add);
  std::ranges::for_each(chase.units.Riders(), add);
  fmt::print("{:2} s, health {:3}, arrest {:3.0f} %:{}\n", second, chase.player.GetHealth(),
             chase.stars.ArrestPercent() * 100, units);
}

// By the kind of unit that did it.
void CountHarm(Pursuit& chase, std::map<std::string, int>& harm) {
  auto& wounds = *scene::GameObjects::GetSceneObject<player::PlayerDamage>();
  wounds.OnDamaged.Add([&, before = wounds.GetHealth()]() mutable {
    const engine::Node* attacker =
        wounds.GetNode().Require<player::HealthManager>().LastAttacker();  // also a car
    const auto* unit = attacker ? attacker->GetInParents<npc::UnitData>() : nullptr;
    harm[unit ? unit->Settings()->Key() : "others"] +=
        std::exchange(before, wounds.GetHealth()) - wounds.GetHealth();
  });
}

void FaceNearestCar(Pursuit& chase) {
  auto way = [&](const wanted::Rider& rider) { return rider->GetPosition() - chase.walker.Feet(); };
  auto nearest =
      std::ranges::min_element(chase.units.Riders(), {}, [&](auto& rider) { return way(rider).Length(); });
  if (nearest == chase.units.Riders().end()) return;
  chase.walker.PutAt(chase.walker.Feet(), std::atan2(way(*nearest).x, way(*nearest).z) * engine::kRadToDeg);
}

}  // namespace

int main(int count, char** words) {
  auto number = [&](int index, float otherwise) {
    return index < count ? float(std::atof(words[index])) : otherwise;
  };
  const char* folder = count > 5 && words[5] != std::string("-") ? words[5] : nullptr;
  Pursuit chase(
      [&](engine::EngineOptions& options) {
        options.seed = uint64_t(number(2, 1));
        options.draws = folder != nullptr, options.width = 960, options.height = 540;
      },
      false);
  if (count > 4) chase.PutAt({number(3, 0), number(4, 0)});
  if (count > 5) chase.NeverHarmOrArrestHim();
  if (folder) {
    chase.game.DayNightCycleHandler->SetDayPercent(scene::DayNightCycleHandler::HoursToPercent(kNight));
  }
  std::map<std::string, int> harm;
  CountHarm(chase, harm);
  chase.SetStars(int(number(1, 1)));
  const float start = Pursuit::Now();
  for (int second = 2; second <= (folder ? kLastPicture : kLongest) && chase.Stars() > 0; second += 2) {
    engine::Camera& camera = *chase.player.GetCurrentCamera();
    camera.SetEnabled(!folder);  // drawing is what takes the time
    chase.run.engine.RunUntil([&] { return chase.Stars() == 0; }, 2);
    if (chase.Stars() > 0) Tell(chase, second);
    if (!folder || second % 8 != 0) continue;
    camera.SetEnabled(true);
    FaceNearestCar(chase);
    chase.run.engine.Frames(2);
    engine::TheRenderer().SavePicture(fmt::format("{}/chase_{}.png", folder, second));
    chase.run.engine.Frames(1);
  }
  const state::GameMachine& machine = *chase.game.Machine;
  const char* unlessCaught = chase.Stars() > 0 ? "still wanted" : "escaped";
  const char* unlessKilled = machine.ArrestedState.IsActive() ? "arrested" : unlessCaught;
  fmt::print("{} after {:.0f} s", machine.KilledState.IsActive() ? "killed" : unlessKilled,
             Pursuit::Now() - start);
  for (const auto& [unit, amount] : harm) fmt::print(", {} {}", unit, amount);
  fmt::print("\n");
}
