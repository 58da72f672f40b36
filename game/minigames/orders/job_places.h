#pragma once
// The places of the city to which orders lead, with their names.

#include <deque>

#include "game/minigames/orders/order.h"

namespace world {
class City;
struct Place;
}  // namespace world

namespace minigames {

// What a district is called, and its addresses: they go to its destinations in turn.
struct DistrictNames {
  core::WordIDs region = core::kEmptyWord;
  std::vector<core::WordIDs> titles;
  void Fields(engine::Archive& a);
};

class JobPlaceNames : public engine::Asset {
 public:
  std::unordered_map<std::string, DistrictNames> districts;
  DistrictNames elsewhere;
  core::WordIDs hospital = core::kEmptyWord;
  void Fields(engine::Archive& a) override;
};

class JobPlaces : public engine::Component {
 public:
  std::vector<OrderDestination> inTheLane;      // where a car stops
  std::vector<OrderDestination> onThePavement;  // the same addresses, at the kerb
  std::vector<OrderDestination> hospitals;

  void Collect(const world::City& city, const JobPlaceNames& names);

 private:
  OrderDestination Add(const std::string& name, engine::Vec3 position, const core::PlaceSettings& settings);
  std::deque<core::PlaceSettings> _settings;
};

}  // namespace minigames
