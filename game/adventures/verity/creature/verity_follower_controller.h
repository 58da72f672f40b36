#pragma once
// Verity follows the player: it keeps near him on the mesh, tumbles when he hits it, says sorry to people it bumps
// into, waits during races, and lets itself be led into the altar's cage.

#include <memory>

#include "engine/async/task.h"
#include "engine/base/event.h"
#include "game/adventures/verity/creature/verity_follower_view.h"
#include "game/core/screens/subscriptions.h"
#include "game/npc/spawning/unit_manager.h"

namespace player {
class PlayerHandler;
}
namespace state {
class EventMachine;
}

namespace adventures {

class VerityBotUnit;
class VerityFollowerConfig;

class VerityFollowerController : public engine::Tracked {
 public:
  using Vec3 = engine::Vec3;
  static constexpr int SpawnRetryDelayMilliseconds = 10000;
  static constexpr float RecoveryNavMeshSampleDistance = 0.35f;  // m

  VerityFollowerController(player::PlayerHandler& playerHandler, const VerityFollowerConfig& config,
                           npc::UnitManager<VerityBotUnit>& unitManager, state::EventMachine& eventMachine);
  ~VerityFollowerController() { Stop(); }

  engine::Event<> OnInteractedEvent;

  // Tries again every ten seconds until it stands there.
  engine::Task<> Starting(Vec3 position, const engine::Quat& rotation, bool isBecameFriends);
  void UpdateFrame();
  void Stop();
  // False while it tumbles; then it is no longer moved, and the caller takes it from here.
  bool TrySuspendForCapture();
  Vec3 GetPosition() const;
  engine::Quat GetRotation() const;
  VerityBotUnit* Unit() const { return _unit.Get(); }

 private:
  static engine::Task<> Spawn(engine::Ref<VerityFollowerController> self, Vec3 position,
                              engine::Quat rotation, bool isBecameFriends);
  void Place(VerityBotUnit& unit, Vec3 position, const engine::Quat& rotation);
  void InitializeUnit(VerityBotUnit& unit, bool isBecameFriends);
  void AddListeners();
  void RemoveListeners() { _listening.Clear(); }
  void OnRaceEntered();
  void OnRaceExited();

  VerityFollowerView* View() const;
  void UpdateEmotion();
  void UpdateNavigation(const engine::Node& target);
  void UpdateImpactRecovery(const engine::Node* target);
  void ResetImpactRecovery();
  Vec3 GetFollowPosition(const engine::Node& target, Vec3 offset) const;
  bool TryGetNavMeshPosition(Vec3 position, Vec3& result, float reach) const;
  bool TryGetRecoveryPosition(Vec3 ground, Vec3& result) const;
  bool TryGetFallbackRecoveryPosition(const engine::Node& target, Vec3& result) const;

  void OnHit(engine::Node* attacker);
  void BeginPlayerImpact();
  void OnCollisionEntered(const engine::Contact& collision);
  void HitByVehicle(const engine::Contact& collision);
  Vec3 GetVehicleImpactDirection(const engine::Node& vehicle, Vec3 relativeVelocity) const;
  void TriggerNpcHit();
  void OnFollowerInteracted();
  void SetEmotion(VerityFace face, bool showSorry, float duration);

  player::PlayerHandler& _playerHandler;
  const VerityFollowerConfig& _config;
  engine::Ref<npc::UnitManager<VerityBotUnit>> _unitManager;
  state::EventMachine& _eventMachine;
  const float _followDistance;
  engine::Ref<VerityBotUnit> _unit;
  std::shared_ptr<engine::CancellationSource> _startingCancellation;
  float _navigationTimer = 0, _impactRecoveryTimer = 0, _impactRecoveryElapsed = 0, _emotionTimer = 0;  // s
  float _nextVehicleImpactTime = 0, _nextNpcHitTime = 0;  // game time
  bool _isActive = false, _isImpactRecovering = false, _isSuspendedForCapture = false, _isInRaces = false;
  core::Subscriptions _listening;
};

}  // namespace adventures
