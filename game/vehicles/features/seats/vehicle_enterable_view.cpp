/*
 * Seats and unseats the driver and passengers of a vehicle and finds a place beside or on top of
 * it for those who get out. Every change of driver runs code of others, which may disable the
 * vehicle or empty the seat again, so Enter checks after each such step whether its work still
 * stands. The flags in the occupancy state turn away nested calls, and its revision number shows
 * whether the seat has changed since. Exit does not ask for room, so callers who care must ask
 * CanExit first.
 */
#include "game/vehicles/features/seats/vehicle_enterable_view.h"

#include <algorithm>
#include <utility>

#include "engine/engine.h"
#include "engine/physics/physics.h"
#include "engine/scene/node.h"
#include "game/core/base/tags_layers.h"
#include "game/scene/damage/i_damage.h"
#include "game/scene/water/water_level.h"
#include "game/vehicles/features/input/i_vehicle_input.h"
#include "game/vehicles/physics/i_vehicle.h"
#include "game/vehicles/physics/simulation/vehicle_simulation_controller.h"

namespace vehicles {

using engine::Ref;
using engine::ThePhysics;
using engine::Vec3;

namespace {

// Gives a flag a value for a while, also when a listener's error ends that while.
class Meanwhile {
 public:
  // Keeps the former value rather than assuming false. The Exit inside an Enter therefore sets
  // ChangingDriver from true to true and leaves it true until Enter itself is done.
  Meanwhile(bool& flag, bool value) : _flag(flag), _before(std::exchange(flag, value)) {}
  ~Meanwhile() { _flag = _before; }
  Meanwhile(const Meanwhile&) = delete;
  Meanwhile& operator=(const Meanwhile&) = delete;

 private:
  bool& _flag;
  bool _before;
};

// Looks the component up on first use and again whenever the kept reference no longer leads to
// one. The result may be null.
template <class T>
T* Sibling(Ref<T>& kept, const engine::Node& node) {
  if (!kept) kept = node.GetComponent<T>();
  return kept.Get();
}

Vec3 AboveWater(Vec3 position) {
  if (scene::WaterLevel::IsKnown()) position.y = std::max(position.y, scene::WaterLevel::SurfaceHeight());
  return position;
}

}  // namespace

IVehicle* VehicleEnterableView::Vehicle() { return Sibling(_vehicle, GetNode()); }
scene::IDamage* VehicleEnterableView::Damage() { return Sibling(_damage, GetNode()); }
IVehiclePassengers* VehicleEnterableView::Passengers() { return Sibling(_passengers, GetNode()); }

// A vehicle without a damage component never counts as dead.
bool VehicleEnterableView::IsDead() { return Damage() && Damage()->IsDead(); }

void VehicleEnterableView::ActivateOptimization() {
  if (Vehicle() && Vehicle()->HasOptimizer()) Vehicle()->GetOptimizer()->ActivateOptimization();
}
void VehicleEnterableView::DeactivateOptimization() {
  if (Vehicle() && Vehicle()->HasOptimizer()) Vehicle()->GetOptimizer()->DeactivateOptimization();
}

// A lock does not outlast being disabled: the vehicle comes back open.
void VehicleEnterableView::OnEnabled() { _occupancy.Unavailable = _isLocked = false; }

void VehicleEnterableView::OnDisabled() {
  // Set before anybody is put out, so that whoever is told of the exits already finds the vehicle
  // unavailable.
  _occupancy.Unavailable = true;
  try {
    ExitPassengers();
  } catch (...) {
    // An error from a passenger must not leave the driver in a disabled vehicle.
    Exit();
    throw;
  }
  Exit();
}

// --- the driver ---

// One driver taking the seat. At each step listeners may have pooled the vehicle or seated somebody else.
struct VehicleEnterableView::Handover {
  IVehicleDriver* driver;
  IVehicleInput* input;
  VehicleSimulationController* controller;  // of those vehicles that have one
  // Taken when the handover begins; a vehicle pooled and reused in the meantime is the same object
  // with another number. It must stay declared after the controller, from which it is initialised.
  int generation = controller ? controller->Generation() : 0;
  // Filled in by Enter once the driver has the seat; StillHolds means nothing before that.
  int revision = 0;

