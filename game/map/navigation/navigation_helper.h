#pragma once
// The questions that several features ask: where is the nearest of these? Far away they sleep, and are found there too.
// What lies in a yard that nobody may enter counts only when there is nothing else.

#include "game/core/base/enums.h"
#include "game/map/navigation/sought_targets.h"

namespace map {

struct NavigationHelper {
  // It is there, or will be as soon as he comes near.
  static bool IsThere(const engine::Node& thing);

  // Things that stand in the city from the start. `isWanted` is asked again each time.
  template <class T>
  static std::shared_ptr<TargetList> GetForAnyComponent(std::string id,
                                                        std::function<bool(const T&)> isWanted = nullptr) {
    return Seek(std::move(id), Things<T>(std::move(isWanted)));
  }

  static std::shared_ptr<TargetList> GetForVehicle(std::string id);  // his own, or any that he may take
  static std::shared_ptr<TargetList> GetForAnyPickup(
      std::string id);  // vehicles on offer, and the stands that lend weapons
  // The stands that lend this weapon now, and the counters that sell it. 0: any weapon.
  static std::shared_ptr<TargetList> GetForPickupWeapon(std::string id, int weaponId);
  // A job's vehicles, or its door. Any: the job boards.
  static std::shared_ptr<TargetList> GetForMiniGameType(std::string id, core::MiniGameType type);
  // Props of the city that break, by their kind.
  static std::shared_ptr<TargetList> GetForProps(std::string id, std::string kind);

 private:
  using Search = SoughtTargets::Search;
  // A way to a vehicle, or to what he is to break, goes on until he has done that: `endsThere` is false.
  static std::shared_ptr<TargetList> Seek(std::string id, Search search, bool highlight = true,
                                          bool endsThere = true, float radius = TargetOptions().Radius);
  template <class T>
  static Search Things(std::function<bool(const T&)> isWanted = nullptr) {
    std::vector<engine::Ref<T>> things;
    for (T* thing : scene::GameObjects::GetSceneObjects<T>()) things.emplace_back(thing);
    return [things, isWanted] {
      std::vector<SoughtTargets::Place> places;
      for (const engine::Ref<T>& thing : things) {
        if (thing && IsThere(thing->GetNode()) && (!isWanted || isWanted(*thing)))
          places.push_back({thing->GetNode().Position(), &thing->GetNode()});
      }
      return places;
    };
  }
};

}  // namespace map
