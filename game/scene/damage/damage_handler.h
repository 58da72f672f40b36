#pragma once
// All harm in the city is dealt here: bodies that run into people, weapons, explosions. It decides what a hit is
// worth and who is spared, shows the number, and asks for the effect.

#include <cstdint>
#include <functional>
#include <memory>

#include "engine/base/event.h"
#include "engine/math/vec.h"
#include "game/core/base/enums.h"
#include "game/scene/damage/explosion.h"
#include "game/scene/objects/updatable.h"

namespace engine {
class Collider;
class Component;
class Node;
class RigidBody;
struct Contact;
}  // namespace engine
namespace core {
struct WeaponDamageConfig;
}
namespace npc {
class BodyArea;
class NpcBrain;
enum class TargetType : int;
}  // namespace npc
namespace player {
class PlayerHandler;
}
namespace vehicles {
struct VehiclePhysicsTarget;
}
namespace weapons {
class BalloonWeaponsHandler;
class DancingWeaponsHandler;
class FartWeaponsHandler;
class MineWeaponsHandler;
class RemoteMineWeaponsHandler;
class VomitWeaponsHandler;
struct SpecialLinks;
}  // namespace weapons

namespace scene {

class DamageManagerData;
class DamageNumbers;
class ExplosionParameters;
class IAttackerProvider;
class IDamage;
class PhysicsHandler;
class ZombieHandler;

// Damage is whole numbers: cut off towards zero, and kept within what an int holds.
inline int WholeDamage(float damage) {
  return std::isnan(damage) ? 0 : int(engine::Clamp(damage, -2e9f, 2e9f));
}

class DamageHandler : public engine::Tracked, public IUpdatable {
 public:
  static constexpr float FullDamageForce = 1000;  // an impact of this force is worth FatalDamage
  static constexpr float FatalDamage = 100;
  static constexpr float AttackStackCoefficientMaxValue = 0.3f, AttackCriticalChance = 1.2f;
  static constexpr float AttackExtraDamageMaxPercent = 0.3f;
  static constexpr int AttackStackHitCount = 3;
  static constexpr float JetRocketVehicleBaseDamage = 50, JetRocketVehicleHealthShare = 0.1f;

  struct Attacker {  // as a person's brain wants to know him
    npc::TargetType kind;
    engine::Node* node;
  };
  struct WeaponDamage {
    int damage;
    bool critical, stacked;
  };
  using PlayerShares = std::function<const core::WeaponDamageConfig&()>;  // asked at each blast

  DamageHandler(const DamageManagerData& data, PlayerShares playerShares, ZombieHandler* zombieHandler);
  ~DamageHandler() override;
  void Init(PhysicsHandler& physicsHandler, player::PlayerHandler& playerHandler);
  void InitSpecialWeapons(const weapons::SpecialLinks& links);
  // Whether the vehicles of this job cannot hurt its clients at present.
  using SparesClients = std::function<bool(core::MiniGameType)>;
  void InitJobs(SparesClients sparesClients) { _sparesClients = std::move(sparesClients); }
  void RemoveListeners();
  void UpdateFrame() override;
  void CancelFunEffects();

  // The special weapons reach theirs through here; from Init on.
  std::unique_ptr<weapons::DancingWeaponsHandler> DancingWeaponsHandler;
  std::unique_ptr<weapons::MineWeaponsHandler> MineWeaponsHandler;
  std::unique_ptr<weapons::RemoteMineWeaponsHandler> RemoteMineWeaponsHandler;
  std::unique_ptr<weapons::FartWeaponsHandler> FartWeaponsHandler;
  std::unique_ptr<weapons::VomitWeaponsHandler> VomitWeaponsHandler;
  std::unique_ptr<weapons::BalloonWeaponsHandler> BalloonWeaponsHandler;

  // --- impacts (damage_handler.cpp) ---
  static float GetCollisionDamageForce(const engine::Contact& other);
  void TryDamageByPhysics(const engine::Contact& other, engine::Node& target);  // the target is a limb
  void TryDamageByRigidbody(engine::RigidBody& body, engine::Vec3 contactPoint, npc::NpcBrain& ai,
                            IDamage& receiver);
  void TryDamageByTrigger(engine::Collider* triggerCollider, engine::RigidBody* otherRigidbody,
                          engine::Vec3 contactPoint, engine::Vec3 direction, float damageMultiplier);

