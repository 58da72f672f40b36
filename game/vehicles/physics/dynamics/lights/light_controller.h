#pragma once

#include <vector>

#include "engine/scene/component.h"
#include "game/vehicles/physics/dynamics/step_order.h"

namespace engine {
class Material;
class MeshRenderer;
}  // namespace engine

namespace vehicles {

class ShatterPart;
class Transmission;
class VehicleParent;

// One lamp, beside its renderer. With its glass shattered it stays dark.
class VehicleLight : public engine::Component {
 public:
  bool on = false, halfOn = false, shattered = false;
  const engine::Material* onMaterial = nullptr;  // null: as it is painted
  // Two lamps may share one light while both shine; otherwise each shows its own.
  engine::Component *targetLight = nullptr, *sharedLight = nullptr;
  const VehicleLight* sharer = nullptr;

  void OnCreated() override;
  void OnUpdate() override;
  int UpdateOrder() const override { return kStepEffects + 1; }

 private:
  bool Shines() const { return on && !shattered; }
  engine::MeshRenderer* _rend = nullptr;
  const ShatterPart* _shatter = nullptr;
  const engine::Material* _offMaterial = nullptr;
};

// Switches the lamps of a vehicle; on its root. Brake and reverse lights follow the vehicle by themselves.
class LightController : public engine::Component {
 public:
  using Lamps = std::vector<VehicleLight*>;

  bool headlightsOn = false, highBeams = false, rightBlinkersOn = false, leftBlinkersOn = false;
  float blinkerInterval = 0.3f;  // s
  bool brakelightsOn = false, reverseLightsOn = false, blinkerIntervalOn = false;
  const Transmission* transmission = nullptr;
  Lamps headlights, brakeLights, RightBlinkers, LeftBlinkers, ReverseLights;

  static void SetLights(const Lamps& lights, bool condition, bool halfCondition = false);

  void OnCreated() override;
  void OnUpdate() override;
  int UpdateOrder() const override { return kStepEffects; }

 private:
  void Blink();
  bool IsBraking() const;
  const VehicleParent* _vp = nullptr;
  float _blinkerSwitchTime = 0;
};

}  // namespace vehicles
