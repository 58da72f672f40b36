#include "game/player/sounds/sfx_manager.h"

#include "engine/base/rng.h"
#include "engine/content/content.h"
#include "engine/engine.h"
#include "engine/scene/node.h"
#include "game/player/health/player_health.h"
#include "game/player/movement/collisions.h"
#include "game/player/movement/jumping.h"
#include "game/player/movement/sliding.h"
#include "game/player/sounds/fps_sfx_manager_data.h"
#include "game/state/inventory/items.h"

namespace player {

constexpr float kHeardFall = 1;  // metres: shorter falls are landed without a sound

SFXManager::SFXManager(FpsSfxBindings bindings, FpsSfxManagerData* data) : _bindings(bindings), _data(data) {}

void SFXManager::Init(PlayerController* playerController) {
  _playerController = playerController;
  _healthManager = playerController->GetNode().Require<HealthManager>();
}

void SFXManager::Subscribe() {
  _playerController->jumping->OnJump.Add(this, &SFXManager::PlayJumpSFX);
  _playerController->sliding->OnSlide.Add(this, &SFXManager::PlaySlideSFX);
  _playerController->collisions->onFall.Add(this, &SFXManager::PlayLandSFX);
  _healthManager->OnDamage.Add(this, &SFXManager::PlayDamagedSFX);
  _healthManager->OnDeath.Add(this, &SFXManager::PlayDeathSFX);
}
void SFXManager::Unsubscribe() {
  if (_playerController) {
    _playerController->jumping->OnJump.Remove(this, &SFXManager::PlayJumpSFX);
    _playerController->sliding->OnSlide.Remove(this, &SFXManager::PlaySlideSFX);
    _playerController->collisions->onFall.Remove(this, &SFXManager::PlayLandSFX);
  }
  if (_healthManager) {
    _healthManager->OnDamage.Remove(this, &SFXManager::PlayDamagedSFX);
    _healthManager->OnDeath.Remove(this, &SFXManager::PlayDeathSFX);
  }
}

void SFXManager::PlayJumpSFX() { PlayRandom(_data->playerSfx->jumpSFX); }
void SFXManager::PlayWalkSFX() { PlayRandom(_data->playerSfx->walkSFX); }
void SFXManager::PlayRunSFX() { PlayRandom(_data->playerSfx->runSFX); }
void SFXManager::PlaySlideSFX() { PlayRandom(_data->playerSfx->slideSFX); }
void SFXManager::PlayLandSFX(float fallHeight) {
  if (fallHeight > kHeardFall) PlayRandom(_data->playerSfx->landSFX);
}
void SFXManager::PlayDamagedSFX() { PlayRandom(_data->playerSfx->damagedSFX); }
void SFXManager::PlayDeathSFX() { PlayRandom(_data->playerSfx->deathSFX); }

void SFXManager::PlayRandom(const std::vector<core::SoundReference>& clips) {
  if (clips.empty() || !_bindings.audioSource) return;
  const core::SoundReference& clip = clips[size_t(engine::TheRandom().Range(0, int(clips.size())))];
  _bindings.audioSource->PlayOneShot(engine::TheContent().Find<engine::AudioClip>(clip.key));
}

}  // namespace player
