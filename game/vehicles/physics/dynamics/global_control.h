#pragma once
// What all vehicles of a scene share. The one that started last holds.

#include "engine/content/asset.h"
#include "engine/physics/collider.h"
#include "game/core/base/tags_layers.h"

namespace vehicles {

class GlobalSettings : public engine::Asset {
 public:
  core::LayerSet wheelCastMask;  // what wheels stand on
  core::LayerSet groundMask;     // what the assists take for ground
  core::LayerSet damageMask;     // what dents a car
  int tireMarkLength = 60;       // twice the edges of one mark
  float tireMarkGap = 0.04f;     // s between two edges
  float tireMarkHeight = 0.03f;  // m above the ground
  float tireFadeTime = 10;       // s until a mark fades; below 0: never
  void Fields(engine::Archive& a) override;
};

class GlobalControl : public engine::Component {
 public:
  static inline engine::LayerMask wheelCastMaskStatic = 0, groundMaskStatic = 0, damageMaskStatic = 0;
  static inline int ignoreWheelCastLayer = 0;  // of rims and other parts that touch the ground
  static inline engine::PhysicMaterial frictionlessMatStatic;
  static inline engine::Vec3 worldUpDir{0, 1, 0};
  static inline int tireMarkLengthStatic = 2;
  static inline float tireMarkGapStatic = 0, tireMarkHeightStatic = 0, tireFadeTimeStatic = 0;

  explicit GlobalControl(const GlobalSettings& settings) : _settings(settings) {}
  bool quickRestart = true;  // the "Restart" key loads the scene again

  static void ReloadActiveScene();

  void OnCreated() override;
  void OnUpdate() override;
  void OnFixedUpdate() override;
  int UpdateOrder() const override;

 private:
  const GlobalSettings& _settings;
  float _initialFixedTime = 0;
};

}  // namespace vehicles
