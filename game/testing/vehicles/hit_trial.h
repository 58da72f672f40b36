#pragma once
// Somebody or something stands in the way of a vehicle that drives on. What becomes of him, or of it?
//
//   HitTrial trial(game);
//   EXPECT_FALSE(trial.HitPasserBy("units/marlin", 15).dies);

#include "engine/base/object.h"
#include "game/testing/driver.h"

namespace vehicles::test {

class HitTrial {
 public:
  struct Harm {
    int points = 0;  // of health, however much he had
    bool dies = false;
    float thrown = 0;  // m
  };

  explicit HitTrial(::engine::test::GameRun& game);  // empties the streets
  ~HitTrial();

  Harm HitPasserBy(const std::string& unit, float kmh);  // the player drives
  Harm HitPlayer(const std::string& unit, float kmh);    // on foot, in full health
  bool Breaks(const std::string& material, const std::string& unit,
              float kmh);  // a post of it; nobody drives

 private:
  ::engine::Node& Take(const std::string& unit, bool drives);
  // From a standing start at this speed, until the condition holds.
  void Roll(::engine::Node& car, float kmh, double seconds, const std::function<bool()>& isOver);

  ::engine::test::GameRun& _game;
  game::test::Walker _walker;
  game::test::Driver _driver;
  ::engine::Ref<::engine::Node> _car;
  std::string _unit;
};

}  // namespace vehicles::test
