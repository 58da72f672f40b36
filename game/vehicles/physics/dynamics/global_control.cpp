/*
 * Copies the vehicle settings of a scene into statics that can be read without an instance, keeps
 * the up direction in line with gravity, and restarts the scene on a key. The copies are made once
 * in OnCreated, so a later change of the settings asset doesn't reach them, and a control created
 * later overwrites them.
 */
#include "game/vehicles/physics/dynamics/global_control.h"

#include "engine/base/clock.h"
#include "engine/content/content.h"
#include "engine/engine.h"
#include "engine/input/input.h"
#include "engine/scene/scene.h"
#include "game/vehicles/physics/dynamics/step_order.h"

namespace vehicles {

ENGINE_ASSET(GlobalSettings);

void GlobalSettings::Fields(engine::Archive& a) {
  a("wheelCastMask", wheelCastMask)("groundMask", groundMask)("damageMask", damageMask);
  a("tireMarkLength", tireMarkLength)("tireMarkGap", tireMarkGap);
  a("tireMarkHeight", tireMarkHeight)("tireFadeTime", tireFadeTime);
}

void GlobalControl::OnCreated() {
  _initialFixedTime = engine::TheClock().FixedDeltaTime();
  wheelCastMaskStatic = engine::LayerMask(_settings.wheelCastMask.mask);
  groundMaskStatic = engine::LayerMask(_settings.groundMask.mask);
  damageMaskStatic = engine::LayerMask(_settings.damageMask.mask);
  ignoreWheelCastLayer = core::TagsLayers::LayerIndex("Ignore Wheel Cast");
  frictionlessMatStatic = {.friction = 0, .frictionWins = true};
  tireMarkLengthStatic = std::max(_settings.tireMarkLength, 2);
  tireMarkGapStatic = _settings.tireMarkGap;
  tireMarkHeightStatic = _settings.tireMarkHeight;
  tireFadeTimeStatic = _settings.tireFadeTime;
}

void GlobalControl::ReloadActiveScene() {
  engine::Content& content = engine::TheContent();
  auto loading = content.LoadScene(engine::TheScenes().Active().Name());
  // The handle is captured by value so that it is still there when loading ends. It is released
  // after the scene has been activated, and also when there is no scene to activate.
  loading.OnCompleted([&content, loading] {
    if (engine::LoadedScene* scene = loading.Result()) scene->Activate();
    content.Release(loading);
  });
}

void GlobalControl::OnUpdate() {
  if (!quickRestart || !engine::TheInput().WentDown("Restart")) return;
  ReloadActiveScene();
  // Put back at once, without waiting for the load, so that slow motion doesn't carry over into
  // the restarted scene.
  engine::TheClock().SetTimeScale(1);
  engine::TheClock().SetFixedDeltaTime(_initialFixedTime);
}

void GlobalControl::OnFixedUpdate() {
  engine::Vec3 gravity = engine::ThePhysics().Gravity();
  // Zero gravity has no direction to normalize, so plain up stands in for it.
  worldUpDir = gravity == engine::Vec3() ? engine::Vec3::Up() : -gravity.Normalized();
}

int GlobalControl::UpdateOrder() const { return kStepSettings; }

}  // namespace vehicles
