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
#include "game/vehicles/features/seats/i_enterable_vehicle.h"

namespace engine {
class Camera;
}
namespace npc {
class PersonAnimator;
class UnitData;
}  // namespace npc
namespace scene {
class IAttackerProvider;
class IExplosionObserver;
class WaterEffectsConfig;
struct ExplosionEvent;
}  // namespace scene
namespace state {
class GameMachine;
class PlayerLoader;
class PlayerMachine;
struct PlayerData;
template <class T>
class Storage;
enum class PlayerPauseType : int;
}  // namespace state
namespace vehicles {
class PlayerVehicleAudioObserver;
class PlayerVehicleInput;
class PlayerVehicleQualityObserver;
class VehicleCamera;
enum class VehicleType : int;
}  // namespace vehicles

namespace player {

class Collisions;
class HealthManager;
class InputManager;
class PlayerAITarget;
class PlayerController;
class PlayerMapLimiter;
class PlayerModelHandler;
class PlayerNpcAiObserver;
class PlayerRespawnPoint;
class PlayerSkin;
class PlayerSkinVehicleListener;
class PlayerSwimEquipmentLock;
class PlayerSwimming;
class PlayerUnderWaterDamage;
class PlayerVehicleSeatControl;
class PlayerVehicleSinkingHandler;
enum class RespawnType : int;

// What belongs to the player in the scene.
struct PlayerBindings {
  engine::Ref<engine::Camera> camera;
  engine::Ref<PlayerController> playerController;
  engine::Ref<engine::Node> playerCamera;  // its yaw is the player's heading
  engine::Ref<InputManager> inputManager;
  engine::Ref<PlayerAITarget> playerAITarget;
  engine::Ref<vehicles::VehicleCamera> vehicleCamera;
  engine::Ref<vehicles::PlayerVehicleInput> vehicleController;
  // What a mode shows. The first list has everything that any of the others has.
  std::vector<engine::Ref<engine::Node>> playerAllElements, playerWalkerElements, playerCarElements,
      playerRagdollElements;
};

enum class PlayerMode { Walker, Driver };
enum class ActorScenarioType { None, Arrested, Killed };

// A thing that the player holds, or has let go of a moment ago.
struct TemporaryOwningInfo {
  explicit TemporaryOwningInfo(engine::Node& item) : Item(item) {}
  const engine::Ref<engine::Node> Item;
  bool IsOwner = true;
  float UnOwnTime = 0;  // game time at which he let go; 0 while he holds it
  void Own() { IsOwner = true, UnOwnTime = 0; }
  void UnOwn(float time) { IsOwner = false, UnOwnTime = time; }
};

class PlayerHandler : public engine::Tracked, public vehicles::IVehicleDriver {
 public:
  static constexpr float BoatGroundProbeMargin = 0.5f, BodyGroundProbeDistance = 500;  // metres

  struct Links {
    state::GameMachine& gameMachine;
    state::PlayerMachine& playerMachine;
    state::PlayerLoader& playerLoader;
    state::PlayerProvider& playerProvider;
    state::Storage<state::PlayerData>& storage;
    PlayerVehicleSeatControl& seatControl;
    PlayerModelHandler& modelHandler;
    std::vector<engine::Ref<PlayerRespawnPoint>> respawnPoints;
    scene::EffectEventChannel* effects = nullptr;                       // none: healing is not seen
    engine::Event<const scene::ExplosionEvent&>* explosions = nullptr;  // they shake his view
    PlayerMapLimiter* mapLimiter = nullptr;                             // none: he never drowns
    const scene::WaterEffectsConfig* waterEffects = nullptr;
  };

  PlayerHandler(PlayerBindings bindings, const PlayerManagerData& data);
  ~PlayerHandler() override;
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
  // What others aim at, and what stands for him when he hurts them.
  PlayerAITarget* GetPlayerAiTarget() const { return _bindings.playerAITarget.Get(); }
  engine::Node* GetAttacker() const { return _aiTransform.Get(); }
  scene::IAttackerProvider* GetAttackerProvider() const { return _playerAttackerProvider.get(); }
  PlayerSkin* GetPlayerSkin() const { return _playerSkin.get(); }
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
  bool IsOnBoat() const;
  bool IsOnPlane() const;
  bool IsOnDragon() const;
  bool IsStandingOnBoat() const;
  PlayerSwimming* GetPlayerSwimming() const;  // also before Init
  bool IsSwimming() const;
  bool IsSwimmingUnderwater() const;
  bool IsSurfaceSwimming() const { return IsSwimming() && !IsSwimmingUnderwater(); }

  state::WeaponObject* GetCurrentWeapon() const;  // in his hands; null for none

  // --- whether a thing belongs to him ---
  bool IsPlayer(const engine::Node* node) const { return node && _playerTransform == node; }
  bool IsPlayerVehicle(const engine::Node* node) const { return node && _vehicleTransform == node; }
  bool IsPlayerAITarget(const engine::Node* node) const { return node && _aiTransform == node; }
  bool IsOwner(const engine::Node* node) const;  // he holds it or has just thrown it
  bool IsRelatesToPlayer(const engine::Node* node) const;
  bool IsRelatesToMovingPlayer(const engine::Node* node) const;
  bool IsPlayerDamageable(const engine::Node* node) const;
  bool IsPlayerPet(const engine::Node* node) const;
  // What his pet does counts as his too.
  bool IsPlayerDamageSource(const engine::Node* node) const {
    return IsRelatesToPlayer(node) || IsPlayerPet(node);
  }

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
  void SetDrivingMode();
  void SetRagdollMode();
  // Others aim at `target`; what they hit it with goes to the IDamage of `damageSource`.
  void UpdatePlayerAITarget(engine::Node* target, engine::Node* damageSource);
  void UpdatePlayerAITargetFromMoving();
  void EnablePlayerElements();
  void DisablePlayerElements();
  void OnKilled();
  void OnArrested();
  void ChangeCamera(engine::Camera* camera);

