#include "game/story/missions/missions_storage.h"

#include <algorithm>

namespace story {
namespace {

// The first numbering had missions that are gone.
int FromFirstNumbering(int mission) {
  int removed = mission <= 3    ? 3
                : mission <= 5  ? 4
                : mission <= 10 ? 5
                : mission <= 13 ? 6
                : mission <= 16 ? 7
                : mission <= 19 ? 8
                                : 0;
  return std::max(0, mission - removed);
}

}  // namespace

int MissionsStorage::GetMission() {
  if (revision == 0 && mission >= 1) {
    mission = FromFirstNumbering(mission);
    revision = 1;
  }
  if (revision == 1 && mission >= 1) {
    mission += 2;
    revision = 2;
  }
  if (revision == 2 && mission >= 1) {
    --mission;
    revision = 3;
  }
  return mission;
}

}  // namespace story
