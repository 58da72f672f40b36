#pragma once
// What happens at a guarded zone, for analytics and quests.

#include <cmath>
#include <string>

#include "engine/data/enum.h"

namespace wanted {

ENGINE_ENUM(ZoneType, Unknown, MilitaryBase, Airport);
ENGINE_ENUM(ZoneStep, SoldiersWarning, Alarm, ChaseStart, ChaseEnd, JetChaseStart, StolenVehicleDestroyed,
            JetChaseEnd);

struct ZoneStepData {
  ZoneStep Step = ZoneStep::SoldiersWarning;
  ZoneType Zone = ZoneType::Unknown;
  std::string Vehicle{};  // the stolen one
  // Alarm: "player" or "bot". ChaseEnd: "escaped", "player_died" or "zone_bought".
  // JetChaseEnd: "destroyed", "lost" or "zone_bought".
  std::string Reason{};
  int Seconds = 0;  // that the chase took, or since the theft
  int Count = 0;    // of the guards killed, or of the stolen vehicles destroyed
  int JetsLost = 0;
};

// Halves go to the even number.
inline int WholeSeconds(float seconds) { return int(std::nearbyint(seconds)); }

}  // namespace wanted
