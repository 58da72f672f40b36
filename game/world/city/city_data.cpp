#include "game/world/city/city_data.h"

#include <fmt/ranges.h>

#include <algorithm>
#include <map>

#include "engine/content/content.h"
#include "engine/engine.h"

namespace world {

ENGINE_ASSET(world::CityPart);
ENGINE_ASSET(world::CityLand);

namespace {

// Where `what` is the end of a key, how the key may begin.
const std::map<PlaceKind, std::vector<std::string>> kKeys = {
    {PlaceKind::ParkedVehicles, {"groups/", "units/"}},
    {PlaceKind::GarageSpawn, {"groups/", "units/"}},
    {PlaceKind::Cashier, {"groups/", "units/"}},
    {PlaceKind::StandingPeople, {"groups/", "units/"}},
    {PlaceKind::MemeCard, {"items/"}},
    {PlaceKind::Ambience, {"places/"}},
    {PlaceKind::PointOfInterest, {"sights/"}},
};

bool NamesNothing(const PlaceData& place) {
  const auto keys = kKeys.find(place.kind);
  return keys != kKeys.end() && !place.what.empty() &&
         std::ranges::none_of(keys->second, [&](const std::string& start) {
           return engine::TheContent().HasContent(start + place.what);
         });
}

}  // namespace

void CityPart::Fields(engine::Archive& a) {
  a("districts", districts)("streets", streets)("blocks", blocks)("buildings", buildings)("covers", covers)(
      "driveways", driveways)("promenades", promenades)("roads", roads)("props", props)("places", places);
  if (!a.IsReading()) return;
  std::erase_if(places, [&](const PlaceData& place) {
    if (!NamesNothing(place)) return false;
    a.Report(fmt::format(R"(the place "{}" is left out: there is no "{}" in {})", place.name, place.what,
                         fmt::join(kKeys.at(place.kind), " or ")));
    return true;
  });
}

void CityLand::Check(const std::function<void(std::string)>& report) const {
  if (islands.empty()) report("islands: there is no land");
  for (size_t i = 0; i < islands.size(); ++i) {
    if (islands[i].coast.size() < 3)
      report("islands[" + std::to_string(i) + "].coast: a coast needs three corners");
  }
}

}  // namespace world
