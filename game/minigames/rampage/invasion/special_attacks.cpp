/*
 * Decides when a giant casts and runs the three kinds of cast. Update compares the player's
 * distance with the invasion's ranges and either raises a mode event or calls CastAttack. A cast
 * opens with BeginCast, then runs as a task over several frames and closes with GoOnCooldown,
 * which lets Update choose again. The provider can be destroyed during any wait, so the tasks hold
 * it by Ref and test it before going on.
 */
#include "game/minigames/rampage/invasion/special_attacks.h"

#include <algorithm>
#include <cmath>

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/math/measures.h"
#include "engine/physics/collider.h"
#include "engine/physics/physics.h"
#include "engine/scene/node.h"
#include "game/core/assets/play_sound.h"
#include "game/minigames/rampage/invasion/kaiju_template.h"
#include "game/npc/puppet/puppet.h"
#include "game/npc/roles/scripted/monster_roles.h"
#include "game/npc/spawning/spawn_tasks.h"
#include "game/npc/units/human_bot_unit.h"
#include "game/player/health/player_ai_target.h"
#include "game/player/player_handler.h"
#include "game/scene/damage/damage_handler.h"
#include "game/scene/damage/explosion.h"
#include "game/vehicles/features/weapons/vehicle_weapon_view.h"
#include "game/weapons/targeting/weapon_follower.h"

