// Which of the city's parked vehicles are on offer.

#include "engine/content/content.h"
#include "engine/engine.h"
#include "game/core/catalogues/unit_settings.h"
#include "game/npc/spawning/groups/city_groups.h"
#include "game/npc/spawning/groups/unit_behaviours.h"
#include "game/npc/units/car_unit.h"
#include "game/npc/units/unit_data.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/objects/scene_part.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/state/inventory/items.h"
#include "game/vehicles/features/garage/vehicle_promo_view.h"

namespace vehicles {

// One name must match whole, the rest by their beginning: "promo_beach" is a spot,
// "parked_showpiece_2" is not.
bool IsPromoSpot(const std::string& place) {
  return place == "parked_showpiece" || place.starts_with("promo_");
}

namespace {

constexpr float kAboveRoof = 1.5f;  // metres

class PromoBehaviour : public npc::UnitBehaviour {
 public:
  void ApplyBehaviour(npc::IUnit& unit) override {
    auto* car = dynamic_cast<npc::CarUnit*>(&unit);
    // Leaves alone units that are not cars and cars without an item to own. A car that already has
    // the view is skipped too, so a second call hangs no second icon over it.
    if (!car || !car->Template()->ItemObject || car->Transform()->GetComponent<VehiclePromoView>()) return;
    // The game handler and its inventory must exist by now, as both are used without asking.
    VehiclePromoView::Create(*car->Transform(), *car->Template()->ItemObject,
                             *scene::GamePlayHandler::Instance->InventoryMachine->Settings().inventory,
                             engine::TheContent().Require<engine::Template>("vehicles/promo_icon"),
                             car->GetRoofOffset() + kAboveRoof);
  }
};

const scene::ScenePart part("VehiclePromoSpots", [](scene::SceneBuild& build) {
  for (auto& group :
       build.game.Bindings<npc::CityGroups>().Container(npc::SpawnerKind::Vehicles).Children()) {
    // The name of the group decides, not that of the spot: the spots below a matching group get
    // the behaviour.
    if (!IsPromoSpot(group->name)) continue;
    for (auto* spot : group->GetBelow<npc::UnitData>(true))
      spot->GetNode().AddComponent<PromoBehaviour>().unitData = spot;
  }
});

}  // namespace
}  // namespace vehicles
