/*
 * Plays one looping impression of all the tyres of a vehicle from a single source. Every update
 * takes the strongest slip among the connected wheels, picks the clip by ground and by whether the
 * slipping tyres are burst, and eases volume and pitch towards their goals. The threshold is
 * blended at the start from the wheels' TireMarkCreate components, so sound and marks set in at
 * similar slip.
 */
#include "game/vehicles/physics/dynamics/surfaces/tire_screech.h"

#include "engine/audio/audio.h"
#include "engine/base/clock.h"
#include "engine/engine.h"
#include "game/vehicles/physics/dynamics/f.h"
#include "game/vehicles/physics/dynamics/surfaces/ground_surface.h"
#include "game/vehicles/physics/dynamics/surfaces/tire_mark.h"
#include "game/vehicles/physics/dynamics/vehicle_parent.h"
#include "game/vehicles/physics/dynamics/wheels/wheel.h"

namespace vehicles {

void TireScreech::OnStarted() {
  _snd = &GetNode().Require<engine::AudioSource>();
  _vp = F::GetTopmostParentComponent<VehicleParent>(GetNode());
  for (Wheel* wheel : _vp->wheels) {
    auto* marks = wheel->GetNode().GetComponent<TireMarkCreate>();
    if (!marks) continue;
    // A running blend in which later wheels weigh more: 0.2, 0.4 and 0.6 give 0.2, then 0.3, then
    // 0.45.
    slipThreshold =
        wheel == _vp->wheels.front() ? marks->slipThreshold : (marks->slipThreshold + slipThreshold) / 2;
  }
}

void TireScreech::OnDisabled() {
  // The source is found in OnStarted, so it is still null if this comes earlier.
  if (_snd) _snd->Stop();
}

void TireScreech::OnUpdate() {
  float screech = 0, scrape = 0;
  bool allPopped = true, nonePopped = true;
  for (const Wheel* wheel : _vp->wheels) {
    if (!wheel->Connected) continue;
    if (wheel->Grounded) {
      _surfaceType = GroundSurfaceMaster::Find(wheel->ContactPoint.surfaceType);
      if (float own = TireMarkCreate::ScrapeOf(*wheel, slipThreshold); own > 0) scrape = own;
    }
    float excess =
        engine::Clamp01(F::MaxAbsAbc(wheel->ForwardSlip, wheel->SidewaysSlip, scrape) - slipThreshold);
    // Wheels that do not slip have no say in whether the clip is for tyres, rims or both.
    if (excess == 0) continue;
    allPopped &= wheel->popped;
    nonePopped &= !wheel->popped;
    // Squared, so that light slip stays quiet: 0.5 sounds at 0.25.
    screech = std::max(screech, excess * excess);
  }
  if (screech > 0 && _surfaceType) {
    Sound(screech, allPopped, nonePopped);
  } else if (_snd->IsPlaying()) {
    _snd->volume = 0;
    _snd->Stop();
  }
}

void TireScreech::Sound(float screech, bool allPopped, bool nonePopped) {
  const GroundSurface& surface = *_surfaceType;
  const engine::AudioClip* clip = allPopped    ? surface.rimSnd
                                  : nonePopped ? surface.tireSnd
                                               : surface.tireRimSnd;
  // A changed clip starts at once and keeps the present volume; one that starts from silence is
  // raised from 0 by the updates after this.
  if (!_snd->IsPlaying() || clip != _snd->clip) {
    if (!_snd->IsPlaying()) _snd->volume = 0;
    _snd->clip = clip;
    return _snd->Play();
  }
  float rate = 2 * engine::TheClock().DeltaTime();
  // The goal shrinks with the share of wheels on the ground: a screech of 0.5 with 2 of 4 down
  // aims at 0.25. A frame of 0.02 s goes 4% of the way.
  _snd->volume =
      engine::Lerp(_snd->volume, screech * float(_vp->groundedWheels) / float(_vp->wheels.size()), rate);
  _snd->pitch = engine::Lerp(_snd->pitch, 0.5f + screech * 0.9f, rate);
}

}  // namespace vehicles
