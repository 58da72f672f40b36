/*
 * Marks a vehicle the player has called: PaintAsHis gives it the colour of his own item, and
 * ShowAsCalled puts a sign above it and an icon on the radar. Each puts a helper component on a
 * separate node, which listens for the unit's release and then removes itself. Nothing has to be
 * undone by the caller.
 */
#include "game/vehicles/features/garage/called_vehicle.h"

#include <algorithm>

#include "engine/engine.h"
#include "game/core/catalogues/unit_settings.h"
#include "game/core/screens/pieces.h"
#include "game/map/targets/radar_target.h"
#include "game/npc/units/car_unit.h"
#include "game/state/inventory/items.h"
#include "game/ui/world/camera_faced_sticker.h"
#include "game/vehicles/features/seats/i_enterable_vehicle.h"
#include "game/vehicles/model/vehicle_model.h"

namespace vehicles {
namespace {

// Ends the sign when it has served its purpose: on release, or as soon as the car has a driver, is
// dead or has no seats to enter.
class CalledVehicleSign : public engine::Component {
 public:
  explicit CalledVehicleSign(npc::CarUnit& car) : _car(car) {
    car.OnReleaseEvent.Add(this, [this](npc::CarUnit&) { GetNode().Destroy(); });
  }
  void OnUpdate() override {
    // Checked on each update, and the Ref covers a car destroyed without a release.
    const IEnterableVehicle* seats = _car ? _car->EnterableVehicle() : nullptr;
    if (!seats || seats->HasDriver() || _car->IsDead()) GetNode().Destroy();
  }

 private:
  engine::Ref<npc::CarUnit> _car;
};

struct Look {
  const char *icon, *mapIcon;
};
// The first icon goes on the sign, the second on the radar. Kinds not listed here get the car
// icons.
Look LookOf(core::UnitCategory kind) {
  switch (kind) {
    case core::UnitCategory::Motorcycle:
      return {"map/motorbike", "map/icons/called_motorbike"};
    case core::UnitCategory::Boat:
      return {"map/anchor", "map/icons/called_boat"};
    case core::UnitCategory::Helicopter:
      return {"map/helicopter", "map/icons/called_helicopter"};
    case core::UnitCategory::Plane:
      return {"map/plane", "map/icons/called_plane"};
    case core::UnitCategory::Robot:
      return {"map/robot", "map/icons/called_robot"};
    default:
      return {"car", "map/icons/called_vehicle"};
  }
}

// The town's traffic uses the same cars: without it more and more of them would look like his.
class HisPaint : public engine::Component {
 public:
  HisPaint(npc::CarUnit& car, VehicleModel& model, engine::Color his)
      : _model(model), _before(model.GetColor()) {
    model.SetColor(his);
    car.OnReleaseEvent.Add(this, [this](npc::CarUnit&) {
      if (_model) _model->SetColor(_before);
      GetNode().Destroy();
    });
  }

 private:
  engine::Ref<VehicleModel> _model;
  engine::Color _before;
};

}  // namespace

// Without a vehicle item or a model there is nothing to paint, and the unit keeps its colour.
void PaintAsHis(npc::CarUnit& unit) {
  const auto* item = dynamic_cast<const state::VehicleObject*>(unit.Template()->ItemObject);
  auto* model = unit.Transform()->GetFirstBelow<VehicleModel>(true);
  if (item && model) engine::Node::Create("His paint").AddComponent<HisPaint>(unit, *model, item->color);
}

void ShowAsCalled(npc::CarUnit& unit) {
  constexpr float kOverTheRoof = 1;  // m
  const Look look = LookOf(unit.Template()->UnitCategory());
  engine::Node& sign = engine::Node::Create("Called vehicle");
  auto& sticker = sign.AddComponent<ui::CameraFacedSticker>();
  // Measured from the roof so that it clears tall vehicles too: a roof at 1.5 m puts the sign at
  // 2.5 m.
  sticker.Initialize(unit.Transform(), unit.GetRoofOffset() + kOverTheRoof);
  sticker.shrinksWithin = 14;  // from close by it would be as big as the car
  ui::FacingSheet("Sign", 120, 120, 0.008f)
      .With(core::pieces::Badge(look.icon, "accent", 120).Center())
      .Build(sign);
  // On the same node as the sign, so destroying that node removes the radar icon with it.
  sign.AddComponent<map::RadarTargetEntity>(look.mapIcon);
  sign.AddComponent<CalledVehicleSign>(unit);
}

}  // namespace vehicles
