#include "game/vehicles/physics/time_master.h"

#include "engine/audio/audio.h"
#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/engine.h"
#include "engine/scene/node.h"
#include "game/vehicles/physics/dynamics/step_order.h"

namespace vehicles {
namespace {

// Takes the time scale when it has changed or a refresh is asked for.
bool Refreshes(float& seenScale, bool& isAskedFor) {
  float scale = engine::TheClock().TimeScale();
  if (!isAskedFor && std::fabs(scale - seenScale) < 0.001f) return false;
  isAskedFor = false;
  seenScale = scale;
  return true;
}

}  // namespace

void TimeMaster::SetInitialFixedTime(float seconds) {
  _initialFixedTime = seconds;
  engine::TheClock().SetFixedDeltaTime(seconds);
  _needUpdateFixed = _needUpdateSimple = true;
}

float TimeMaster::StepRate() { return engine::TheClock().TimeScale() * InverseFixedTimeFactor; }

void TimeMaster::OnCreated() {
  SetInitialFixedTime(engine::TheClock().FixedDeltaTime());
  OnUpdate();
  OnFixedUpdate();
  if (!destroyOnLoad) GetNode().KeepAcrossScenes();
}

void TimeMaster::OnUpdate() {
  if (!Refreshes(_originalTimeScaleUpdate, _needUpdateSimple) || !masterMixer) return;
  engine::TheAudio().SetPitch(*masterMixer, _originalTimeScaleUpdate);
}

void TimeMaster::OnFixedUpdate() {
  if (!Refreshes(_originalTimeScaleFixedUpdate, _needUpdateFixed)) return;
  FixedTimeFactor = 0.01f / _initialFixedTime;
  InverseFixedTimeFactor = 1 / FixedTimeFactor;
  engine::log::Debug("[Time Master] FixedDeltaTime: {0}", _initialFixedTime);
}

// A scene that is left in a pause must not leave the next one silent.
void TimeMaster::OnDestroyed() {
  if (masterMixer) engine::TheAudio().SetPitch(*masterMixer, 1);
}

int TimeMaster::UpdateOrder() const { return kStepSettings; }

}  // namespace vehicles
