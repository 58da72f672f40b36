#pragma once
// Turns the pet's standing order into what its brain does: it keeps near the player, sits still, defends him, or attacks
// whoever is near; it fetches coins and leaves droppings on the way.

#include <map>
#include <optional>
#include <vector>

#include "engine/physics/physics.h"
#include "game/pets/i_pet_commands.h"

namespace npc {
class NpcBrain;
}
namespace player {
class PlayerHandler;
}
namespace vehicles {
class VehicleWeaponView;
}
namespace weapons {
class WeaponFollower;
}

namespace pets {

class PetBotUnit;
class PetPoopSpawner;
class PetsSettings;

class PetBehaviourController : public engine::Tracked {
 public:
  static constexpr int SittingEmoteId = 3;
  static constexpr int InitialTargetBufferCapacity = 128;
  static constexpr float StuckDistance = 0.5f, StuckTimeout = 2;                 // m, s
  static constexpr float UnreachableIgnoreTime = 10;                             // s
  static constexpr float MovingAttackSlack = 1.5f, MovingAttackCooldown = 1.5f;  // m, s

  PetBehaviourController(player::PlayerHandler& playerHandler, const PetsSettings& settings,
                         PetPoopSpawner& poopSpawner, std::function<bool()> canRunBehaviour)
      : _playerHandler(playerHandler),
        _settings(settings),
        _poopSpawner(poopSpawner),
        _canRunBehaviour(std::move(canRunBehaviour)),
        _targetColliders(InitialTargetBufferCapacity) {}

  void Initialize(PetBotUnit& unit);
  void Release();
  void Dispose() { Release(); }
  void SetWeapon(weapons::WeaponFollower* follower, vehicles::VehicleWeaponView* view);
  void SetOwnerAvailable(bool available) { _isOwnerAvailable = available; }  // the player lives

  void UpdateFrame(PetBehaviourMode mode);
  void Apply(PetBehaviourMode mode);
  void Suspend();        // until an order is applied again
  void CancelCommand();  // before each command of the menu
  void WanderCurrentPosition();

  void AttackPlayerTarget(engine::Node* target);
  void DefendOwner(engine::Node* attacker);
  void SuppressAggression();
  bool IsChargeVictim(engine::Node& enemy) const;

  bool CanSeekCurrency() const;
  void SetCurrencyDestination(std::optional<engine::Vec3> position);

  bool CanSpawnPoop() const;
  void BeginPoopAction() { _canSpawnPoop = true; }
  void SpawnPoop();

 private:
  enum class Scope { AttackersOfPlayer, Anybody };
  struct ChaseProgress {
    engine::Ref<engine::Node> Target;
    engine::Vec3 Position;
    float Time = 0;
  };

  bool CanRun() const;
  void SetTemper(bool fierce);
  engine::Vec3 PointAheadOfPlayer() const;
  void RunAhead();
  bool CheckFollowingPosition();
  void SetHolding(bool holds);
  void ClearTarget();
  engine::Node* CombatTargetOf(engine::Node* node) const;
  bool IsAttackingPlayer(const engine::Node& target) const;
  void TryAttackTarget(engine::Node* target, float mostDistanceFromPlayer, bool defends);
  void Attack(engine::Node& target);
  void TryAttackNearestTarget(Scope scope);
  engine::Node* FindNearestTarget(Scope scope);
  void StopAttack();
  void RunWeapon();
  void MoveInCombat();
  void EndCombatMovement();
  void TryAttackMovingTarget();
  void UpdateChaseProgress(engine::Node* target);
  bool IsUnreachable(const engine::Node& target);

  player::PlayerHandler& _playerHandler;
  const PetsSettings& _settings;
  PetPoopSpawner& _poopSpawner;
  const std::function<bool()> _canRunBehaviour;
  std::map<int, float> _unreachableUntil;  // by the target's ObjectId: game time
  std::vector<engine::Found> _targetColliders;
  engine::Ref<PetBotUnit> _petUnit;
  engine::Ref<weapons::WeaponFollower> _weaponFollower;
  engine::Ref<vehicles::VehicleWeaponView> _weaponView;
  float _timer = 0;
  bool _hasWeaponActive = false, _isArmed = false, _isOwnerAvailable = true;
  bool _isBehaviourSuspended = false, _isHolding = false, _canSpawnPoop = false;
  std::optional<engine::Vec3> _currencyDestination;
  engine::Ref<engine::Node> _defendedTarget;
  ChaseProgress _chase;
  float _nextMovingAttackTime = 0;
  PetBehaviourMode _mode = PetBehaviourMode::Defend;
};

}  // namespace pets
