/*
 * Turns the driving state and the wheel contacts of one physics step into lamp brightness,
 * volumes, pitch and particle rates. Lamps and engine loops move by a fixed amount or share per
 * call, so their pace follows the step rate, while the boost and the fading of a skid are scaled
 * by the step's length. The small helpers accept a missing source, but a WheelEffect needs both
 * its particles and its audio.
 */
#include "game/vehicles/physics/kit_car/kit_car_effects.h"

#include "engine/audio/audio.h"
#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/physics/collider.h"
#include "engine/physics/wheel_collider.h"
#include "engine/render/effects.h"
#include "engine/render/particles.h"
#include "engine/scene/node.h"
#include "game/vehicles/physics/dynamics/surfaces/ground_surface.h"

namespace vehicles {

using engine::AudioSource;
using engine::Lerp;
using engine::MoveTowards;
using engine::Ref;

namespace {

constexpr float kLampIntensity = 0.4f, kLampStep = 0.01f;
constexpr float kRollingVolume = 0.15f, kSkidVolume = 0.33f;

float Step() { return engine::TheClock().FixedDeltaTime(); }

// Brightness lives in the alpha. It takes 40 calls of 0.01 to reach 0.4, but a stopped motor puts
// the lamp out at once.
void Fade(const std::vector<Ref<engine::GlowSprite>>& lamps, bool motorActive, bool on) {
  for (const auto& lamp : lamps) {
    float& intensity = lamp->color.a;
    intensity = motorActive ? MoveTowards(intensity, on ? kLampIntensity : 0, kLampStep) : 0;
    lamp->SetEnabled(intensity > 0);
  }
}

// Acts only on a change, so a running loop is not started again in every step.
void SetPlaying(const Ref<AudioSource>& source, bool playing) {
  if (source && source->IsPlaying() != playing) playing ? source->Play() : source->Stop();
}

// The aim may be negative, which makes a fade reach zero instead of creeping towards it.
void LerpVolume(const Ref<AudioSource>& source, float volume, float share) {
  if (source) source->volume = std::max(Lerp(source->volume, volume, share), 0.0f);
}

// The tag of the node wins; otherwise the name of the surface at the point of contact decides.
bool IsOn(const engine::WheelHit& hit, const std::string& tag) {
  if (hit.collider->GetNode().tag == tag) return true;
  const GroundSurface* surface =
      GroundSurfaceMaster::Find(GroundSurfaceMaster::GripAt(*hit.collider, hit.point).surfaceType);
  return surface && surface->name == tag;
}

}  // namespace

void CarLights::Update(const KitCarState& car) const {
  // In reverse the controller has already turned the throttle's sign round, so a negative one
  // means braking in either direction.
  Fade(brakeLights, car.motorActive, car.brake || car.accel < 0 || car.speed < 1);
  Fade(reverseLights, car.motorActive, car.speed > 2 && car.gear == 0);
}

// --- the engine ---

void EngineEffects::SetMotorSoundState(bool active) const {
  for (const auto* source : {&IdleEngine, &LowEngine, &HighEngine}) SetPlaying(*source, active);
}

void EngineEffects::ChangeGear(float pause) {
  if (switchGear) switchGear->Play();
  // A pause of 1.5 falls by 0.1 per Update and so lasts 15 calls.
  _shiftTime = pause;
}

void EngineEffects::Update(float revs, float accel) {
  const float pitch = engine::Clamp(revs + 1.2f, 1.0f, 10.0f);
  _shiftTime = MoveTowards(_shiftTime, 0, 0.1f);
  // Reached when the revs are about 0.2 below idle: 100 rpm with an idle of 500 and a shift at
  // 2500.
  if (pitch == 1) {
    LerpVolume(IdleEngine, 0.3f, 0.1f);
    LerpVolume(LowEngine, 0.15f, 0.1f);
    LerpVolume(HighEngine, 0, 0.1f);
    return;
  }
  const bool pulls = (pitch > _pitchDelay || accel > 0) && _shiftTime == 0;
  // The pitch is above 1 here, so the aim is negative. At a pitch of 1.2 a volume of 0.3 is gone
  // in three calls.
  LerpVolume(IdleEngine, 0.36f - pitch, 0.1f);
  // The loop that leaves fades twice as fast as the one that comes in.
  LerpVolume(LowEngine, pulls ? 0 : 0.15f, pulls ? 0.2f : 0.1f);
  LerpVolume(HighEngine, pulls ? 0.3f : 0, pulls ? 0.1f : 0.2f);
  for (const auto* source : {&LowEngine, &HighEngine}) {
    if (*source) (*source)->pitch = pitch;
  }
  _pitchDelay = pitch;
}

// --- the wheels ---

void WheelEffect::Update(const engine::WheelHit& hit, bool isRear, const KitCarState& car,
                         const std::vector<HitGround>& grounds) const {
  auto skids = [&](float from) { return (std::fabs(hit.sidewaysSlip) > from || car.brake) && car.speed > 1; };
  bool isLoose = false;
  for (const HitGround& ground : grounds) {
    if (!car.motorActive || !IsOn(hit, ground.tag)) continue;
    const engine::AudioClip* clip = skids(0.5f) ? ground.brakeSound : ground.groundSound;
    // A changed clip stops the source, so that Show starts it again with the new one. If several
    // grounds match, the last one sets the colour and isLoose.
    if (std::exchange(audio->clip, clip) != clip) audio->Stop();
    particles->settings.color = particles->settings.colorTo = ground.brakeColor;
    particles->settings.endColor = ground.brakeColor.WithAlpha(0);
    isLoose = ground.grounded;
  }

  if (isLoose && car.speed > 5 && !car.brake) return Show(kRollingVolume);
  if (car.motorActive && skids(0.6f)) {
    if (isRear || car.accel < 0) Show(kSkidVolume);
    return;
  }
  // The dust ends at once, but the sound fades out before its source is stopped.
  particles->emissionMultiplier = 0;
  LerpVolume(audio, 0, Step() * 10);
  if (audio->volume < 0.001f) SetPlaying(audio, false);
}

void WheelEffect::Show(float volume) const {
  particles->emissionMultiplier = 1;
  if (!particles->IsEmitting()) particles->Play();
  audio->volume = volume;
  SetPlaying(audio, true);
}

void WheelEffect::Stop() const {
  particles->emissionMultiplier = 0;
  SetPlaying(audio, false);
}

// --- the boost ---

void NitroEffect::Drive(float volume, float volumeRate, float emission, float emissionRate) const {
  if (audio) {
    // The controller asks for 1 and gets the cap of 0.3. At a rate of 2 it fades from there in
    // 0.15 s, and the source plays on until then.
    audio->volume = MoveTowards(audio->volume, std::min(volume, MaxSoundVolume), Step() * volumeRate);
    SetPlaying(audio, volume > 0 || audio->volume > 0);
  }
  for (const auto& flame : flames) {
    flame->settings.rate = Lerp(flame->settings.rate, emission, Step() * emissionRate);
    if (emission > 0 && !flame->IsEmitting()) flame->Play();
  }
}

}  // namespace vehicles
