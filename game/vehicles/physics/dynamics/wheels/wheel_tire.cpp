// What is seen and heard of a wheel, and what can happen to it.

#include "engine/audio/audio.h"
#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/base/rng.h"
#include "engine/engine.h"
#include "engine/render/material.h"
#include "engine/render/mesh_renderer.h"
#include "game/vehicles/physics/dynamics/f.h"
#include "game/vehicles/physics/dynamics/surfaces/ground_surface.h"
#include "game/vehicles/physics/dynamics/vehicle_parent.h"
#include "game/vehicles/physics/dynamics/wheels/suspension.h"
#include "game/vehicles/physics/dynamics/wheels/wheel.h"
#include "game/vehicles/physics/time_master.h"

namespace vehicles {

using engine::Clamp01;
using engine::kDegToRad;
using engine::Node;
using engine::Quat;
using engine::TheClock;
using engine::Vec3;

// Takes the sizes from the models' bounds, measured from the axle. The width is thus half of the
// full one, and Detach doubles it. A part without a model keeps its sizes.
void Wheel::GetWheelDimensions(float radiusMargin, float widthMargin) {
  auto measure = [&](const Node& part, float& radius, float& width) {
    auto* renderer = part.GetComponent<engine::MeshRenderer>();
    if (!renderer || !renderer->GetModel()) return false;
    const engine::Bounds& bounds = renderer->GetModel()->GetBounds();
    // The rim's scale serves for both parts, since the tyre hangs under the rim.
    Vec3 scale = GetNode().Child(0).LocalScale(), low = bounds.min * scale, high = bounds.max * scale;
    radius = std::max(F::MaxAbsAb(low.x, high.x), F::MaxAbsAb(low.y, high.y)) + radiusMargin;
    width = F::MaxAbsAb(low.z, high.z) + widthMargin;
    return true;
  };
  const Node& rim = GetNode().Child(0);
  bool hasRim = measure(rim, rimRadius, rimWidth);
  bool hasTire = rim.ChildCount() > 0 && measure(rim.Child(0), tireRadius, tireWidth);
  if (!hasRim && !hasTire) engine::log::Error("No rim or tire meshes found for getting wheel dimensions.");
}

// --- punctures -----------------------------------------------------------------------------------------------

void Wheel::Deflate() {
  // Zero or more means that a leak runs, -1 that none does. The step calls Leak as long as it
  // runs.
  _airLeakTime = 0;
  Sound(tireAirClip);
}

void Wheel::FixTire() {
  popped = false;
  _airLeakTime = -1;
  tirePressure = _initialTirePressure;
  // At once: a parked vehicle takes no steps.
  _glowAmount = 0;
  if (_rimMat) _rimMat->cover.a = 0;
  if (!_tire) return;
  _tire->SetActive(true);
  _tire->SetLocalPosition({});
}

// Pressure falls by 0.5 a second, so a full tyre is flat after two. The tyre tears later, from
// rolling: _airLeakTime grows with wheel or body speed, whichever counts for more, and only on the
// ground. At 1000 rpm and 20 m/s it gains 2 times the step rate in each step.
void Wheel::Leak() {
  constexpr float kTornAfter = 1000;
  tirePressure = Clamp01(tirePressure - TheClock().FixedDeltaTime() * 0.5f);
  if (!Grounded) return;
  _airLeakTime +=
      std::max(std::fabs(_currentRpm) * 0.001f, _localVel.Length() * 0.1f) * TimeMaster::StepRate();
  if (_airLeakTime <= kTornAfter || tirePressure > 0) return;
  popped = true;
  _airLeakTime = -1;
  Sound(tirePopClip);
}

void Wheel::TrackSizes() {
  if (!_sphereCol) return;
  Sizes sizes{tireWidth, tireRadius, rimWidth, rimRadius, tirePressure};
  if (rimWidth != _sizesPrev.rimWidth || rimRadius != _sizesPrev.rimRadius) {
    _sphereCol->Set(std::min(rimWidth, rimRadius) * 0.5f, {});
  }
  // Pressure counts as a size, so a leak reports a change in each step in which the pressure
  // falls.
  UpdatedSize = sizes != _sizesPrev;
  _sizesPrev = sizes;
}

void Wheel::TrackPopped() {
  // True for the one step in which the tyre bursts or is mended, as the next line catches up.
  UpdatedPopped = popped != _poppedPrev;
  _poppedPrev = popped;
  if (UpdatedPopped && _tire) _tire->SetActive(!popped);
}

void Wheel::Detach() {
  if (!Connected || !CanDetach) return;
  Connected = false;
  // A detached wheel's step ends before GetSlip, so the old slips would otherwise stay.
  ForwardSlip = SidewaysSlip = 0;
  // A leaking tyre already comes off with the rim's size, but keeps the tyre's material until it
  // has burst.
  bool isWhole = !popped && _airLeakTime < 0;
  _detachedWheel.Release(*Rim, *_rb,
                         {.radius = isWhole ? tireRadius : rimRadius,
                          .width = 2 * (isWhole ? tireWidth : rimWidth),
                          .mass = mass,
                          .material = popped ? detachedRimMaterial : detachedTireMaterial});
  if (_sphereCol) _sphereCol->GetNode().SetActive(false);
}

void Wheel::Reattach() {
  if (Connected) return;
  Connected = true;
  _detachedWheel.PutBack(*Rim, *_rb);
  if (_sphereCol) _sphereCol->GetNode().SetActive(true);
}

// --- sounds --------------------------------------------------------------------------------------------------

void Wheel::Sound(const engine::AudioClip* clip, float volume, float pitch) {
  if (!impactSnd || !clip || volume <= 0) return;
  impactSnd->pitch = pitch;
  impactSnd->PlayOneShot(clip, volume);
}

void Wheel::SoundLanding() {
  const engine::AudioClip* clip = popped ? rimHitClip : nullptr;
  if (!popped && !tireHitClips.empty()) {
    // Rounding gives the first and last clip half the chance of those between: of three, 0 to 0.5
    // picks the first and 0.5 to 1.5 the second.
    clip = tireHitClips[size_t(std::lround(engine::TheRandom().Range(0.0f, float(tireHitClips.size() - 1))))];
  }
  // Half a second in the air gives volume 0.25 and pitch 0.9; both are full from one second on.
  Sound(clip, Clamp01(_airTime * _airTime), std::min(_airTime * 0.2f + 0.8f, 1.0f));
}

// --- looks ---------------------------------------------------------------------------------------------------

void Wheel::PositionWheel() {
  const Suspension& spring = *SuspensionParent;
  // A leaning wheel is raised a little by sin² of the larger angle: 10 degrees at radius 0.35
  // gives about 1 cm.
  float tilt = F::MaxAbsAb(std::sin(spring.sideAngle * kDegToRad), std::sin(spring.casterAngle * kDegToRad));
  Vec3 position = spring.maxCompressPoint +
                  spring.springDirection * (spring.suspensionDistance * TravelDist) +
                  spring.upDir * (tilt * tilt * ActualRadius);
  if (spring.pivotOffset != 0) {
    // Swings the wheel about a pivot beside it: the shift is nil where its level axle agrees with
    // forwardDir, and grows as it steers away.
    Vec3 outwards = spring.GetNode().Rotation() * GetNode().LocalRotation().Forward().Flat().Normalized();
    position += (outwards - spring.forwardDir) * spring.pivotOffset;
  }
  Rim->SetPosition(position);
  // The collider's node and the rim share a parent, so the local position can be copied.
  if (_sphereCol && Connected && _sphereCol->IsEnabled())
    _sphereCol->GetNode().SetLocalPosition(Rim->LocalPosition());
}

void Wheel::OnUpdate() {
  RotateWheel();
  if (deformAmount > 0 && _tire && Connected) ShowLoad();
  if (rimGlow > 0) ShowGlow();
}

void Wheel::RotateWheel() {
  const Suspension& spring = *SuspensionParent;
  float side = spring.flippedSideFactor;
  // The wheel whose side matches the steering's sign turns further: 30 degrees with a factor of
  // 0.1 become 33 there and 27 on the other side.
  float ackermann = F::Sign(spring.steerAngle) == side ? spring.ackermannFactor : -spring.ackermannFactor;
  Quat steered = Quat::FromEuler(spring.camberAngle + side * spring.steerAngle * spring.casterAngle,
                                 (1 + ackermann) * spring.steerDegrees - side * spring.toeAngle, 0);
  if (Quat::Dot(steered, GetNode().LocalRotation()) < 1) GetNode().SetLocalRotation(steered);

  // One rpm turns the rim by one degree a second here, so 720 gives two turns a second.
  float spin = Rim->LocalRotation().Euler().z + _currentRpm * side * TheClock().DeltaTime();
  float wobble = engine::Clamp(Damage, 0.0f, 10.0f);
  // Sine and cosine of the spin make the wobble run round with the wheel.
  Rim->SetLocalRotation(
      Quat::FromEuler(std::sin(-spin * kDegToRad) * wobble, std::cos(-spin * kDegToRad) * wobble, spin));
}

// A tyre that is flat or hit hard is pushed up around its rim.
void Wheel::ShowLoad() {
  const Suspension& spring = *SuspensionParent;
  // The larger of load and lost pressure counts: compression 0.5 and penetration -0.02 give 0.1,
  // pressure 0.7 gives 0.3, so deformAmount 0.1 makes 0.03 m. The cap below stops the tyre at the
  // rim.
  float squash =
      std::max((1 - spring.compression) * spring.penetration * -10, 1 - tirePressure) * deformAmount;
  Vec3 lift = Grounded ? ContactPoint.normal * std::min(squash, tireRadius - rimRadius) : Vec3();
  // The tyre hangs under the spinning rim, so the lift has to be turned into the rim's axes each
  // frame, or it would go round with it.
  _tire->SetLocalPosition(F::ToLocalDirection(*Rim, lift));
}

void Wheel::ShowGlow() {
  // A mended tyre still gets one pass while some glow is left, to clear the colour.
  if (!popped && _glowAmount == 0) return;
  const GroundSurface* surface = GroundSurfaceMaster::Find(ContactPoint.surfaceType);
  float heat = Connected && surface && surface->leaveSparks ? F::MaxAbsAb(ForwardSlip, SidewaysSlip) : 0;
  // Heats ten times as fast as it cools.
  float rate = TheClock().DeltaTime() * (heat > _glowAmount ? 2 : 0.2f);
  _glowAmount = popped ? engine::Lerp(_glowAmount, heat, rate) : 0;
  if (!_rimMat) _rimMat = std::make_unique<engine::Material>();
  // Squared, so that a weak glow stays faint: 0.5 shows as 0.25 at rimGlow 1.
  _rimMat->cover = {1, 0.5f, 0, Clamp01(_glowAmount * _glowAmount * rimGlow)};
  auto* renderer = Rim->GetComponent<engine::MeshRenderer>();
  // The renderer gets a bare pointer; the wheel goes on owning the material.
  if (renderer && !renderer->material) renderer->material = _rimMat.get();  // soot stays on top
}

}  // namespace vehicles
