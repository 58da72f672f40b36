#pragma once
// What a slipping wheel leaves on the ground and throws into the air.

#include <vector>

#include "engine/scene/component.h"
#include "game/vehicles/physics/dynamics/step_order.h"

namespace engine {
class ParticleSystem;
class Ribbon;
}  // namespace engine

namespace vehicles {

class Wheel;

// A finished mark, beside its ribbon. It waits, fades within a second and destroys itself.
class TireMark : public engine::Component {
 public:
  explicit TireMark(float fadeTime) : fadeTime(fadeTime) {}
  float fadeTime;  // s that are left; below 0: it stays
  float alpha = 1;
  void OnUpdate() override;
};

// Beside a Wheel.
class TireMarkCreate : public engine::Component {
 public:
  float slipThreshold = 0;
  engine::ParticleSystem* debrisParticles = nullptr;  // takes the colour of the surface
  engine::ParticleSystem* sparks = nullptr;

  // The slip that loose ground adds by itself; 0 on any other.
  static float ScrapeOf(const Wheel& wheel, float slipThreshold);

  void OnCreated() override;
  void OnDisabled() override;
  void OnUpdate() override;
  int UpdateOrder() const override { return kStepEffects; }

 private:
  void StartMark();
  void ExtendMark(float strength);
  void EndMark();
  void Emit(float strength);

  Wheel* _wheel = nullptr;
  engine::Ref<engine::Ribbon> _curMark;
  engine::Vec3 _leftPointPrev, _rightPointPrev;  // where the last mark ended, in the world
  bool _continueMark = false;                    // the next one begins there
  float _gapDelay = 0;
  int _curSurface = -1;
  bool _popped = false;
  float _debrisRate = 0, _sparksRate = 0;
};

}  // namespace vehicles