  // --- weapons. A force of 0 stands for the usual one. True when something took the hit. ---
  bool TryDamageByWeapon(engine::Collider* target, int damage, float force, engine::Vec3 direction,
                         engine::Vec3 hitPoint, core::EffectName hitEffect,
                         IAttackerProvider* attackerProvider);
  // With its random extra. Counts as a hit on the target: quick hits on the same one add up.
  WeaponDamage CalculateDamage(int damage, engine::Node* target, const IDamage* receiver);
  bool CalculateStacked(engine::Node* target);
  void ShowDamage(engine::Vec3 position, int damage, bool critical, bool stacked);

  // --- explosions (explosions.cpp); the attacker may be missing ---
  engine::Event<const ExplosionEvent&> OnExplosionEvent;
  void TryDamageByExplosion(engine::Vec3 position, engine::Node* attacker, ExplosionType explosionType);
  void TryDamageByBigExplosion(engine::Vec3 position, engine::Node* attacker);
  void TryDamageByPumpkinDetonation(engine::Vec3 position, engine::Node* attacker);
  void TryDamageByZombieCapsule(engine::Vec3 position, engine::Node* attacker);
  void TryDamageByPumpkin(engine::Vec3 position, engine::Node* attacker);
  void TryDamageByJetRocket(engine::Vec3 position, engine::Node* attacker, int maxPercentageDamagePlayer);
  void TryExplode(engine::Vec3 position, engine::Node* attacker, core::EffectName effectName,
                  const ExplosionParameters& parameters, int maxPercentageDamagePlayer,
                  const std::function<bool(engine::Node&)>& canDamage = nullptr);
  ExplosionParameters* GetBigExplosionParameters() const;

  // --- who is who ---
  Attacker GetAttacker(engine::Node* damageTaker) const;
  bool IsPlayer(const engine::Node* node) const;
  static bool IsImmortal(const engine::Component& component);
  static bool IsRelatedToImmortal(const engine::Component& component);  // or anything above it
  static bool HasPhysicalDamageImmunity(const engine::Component& component);
  static bool HasWeaponPhysicalHitImmunity(const engine::Component& component);
  static bool HasWeaponPhysicalHitImmunity(
      const engine::RigidBody& body);  // a limb answers for its owner too
  static bool IsSameFaction(const engine::Node* attacker, const engine::Node& target);
  static bool IsVehicle(const IDamage& damage);

 private:
  void ApplyPhysicsDamage(float force, const engine::Contact* collision, engine::RigidBody& body,
                          engine::Vec3 contactPoint, npc::NpcBrain& ai, npc::BodyArea* damageArea,
                          IDamage* receiver);
  bool TryCanCollision(const engine::Contact& other, const npc::NpcBrain& target) const;
  void HitPerson(npc::BodyArea& area, engine::Collider& target, int damage, float force,
                 engine::Vec3 direction, engine::Vec3 hitPoint, engine::Node* attacker);
  void RaiseEffect(core::EffectName effect, engine::Vec3 position) const;
  void RaiseImpactEffect(engine::Vec3 position) const;
  void Announce(engine::Vec3 position, core::EffectName effect, const ExplosionParameters& parameters);
  void Hurt(IDamage& receiver, float damage, engine::Vec3 point, engine::Node* attacker);

  const DamageManagerData& _data;
  PlayerShares _playerShares;
  ZombieHandler* _zombieHandler;
  PhysicsHandler* _physicsHandler = nullptr;
  player::PlayerHandler* _playerHandler = nullptr;
  std::unique_ptr<DamageNumbers> _numbers;
  engine::Ref<engine::Node> _attackLastTarget;
  int64_t _attackLastTime = 0;  // Unix seconds
  int _attackStack = 0;         // quick hits in a row after the first, up to AttackStackHitCount
  SparesClients _sparesClients;
};

}  // namespace scene
