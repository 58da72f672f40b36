#include "game/adventures/boss/adventure_boss.h"

#include <cmath>

#include "engine/base/clock.h"
#include "engine/data/archive.h"
#include "engine/engine.h"
#include "engine/nav/nav_agent.h"
#include "game/adventures/boss/boss_slam_marker.h"
#include "game/core/assets/play_sound.h"
#include "game/npc/ai/npc_ai_show_extensions.h"
#include "game/npc/brain/npc_brain.h"
#include "game/npc/model/npc_animator.h"

namespace adventures {

using engine::Archive;
using engine::Vec3;

namespace {

constexpr float kUsualMouth = 3;  // metres above his place
constexpr float kMealSpin = 360;  // degrees a second

float Now() { return engine::TheClock().Time(); }

}  // namespace

void SlamSettings::Fields(Archive& a) {
  a("damage", damage)("radius", radius)("telegraph", telegraph)("recovery", recovery)("cooldown", cooldown)(
      "impactEffect", impactEffect)("impactSound", impactSound);
}

void HealSettings::Fields(Archive& a) {
  a("healthPercent", healthPercent)("healPercent", healPercent)("uses", uses)("flyDuration", flyDuration)(
      "arcHeight", arcHeight)("eatDuration", eatDuration)("walkTimeout", walkTimeout);
  a("healDuration", healDuration)("effect", effect)("effectScale", effectScale);
}

void MarkerSettings::Fields(Archive& a) { a("ring", ring)("fill", fill)("ringWidth", ringWidth); }

void AdventureBossSettings::Fields(Archive& a) {
  a("slam", slam)("summonHealthPercent", summonHealthPercent)("heal", heal)("marker", marker);
}

void AdventureBoss::OnCreated() {
  _tell = GetNode().GetComponent<npc::NpcAiAttackTellExtension>();
  _mouth = GetNode().FindBelow("Mouth");
  _marker = BossSlamMarker::Create(_settings.slam.radius, _settings.marker);
  _brain.OnDeath.Add(this, [this] {
    Cancel();
    Sound("giants/boss fall");
  });
  _brain.Animator().OnMark.Add(this, &AdventureBoss::OnMark);
}

void AdventureBoss::OnDestroyed() {
  if (_marker) _marker->GetNode().Destroy();
}

void AdventureBoss::OnMark(std::string_view mark, float) {
  if (mark == "SlamTell") SlamTell();
  if (mark == "SummonCall") SummonCall();
}

void AdventureBoss::Sound(const char* clip) const { core::PlaySoundAt(clip, GetNode().Position()); }

bool AdventureBoss::IsRecovering() const { return _recoveryEnd && Now() < *_recoveryEnd; }

bool AdventureBoss::IsBusy() const {
  return _brain.combat.IsAttacking() || IsSlamming() || IsRecovering() || _summonStart || _isEating;
}

void AdventureBoss::HoldStill() {
  _brain.combat.attackTimer = 0;
  if (_brain.Agent().IsOnMesh()) _brain.Agent().SetStopped(true);
}

void AdventureBoss::Resume() {
  if (_brain.Agent().IsOnMesh()) _brain.Agent().SetStopped(false);
}

void AdventureBoss::OnUpdate() {
  if (_isEating) return UpdateEating();
  if (_slamStart) return UpdateSlam();
  if (_summonStart) {
    HoldStill();
    if (_brain.combat.IsAttacking() || Now() - *_summonStart < AttackStartWindow) return;
    _summonStart.reset();
    Resume();
  } else if (_recoveryEnd) {
    HoldStill();
    if (IsRecovering()) return;
    _recoveryEnd.reset();
    Resume();
  }
}

// --- the slam ---

void AdventureBoss::SlamTell() {
  if (_brain.IsDead() || _slamStart) return;
  _slamCenter = GetNode().Position();
  _slamStart = Now();
  _marker->Show(_slamCenter);
  Sound("giants/boss ring");
  if (_tell) _tell->AttackTell();
}

void AdventureBoss::UpdateSlam() {
  HoldStill();
  float elapsed = Now() - *_slamStart;
  if (elapsed < Slam().telegraph) return _marker->SetProgress(elapsed / Slam().telegraph);
  _slamStart.reset();
  _recoveryEnd = Now() + Slam().recovery;
  _marker->Hide();
  if (_tell) _tell->NpcAiAttackEvent();
  OnSlamImpactEvent(_slamCenter, Slam().radius);
}

// --- his helpers ---

// As a blow of his brain, or he would walk on before he has called.
void AdventureBoss::StartSummon() {
  if (_brain.IsDead() || IsBusy()) return;
  _brain.combat.nextAttackIndex = SummonAttack;
  if (_brain.combat.StartMeleeAttack()) _summonStart = Now();
}

void AdventureBoss::SummonCall() {
  if (_brain.IsDead()) return;
  Sound("giants/boss summon");
  OnSummonEvent();
}

// --- his mushrooms ---

void AdventureBoss::StartEat(engine::Node& mushroom) {
  if (_brain.IsDead()) return;
  _meal = mushroom;
  _mealFrom = mushroom.Position(), _mealScale = mushroom.LocalScale();
  _mealStart = Now();
  _isEating = true;
  Sound("giants/boss eat");
}

void AdventureBoss::CancelEat() {
  _meal.Clear();
  _mealStart.reset();
  _eatingEnd = 0;
  _isEating = false;
}

void AdventureBoss::UpdateEating() {
  HoldStill();
  if (_mealStart) {
    _meal ? FlyToMouth() : FinishEating();
  } else if (Now() >= _eatingEnd) {
    FinishEating();
  }
}

void AdventureBoss::FlyToMouth() {
  float duration = Heal().flyDuration;
  float t = duration > 0 ? std::clamp((Now() - *_mealStart) / duration, 0.0f, 1.0f) : 1;
  Vec3 mouth = _mouth ? _mouth->Position() : GetNode().Position() + Vec3::Up() * kUsualMouth;
  _meal->SetPosition(Vec3::Lerp(_mealFrom, mouth, t) +
                     Vec3::Up() * (std::sin(t * engine::kPi) * Heal().arcHeight));
  _meal->SetRotation(engine::Quat::Yaw(kMealSpin * engine::TheClock().DeltaTime()) * _meal->Rotation());
  _meal->SetLocalScale(_mealScale * (1 - 0.9f * std::clamp((t - 0.6f) / 0.4f, 0.0f, 1.0f)));
  if (t < 1) return;
  _meal.Clear();
  _mealStart.reset();
  _eatingEnd = Now() + Heal().eatDuration;
  OnMushroomEatenEvent();
}

void AdventureBoss::FinishEating() {
  CancelEat();
  Resume();
  OnHealFinishedEvent();
}

void AdventureBoss::Cancel() {
  _summonStart.reset(), _slamStart.reset(), _recoveryEnd.reset();
  CancelEat();
  Resume();
  if (_marker) _marker->Hide();
}

}  // namespace adventures
