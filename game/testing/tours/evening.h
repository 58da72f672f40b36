#pragma once
// One player's evening: errand after errand, each broken off when he changes his mind, under the eyes of all the
// watchdogs. It ends at the first fault. The same plan gives the same evening.

#include <cstdint>
#include <string>

#include "game/testing/tours/diary.h"
#include "game/testing/tours/tempers.h"

namespace game::test::tours {

struct Plan {
  uint64_t seed = 1;
  const Temper* temper = nullptr;
  Save save = nullptr;    // instead of his temper's
  std::string oldFolder;  // the same, a data folder of whatever build: he plays on with a copy
  double minutes = 40;    // a leak within a scene shows after 32 at the earliest
  float patience = 1;     // less: he changes his mind more often, and what breaks at that shows sooner
  bool hasRealClock =
      false;            // and background work that comes when it is done: no two such evenings are the same
  bool tells = false;   // each errand, and why one did not come off
  std::string picture;  // the file for a picture of the fault; without one nothing needs a graphics context
  std::string dataFolder;  // a save to go on with, if there is one yet; without it he has a fresh folder
};

void SpendEvening(const Plan& plan, Diary& diary);

}  // namespace game::test::tours
