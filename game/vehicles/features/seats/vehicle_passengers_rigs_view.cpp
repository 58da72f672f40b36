#include "game/vehicles/features/seats/vehicle_passengers_rigs_view.h"

#include <algorithm>

#include "engine/scene/node.h"
#include "game/player/rigs/rig_universal.h"
#include "game/vehicles/features/seats/cargo.h"

namespace vehicles {

using engine::Ref;
using player::RigUniversal;

bool VehiclePassengersRigsView::IsFree(const Ref<RigUniversal>& seat) const {
  return seat && seat->pivot &&
         std::ranges::none_of(_passengers, [&](const Seated& s) { return s.passenger && s.seat == seat; });
}

const VehiclePassengersRigsView::Seated* VehiclePassengersRigsView::FindCargo() const {
  auto isCargo = [](const Seated& s) { return dynamic_cast<const ICargo*>(s.passenger.Get()) != nullptr; };
  auto found = std::ranges::find_if(_passengers, isCargo);
  return found == _passengers.end() ? nullptr : &*found;
}

bool VehiclePassengersRigsView::IsFull() const {
  return std::ranges::none_of(rigs, [this](auto& seat) { return IsFree(seat); }) && !FindCargo();
}

int VehiclePassengersRigsView::GetCount() const {
  return int(std::ranges::count_if(_passengers, [](const Seated& s) { return s.passenger.IsAlive(); }));
}

RigUniversal* VehiclePassengersRigsView::AddPassenger(IVehiclePassenger& passenger) {
  for (const Seated& seated : _passengers) {
    if (seated.passenger == &passenger) return seated.seat.Get();
  }
  auto distance = [from = passenger.GetPosition()](const RigUniversal& seat) {
    return engine::Vec3::Distance(seat.pivot->Position(), from);
  };
  RigUniversal* nearest = nullptr;
  for (auto& seat : rigs) {
    if (IsFree(seat) && (!nearest || distance(*seat) < distance(*nearest))) nearest = seat.Get();
  }
  if (const Seated* cargo = nearest ? nullptr : FindCargo()) {
    const Seated thing = *cargo;
    nearest = thing.seat.Get();
    RemovePassenger(*thing.passenger);
    thing.passenger->OnExitVehicle();
  }
  if (nearest) _passengers.push_back({passenger, nearest});
  return nearest;
}

void VehiclePassengersRigsView::RemovePassenger(IVehiclePassenger& passenger) {
  std::erase_if(_passengers, [&](const Seated& s) { return !s.passenger || s.passenger == &passenger; });
}

std::vector<Ref<IVehiclePassenger>> VehiclePassengersRigsView::GetPassengers() const {
  std::vector<Ref<IVehiclePassenger>> all;
  for (const Seated& seated : _passengers) {
    if (seated.passenger) all.push_back(seated.passenger);
  }
  return all;
}

}  // namespace vehicles
