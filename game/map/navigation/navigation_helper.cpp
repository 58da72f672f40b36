#include "game/map/navigation/navigation_helper.h"

#include "game/minigames/jobs/vehicles/job_vehicles.h"
#include "game/npc/brain/npc_brain.h"
#include "game/state/inventory/items.h"
#include "game/vehicles/features/garage/vehicle_promo_view.h"
#include "game/vehicles/features/seats/vehicle_enterable_view.h"
#include "game/world/interactables/entries/job_entries.h"
#include "game/world/interactables/pickups/interactive_weapon_temp_pickup.h"

namespace map {

TargetOptions NavigationHelper::CreateOptions(const engine::Node* target, bool highlight) {
  bool standsStill = !IsDynamic(target);
  return {.Highlight = highlight, .Line = standsStill, .DisableNavigationOnReach = standsStill};
}

// Vehicles on offer and those of the jobs can all be entered.
bool NavigationHelper::IsDynamic(const engine::Node* target) {
  return target &&
         (target->GetInParents<npc::NpcBrain>() || target->GetInParents<vehicles::VehicleEnterableView>());
}

std::shared_ptr<TargetList> NavigationHelper::GetForVehicle(std::string id) {
  return GetForAnyComponent<vehicles::VehiclePromoView>(std::move(id));
}

std::shared_ptr<TargetList> NavigationHelper::GetForAnyPickup(std::string id) {
  auto list = GetForVehicle(std::move(id));
  AddTargetsByComponent<world::InteractiveWeaponTempPickup>(*list, true);
  return list;
}

std::shared_ptr<TargetList> NavigationHelper::GetForPickupWeapon(std::string id, int weaponId) {
  auto list = std::make_shared<TargetList>(std::move(id), [weaponId](const engine::Node& node) {
    auto* stand = node.GetComponent<world::InteractiveWeaponTempPickup>();
    return stand && stand->IsActive() && (weaponId == 0 || stand->Weapon().id == weaponId);
  });
  AddTargetsByComponent<world::InteractiveWeaponTempPickup>(*list, true);
  return list;
}

std::shared_ptr<TargetList> NavigationHelper::GetForMiniGameType(std::string id, core::MiniGameType type) {
  auto list = std::make_shared<TargetList>(std::move(id));
  if (type == core::MiniGameType::Taxi) AddTargetsByComponent<minigames::TaxiVehicle>(*list, false);
  if (type == core::MiniGameType::Ambulance) AddTargetsByComponent<minigames::AmbulanceVehicle>(*list, false);
  if (type == core::MiniGameType::Hunter) AddTargetsByComponent<minigames::PoliceVehicle>(*list, false);
  if (type == core::MiniGameType::Any) AddTargetsByComponent<world::VacanciesInteraction>(*list, false);
  auto* board = scene::GameObjects::GetSceneObject<world::VacanciesInteraction>();
  engine::Node* start = board ? board->GetTransformByType(type) : nullptr;
  if (start && list->GetVisibleTargets().empty()) list->AddTarget(start, CreateOptions(start, false));
  return list;
}

}  // namespace map
