#pragma once

#include "engine/scene/component.h"

namespace vehicles {

// Beside the VehicleParent of a car with a trailer. The trailer is an object of its own: this takes it along when the
// car is put away, brought back or set down somewhere else.
class TrailerKeeper : public engine::Component {
 public:
  void OnDisabled() override;
  void OnDestroyed() override;
  void OnFixedUpdate() override;

 private:
  engine::Node* Trailer() const;
};

}  // namespace vehicles
