#include "game/player/player_handler.h"

#include <algorithm>
#include <cmath>

#include "engine/content/content.h"
#include "engine/render/camera.h"
#include "game/core/diagnostics/crash_logger.h"
#include "game/player/health/player_health.h"
#include "game/player/health/player_respawn_point.h"
#include "game/player/input/player_input_manager.h"
#include "game/player/movement/collisions.h"
#include "game/player/movement/player_controller.h"
#include "game/player/player_manager_data.h"
#include "game/scene/damage/destruction_settings.h"
#include "game/state/modes/game_machine.h"
#include "game/state/modes/player_machine.h"
#include "game/state/player_record/player_loader.h"
#include "game/state/player_record/player_provider.h"

namespace player {

using engine::Node;
using engine::Vec3;

PlayerHandler::PlayerHandler(PlayerBindings bindings, const PlayerManagerData& data)
    : _bindings(std::move(bindings)), _data(data) {}
PlayerHandler::~PlayerHandler() = default;

void PlayerHandler::Init(Links links) {
  _links = std::make_unique<Links>(std::move(links));
  PlayerController& controller = *_bindings.playerController;
  Node& node = controller.GetNode();
  _playerTransform = _currentBodyTransform = _currentMovingTransform = node;
  ChangeCamera(_bindings.camera.Get());
  _health = node.GetComponent<HealthManager>();
  _collisions = node.GetComponent<Collisions>();
  controller.Init(*_bindings.inputManager);
}

void PlayerHandler::AddListeners() {
  state::GameMachine& game = _links->gameMachine;
  state::PlayerMachine& player = _links->playerMachine;
  _health->OnDeath.Add(this, &PlayerHandler::OnDeath);
  _links->playerLoader.OnSerializeEvent.Add(this, &PlayerHandler::OnPlayerSerialize);
  _links->playerLoader.OnDeserializeEvent.Add(this, &PlayerHandler::OnPlayerDeserialize);
  player.ExplorationState.OnPauseEvent.Add(this, &PlayerHandler::OnPause);
  player.ExplorationState.OnUnPauseEvent.Add(this, &PlayerHandler::OnUnPause);
  player.ExplorationState.OnWalkingEvent.Add(this, &PlayerHandler::SetWalkingMode);
  player.PrisonState.OnExitStateEvent.Add(this, &PlayerHandler::OnPrisonRelease);
  player.HospitalState.OnExitStateEvent.Add(this, &PlayerHandler::OnHospitalHeal);
  game.ArrestedState.OnEnterStateEvent.Add(this, &PlayerHandler::OnArrested);
  game.KilledState.OnEnterStateEvent.Add(this, &PlayerHandler::OnKilled);
  game.KilledState.OnExitStateEvent.Add(this, &PlayerHandler::OnHealed);
  game.ArrestedState.OnExitStateEvent.Add(this, &PlayerHandler::OnReleased);
}

void PlayerHandler::RemoveListeners() {
  if (!_links) return;
  state::GameMachine& game = _links->gameMachine;
  state::PlayerMachine& player = _links->playerMachine;
  if (_health) _health->OnDeath.Remove(this, &PlayerHandler::OnDeath);
  _links->playerLoader.OnSerializeEvent.Remove(this, &PlayerHandler::OnPlayerSerialize);
  _links->playerLoader.OnDeserializeEvent.Remove(this, &PlayerHandler::OnPlayerDeserialize);
  player.ExplorationState.OnPauseEvent.Remove(this, &PlayerHandler::OnPause);
  player.ExplorationState.OnUnPauseEvent.Remove(this, &PlayerHandler::OnUnPause);
  player.ExplorationState.OnWalkingEvent.Remove(this, &PlayerHandler::SetWalkingMode);
  player.PrisonState.OnExitStateEvent.Remove(this, &PlayerHandler::OnPrisonRelease);
  player.HospitalState.OnExitStateEvent.Remove(this, &PlayerHandler::OnHospitalHeal);
  game.ArrestedState.OnEnterStateEvent.Remove(this, &PlayerHandler::OnArrested);
  game.KilledState.OnEnterStateEvent.Remove(this, &PlayerHandler::OnKilled);
  game.KilledState.OnExitStateEvent.Remove(this, &PlayerHandler::OnHealed);
  game.ArrestedState.OnExitStateEvent.Remove(this, &PlayerHandler::OnReleased);
}

// --- where he is -------------------------------------------------------------------------------------------------

void PlayerHandler::ChangeCamera(engine::Camera* camera) {
  _currentCamera = camera;
  _currentCameraTransform = camera ? &camera->GetNode() : nullptr;
  OnCameraChangedEvent(camera);
}

Node* PlayerHandler::GetMovingTransform() {
  if (!_currentMovingTransform) _currentMovingTransform = _playerTransform;
  return _currentMovingTransform.Get();
}

Vec3 PlayerHandler::GetPosition() const {
  return _currentCameraTransform ? _currentCameraTransform->Position() : Vec3();
}
Vec3 PlayerHandler::GetDirection() const {
  return _currentCameraTransform ? _currentCameraTransform->Forward() : Vec3::Forward();
}
Vec3 PlayerHandler::GetGroundPosition() const {
  if (_collisions && _collisions->isGrounded) return _collisions->groundHit.point;
  return _playerTransform ? _playerTransform->Position() : Vec3();
}

// --- what he is doing --------------------------------------------------------------------------------------------

bool PlayerHandler::IsDriver() const { return _links && _links->playerMachine.ExplorationState.IsDriving(); }
bool PlayerHandler::IsWalker() const { return _links && _links->playerMachine.ExplorationState.IsWalking(); }
bool PlayerHandler::IsExplorer() const { return _links && _links->playerMachine.ExplorationState.IsActive(); }
bool PlayerHandler::IsWanted() const { return _links && _links->gameMachine.WantedState.IsActive(); }
PlayerMode PlayerHandler::GetPlayerMode() const {
  return IsWalker() ? PlayerMode::Walker : PlayerMode::Driver;
}
float PlayerHandler::GetWalkingDuration() const {
  return _links ? _links->playerMachine.ExplorationState.GetWalkingDuration() : 0;
}

// --- what belongs to him -----------------------------------------------------------------------------------------

bool PlayerHandler::IsRelatesToPlayer(const Node* node) const {
  return IsPlayer(node) || IsPlayerVehicle(node) || IsOwner(node);
}
bool PlayerHandler::IsRelatesToMovingPlayer(const Node* node) const {
  return IsPlayer(node) || IsPlayerVehicle(node);
}
bool PlayerHandler::IsPlayerDamageable(const Node* node) const {
  return IsPlayer(node) || IsPlayerVehicle(node);
}

// --- health ------------------------------------------------------------------------------------------------------

int PlayerHandler::GetHealth() const { return _health ? _health->Health() : 0; }
bool PlayerHandler::IsImmortal() const { return _health && _health->IsImmortal(); }

void PlayerHandler::Heal(int amount, Vec3 position, core::EffectName effect) {
  if (_health) _health->Heal(amount);
  if (effect == core::EffectName::None || !_links || !_links->effects) return;
  _links->effects->OnRaised(scene::EffectEvent{effect, position, {}});
}
void PlayerHandler::SetHealthPercent(float fraction) {
  if (_health) _health->SetHealth(int(std::floor(float(_health->maxHealth) * fraction)));
}
void PlayerHandler::SetImmortal(bool immortal) {
  if (_health) _health->SetImmortal(immortal);
}

void PlayerHandler::AddProtection() {
  ++_protections;
  if (_health) _health->SetDamageProtection(true);
}
void PlayerHandler::RemoveProtection() {
  if (_protections == 0 || --_protections > 0) return;
  if (_health) _health->SetDamageProtection(false);
}

void PlayerHandler::SetPaused(bool paused) {
  _isPaused = paused;
  if (_health) _health->SetPaused(paused);
}

// Before his health has been read, a save keeps the stored one.
void PlayerHandler::OnPlayerSerialize() {
  if (_isHealthLoaded) _links->playerProvider.SetHealth(GetHealth());
}
// Nobody wakes up dead.
void PlayerHandler::OnPlayerDeserialize() {
  _isHealthLoaded = true;
  if (_health) _health->SetHealth(std::max(_links->playerProvider.GetHealth(), 1));
}

void PlayerHandler::OnDeath() {
  try {
    _links->gameMachine.Kill();
  } catch (const engine::InvalidTransition& refusal) {  // under arrest, say: then the release heals him
    core::CrashLogger::Log(refusal.what());
  }
  OnPlayerDeadEvent();
}

}  // namespace player
