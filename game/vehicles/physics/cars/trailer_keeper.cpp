#include "game/vehicles/physics/cars/trailer_keeper.h"

#include "engine/physics/joint.h"
#include "engine/scene/node.h"
#include "game/vehicles/physics/dynamics/vehicle_parent.h"

namespace vehicles {

engine::Node* TrailerKeeper::Trailer() const { return GetNode().Require<VehicleParent>().newTow.Get(); }

void TrailerKeeper::OnDisabled() {
  if (engine::Node* trailer = Trailer()) trailer->SetActive(false);
}

void TrailerKeeper::OnDestroyed() {
  if (engine::Node* trailer = Trailer()) trailer->Destroy();
}

void TrailerKeeper::OnFixedUpdate() {
  constexpr float kTornOff = 0.8f;  // m between the two halves of the coupling
  engine::Node* trailer = Trailer();
  if (!trailer) return;
  const engine::Node& car = GetNode();
  auto& coupling = trailer->Require<engine::Joint>();
  float gap =
      engine::Vec3::Distance(car.ToWorld(coupling.ConnectedAnchor()), trailer->ToWorld(coupling.Anchor()));
  if (trailer->IsActive() && gap < kTornOff) return;
  trailer->SetActive(false);  // it comes back at rest
  trailer->SetPose(car.ToWorld(coupling.ConnectedAnchor() - coupling.Anchor()), car.Rotation());
  trailer->SetActive(true);
}

}  // namespace vehicles
