#include "game/world/city/city_data.h"

#include <fmt/ranges.h>

#include <algorithm>
#include <cmath>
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

std::string Area::FromJson(const engine::Json& json) {
  constexpr double kFarthest = 1e5;  // metres
  const std::vector<engine::Json>& sides = json.Items();
  const bool isWhole = sides.size() == 4 && std::ranges::all_of(sides, [](const engine::Json& side) {
                         return side.IsNumber() && std::fabs(side.AsFloat()) < kFarthest;
                       });
  if (!isWhole) return "expected [west, south, east, north] in metres";
  const Area read{float(sides[0].AsFloat()), float(sides[1].AsFloat()), float(sides[2].AsFloat()),
                  float(sides[3].AsFloat())};
  if (read.IsEmpty()) return "it is [west, south, east, north], and ends before it begins";
  *this = read;
  return {};
}

engine::Json Area::ToJson() const {
  return engine::Json::List({double(x0), double(z0), double(x1), double(z1)});
}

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
