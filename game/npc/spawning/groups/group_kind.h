#pragma once
// What stands at a place of the city (content/streets/groups.json). A place of the kind ParkedVehicles,
// StandingPeople, Cashier or GarageSpawn names one by its `what`: "gang" is "groups/gang", and where there is no
// such group "comet" is a row of "units/comet". The place gives position,
// heading and the number of spots; its `size`, if it has one, is the step from each spot to the next instead of the
// one here.

#include <vector>

#include "engine/content/asset.h"
#include "engine/math/vec.h"
#include "game/core/base/forward.h"
#include "game/npc/brain/brain_types.h"

namespace npc {

class SpawnGroupSettings;

ENGINE_ENUM(SpawnerKind, Vehicles, Garages, Sellers, People, Gangsters);

class GroupKind : public engine::Asset {
 public:
  SpawnerKind spawner = SpawnerKind::People;
  std::vector<core::UnitSettings*> units;  // of the spots, in turn
  SpawnGroupSettings* settings = nullptr;  // none: every spot has its own unit

  // The spots lie in a row from the place on, or in a circle round it and looking at its middle.
  engine::Vec2 step{0, -6.5f};  // m to the right and forwards
  float circle = 0;             // m of radius; 0: a row

  std::vector<int> emotes;  // looped on the spots, in turn
  // A round to walk, in m to the right of the place and ahead of it. Each spot begins one point further on.
  std::vector<engine::Vec2> route;
  WaypointType routeOrder = WaypointType::Loop;

  bool waitsForActivation = false;  // until its spawner's ActivateGroup is called with the place's id

  void Fields(engine::Archive& a) override;
  void Check(const std::function<void(std::string)>& report) const override;
};

}  // namespace npc
