#pragma once
// The rules of the road, all together, for the traffic round the player and those who walk there.

#include "game/npc/roles/rider_roles.h"
#include "game/npc/spawning/releaser.h"
#include "game/npc/traffic/rules/draw_aside.h"
#include "game/npc/traffic/rules/kerb_drill.h"
#include "game/npc/traffic/rules/police_lines.h"
#include "game/npc/traffic/rules/right_of_way.h"
#include "game/npc/traffic/rules/road_manners.h"
#include "game/npc/traffic/rules/siren.h"
#include "game/npc/traffic/rules/way_round.h"

namespace player {
class PlayerHandler;
}

namespace npc {

class HumanBotUnit;
template <class T>
class UnitManager;

class TrafficRules {
 public:
  struct Links {
    player::PlayerHandler& player;
    const UnitManager<CarUnit>& cars;
    const UnitManager<HumanBotUnit>& people;
    const world::Streets& streets;
  };
  TrafficRules(const Links& links, const std::vector<engine::Vec3>& crossings);

  void Update(const RoleList<StreetRider>& riders, float deltaTime);  // in every frame
  bool IsClosedByPolice(std::span<const engine::Vec3> way) const { return _policeLines.IsClosed(way); }

 private:
  void UpdateAll(const RoleList<StreetRider>& riders);
  std::vector<Siren> FindSirens() const;
  std::vector<WayRound::Thing> FindThingsInTheWay(const RoleList<StreetRider>& riders,
                                                  std::span<HumanBotUnit* const> onFoot) const;
  const engine::Node* PlayerOnFoot() const;

  const Links _links;
  PoliceLines _policeLines;
  RightOfWay _rightOfWay;
  DrawAside _drawAside;
  RoadManners _manners;
  KerbDrill _kerbDrill;
  WayRound _wayRound;
  float _untilNext = 0;  // s
};

}  // namespace npc
