#include "game/ui/preview/preview_prepare.h"

#include <typeindex>
#include <unordered_map>

#include "engine/physics/rigid_body.h"
#include "engine/render/mesh_renderer.h"
#include "engine/scene/node.h"
#include "game/core/base/tags_layers.h"
#include "game/core/catalogues/unit_settings.h"
#include "game/pets/upgrades/tokens/token_icon_view.h"
#include "game/player/finder/detector_views.h"
#include "game/player/rigs/rigged_actor.h"
#include "game/state/inventory/items.h"
#include "game/vehicles/features/garage/vehicle_promo_view.h"
#include "game/vehicles/features/seats/i_enterable_vehicle.h"
#include "game/vehicles/physics/boats/boat_controller.h"

namespace ui {
namespace {

using engine::Node;

void BasePrepare(Node& model) {
  for (auto* renderer : model.GetBelow<engine::MeshRenderer>(true)) {
    renderer->GetNode().layer = core::TagsLayers::GetShowcaseLayer();
  }
}

void UnitPrepare(Node& model) {
  BasePrepare(model);
  if (auto* actor = model.GetComponent<player::RiggedActor>()) actor->IdleLoop();
}

// The game's own records name models that only look like vehicles; this is for a record that names a real one.
void VehiclePrepare(Node& model) {
  BasePrepare(model);
  if (auto* vehicle = model.GetFirstBelow<vehicles::IEnterableVehicle>(true))
    vehicle->DeactivateOptimization();
  // So far below the city, physics would fetch a live body back into it.
  for (auto* body : model.GetBelow<engine::RigidBody>(true)) body->SetKinematic(true);
  if (auto* boat = model.GetFirstBelow<vehicles::BoatController>(true)) boat->SetPreviewMode();
  for (auto* promo : model.GetBelow<vehicles::IEnterablePromoVehicle>(true)) promo->Disable();
  for (auto* hint : model.GetBelow<player::Hint>(true)) hint->GetNode().SetActive(false);
  for (auto* icon : model.GetBelow<pets::TokenIconView>(true)) icon->GetNode().SetActive(false);
}

void ZonePrepare(Node& model) {
  BasePrepare(model);
  model.SetLocalScale(engine::Vec3::One() * PreviewPrepare::ZoneScale);
}

}  // namespace

void PreviewPrepare::Prepare(const std::type_info& type, Node& model) {
  static const std::unordered_map<std::type_index, void (*)(Node&)> prepares = {
      {typeid(state::VehicleObject), VehiclePrepare},
      {typeid(state::ZoneObject), ZonePrepare},
      {typeid(core::UnitSettings), UnitPrepare}};
  auto found = prepares.find(type);
  found != prepares.end() ? found->second(model) : BasePrepare(model);
}

}  // namespace ui
