#pragma once
// The one object through which the rest of the game reaches the player: where he is, what moves with him, what he is
// doing, his health, and the ways to put him somewhere else.

#include <deque>
#include <memory>
#include <vector>

#include "engine/async/task.h"
#include "engine/base/event.h"
#include "engine/scene/node.h"
#include "game/core/base/forward.h"
#include "game/scene/damage/destruction_settings.h"
#include "game/state/modes/vehicle_exit_reason.h"

namespace engine {
class Camera;
}
namespace npc {
class UnitData;
}
namespace state {
class GameMachine;
class PlayerLoader;
class PlayerMachine;
enum class PlayerPauseType : int;
}  // namespace state
namespace vehicles {
class IEnterableVehicle;
}

namespace player {

class Collisions;
class HealthManager;
class InputManager;
class PlayerController;
class PlayerRespawnPoint;
enum class RespawnType : int;

// What belongs to the player in the scene.
struct PlayerBindings {
  engine::Ref<engine::Camera> camera;
  engine::Ref<PlayerController> playerController;
  engine::Ref<engine::Node> playerCamera;  // its yaw is the player's heading
  engine::Ref<InputManager> inputManager;
  // What a mode shows. The first list has everything that any of the others has.
  std::vector<engine::Ref<engine::Node>> playerAllElements, playerWalkerElements, playerCarElements,
      playerRagdollElements;
};

enum class PlayerMode { Walker, Driver };

// A thing that the player holds, or has let go of a moment ago.
struct TemporaryOwningInfo {
  explicit TemporaryOwningInfo(engine::Node& item) : Item(item) {}
  const engine::Ref<engine::Node> Item;
  bool IsOwner = true;
  float UnOwnTime = 0;  // game time at which he let go; 0 while he holds it
  void Own() { IsOwner = true, UnOwnTime = 0; }
  void UnOwn(float time) { IsOwner = false, UnOwnTime = time; }
};

class PlayerHandler : public engine::Tracked {
 public:
  struct Links {
    state::GameMachine& gameMachine;
    state::PlayerMachine& playerMachine;
    state::PlayerLoader& playerLoader;
    state::PlayerProvider& playerProvider;
    std::vector<engine::Ref<PlayerRespawnPoint>> respawnPoints;
    scene::EffectEventChannel* effects = nullptr;  // none: healing is not seen
  };

  PlayerHandler(PlayerBindings bindings, const PlayerManagerData& data);
  ~PlayerHandler();
  void Init(Links links);
  void AddListeners();
  void RemoveListeners();

  engine::Event<engine::Vec3> OnPlayerTeleportedEvent;  // the new place; a plain Teleport says nothing
  engine::Event<engine::Camera*> OnCameraChangedEvent;
  engine::Event<const TemporaryOwningInfo&> OnOwnItemEvent, OnUnOwnItemEvent;
  engine::Event<> OnPlayerVehicleEnterEvent;
  engine::Event<state::VehicleExitReason> OnPlayerVehicleExitEvent;
  engine::Event<vehicles::IEnterableVehicle*> OnPlayerVehicleEnter;
  engine::Event<> OnPlayerDeadEvent;

  // --- where he is and what stands for him; cheap enough for every frame ---
  engine::Node* GetMovingTransform();  // moves with him: his own node, or the vehicle's
  engine::Node* GetBodyTransform() const { return _currentBodyTransform.Get(); }
  engine::Node* GetCameraTransform() const { return _currentCameraTransform.Get(); }
  engine::Camera* GetCurrentCamera() const { return _currentCamera.Get(); }
  engine::Vec3 GetPosition() const;        // of his eyes; 0 without a camera
  engine::Vec3 GetDirection() const;       // of his look; north without a camera
  engine::Vec3 GetGroundPosition() const;  // under his feet; in the air his own place
  engine::Node* GetAttacker() const { return _playerTransform.Get(); }
  PlayerController* GetPlayerController() const { return _bindings.playerController.Get(); }
  InputManager* GetPlayerInputManager() const { return _bindings.inputManager.Get(); }
  HealthManager* GetHealthManager() const { return _health.Get(); }
  int GetHealth() const;

