#include "game/map/navigation/navigation_helper.h"

#include "game/npc/brain/npc_brain.h"
#include "game/vehicles/features/seats/vehicle_enterable_view.h"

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

}  // namespace map
