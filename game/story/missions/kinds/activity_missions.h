#pragma once
// Steps that put nothing into the world: they wait until a job, a rampage or the police report what they ask for.

#include "game/story/missions/abstract_mission.h"

namespace story {

// Complete so many orders of a job.
class MissionMiniGameBase : public AbstractMissionData {
 public:
  int ordersCount = 0;
  bool completeInRow = false;  // an order that is too late, or lost with its car, fails the mission
  void Fields(engine::Archive& a) override;
  void Check(const Report& report) const override;
};
class MissionTaxiData : public MissionMiniGameBase {};
class MissionAmbulanceData : public MissionMiniGameBase {};
class MissionKitchenData : public MissionMiniGameBase {};
class MissionPoliceData : public MissionMiniGameBase {};

// Begin a job, or be at it already.
class MissionTaxiEnterData : public AbstractMissionData {};
class MissionAmbulanceEnterData : public AbstractMissionData {};
class MissionKitchenEnterData : public AbstractMissionData {};
class MissionPoliceEnterData : public AbstractMissionData {};

// Defeat the boss of a rampage.
class MissionRampageData : public AbstractMissionData {};

// Have no stars. Leaving prison or hospital counts, unless getting there has failed the mission.
class MissionZeroStarsData : public AbstractMissionData {};

}  // namespace story
