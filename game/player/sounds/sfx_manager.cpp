/*
 * Turns what happens to the player's body into one-shot sounds. Subscribe connects the movement
 * and health events to the play methods, and needs the references that Init stores. Jumps, slides,
 * landings, injuries and death take a random clip from their list, while steps first ask the
 * ground below for a clip of its own. Everything ends at the bound audio source, and is dropped if
 * there is none.
 */
#include "game/player/sounds/sfx_manager.h"

#include "engine/base/rng.h"
#include "engine/content/content.h"
#include "engine/engine.h"
#include "engine/physics/physics.h"
#include "engine/scene/node.h"
#include "game/core/base/tags_layers.h"
#include "game/player/health/player_health.h"
#include "game/player/movement/climbing.h"
#include "game/player/movement/collisions.h"
#include "game/player/movement/crouching.h"
#include "game/player/movement/jumping.h"
#include "game/player/movement/sliding.h"
#include "game/player/sounds/fps_sfx_manager_data.h"
#include "game/scene/water/water_level.h"
#include "game/state/inventory/items.h"
#include "game/vehicles/physics/dynamics/surfaces/ground_surface.h"

namespace player {

constexpr float kHeardFall = 1;  // metres: shorter falls are landed without a sound

SFXManager::SFXManager(FpsSfxBindings bindings, FpsSfxManagerData* data) : _bindings(bindings), _data(data) {}

void SFXManager::Init(PlayerController* playerController) {
  _playerController = playerController;
  // The health manager must sit on the same node as the controller.
  _healthManager = playerController->GetNode().Require<HealthManager>();
}

void SFXManager::Subscribe() {
  _listening.Add(_playerController->jumping->OnJump, this, &SFXManager::PlayJumpSFX);
  _listening.Add(_playerController->sliding->OnSlide, this, &SFXManager::PlaySlideSFX);
  _listening.Add(_playerController->crouching->OnCrouch, this, &SFXManager::PlayCrouchSFX);
  _listening.Add(_playerController->collisions->onFall, this, &SFXManager::PlayLandSFX);
  // Climbing is optional, unlike the parts above, so it is looked up and may be absent. Taking a
  // grip sounds like a walking step.
  if (auto* climbing = _playerController->GetNode().GetComponent<Climbing>())
    _listening.Add(climbing->OnGrip, this, &SFXManager::PlayWalkSFX);
  _listening.Add(_healthManager->OnDamage, this, &SFXManager::PlayDamagedSFX);
  _listening.Add(_healthManager->OnDeath, this, &SFXManager::PlayDeathSFX);
}
// Drops all connections at once, so an event added to Subscribe needs no counterpart here.
void SFXManager::Unsubscribe() { _listening.Clear(); }

void SFXManager::PlayJumpSFX() { PlayRandom(_data->playerSfx->jumpSFX); }
void SFXManager::PlayWalkSFX() { PlayStep(_data->playerSfx->walkSFX); }
void SFXManager::PlayRunSFX() { PlayStep(_data->playerSfx->runSFX); }
void SFXManager::PlaySlideSFX() { PlayRandom(_data->playerSfx->slideSFX); }
void SFXManager::PlayCrouchSFX(bool down) { Play(down ? _data->crouchSound : _data->standUpSound); }
// The limit itself is still silent: a fall of exactly 1 m makes no sound, one of 1.1 m does.
void SFXManager::PlayLandSFX(float fallHeight) {
  if (fallHeight > kHeardFall) PlayRandom(_data->playerSfx->landSFX);
}
void SFXManager::PlayDamagedSFX() { PlayRandom(_data->playerSfx->damagedSFX); }
void SFXManager::PlayDeathSFX() { PlayRandom(_data->playerSfx->deathSFX); }

// The list is the fallback for ground without a clip of its own, and also for a ray that finds no
// ground within reach.
void SFXManager::PlayStep(const std::vector<core::SoundReference>& onStone) {
  const engine::AudioClip* clip = StepOnThisGround();
  if (!clip) return PlayRandom(onStone);
  Play(clip);
}

void SFXManager::Play(const engine::AudioClip* clip) {
  if (clip && _bindings.audioSource) _bindings.audioSource->PlayOneShot(clip);
}

// Water is checked before the surface, so a step on submerged ground uses the wading clip whatever
// the ground is made of. Each null returned here sends PlayStep to its list.
const engine::AudioClip* SFXManager::StepOnThisGround() const {
  constexpr float kReach = 2;  // metres below his middle
  engine::Hit ground;
  if (!engine::ThePhysics().Raycast(_playerController->GetNode().Position(), -engine::Vec3::Up(), kReach,
                                    engine::LayerMask(core::TagsLayers::GetGroundLayers()), &ground)) {
    return nullptr;
  }
  // The level can be compared only once it has been set, which PlayerMapLimiter does in its Init.
  // With the surface at 0, ground hit at -0.3 counts as wading.
  if (scene::WaterLevel::IsKnown() && ground.point.y < scene::WaterLevel::SurfaceHeight())
    return _data->wadingSound;
  using Surfaces = vehicles::GroundSurfaceMaster;
  // The surface is asked for at the exact point that was hit, not just for the collider, and the
  // type found there may have no entry.
  const auto* surface = Surfaces::Find(Surfaces::GripAt(*ground.collider, ground.point).surfaceType);
  return surface ? surface->stepSnd : nullptr;
}

void SFXManager::PlayRandom(const std::vector<core::SoundReference>& clips) {
  // An empty list leaves nothing to index, so it must be turned away before an entry is drawn.
  if (clips.empty() || !_bindings.audioSource) return;
  const core::SoundReference& clip = clips[size_t(engine::TheRandom().Range(0, int(clips.size())))];
  _bindings.audioSource->PlayOneShot(engine::TheContent().Find<engine::AudioClip>(clip.key));
}

}  // namespace player
