#pragma once
// Where the drivers of the traffic go: to the next destination before they have arrived, and another way where theirs is
// blocked.

#include "game/npc/roles/rider_roles.h"
#include "game/npc/spawning/releaser.h"
#include "game/npc/traffic/path_handler.h"

namespace vehicles {
class TrafficCarDriverBrain;
}

namespace npc {

class TrafficRules;

class RiderRoutes : public engine::Tracked {
 public:
  using Path = PathHandler::Path;
  using Driver = vehicles::TrafficCarDriverBrain;

  RiderRoutes(PathHandler& paths, const RidersSettings& settings, const RoleList<StreetRider>& riders,
              const TrafficRules& rules);

  const WaypointSettings lane;

  // For a driver who asks for it.
  void FindNext(Driver& driver);
  // Whoever has stood for long, before police or a car that was left on the crossing, turns off another way if there is
  // one, or round. One driver at each call.
  void SendBlockedElsewhere();
  static bool WillPass(const Driver& driver, engine::Vec3 place);  // soon, if nothing stops him

 private:
  void FindOtherWay(Driver& driver);
  void TurnOff(Driver& driver, engine::Vec3 place, engine::Vec3 forward, bool turnsRound, const Path& road);
  bool IsAnotherComing(const Driver& driver, const Path& turn) const;
  std::optional<engine::Vec3> FindDestination(engine::Vec3 origin, engine::Vec3 direction) const;

  PathHandler& _paths;
  const RidersSettings& _settings;
  const RoleList<StreetRider>& _riders;
  const TrafficRules& _rules;
};

}  // namespace npc
