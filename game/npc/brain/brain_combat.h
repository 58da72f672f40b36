#pragma once
// A brain's hands: it closes in on its target, strikes and shoots. A blow is wound up first and hurts only at the
// mark "Hit" of its motion, so it can be dodged.

#include "engine/base/event.h"
#include "game/npc/brain/brain_settings.h"

namespace engine {
struct Motion;
class Node;
}  // namespace engine

namespace npc {

class NpcBrain;

class BrainCombat : public CombatSettings {
 public:
  explicit BrainCombat(NpcBrain& brain) : _brain(brain) {}

  WeaponType Weapon() const { return _weapon; }  // in its hands: Melee or Ranged
  engine::Event<WeaponType> OnWeaponTypeSwitched;
  // Metres, of the weapon in its hands; set anew when that changes.
  float attackDistance = 0, tooCloseDistance = 0;
  // Seconds since its last attack began. Keep it at 0 to hold its fire.
  float attackTimer = 0;
  // Somebody else gives its agent the way to the target.
  bool isLedByOthers = false;

  engine::Ref<engine::Node> rangedAttackPoint;          // where shots start; without one, before its chest
  engine::Ref<engine::Node> meleeWeapon, rangedWeapon;  // shown while it fights with them

  // Among its melee attacks; drawn at random while it is below 0.
  int nextAttackIndex = -1;
  // Starts a blow at whatever is before it, and may run on meanwhile; false when it has none or is busy.
  bool StartMeleeAttack(bool onTheRun = false);
  void CancelAttack() { _attack = {}; }

  bool IsAttacking() const { return _attack.length > 0; }
  bool IsPreparingAttack() const { return IsAttacking() && !_attack.hasLanded; }
  engine::Event<> OnAttack;  // when a blow lands or misses, and with each shot

 private:
  friend class NpcBrain;

  struct Attack {
    float time = 0, hitTime = 0, length = 0;  // s
    bool hasLanded = false, isRunning = false;
    MeleeAttack blow;
    const RangedAbility* ability = nullptr;  // null: it is the blow
    int shotsLeft = 0;
  };

  void Reset(const CombatSettings& settings);
  void Begin();
  void Tick(float delta);
  void Fight();
  void ChooseWeapon();
  void TakeWeapon(WeaponType weapon);
  void CloseIn();
  bool StepIntoView();
  void StartAttack();
  void StartBlow(const MeleeAttack& blow, bool isRunning);
  void Strike();
  void Shoot();
  int DrawDamage(int least, int most) const;
  float Interval() const { return _weapon == WeaponType::Ranged ? rangedInterval : meleeInterval; }

  NpcBrain& _brain;
  WeaponType _weapon = WeaponType::Melee;
  Attack _attack;
  bool _isClosingIn = false;
  // On his way round the player: clockwise is 1, and how often a wall has turned him back.
  int _roundWay = 0, _roundTurns = 0;
};

}  // namespace npc
