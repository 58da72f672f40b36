#include "game/story/missions/places/missions_lifetime_actions.h"

#include "game/story/missions/abstract_mission_data.h"
#include "game/story/missions/i_mission.h"
#include "game/story/missions/missions_handler.h"
#include "game/story/missions/missions_service_data.h"
#include "game/story/missions/places/missions_points.h"

namespace story {

using Order = MissionLifetimeActionOrder;

void MissionsLifetimeActions::AddListeners() {
  _listening.Add(_missions.OnStartedEvent,
                 [this](IMission* mission) { Run(mission->GetID(), Order::During); });
  _listening.Add(_missions.OnCompleteEvent,
                 [this](IMission* mission) { Run(mission->GetID(), Order::After); });
}

void MissionsLifetimeActions::PrepareWorld(int completedMissions) const {
  for (int i = 0; i < std::min(completedMissions, int(_data.missions.size())); ++i) {
    for (Order order : {Order::Before, Order::During, Order::After}) Run(_data.missions[i]->id, order);
  }
}

void MissionsLifetimeActions::Run(const std::string& missionId, Order order) const {
  if (!_data.missionsActions) return;
  for (const MissionLifeTimeAction& action : _data.missionsActions->actions) {
    if (!action.mission || action.mission->id != missionId || action.order != order) continue;
    for (const core::WorldId* item : action.items) {
      if (engine::Node* node = _points.GetPoint(item))
        node->SetActive(action.type == MissionLifetimeActionType::Show);
    }
  }
}

}  // namespace story