namespace minigames {

using engine::Delay;
using engine::Node;
using engine::Ref;
using engine::Task;
using engine::TimeKind;
using engine::Vec3;

// --- what all do ---

float SpecialAttackProvider::DistanceFrom(Vec3 place) const {
  return Vec3::Distance(_links.playerHandler.GetPosition(), place);
}

// A giant without a puppet never counts as fallen. The controller's UpdateFrame switches the
// puppet out of this mode once it stands again.
bool SpecialAttackProvider::HasFallen() const {
  const npc::Puppet* puppet = _links.monster.Puppet();
  return puppet && puppet->Mode() == npc::PuppetMode::Active;
}

void SpecialAttackProvider::Update() {
  if (_isCasting) _links.monster.StopMovement();  // whoever enrages it sends it off
  const InvasionData& data = *_links.invasion.data;
  const float distance = DistanceFrom(_links.monster.Position());
  // Either distance is enough: the player is far from the giant, or far from where it arrived. The
  // event is raised again in each such frame, and the cooldown keeps running meanwhile.
  if (distance >= data.SpecialAttackRange ||
      DistanceFrom(_links.invasion.place) >= data.PatrolDistanceFromSpawn) {
    OnWanderModeEnabledEvent();
  } else if (_currentCooldown <= 0 && distance > data.CloseAttackRange) {
    if (!_isCasting) CastAttack();
  } else if (!_isInCloseCombat && !_isCasting) {
    // Reached when he is close or the cast is still cooling down, so it also goes for him from
    // afar between casts. The flag keeps the event from being raised in every frame.
    _isInCloseCombat = true;
    OnBasicAttackModeEnabledEvent();
  }
  _currentCooldown = std::max(0.0f, _currentCooldown - engine::TheClock().DeltaTime());
}

bool SpecialAttackProvider::BeginCast() {
  if (HasFallen()) {
    // Without this pause Update would try again in the next frame.
    _currentCooldown = DefaultCooldown;
    return false;
  }
  _isCasting = true;
  // Cleared so that Update raises the basic mode anew after the cast.
  _isInCloseCombat = false;
  OnSpecialAttackModeEnabledEvent();
  _links.monster.PlayEmote();
  return true;
}

void SpecialAttackProvider::GoOnCooldown() {
  // This also ends the loop in Shoot, which runs only while casting.
  _isCasting = false;
  _currentCooldown = _links.invasion.data->SpecialAttackCooldown;
  _links.monster.StopRotateTowards();
}

// --- the gun ---

GrumloSpecialAttackProvider::GrumloSpecialAttackProvider(const Links& links, GrumloView& view,
                                                         scene::IAttackerProvider& attacker,
                                                         scene::EffectsHandler* effects)
    : SpecialAttackProvider(links), _view(view) {
  view.WeaponView->Init(&links.damageHandler, &attacker, effects);
  view.WeaponView->Charge();
  // The target is the node, set once here; the attacker provider names the giant as the source,
  // which the controller's damage filter then refuses.
  view.WeaponView->SetTarget(links.playerHandler.GetAttacker());
  // The ball leaves from between its own limbs.
  const auto own = links.monster.Model()->Parent()->GetBelow<engine::Collider>(true);
  view.WeaponView->IgnoreOwnerColliders({own.begin(), own.end()});
}

void GrumloSpecialAttackProvider::CastAttack() {
  if (!BeginCast()) return;
  _links.monster.StopMovement();
  npc::SpawnTasks::Observe(Shoot(this));
}

Task<> GrumloSpecialAttackProvider::Shoot(Ref<GrumloSpecialAttackProvider> self) {
  float castTime = 0;
  // Waits without limit for the gun to line up; the cast time is only a minimum. The view is
  // fetched anew in each round because it may vanish between frames.
  while (self && self->IsCasting() && self->_view) {
    GrumloView& gun = *self->_view;
    gun.WeaponFollower->FollowTarget(self->_links.playerHandler.GetPosition());
    castTime += engine::TheClock().DeltaTime();
    if (gun.WeaponFollower->HasWeaponAlignedWithTarget &&
        castTime > self->_links.invasion.data->SpecialAttackCastTime) {
      gun.WeaponView->Fire();
      self->GoOnCooldown();
    }
    co_await engine::NextFrame();
  }
}

// --- the young. They come also when the cast was refused. ---

void SpiderSpecialAttackProvider::CastAttack() {
  if (BeginCast()) _links.monster.StopMovement();
  npc::SpawnTasks::Observe(SendOut(this));
}

Task<> SpiderSpecialAttackProvider::SendOut(Ref<SpiderSpecialAttackProvider> self) {
  const engine::CancellationToken ends = self->_links.sceneEnds;
  // A pause follows each young, the last included. With a cast time of 2 s that makes 0.5 + 3 * 1
  // = 3.5 s, plus the waits for the pool.
  const float pause = self->_links.invasion.data->SpecialAttackCastTime / 2;
  co_await Delay(CastAttackDelay, TimeKind::Unscaled, ends);
  for (int i = 0; i < SpiderAmount && self; ++i) {
    // The young stand 120 degrees apart around where the giant is at that moment; the second is
    // offset by about (-1.25, 0, 2.17) m.
    const float angle = float(i) * 2 * engine::kPi / SpiderAmount;
    const Vec3 place =
        self->_links.monster.Position() + Vec3(std::cos(angle), 0, std::sin(angle)) * SpiderSpawnDistance;
    npc::HumanBotUnit* young = co_await self->_units.PoolAsync(&self->_spiderling, place, {}, ends);
    if (!self) break;
    Node* target = self->_links.playerHandler.GetAttacker();
    young->SetConfidence(npc::Confidence::Foolhardy);
    young->SetBehaviour(npc::Behaviour::Aggressive);
    young->SetMovementType(npc::MovementState::Run);
    young->OverrideCombatTarget(target);
    // A pooled unit may have been stopped and stripped of its target at the end of Explode, so
    // both are set again.
    young->ResumeMovement();
    // Gets copies instead of self, so it can finish after the provider is gone. For the same
    // reason Explode must not use links.monster, which may no longer exist; the mother travels as
    // a Ref.
    npc::SpawnTasks::Observe(Explode(self->_links, self->_units, young, self->_links.monster.Model()));
    co_await Delay(pause, TimeKind::Unscaled, ends);
  }
  if (self) self->GoOnCooldown();
}

// Also when its mother has died meanwhile.
Task<> SpiderSpecialAttackProvider::Explode(Links links, npc::UnitManager<npc::HumanBotUnit>& units,
                                            Ref<npc::HumanBotUnit> young, Ref<Node> mother) {
  float left = SpiderLifetime;
  // Ends when he is within 3 m or the 5 s are used up, and it explodes in both cases. If the unit
  // itself has vanished, nothing happens.
  while (left > 0 && young &&
         Vec3::Distance(young->Position(), links.playerHandler.GetPosition()) > SpiderExplosionDistance) {
    left -= engine::TheClock().DeltaTime();
    co_await engine::NextFrame();
    // Has to precede the next look at the condition, which reads the player through a reference
    // that may not outlast the scene.
    links.sceneEnds.ThrowIfCancelled();
  }
  if (!young) co_return;
  young->StopMovement();
  young->ClearTarget();
  core::PlaySoundAt("giants/spiderling fuse", young->Position());
  co_await Delay(SpiderExplosionDelay, TimeKind::Unscaled, links.sceneEnds);
  if (!young) co_return;
  core::PlaySoundAt("giants/spiderling bang", young->Position());
  // Comes before the release, while the position is still that of this young. The mother is passed
  // as the source, null if she is gone.
  links.damageHandler.TryDamageByExplosion(young->Position(), mother.Get(),
                                           scene::ExplosionType::SpiderChild);
  units.Release(young.Get());
}

// --- the tongue ---

void DeerSpecialAttackProvider::CastAttack() {
  if (BeginCast()) npc::SpawnTasks::Observe(Lick(this));
}

// Called before the controller destroys the provider; Lick then stops at its next test without
// drawing the tongue back.
void DeerSpecialAttackProvider::End() {
  if (_view) _view->DrawBack();
}

// Its own limbs and what nobody sees do not count.
bool DeerSpecialAttackProvider::HasHit() const {
  // The sphere lies 1.5 m ahead of the tongue's end, so it reaches from 0.5 to 2.5 m beyond it, on
  // all layers.
  const auto found = engine::ThePhysics().OverlapSphere(_view->HitTrigger->Position(), HitRadius, ~0u);
  return std::ranges::any_of(found, [&](const auto& touched) {
    const engine::Collider* collider = touched.collider;
    return !collider->IsTrigger() && !collider->GetNode().IsBelow(*_links.monster.Model()->Parent());
  });
}

Task<> DeerSpecialAttackProvider::Lick(Ref<DeerSpecialAttackProvider> self) {
  co_await Delay(CastAttackDelay, TimeKind::Unscaled, self->_links.sceneEnds);
  Vec3 flight;  // m/s
  float castTime = 0;
  while (self && self->IsCasting() && self->_view) {
    const Links& links = self->_links;
    Node& tongue = *self->_view->Tongue;
    links.monster.CastAttack(links.playerHandler.GetAttacker());
    // A fall breaks the cast off without damage but still costs the full cooldown.
    if (self->HasFallen()) {
      self->GoOnCooldown();
      self->_view->DrawBack();
      co_return;
    }
    // The whole gap serves as velocity, so the tongue slows as it nears: from 10 m it starts at 10
    // m/s, and after a second a player standing still is about 3.7 m away. The last value then
    // stays, and a moving player can step aside.
    if (castTime < TongueHomingTime)
      flight =
          links.playerHandler.GetPlayerAiTarget()->GetTargetPosition(tongue.Position()) - tongue.Position();
    const float delta = engine::TheClock().DeltaTime();
    // Must be called before the late update, which would otherwise put the tongue back into the
    // mouth and undo the move.
    self->_view->SendOut();
    tongue.SetPosition(tongue.Position() + flight * delta);
    // Anything solid counts as a hit, a wall too, and running out of time strikes in the same way.
    if (self->HasHit() || castTime > links.invasion.data->SpecialAttackCastTime) {
      self->GoOnCooldown();
      links.damageHandler.TryDamageByExplosion(tongue.Position(), links.monster.Model(),
                                               scene::ExplosionType::DeerTongue);
      // Only after the explosion, because it moves the node whose position the explosion uses.
      self->_view->DrawBack();
      co_return;
    }
    castTime += delta;
    co_await engine::NextFrame();
  }
}

}  // namespace minigames
