// Measures how the cars drive on the proving ground, for whoever tunes them: car_trials [--step SECONDS] [NAME...]

#include <fmt/core.h>

#include <string>
#include <vector>

#include "game/testing/vehicles/touch_trial.h"

using vehicles::test::TouchTrial;

namespace {

void Measure(const std::string& name, float step) {
  auto fresh = [&] { return std::make_unique<TouchTrial>(name, step); };
  fmt::print("{}\n  0-100 {:.1f} s", name, fresh()->SecondsTo(100));
  fmt::print(", top {:.0f}", fresh()->TopSpeed(false));
  fmt::print(", nitro {:.0f}", fresh()->TopSpeed(true));
  fmt::print(", stops in {:.1f} m", fresh()->BrakingDistance(100));
  fmt::print(", rolls out from 20 in {:.1f} s", fresh()->SecondsToRollOut(20));
  fmt::print(", from 60 in {:.1f} s", fresh()->SecondsToRollOut(60));
  fmt::print(", reverse {:.0f}", fresh()->ReverseSpeed());
  fmt::print(", hill {:.0f} m", fresh()->HillClimb(20));
  fmt::print(", creeps {:.2f} m", fresh()->Creep(60));
  fmt::print(", roof {:.1f} s", fresh()->SecondsOffItsRoof());
  fmt::print(", hand brake {:.0f}°\n  circles (radius, lean, slide):", fresh()->HandBrakeTurn(80));
  for (float speed : {50.0f, 100.0f, 0.0f}) {
    TouchTrial::Circle circle = fresh()->FullLock(speed);
    fmt::print(" {:.0f} m {:.1f}° {:.0f}°;", circle.radius, circle.lean, circle.slide);
  }
  TouchTrial::Jolt worst{};
  for (float speed : {10.0f, 50.0f, 100.0f}) {
    for (float yaw : {0.0f, 70.0f}) {
      TouchTrial::Jolt jolt = fresh()->OverKerb(speed, yaw);
      worst = {std::max(worst.speedLost, jolt.speedLost), std::max(worst.turned, jolt.turned)};
    }
  }
  fmt::print("\n  kerbs cost {:.1f} km/h {:.1f}°", worst.speedLost, worst.turned);
  TouchTrial::Jump jump = fresh()->OverRamp(80, 8, 2);
  fmt::print("; ramp {:.1f} m, lands at {:.0f}, turned {:.1f}°", jump.length, jump.landingSpeed, jump.turned);
  fmt::print("; spins {:.0f}°\n", fresh()->OverRamp(110, 14, 5, 1).turned);
}

}  // namespace

int main(int count, char** arguments) {
  float step = 0.02f;
  std::vector<std::string> names(arguments + 1, arguments + count);
  if (names.size() >= 2 && names[0] == "--step") {
    step = std::stof(names[1]);
    names.erase(names.begin(), names.begin() + 2);
  }
  if (names.empty()) {
    names = {"pico",  "marlin", "mule",    "bison",   "comet", "police_car",
             "buggy", "wasp",   "scooter", "skimmer", "tank",  "bison_with_trailer"};
  }
  for (const std::string& name : names) Measure(name, step);
}