  // --- what he is doing ---
  PlayerMode GetPlayerMode() const;
  float GetWalkingDuration() const;  // seconds since he last got on his feet, without pauses
  bool IsPaused() const { return _isPaused; }
  bool IsCutSceneActive() const { return _isCutSceneActive; }
  bool IsDriver() const;
  bool IsWalker() const;
  bool IsExplorer() const;
  bool IsWanted() const;
  bool IsImmortal() const;
  bool IsProtected() const { return _protections > 0; }
  // There are no vehicles yet.
  vehicles::IEnterableVehicle* GetCurrentVehicle() const { return nullptr; }
  npc::UnitData* GetCurrentVehicleData() const { return nullptr; }
  int GetCurrentVehicleEnterCount() const { return 0; }
  bool IsOnBoat() const { return false; }
  bool IsOnPlane() const { return false; }
  bool IsOnDragon() const { return false; }
  bool IsStandingOnBoat() const { return false; }

  // --- whether a thing belongs to him ---
  bool IsPlayer(const engine::Node* node) const { return node && _playerTransform == node; }
  bool IsPlayerVehicle(const engine::Node*) const { return false; }
  bool IsOwner(const engine::Node* node) const;  // he holds it or has just thrown it
  bool IsRelatesToPlayer(const engine::Node* node) const;
  bool IsRelatesToMovingPlayer(const engine::Node* node) const;
  bool IsPlayerDamageable(const engine::Node* node) const;
  bool IsPlayerDamageSource(const engine::Node* node) const { return IsRelatesToPlayer(node); }

  // --- health ---
  void Heal(int amount, engine::Vec3 position, core::EffectName effect);
  void Heal(int amount, core::EffectName effect) { Heal(amount, GetPosition(), effect); }
  void SetHealthPercent(float fraction);  // 1: full
  void SetImmortal(bool immortal);
  // Counted: nobody hurts him until each has been taken back.
  void AddProtection();
  void RemoveProtection();

  // --- modes (player_modes.cpp) ---
  void SetWalkingMode();
  void EnablePlayerElements();
  void DisablePlayerElements();
  void OnKilled();
  void OnArrested();
  void ChangeCamera(engine::Camera* camera);

  // --- other places (player_places.cpp). Have the city prepared there first. ---
  // Upright, whatever the rotation; nobody is told.
  void Teleport(engine::Vec3 position, const engine::Quat& rotation);
  void Teleport(const engine::Node& node) { Teleport(node.Position(), node.Rotation()); }
  void PlayerTeleport(engine::Vec3 position, const engine::Quat& rotation);
  void Respawn(PlayerRespawnPoint& point);
  void Respawn(RespawnType type);  // at the nearest one
  PlayerRespawnPoint* FindRespawnPoint(RespawnType type);
  // The next way out of prison or hospital leaves him where he is.
  void EnableRespawn() { _isRespawn = true; }
  // For scenes that he only watches: he is not seen, hurt or steered.
  void SetCutSceneMode();
  void UnsetCutSceneMode();
  void OwnItem(engine::Node& item);
  void UnOwnItem(engine::Node& item);
  bool IsGrab = false;  // he holds something

  // Done when the player wears his skin.
  engine::Task<> SkinSyncTask() { return engine::Task<>::Done(); }

 private:
  void OnDeath();
  void OnHealed();
  void OnReleased();
  void OnPlayerSerialize();
  void OnPlayerDeserialize();
  void OnPause(state::PlayerPauseType) { SetPaused(true); }
  void OnUnPause() { SetPaused(false); }
  void SetPaused(bool paused);
  void OnPrisonRelease();
  void OnHospitalHeal();
  void LeaveConfinement(RespawnType type);
  TemporaryOwningInfo* FindOwned(const engine::Node* item);

  const PlayerBindings _bindings;
  const PlayerManagerData& _data;
  std::unique_ptr<Links> _links;
  engine::Ref<engine::Node> _playerTransform, _currentBodyTransform, _currentMovingTransform,
      _currentCameraTransform;
  engine::Ref<engine::Camera> _currentCamera;
  engine::Ref<HealthManager> _health;
  engine::Ref<Collisions> _collisions;
  std::deque<TemporaryOwningInfo> _owningItems;
  int _protections = 0;
  bool _isPaused = false, _isRespawn = false, _isCutSceneActive = false, _isHealthLoaded = false;
};

}  // namespace player
