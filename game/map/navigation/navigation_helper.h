#pragma once
// The lists of targets that several features need.

#include "game/core/base/enums.h"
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

  static std::shared_ptr<TargetList> GetForVehicle(std::string id);  // those on offer
  static std::shared_ptr<TargetList> GetForAnyPickup(
      std::string id);  // those, and the stands that lend weapons
  // The stands that lend this weapon now; 0: any weapon.
  static std::shared_ptr<TargetList> GetForPickupWeapon(std::string id, int weaponId);
  // A job's vehicles, or without any the place where it begins. Any: the job boards.
  static std::shared_ptr<TargetList> GetForMiniGameType(std::string id, core::MiniGameType type);
};

}  // namespace map
