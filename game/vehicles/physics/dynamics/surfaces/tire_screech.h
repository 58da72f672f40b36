#pragma once

#include "engine/scene/component.h"
#include "game/vehicles/physics/dynamics/step_order.h"

namespace engine {
class AudioSource;
}

namespace vehicles {

class VehicleParent;
struct GroundSurface;

// The noise of all tyres of a vehicle, on the source beside it, by the ground that they slip on.
class TireScreech : public engine::Component {
 public:
  float slipThreshold = 0;  // as that of the wheels' marks

  void OnStarted() override;
  void OnDisabled() override;
  void OnUpdate() override;
  int UpdateOrder() const override { return kStepEffects; }

 private:
  void Sound(float screech, bool allPopped, bool nonePopped);

  engine::AudioSource* _snd = nullptr;
  VehicleParent* _vp = nullptr;
  const GroundSurface* _surfaceType = nullptr;  // the last one met
};

}  // namespace vehicles
