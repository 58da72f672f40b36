// How a person sheds his cost by levels. Somebody else chooses the level.

#include <algorithm>

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/nav/nav_agent.h"
#include "engine/physics/contact.h"
#include "game/npc/brain/npc_brain.h"
#include "game/npc/puppet/puppet.h"
#include "game/npc/units/human_bot_unit.h"
#include "game/scene/damage/damage_handler.h"

namespace npc {

using Level = NpcOptimizationState;

namespace {

void SwitchPuppet(Puppet* puppet, PuppetMode mode, int solverIterations) {
  if (!puppet) return;
  puppet->SetSolverIterations(solverIterations);
  puppet->SetMode(mode);
}

}  // namespace

void HumanBotUnit::SetActivePuppet() { SwitchPuppet(_puppet.Get(), PuppetMode::Active, 3); }
void HumanBotUnit::SetKinematicPuppet() { SwitchPuppet(_puppet.Get(), PuppetMode::Kinematic, 2); }
void HumanBotUnit::SetDisabledPuppet() { SwitchPuppet(_puppet.Get(), PuppetMode::Disabled, 0); }

void HumanBotUnit::SwitchPuppetToDefaultMode() {
  if (!_puppet) return;
  switch (_puppet->defaultMode) {
    case PuppetMode::Active:
      return SetActivePuppet();
    case PuppetMode::Kinematic:
      return SetKinematicPuppet();
    case PuppetMode::Disabled:
      return SetDisabledPuppet();
  }
}

bool HumanBotUnit::HasActivePuppetMuscles() const { return _puppet && _puppet->HasActiveMuscles(); }
bool HumanBotUnit::IsPuppetOptimizationLocked() const {
  return engine::TheClock().Time() < _puppetOptimizationLockUntil;
}

void HumanBotUnit::ActivateFullOptimization(bool keepPuppet) {
  if (_brain) {
    _brain->show.useHeadLook = false;
    _brain->Agent().avoidance = engine::NavAvoidance::None;
    if (_brain->optimizedState != OptimizedState::Active) {
      _brain->Deactivate();
      keepPuppet = true;
    }
  }
  Level level = keepPuppet ? Level::FullWithPuppet : Level::Full;
  // A puppet that a collision has woken is put away again.
  bool mayDropPuppet =
      !keepPuppet && _puppet && _puppet->Mode() != PuppetMode::Disabled && !IsPuppetOptimizationLocked();
  if (_optimization == level && !mayDropPuppet) return;
  _optimization = level;
  if (IsPuppetLocked()) return;
  _animationOptimization.Apply(level);
  if (keepPuppet) SetKinematicPuppet();
  if (mayDropPuppet) SetDisabledPuppet();
}

void HumanBotUnit::WakeBrain(Level level) {
  if (!_brain) return;
  _brain->show.useHeadLook = _lookAtTarget;
  if (!_puppetLockedByEffect) {
    _brain->Agent().avoidance =
        level == Level::None ? engine::NavAvoidance::High : engine::NavAvoidance::Medium;
  }
  _brain->Activate();
}

void HumanBotUnit::ActivateMediumOptimization() {
  if (std::exchange(_optimization, Level::Medium) == Level::Medium) return;
  WakeBrain(Level::Medium);
  if (IsPuppetLocked()) return;
  _animationOptimization.Apply(Level::Medium);
  SetKinematicPuppet();
}

void HumanBotUnit::DeactivateOptimization() {
  if (std::exchange(_optimization, Level::None) == Level::None) return;
  WakeBrain(Level::None);
  if (IsPuppetLocked()) return;
  _animationOptimization.Restore();
  SwitchPuppetToDefaultMode();
}

void HumanBotUnit::TryWakePuppet(const engine::Contact& collision) {
  if (!_puppet || !collision.other.body || collision.points.empty()) return;
  if (_optimization != Level::Full || _puppet->Mode() != PuppetMode::Disabled) return;
  float force = scene::DamageHandler::GetCollisionDamageForce(collision);
  if (force <= 0) return;
  _puppetOptimizationLockUntil = engine::TheClock().Time() + CollisionPuppetActiveTime;
  SetActivePuppet();  // its limbs are there at once
  Vec3 point = collision.points.front().point;
  Muscle* nearest = std::ranges::min(_puppet->Muscles(), {}, [&](const Muscle* muscle) {
    return (muscle->Body().WorldCenterOfMass() - point).SqrLength();
  });
  nearest->Hit(1, collision.relativeVelocity.Normalized() * force, point);
}

}  // namespace npc
