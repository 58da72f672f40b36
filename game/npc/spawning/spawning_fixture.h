#pragma once
// For tests: a pool of two kinds of crate that stand in for cars, and a host for routines.

#include <gtest/gtest.h>

#include "engine/testing/test_engine.h"
#include "game/core/catalogues/unit_settings.h"
#include "game/npc/spawning/unit_manager.h"
#include "game/npc/units/car_unit.h"
#include "game/testing/routine_host.h"

namespace npc::test {

class SpawningTest : public testing::Test {
 protected:
  SpawningTest() {
    red.SetTemplate({"test/crate_unit", {}});
    blue.SetTemplate({"test/crate_unit", {}});
  }

  engine::test::TestEngine engine;
  game::test::RoutineHost host;
  core::UnitSettings red, blue;
  UnitManager<CarUnit> cars;
};

}  // namespace npc::test
