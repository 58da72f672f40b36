#pragma once
// Shows and hides things as the story goes on, so that the town tells how far the player is.

#include "game/core/screens/subscriptions.h"
#include "game/story/missions/mission_records.h"

namespace story {

class MissionsHandler;
class MissionsPoints;

class MissionsLifetimeActions {
 public:
  MissionsLifetimeActions(MissionsHandler& missions, const MissionsServiceData& data,
                          const MissionsPoints& points)
      : _missions(missions), _data(data), _points(points) {}

  void AddListeners();
  void RemoveListeners() { _listening.Clear(); }
  // Does all that so many missions have done, also when no mission is left to start.
  void PrepareWorld(int completedMissions) const;

 private:
  void Run(const std::string& missionId, MissionLifetimeActionOrder order) const;

  MissionsHandler& _missions;
  const MissionsServiceData& _data;
  const MissionsPoints& _points;
  core::Subscriptions _listening;
};

}  // namespace story