  bool IsSameVehicle() const {
    return !controller || (controller->Generation() == generation && controller->IsActive());
  }
  bool IsAlive() const { return !controller || controller->IsAlive(); }
  bool HasControls() const { return !controller || controller->IsDrivenBy(input); }
};

bool VehicleEnterableView::CanEnter() { return IsAvailable() && !IsDead() && !_isLocked; }

// Returns true only if the driver still has seat and controls after all listeners have run. A
// false can come after the former driver was put out, or even after OnEnter was raised.
bool VehicleEnterableView::Enter(IVehicleDriver* driver) {
  if (!IsAvailable() || !driver || _occupancy.ChangingDriver) return false;
  IVehicleInput* input = driver->GetVehicleInput();
  IVehicle* vehicle = Vehicle();
  if (!input || !vehicle || !vehicle->GetTransform() || !vehicle->GetRigidBody()) return false;
  Handover handover{driver, input, vehicle->GetController<VehicleSimulationController>()};
  if (!handover.IsSameVehicle() || !handover.IsAlive() || (handover.controller && IsDead())) return false;

  // Holds to the end of the method, so a listener who calls Enter meanwhile is refused at the top.
  // Exit is not refused, which is why the seat is checked again below.
  Meanwhile changing(_occupancy.ChangingDriver, true);
  if (!MakeRoomFor(*driver)) return false;
  // The former driver's exit has run code of others, so the earlier answers may no longer be true.
  if (!IsAvailable() || !handover.IsSameVehicle() || !handover.IsAlive()) return false;

  handover.revision = ++_occupancy.Revision;
  _driver = driver;
  vehicle->SetInput(input);
  auto isSeated = [&] {
    return StillHolds(handover) && IsActive() && handover.IsSameVehicle() && handover.HasControls();
  };
  if (!isSeated()) {
    // Nobody has heard of the entry yet, so it is undone without raising OnExit.
    if (StillHolds(handover)) EmptySilently(handover);
    return false;
  }

  OnEnter();
  if (isSeated() && handover.IsAlive()) return true;
  if (!StillHolds(handover)) return false;
  // OnEnter has been raised by now, so a full Exit answers it. If the controls have passed to
  // another input, though, Exit would take them from that one; then only the seat is emptied.
  if (handover.HasControls()) {
    Exit();
  } else {
    EmptySilently(handover);
  }
  return false;
}

// True when the seat is free or has been freed. A driver who may not be thrown out, or who has no
// room to get out, keeps it.
bool VehicleEnterableView::MakeRoomFor(IVehicleDriver& driver) {
  if (!_driver) return true;
  if (!_driver->CanForceExitVehicle() || !CanExit()) return false;
  // True just while the former driver is put out, and only for a newcomer whom others may not
  // throw out.
  Meanwhile takenOver(_isTakenOver, !driver.CanForceExitVehicle());
  Exit();
  return true;
}

bool VehicleEnterableView::StillHolds(const Handover& handover) const {
  // The driver alone would not do, as the same one may have left and come back. If Enter made the
  // revision 5 and a listener's Exit made it 6, the handover is over.
  return _occupancy.Revision == handover.revision && _driver == handover.driver;
}

void VehicleEnterableView::EmptySilently(const Handover& handover) {
  _driver.Clear();
  ++_occupancy.Revision;
  if (handover.HasControls()) Vehicle()->SetInput(nullptr);
}

void VehicleEnterableView::Exit() {
  if (_driver.IsEmpty()) return;
  Meanwhile changing(_occupancy.ChangingDriver, true);
  // The seat is emptied before anybody is told, so a nested Exit returns at once instead of
  // raising OnExit twice.
  Ref<IVehicleDriver> driver = std::exchange(_driver, nullptr);
  ++_occupancy.Revision;
  if (Vehicle()) Vehicle()->SetInput(nullptr);
  if (driver) driver->OnExitVehicle();
  OnExit();
}

void VehicleEnterableView::EjectDriver() {
  if (IsDrivenByAI()) Exit();
}

// --- where one gets out ---

Vec3 VehicleEnterableView::BaseExitPosition() const {
  return exitPoint ? exitPoint->Position() : GetNode().Position();
}

std::array<Vec3, 3> VehicleEnterableView::ExitPositions() const {
  const engine::Node& node = GetNode();
  Vec3 left = BaseExitPosition(), lift = Vec3::Up() * GroundHeightOffset;
  // Mirrors the left place across the vehicle: 1.5 m to the left projects to -1.5 along the right
  // axis, and taking away twice that ends 1.5 m to the right. The shares along the other axes
  // stay. The order of the three is the order of preference in GetExitPosition.
  Vec3 right = left - Vec3::Project(left - node.Position(), node.Right()) * 2;
  return {left + lift, right + lift, node.Position() + Vec3::Up() * DefaultCarHeight + lift};
}

bool VehicleEnterableView::CanExitFromPosition(Vec3 candidate) const {
  auto obstacles = engine::LayerMask(core::TagsLayers::GetVehicleExitObstaclesLayers());
  Vec3 from = GetNode().Position(), way = candidate - from;
  std::array<engine::Hit, 4> hits;
  // The ray goes beyond the place by the driver's radius, so a wall close behind it counts as
  // well. Hits on the vehicle itself do not.
  int count = ThePhysics().RaycastAll(from, way, way.Length() + DriverRadius, obstacles, hits);
  if (std::any_of(hits.begin(), hits.begin() + count, [&](auto& hit) { return hit.node != &GetNode(); })) {
    return false;
  }
  return allowExitInAir || ThePhysics().Raycast(candidate, -Vec3::Up(), GroundSearchHeight, obstacles);
}

std::optional<Vec3> VehicleEnterableView::StandingPlaceAt(Vec3 candidate) const {
  engine::Hit ground;
  // Ground is needed here even where leaving in the air is allowed, and any layer will do for it.
  // CanExit can therefore say yes when no standing place exists; both exit searches then fall back
  // to the base position.
  if (!CanExitFromPosition(candidate) ||
      !ThePhysics().Raycast(candidate, -Vec3::Up(), GroundSearchHeight, engine::kAllLayers, &ground)) {
    return std::nullopt;
  }
  return ground.point + Vec3::Up() * GroundFinalOffset;
}

bool VehicleEnterableView::CanExit() {
  return std::ranges::any_of(ExitPositions(), [this](Vec3 place) { return CanExitFromPosition(place); });
}

// Beyond the railing of a pier or over the edge of a roof. A robot's own place is high above its feet.
bool VehicleEnterableView::IsDownADrop(Vec3 place) const {
  float foot = std::min(GetNode().Position().y, BaseExitPosition().y);
  // Taking the offset away again gives the height of the ground. The lower of node and exit point
  // is the measure, and a step of exactly DeepestStep is still accepted.
  return place.y - GroundFinalOffset < foot - DeepestStep;
}

// The way out may pass over its low boot.
bool VehicleEnterableView::IsOnAnotherVehicle(Vec3 place) const {
  constexpr float kRoom = 0.5f;  // metres around his shins
  std::array<engine::Found, 4> vehicles;
  // The centre lies 0.5 m above the ground found, so the sphere of the same radius just reaches
  // down to it.
  int count = ThePhysics().OverlapSphere(place - Vec3::Up() * (GroundFinalOffset - kRoom), kRoom,
                                         engine::LayerMask(core::TagsLayers::GetVehiclesLayer()), vehicles);
  return std::any_of(vehicles.begin(), vehicles.begin() + count,
                     [&](auto& found) { return found.node != &GetNode(); });
}

Vec3 VehicleEnterableView::GetExitPosition() {
  std::optional<Vec3> worse;
  for (Vec3 candidate : ExitPositions()) {
    auto place = StandingPlaceAt(candidate);
    if (place && !IsDownADrop(*place) && !IsOnAnotherVehicle(*place)) return AboveWater(*place);
    // Keeps the first standing place with a drawback. If left is down a drop, right on another car
    // and the top is good, the top is taken; if all three have drawbacks, it is left.
    if (!worse) worse = place;
  }
  return AboveWater(worse.value_or(BaseExitPosition()));
}

Vec3 VehicleEnterableView::GetNearExitPosition(Vec3 position) {
  std::optional<Vec3> nearest;
  auto cost = [&](Vec3 place) {
    // Pairs compare their first part first, and false is less than true: a good place 6 m away
    // beats one over a drop 1 m away. Distance decides only between places of the same kind.
    return std::pair(IsDownADrop(place) || IsOnAnotherVehicle(place), Vec3::Distance(place, position));
  };
  for (Vec3 candidate : ExitPositions()) {
    auto place = StandingPlaceAt(candidate);
    if (place && (!nearest || cost(*place) < cost(*nearest))) nearest = place;
  }
  return AboveWater(nearest.value_or(BaseExitPosition()));
}

// --- passengers ---

int VehicleEnterableView::GetPassengersCount() { return Passengers() ? Passengers()->GetCount() : 0; }

bool VehicleEnterableView::CanEnterPassenger() {
  return IsAvailable() && !_occupancy.ClearingPassengers && Passengers() && !IsDead() &&
         !Passengers()->IsFull();
}

bool VehicleEnterableView::EnterPassenger(IVehiclePassenger& passenger) {
  player::RigUniversal* seat = CanEnterPassenger() ? Passengers()->AddPassenger(passenger) : nullptr;
  // He is told only once the seat is his.
  if (seat) passenger.OnEnterVehicle(*seat);
  return seat != nullptr;
}

void VehicleEnterableView::ExitPassenger(IVehiclePassenger& passenger) {
  if (_occupancy.ClearingPassengers || !Passengers() || !CanExit()) return;
  // Somebody who does not sit here must not be told that he got out.
  if (std::ranges::none_of(Passengers()->GetPassengers(),
                           [&](auto& seated) { return seated == &passenger; })) {
    return;
  }
  Passengers()->RemovePassenger(passenger);
  passenger.OnExitVehicle();
}

void VehicleEnterableView::ExitPassengers() {
  // A vehicle without a passengers component counts zero and also ends here, so the pointer can be
  // used below.
  if (_occupancy.ClearingPassengers || GetPassengersCount() == 0) return;
  Meanwhile clearing(_occupancy.ClearingPassengers, true);
  std::vector<Ref<IVehiclePassenger>> leaving = Passengers()->GetPassengers();
  // All leave their seats before the first is told, so nobody finds the others still seated. The
  // flag turns away those who try to get in or out meanwhile.
  for (auto& passenger : leaving) Passengers()->RemovePassenger(*passenger);
  for (auto& passenger : leaving) {
    // What one passenger does on leaving may have destroyed the next.
    if (passenger) passenger->OnExitVehicle();
  }
}

}  // namespace vehicles