  // --- vehicles (player_vehicles.cpp). To get him in or out, ask the PlayerMachine. ---
  // Null on foot and while he flies as a ragdoll, when IsDriver may still be true.
  vehicles::IEnterableVehicle* GetCurrentVehicle() const { return _currentVehicle.Get(); }
  npc::UnitData* GetCurrentVehicleData() const { return _currentVehicleData.Get(); }
  int GetCurrentVehicleEnterCount() const;  // how often he has got into such a one
  // These leave the PlayerMachine as it is.
  void ExitVehicle(state::VehicleExitReason reason, bool withTeleport);
  void ExitVehicleWithTeleport(state::VehicleExitReason reason) { ExitVehicle(reason, true); }
  void ExitVehicleVirtually(state::VehicleExitReason reason) { ExitVehicle(reason, false); }
  // Onto his feet, whether there is room or not.
  void ForceExitVehicle(state::VehicleExitReason reason);
  void ExitSinkingVehicle() { ForceExitVehicle(state::VehicleExitReason::Sunk); }
  void VehicleEjectionExit();  // through the windscreen
  vehicles::IVehicleInput* GetVehicleInput() override;
  void OnExitVehicle() override;
  bool CanForceExitVehicle() const override { return false; }

  // --- the figure that stands for him where he is seen (player_actor.cpp) ---
  void MoveActor(engine::Vec3 position, const engine::Quat& rotation);  // its feet
  void SyncActorWithBody();
  engine::Vec3 GetGroundUnderBody() const;  // or the water's surface; vehicles don't count
  void ShowActorPosed(engine::Vec3 position, const engine::Quat& rotation);
  void HideActor() { ShowActor(false); }
  // For the scene of an arrest or a death: takes him out of his vehicle and tells that he is there now.
  void SetActorScenarioPosition(engine::Vec3 position, const engine::Quat& rotation, ActorScenarioType type);
  bool IsActorScenario = false;  // true while OnPlayerTeleportedEvent tells of that
  void RigActor(RigUniversal& rig);
  void UnRigActor();
  void TryRigActor(engine::Node& node);
  void TryUnRigActor();
  void SetActorCutSceneMode();
  void UnsetActorCutSceneMode();
  npc::PersonAnimator* GetActorAnimator() const;
  engine::Node* GetLeftArm() const;  // those that he sees himself
  engine::Node* GetRightArm() const;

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
  engine::Task<> SkinSyncTask() const;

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
  void OnExplosion(const scene::ExplosionEvent& blast);
  void ShakeCamera(engine::Vec3 blast, float radius);
  void ShowAITarget();
  void ShowActor(bool shown);
  bool IsDriving(vehicles::VehicleType type) const;
  void OnInputEnterVehicle(vehicles::IEnterableVehicle* vehicle);
  void OnInputExitVehicle(state::VehicleExitReason reason);
  void OnTryExitVehicle();
  void AskToLeaveVehicle(state::VehicleExitReason reason);
  void WatchVehicle(engine::Node& vehicle);
  void OnBoatCapsized();
  void StopWatchingVehicle();
  void ForgetVehicle();
  void GetUp(engine::Vec3 position);
  void OnThrownBodyFell(float height);
  // One that leaves him no room there.
  static vehicles::IEnterableVehicle* FindVehicleAt(engine::Vec3 middle);
  void VehicleExploded(scene::ExplosionParameters* explosion, engine::Node* attacker);

  const PlayerBindings _bindings;
  const PlayerManagerData& _data;
  std::unique_ptr<Links> _links;
  engine::Ref<engine::Node> _playerTransform, _currentBodyTransform, _currentMovingTransform,
      _currentCameraTransform;
  engine::Ref<engine::Camera> _currentCamera;
  engine::Ref<HealthManager> _health;
  engine::Ref<Collisions> _collisions;
  engine::Ref<engine::Node> _aiTransform, _vehicleTransform;
  engine::Ref<vehicles::IEnterableVehicle> _currentVehicle;
  engine::Ref<npc::UnitData> _currentVehicleData;
  engine::Ref<scene::IExplosionObserver> _explosionObserver;
  bool _isLeavingVehicle = false;
  std::unique_ptr<scene::IAttackerProvider> _playerAttackerProvider;
  std::unique_ptr<PlayerSkin> _playerSkin;
  std::unique_ptr<PlayerSkinVehicleListener> _skinVehicleListener;
  std::unique_ptr<vehicles::PlayerVehicleAudioObserver> _vehicleAudioObserver;
  std::unique_ptr<vehicles::PlayerVehicleQualityObserver> _vehicleRigidbodyModifier;
  std::unique_ptr<PlayerSwimEquipmentLock> _swimEquipmentLock;
  std::unique_ptr<PlayerUnderWaterDamage> _underWaterDamage;
  std::unique_ptr<PlayerVehicleSinkingHandler> _vehicleSinkingHandler;
  std::unique_ptr<PlayerNpcAiObserver> _npcAiObserver;
  std::deque<TemporaryOwningInfo> _owningItems;
  int _protections = 0;
  bool _isPaused = false, _isRespawn = false, _isCutSceneActive = false, _isHealthLoaded = false;
};

}  // namespace player
