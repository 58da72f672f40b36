#include "game/map/navigation/navigation_helper.h"

#include <algorithm>

#include "game/map/navigation/free_vehicles.h"
#include "game/state/inventory/items.h"
#include "game/world/city/city.h"
#include "game/world/city/pieces/city_view.h"
#include "game/world/culling/culling_entity.h"
#include "game/world/interactables/entries/job_entries.h"
#include "game/world/interactables/entries/shop_entries.h"
#include "game/world/interactables/pickups/interactive_weapon_temp_pickup.h"

namespace map {
namespace {

using engine::Node;
using Places = std::vector<SoughtTargets::Place>;

Places Both(Places some, const Places& more) {
  some.insert(some.end(), more.begin(), more.end());
  return some;
}

}  // namespace

bool NavigationHelper::IsThere(const Node& thing) {
  for (const Node* node = &thing; node; node = node->Parent()) {
    if (!node->IsActiveSelf() && !node->GetComponent<world::CullingEntity>()) return false;
  }
  return true;
}

std::shared_ptr<TargetList> NavigationHelper::Seek(std::string id, Search search, bool highlight,
                                                   bool endsThere, float radius) {
  engine::Ref<world::CityView> city = scene::GameObjects::GetSceneObject<world::CityView>();
  auto allowed = [search = std::move(search), city] {
    Places places = search();
    auto isOffLimits = [&](const SoughtTargets::Place& place) {
      return city && city->GetCity().IsOffLimits({place.position.x, place.position.z});
    };
    if (!std::ranges::all_of(places, isOffLimits)) std::erase_if(places, isOffLimits);
    return places;
  };
  return std::make_shared<SoughtTargets>(
      std::move(id), allowed,
      TargetOptions{
          .Radius = radius, .Highlight = highlight, .Line = true, .DisableNavigationOnReach = endsThere});
}

std::shared_ptr<TargetList> NavigationHelper::GetForVehicle(std::string id) {
  return Seek(std::move(id), &FindFreeCars, true, false);
}

std::shared_ptr<TargetList> NavigationHelper::GetForAnyPickup(std::string id) {
  return Seek(std::move(id), [stands = Things<world::InteractiveWeaponTempPickup>()] {
    return Both(FindVehiclesOnOffer(), stands());
  });
}

std::shared_ptr<TargetList> NavigationHelper::GetForPickupWeapon(std::string id, int weaponId) {
  auto stands = Things<world::InteractiveWeaponTempPickup>(
      [weaponId](const auto& stand) { return weaponId == 0 || stand.Weapon().id == weaponId; });
  auto counters =
      Things<world::ShopInteraction>([weaponId](const auto& counter) { return counter.Sells(weaponId); });
  return Seek(std::move(id), [stands, counters] { return Both(stands(), counters()); });
}

std::shared_ptr<TargetList> NavigationHelper::GetForMiniGameType(std::string id, core::MiniGameType type) {
  if (type == core::MiniGameType::Any)
    return Seek(std::move(id), Things<world::VacanciesInteraction>(), false);
  const bool hasDoor = type == core::MiniGameType::Kitchen;
  engine::Ref<world::CityView> city = scene::GameObjects::GetSceneObject<world::CityView>();
  auto starts = [city, type, hasDoor] {
    if (!city) return Places();
    return hasDoor ? Places{{city->GetCity().Find("kitchen").position}}
                   : FindJobVehicles(type, city->GetCity());
  };
  constexpr float kInTheDoor = 3;  // metres: from farther off he would walk past it
  return Seek(std::move(id), starts, false, hasDoor, hasDoor ? kInTheDoor : TargetOptions().Radius);
}

std::shared_ptr<TargetList> NavigationHelper::GetForProps(std::string id, std::string kind) {
  engine::Ref<world::CityView> city = scene::GameObjects::GetSceneObject<world::CityView>();
  auto search = [city, kind = std::move(kind)] {
    Places places;
    if (!city) return places;
    for (const auto& prop : city->FindStanding(kind)) places.push_back({prop.position, prop.node});
    return places;
  };
  return Seek(std::move(id), search, true, false);
}

}  // namespace map
