#pragma once
// The lists of targets that several features need.

#include "game/map/navigation/target_list.h"

namespace map {

struct NavigationHelper {
  // What stands still gets a line, and ends the navigation when it is reached.
  static TargetOptions CreateOptions(const engine::Node* target, bool highlight);
  // A person or a vehicle, or a part of one.
  static bool IsDynamic(const engine::Node* target);

  template <class T>
  static void AddTargetsByComponent(TargetList& list, bool highlight) {
    for (T* object : scene::GameObjects::GetSceneObjects<T>()) {
      list.AddTarget(&object->GetNode(), CreateOptions(&object->GetNode(), highlight));
    }
  }
  template <class T>
  static std::shared_ptr<TargetList> GetForAnyComponent(std::string id) {
    auto list = std::make_shared<TargetList>(std::move(id));
    AddTargetsByComponent<T>(*list, true);
    return list;
  }

  // Not built yet: GetForVehicle (every VehiclePromoView), GetForAnyPickup and GetForPickupWeapon
  // (InteractiveWeaponTempPickup), and GetForMiniGameType (the job vehicles, else the VacanciesInteraction).
};

}  // namespace map
