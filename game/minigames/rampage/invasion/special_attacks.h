#pragma once
// How a giant fights. It wanders while the player is away, uses its limbs when he is close, and in between casts what
// only its kind can do: a gun, exploding young, a tongue. Whoever owns it calls Update in every frame, and turns the
// modes into states of the monster.

#include <memory>

#include "engine/async/task.h"
#include "engine/base/event.h"
#include "game/minigames/rampage/invasion/invasion_data.h"
#include "game/npc/spawning/unit_manager.h"

namespace npc {
class HumanBotUnit;
class MonsterInvader;
}  // namespace npc
namespace player {
class PlayerHandler;
}
namespace scene {
class DamageHandler;
class EffectsHandler;
class IAttackerProvider;
}  // namespace scene

namespace minigames {

class DeerView;
class GrumloView;

class SpecialAttackProvider : public engine::Tracked {
 public:
  static constexpr float DefaultCooldown = 1.5f;  // s after a cast that was refused

  struct Links {
    player::PlayerHandler& playerHandler;
    scene::DamageHandler& damageHandler;
    npc::MonsterInvader& monster;
    Invasion invasion;
    engine::CancellationToken sceneEnds;
  };
  explicit SpecialAttackProvider(const Links& links) : _links(links) {}
  virtual ~SpecialAttackProvider() = default;

  engine::Event<> OnBasicAttackModeEnabledEvent, OnSpecialAttackModeEnabledEvent, OnWanderModeEnabledEvent;
  void Update();
  virtual void End() {}  // it has died
  bool IsCasting() const { return _isCasting; }

 protected:
  virtual void CastAttack() = 0;
  bool BeginCast();  // false: it has fallen
  void GoOnCooldown();
  bool HasFallen() const;
  // The player's distance.
  float DistanceFrom(engine::Vec3 place) const;

  const Links _links;

 private:
  bool _isCasting = false;
  bool _isInCloseCombat = false;
  float _currentCooldown = 0;  // s
};

// It shoots when its gun points at him.
class GrumloSpecialAttackProvider final : public SpecialAttackProvider {
 public:
  GrumloSpecialAttackProvider(const Links& links, GrumloView& view, scene::IAttackerProvider& attacker,
                              scene::EffectsHandler* effects);

 private:
  void CastAttack() override;
  static engine::Task<> Shoot(engine::Ref<GrumloSpecialAttackProvider> self);
  engine::Ref<GrumloView> _view;
};

// Its young run after him and explode.
class SpiderSpecialAttackProvider final : public SpecialAttackProvider {
 public:
  static constexpr int SpiderAmount = 3;
  static constexpr float SpiderSpawnDistance = 2.5f, SpiderExplosionDistance = 3;                  // m
  static constexpr float SpiderLifetime = 5, SpiderExplosionDelay = 0.5f, CastAttackDelay = 0.5f;  // s

  SpiderSpecialAttackProvider(const Links& links, npc::UnitManager<npc::HumanBotUnit>& units,
                              core::UnitSettings& spiderling)
      : SpecialAttackProvider(links), _units(units), _spiderling(spiderling) {}

 private:
  void CastAttack() override;
  static engine::Task<> SendOut(engine::Ref<SpiderSpecialAttackProvider> self);
  static engine::Task<> Explode(Links links, npc::UnitManager<npc::HumanBotUnit>& units,
                                engine::Ref<npc::HumanBotUnit> young, engine::Ref<engine::Node> mother);
  npc::UnitManager<npc::HumanBotUnit>& _units;
  core::UnitSettings& _spiderling;
};

// It follows him for a second, then flies straight on.
class DeerSpecialAttackProvider final : public SpecialAttackProvider {
 public:
  static constexpr float CastAttackDelay = 0.5f, TongueHomingTime = 1;  // s
  static constexpr float HitRadius = 1;                                 // m

  DeerSpecialAttackProvider(const Links& links, DeerView& view) : SpecialAttackProvider(links), _view(view) {}
  void End() override;

 private:
  void CastAttack() override;
  static engine::Task<> Lick(engine::Ref<DeerSpecialAttackProvider> self);
  bool HasHit() const;
  engine::Ref<DeerView> _view;
};

}  // namespace minigames
