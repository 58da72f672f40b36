#pragma once
// The soft limit of the map: a current, or a head wind, that grows until nobody gets any farther, or higher.

#include <functional>

#include "engine/scene/component.h"
#include "game/world/city/city_data.h"

namespace world {

class MapEdge : public engine::Component {
 public:
  // `traveller` gives the node of whoever is to be kept in: a walker's capsule, or a part of a vehicle.
  MapEdge(const Area& map, std::function<engine::Node*()> traveller)
      : _map(map), _traveller(std::move(traveller)) {}
  void OnFixedUpdate() override;

 private:
  Area _map;
  std::function<engine::Node*()> _traveller;
};

}  // namespace world
