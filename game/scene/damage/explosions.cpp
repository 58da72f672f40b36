// The damage handler's explosions. One may set off the next from within its own loop, so each keeps what it has found
// for itself, and by Ref.

#include "engine/engine.h"
#include "engine/physics/collider.h"
#include "engine/physics/rigid_body.h"
#include "game/core/base/filtering.h"
#include "game/core/catalogues/unit_settings.h"
#include "game/core/config/config.h"
#include "game/npc/brain/npc_targets.h"
#include "game/npc/units/unit_data.h"
#include "game/player/player_handler.h"
#include "game/scene/damage/damage_handler.h"
#include "game/scene/damage/damage_manager_data.h"
#include "game/scene/damage/i_damage.h"
#include "game/scene/damage/physics_handler.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/victims/zombie_handler.h"
#include "game/vehicles/physics/simulation/vehicle_physics_bridge.h"
#include "game/wanted/pumpkin/pumpkin_handler.h"

namespace scene {

using core::EffectName;
using engine::Collider;
using engine::Node;
using engine::Ref;
using engine::Vec3;
using vehicles::VehiclePhysicsBridge;

namespace {

constexpr int kAll = 100, kNothing = 0;  // per cent of a blast that the player takes

// One collider for each body.
std::vector<Ref<Collider>> FindAround(Vec3 position, float radius) {
  std::vector<Collider*> all;
  for (const engine::Found& found :
       engine::ThePhysics().OverlapSphere(position, radius, engine::kAllLayers)) {
    all.push_back(found.collider);
  }
  std::vector<Collider*> unique = core::Filtering::UniqueRigidbodies(all);
  return {unique.begin(), unique.end()};
}

// True the first time: a person has a dozen bodies, and a blast takes him once.
template <class T>
bool IsNew(std::vector<const T*>& known, const T* thing) {
  if (std::ranges::find(known, thing) != known.end()) return false;
  known.push_back(thing);
  return true;
}

float Share(float damage, int percentage) { return damage * float(percentage) / 100; }

// Each unit in reach once, with the collider by which it was found.
void ForEachUnit(Vec3 position, float radius, const player::PlayerHandler& player, Node* attacker,
                 const std::function<void(npc::UnitData&, Collider&)>& work) {
  bool isPlayerAttack = player.IsRelatesToPlayer(attacker);
  std::vector<const npc::UnitData*> handled;
  for (const Ref<Collider>& collider : FindAround(position, radius)) {
    if (!collider || DamageHandler::IsRelatedToImmortal(*collider)) continue;
    if (isPlayerAttack && player.IsRelatesToPlayer(&collider->GetNode())) continue;
    auto* unit = collider->GetNode().GetInParents<npc::UnitData>();
    if (unit && IsNew<npc::UnitData>(handled, unit)) work(*unit, *collider);
  }
}

}  // namespace

ExplosionParameters* DamageHandler::GetBigExplosionParameters() const { return _data.bigExplosionParameters; }

void DamageHandler::TryDamageByBigExplosion(Vec3 position, Node* attacker) {
  TryExplode(position, attacker, _data.bigExplosionEffect, *_data.bigExplosionParameters, kAll);
}

void DamageHandler::TryDamageByPumpkinDetonation(Vec3 position, Node* attacker) {
  TryExplode(position, attacker, _data.pumpkinDetonationEffect, *_data.pumpkinDetonationParameters, kNothing);
}

void DamageHandler::TryDamageByExplosion(Vec3 position, Node* attacker, ExplosionType explosionType) {
  const DamageManagerData& data = _data;
  const core::WeaponDamageConfig& shares = _playerShares();
  const int rocket = shares.maxPercentageDamagePlayerFromRocket,
            monster = shares.maxPercentageDamagePlayerFromMonster;
  auto explode = [&](EffectName effect, const ExplosionParameters* parameters, int playerShare) {
    TryExplode(position, attacker, effect, *parameters, playerShare);
  };
  switch (explosionType) {
    using enum ExplosionType;
    case None:
      return;
    case Grenade:
      return explode(data.grenadeExplosionEffect, data.grenadeExplosionParameters,
                     shares.maxPercentageDamagePlayerFromGrenade);
    case Rocket:
      return explode(data.rocketExplosionEffect, data.rocketExplosionParameters, rocket);
    case ZombieCapsule:
      return TryDamageByZombieCapsule(position, attacker);
    case Ice:
      return explode(data.iceExplosionEffect, data.iceExplosionParameters,
                     shares.maxPercentageDamagePlayerFromIce);
    case Aeo:
      return explode(data.aoeExplosionEffect, data.aoeExplosionParameters, kNothing);
    case RobotRocket:
      return explode(data.robotRocketExplosionEffect, data.robotRocketExplosionParameters, rocket);
    case PetsRocket:
      return explode(data.PetsRocketExplosionEffect(), data.PetsRocketExplosionParameters(),
                     shares.maxPercentageDamagePlayerFromPetsRocket);
    case Laser:
      return explode(data.laserExplosionEffect, data.laserExplosionParameters, kNothing);
    case GrumloBall:
      return explode(data.rocketExplosionEffect, data.grumloExplosionParameters, monster);
    case SpiderChild:
      return explode(data.rocketExplosionEffect, data.spiderExplosionParameters, monster);
    case DeerTongue:
      return explode(data.rocketExplosionEffect, data.deerExplosionParameters, monster);
    case Pumpkin:
      return TryDamageByPumpkin(position, attacker);
    case Mine:
      return explode(data.grenadeExplosionEffect, data.MineExplosionParameters,
                     shares.maxPercentageDamagePlayerFromMine);
    case PetSludge:
      return explode(data.zombieCapsuleExplosionEffect, data.PetSludgeExplosionParameters, kNothing);
    case GuardSludge:
      return TryExplode(position, attacker, data.zombieCapsuleExplosionEffect,
                        *data.GuardSludgeExplosionParameters, kAll,
                        [&](Node& target) { return !IsSameFaction(attacker, target); });
    case JetRocket:
      return TryDamageByJetRocket(position, attacker, rocket);
  }
}

void DamageHandler::Announce(Vec3 position, EffectName effect, const ExplosionParameters& parameters) {
  RaiseEffect(effect, position);
  if (parameters.damage > 0) npc::NpcTargets::MakeNoise(position);
  OnExplosionEvent({position, parameters.radius, parameters.force, parameters.damage});
}

void DamageHandler::Hurt(IDamage& receiver, float damage, Vec3 point, Node* attacker) {
  const int before = receiver.GetHealth(), amount = WholeDamage(damage);
  receiver.DoDamage(amount, attacker, false);
  if (receiver.GetHealth() < before) ShowDamage(point, amount, receiver.IsDead(), false);
}

void DamageHandler::TryExplode(Vec3 position, Node* attacker, EffectName effectName,
                               const ExplosionParameters& parameters, int maxPercentageDamagePlayer,
                               const std::function<bool(Node&)>& canDamage) {
  const player::PlayerHandler& player = *_playerHandler;
  const bool isOwn = player.IsPlayerDamageSource(attacker);
  bool isPlayerDriving = player.IsRelatesToPlayer(attacker) && player.IsDriver();
  Announce(position, effectName, parameters);

  vehicles::VehicleImpactBatch batch = VehiclePhysicsBridge::BeginImpactBatch();
  std::vector<const IDamage*> hurt;
  for (const Ref<Collider>& collider : FindAround(position, parameters.radius)) {
    vehicles::VehiclePhysicsTarget target = VehiclePhysicsBridge::Capture(collider.Get());
    if (!collider || !target.IsCurrent() || IsRelatedToImmortal(*collider)) continue;
    if (target.IsVehicle() && IsRelatedToImmortal(*target.Body)) continue;
    if ((canDamage && !canDamage(collider->GetNode())) || !batch.TryAdd(target)) continue;

    if (IDamage* receiver = target.GetDamageReceiver()) {
      bool isPlayers = player.IsRelatesToPlayer(receiver->GetOwnerTransform());
      if (isPlayerDriving && isPlayers) continue;
      if (isOwn && player.IsPlayerPet(receiver->GetOwnerTransform())) continue;
      if (IsNew<IDamage>(hurt, receiver)) {
        Vec3 point = target.IsVehicle() ? PhysicsHandler::ClosestPointOnBounds(*target.Body, position)
                                        : collider->ClosestPoint(position);
        float damage =
            parameters.damage * ExplosionFalloff(Vec3::Distance(point, position), parameters.radius);
        // A vehicle's colliders may lie below it, so its receiver speaks for them.
        if (isPlayers || player.IsRelatesToPlayer(&collider->GetNode()))
          damage = Share(damage, maxPercentageDamagePlayer);
        Hurt(*receiver, damage, point, attacker);
      }
    }
    _physicsHandler->TryExplode(target, position, parameters.force, parameters.radius);
  }
}

void DamageHandler::TryDamageByZombieCapsule(Vec3 position, Node* attacker) {
  const ExplosionParameters& parameters = *_data.zombieCapsuleExplosionParameters;
  Announce(position, _data.zombieCapsuleExplosionEffect, parameters);
  ForEachUnit(position, parameters.radius, *_playerHandler, attacker, [&](npc::UnitData& unit, Collider&) {
    if (_zombieHandler) _zombieHandler->TryMakeZombie(unit);
  });
}

void DamageHandler::TryDamageByPumpkin(Vec3 position, Node* attacker) {
  const ExplosionParameters& parameters = *_data.pumpkinExplosionParameters;
  wanted::PumpkinHandler* pumpkins =
      GamePlayHandler::Instance ? GamePlayHandler::Instance->PumpkinHandler : nullptr;
  RaiseEffect(core::EffectName::PumpkinDestruction, position);
  ForEachUnit(position, parameters.radius, *_playerHandler, attacker,
              [&](npc::UnitData& unit, Collider& collider) {
                if (!unit.Settings() || unit.Settings()->unitCategory != core::UnitCategory::Human) return;
                if (pumpkins) pumpkins->TryPumpkin(unit, attacker);
                // Of the unit: the first collider found may be a limb, which lies beside his receiver.
                if (auto* receiver = unit.GetNode().GetFirstBelow<IDamage>())
                  Hurt(*receiver, parameters.damage, collider.ClosestPoint(position), attacker);
                _physicsHandler->TryExplode(&collider, position, parameters.force, parameters.radius);
              });
}

void DamageHandler::TryDamageByJetRocket(Vec3 position, Node* attacker, int maxPercentageDamagePlayer) {
  const ExplosionParameters& parameters = *_data.jetRocketExplosionParameters;
  const player::PlayerHandler& player = *_playerHandler;
  Announce(position, _data.rocketExplosionEffect, parameters);

  std::vector<const IDamage*> hurt;
  for (const Ref<Collider>& collider : FindAround(position, parameters.radius)) {
    if (!collider || (player.IsDriver() && player.IsPlayerAITarget(&collider->GetNode()))) continue;
    auto* receiver = collider->GetNode().GetInParents<IDamage>();
    bool isVehicle = receiver && IsVehicle(*receiver);
    if (!isVehicle && IsRelatedToImmortal(*collider)) continue;
    if (receiver && IsNew<IDamage>(hurt, receiver)) {
      Vec3 point = collider->ClosestPoint(position);
      float damage = ExplosionFalloff(Vec3::Distance(point, position), parameters.radius);
      if (isVehicle) {
        damage *= float(receiver->GetMaxHealth()) * JetRocketVehicleHealthShare + JetRocketVehicleBaseDamage;
      } else {
        damage *= parameters.damage;
        if (player.IsRelatesToPlayer(&collider->GetNode())) damage = Share(damage, maxPercentageDamagePlayer);
      }
      Hurt(*receiver, damage, point, attacker);
    }
    _physicsHandler->TryExplode(collider.Get(), position, parameters.force, parameters.radius);
  }
}

}  // namespace scene
