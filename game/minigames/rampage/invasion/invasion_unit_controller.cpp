/*
 * Takes one giant from arrival to removal and pays out when it is hit. Spawn clears away the
 * previous giant and asks the unit pool for a new one; once that arrives, SetUp wraps it in a
 * monster, picks the special attack for its kind and subscribes to both. From then on UpdateFrame
 * drives the special attack, whose mode events come back here and become states of the monster.
 * Death ends the attack and the subscriptions at once, while the body stays until UpdateFrame has
 * counted down the release delay. Dispose cancels the token that the pool request and the casts
 * wait on.
 */
#include "game/minigames/rampage/invasion/invasion_unit_controller.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/feedback/feedback.h"
#include "engine/math/measures.h"
#include "engine/render/cameras/camera.h"
#include "engine/scene/node.h"
#include "game/minigames/rampage/invasion/kaiju_template.h"
#include "game/minigames/rampage/invasion/special_attacks.h"
#include "game/minigames/rampage/invasions_settings.h"
#include "game/npc/brain/npc_brain.h"
#include "game/npc/model/npc_animator.h"
#include "game/npc/puppet/puppet.h"
#include "game/npc/roles/scripted/monster_roles.h"
#include "game/npc/spawning/spawn_manager.h"
#include "game/npc/spawning/spawn_tasks.h"
#include "game/npc/units/human_bot_unit.h"
#include "game/player/camera/sway/camera_shake.h"
#include "game/player/player_handler.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/payments/coins_handler.h"

namespace minigames {

using engine::Node;
using engine::Vec3;

// Asks the controller each time, so the answer follows the current unit and is null while there is
// none.
Node* KaijuAttackerProvider::GetAttacker() const { return _giant.GetAttacker(); }
bool KaijuAttackerProvider::IsAttacker(const Node* node) const { return _giant.IsMonsterDamageable(node); }

InvasionUnitController::InvasionUnitController(const Links& links) : _links(links) {}
InvasionUnitController::~InvasionUnitController() = default;

Node* InvasionUnitController::GetAttacker() const { return _unit ? _unit->Model() : nullptr; }

// Spawn presets _deathPosition to the invasion's place, so this is already meaningful while the
// pool is still preparing the unit.
Vec3 InvasionUnitController::GetTargetPosition() const {
  return _unit && !_unit->IsDead() ? _unit->Position() : _deathPosition;
}

// --- its life ---

void InvasionUnitController::Spawn(const Invasion& invasion, int currentHealth, int maxHealth) {
  // Without settings nothing is touched, and a giant from an earlier call stays.
  if (!invasion.data || !invasion.data->KaijuSettings) return;
  // The order matters: the special attack holds a reference to the monster, and the monster is
  // built on the unit, so each goes before what it rests on. _unit is already empty when Release
  // runs.
  RemoveListeners();
  _specialAttack.reset();
  _monster.reset();
  if (_unit) _links.units.Release(std::exchange(_unit, {}).Get());
  _invasion = invasion;
  _deathPosition = invasion.place;
  _releaseTimer = 0;
  npc::SpawnTasks::Observe(SpawnAsync(this, currentHealth, maxHealth));
}

engine::Task<> InvasionUnitController::SpawnAsync(engine::Ref<InvasionUnitController> self, int currentHealth,
                                                  int maxHealth) {
  // The token is copied before the wait, and self is tested after it, because the controller may
  // be destroyed while the pool works.
  const engine::CancellationToken ends = self->_life.Token();
  npc::HumanBotUnit* unit = co_await self->_links.units.PoolAsync(self->_invasion.data->KaijuSettings,
                                                                  self->_invasion.place, {}, ends);
  if (!self) co_return;
  self->_unit = unit;
  if (unit->Brain() && unit->Model()) self->SetUp(currentHealth, maxHealth);
}

// The steps depend on each other: MakeSpecialAttack dereferences _monster, and AddListeners
// subscribes to both the monster and the attack.
void InvasionUnitController::SetUp(int currentHealth, int maxHealth) {
  _monster = std::make_unique<npc::MonsterInvader>(*_unit);
  _monster->Init(currentHealth, maxHealth, _invasion.place);
  _unit->SetOptimizationLocked(true);  // it is seen, and moves, from afar
  // Its blasts would hurt it and pay the player.
  _unit->Brain()->damageFilter = [self = engine::Ref(*this)](Node* attacker) {
    // True lets the damage through. Only hits whose attacker is the giant's own model are refused;
    // a null attacker passes. The brain keeps this closure, hence the Ref instead of a bare
    // pointer: once the controller is gone, everything passes.
    return !self || !self->IsMonsterDamageable(attacker);
  };
  _specialAttack = MakeSpecialAttack();
  AddListeners();
  if (auto* view = _unit->Model()->GetComponent<KaijuView>()) view->music->PlayFeedbacks();
}

// Null means that this giant has no special attack, because its kind is not listed or the view or
// settings it needs are absent. Then no mode events come, and the callers check for it.
std::unique_ptr<SpecialAttackProvider> InvasionUnitController::MakeSpecialAttack() {
  const SpecialAttackProvider::Links links{_links.playerHandler, _links.damageHandler, *_monster, _invasion,
                                           _life.Token()};
  Node& model = *_unit->Model();
  switch (_invasion.data->KaijuType) {
    case KaijuTypes::Grumlo:
      if (auto* view = model.GetComponent<GrumloView>()) {
        return std::make_unique<GrumloSpecialAttackProvider>(links, *view, _attackerProvider,
                                                             _links.effectsHandler);
      }
      break;
    case KaijuTypes::Spider:
      // SetInvasionSettings has to be called before the unit arrives, or a spider gets no special
      // attack.
      if (_settings && _settings->SpiderlingSettings) {
        return std::make_unique<SpiderSpecialAttackProvider>(links, _links.units,
                                                             *_settings->SpiderlingSettings);
      }
      break;
    case KaijuTypes::Deer:
      if (auto* view = model.GetComponent<DeerView>())
        return std::make_unique<DeerSpecialAttackProvider>(links, *view);
      break;
  }
  return nullptr;
}

void InvasionUnitController::AddListeners() {
  _listening.Add(_monster->OnDiedEvent, this, &InvasionUnitController::OnDied);
  _listening.Add(_monster->OnDamagedEvent, [this](int damage) { OnUnitHealthChangedEvent(damage); });
  _listening.Add(_unit->Brain()->Animator().OnMark, [this](std::string_view mark, float) { OnStep(mark); });
  if (!_specialAttack) return;
  // Looks the player's node up when a mode begins, not now. Both closures copy it, since this
  // local ends with the method.
  auto target = [this] { return _links.playerHandler.GetAttacker(); };
  _listening.Add(_specialAttack->OnBasicAttackModeEnabledEvent,
                 [this, target] { _monster->SetBasicAttackState(target()); });
  _listening.Add(_specialAttack->OnSpecialAttackModeEnabledEvent,
                 [this, target] { _monster->SetSpecialAttackState(target()); });
  _listening.Add(_specialAttack->OnWanderModeEnabledEvent,
                 [this] { _monster->SetWanderState(_invasion.place); });
}

void InvasionUnitController::RemoveListeners() { _listening.Clear(); }

void InvasionUnitController::Dispose() {
  RemoveListeners();
  _life.Cancel();
}

// The place is stored before the event, so a listener that calls GetTargetPosition gets the right
// answer. _monster is kept, because this runs inside its own event; UpdateFrame drops it later.
void InvasionUnitController::OnDied(Vec3 position) {
  _deathPosition = position;
  OnUnitDiedEvent(position);
  RemoveListeners();
  // End must come before the reset: a running cast finds its Ref empty afterwards and stops
  // without tidying up, which would leave the tongue out.
  if (_specialAttack) _specialAttack->End();
  _specialAttack.reset();
  if (auto* view = _unit->Model()->GetComponent<KaijuView>()) view->music->StopFeedbacks();
}

// The ground trembles.
void InvasionUnitController::OnStep(std::string_view mark) {
  constexpr float kReach = 45, kMost = 0.09f, kTime = 0.35f;  // m, m, s
  const engine::Camera* camera = _links.playerHandler.GetCurrentCamera();
  if (mark != "Footstep" || !camera) return;
  // Fades with the square of nearness: at 22.5 m near is 0.5 and the shake 0.09 * 0.25 = 0.0225 m.
  // The test for near > 0 is needed because squaring would turn -1, at 90 m, into a full shake.
  const float near = 1 - Vec3::Distance(camera->GetNode().Position(), _unit->Position()) / kReach;
  auto* shake = camera->GetNode().GetComponent<player::CameraShake>();
  if (shake && near > 0) shake->Shake(kMost * near * near, kTime);
}

void InvasionUnitController::UpdateFrame() {
  if (_specialAttack) _specialAttack->Update();
  if (!_unit) return;
  // Once it stands again after a fall it may cast again.
  npc::Puppet* puppet = _unit->Puppet();
  if (puppet && puppet->Mode() == npc::PuppetMode::Active && !_unit->IsDead() && !_unit->IsKnockedDown())
    puppet->SwitchToKinematicMode();
  if (!_unit->IsDead() || !_monster) return;
  _releaseTimer += engine::TheClock().DeltaTime();
  if (_releaseTimer < UnitReleaseDelay) return;
  // The monster goes before the unit it was built on. With _unit empty, later frames return early,
  // so the body is released once.
  _monster.reset();
  _links.units.Release(std::exchange(_unit, {}).Get());
}

// --- what it pays ---

void InvasionUnitController::SpawnHitReward(int chunks) {
  // Also keeps the division by chunks below from meeting zero.
  if (chunks < 1 || !_monster || !_monster->Model()) return;
  const Vec3 monster = _monster->Position(), player = _links.playerHandler.GetPosition(),
             up = _monster->Model()->Up();
  Vec3 towards = (player - monster).Flat();
  // With the player straight above or below there is no flat direction to normalize; the coins
  // then spread along up alone.
  towards = towards.Length() > 1e-5f ? towards.Normalized() : Vec3();
  const float distance = Vec3::Distance(monster, player);
  // For an upright giant the blast lies 2 m closer to it than the start and 1 cm lower, so the
  // line from blast to start runs almost level towards the player.
  const Vec3 start = monster + (towards + up) * RewardSpawnOffset,
             blast = monster + towards * ExplosionRadiusOffset + up * ExplosionHeightOffset;
  const Vec3 way = (towards + up) * MaxChunkOffset, step = way / float(chunks) * 2;
  // None begins below the ground.
  auto above = [&](Vec3 place) { return Vec3(place.x, std::max(place.y, monster.y + LowestChunk), place.z); };
  Vec3 offset = way;
  // With four chunks the offsets are way, 0, -way and -2 * way. For an upright giant the coins
  // start 4.5, 3, 1.5 and 0 m above its position, and the last is raised to 1 m. Tokens all use
  // the unshifted start.
  for (int i = 0; i < chunks; ++i, offset -= step * 2) {
    _links.coinsHandler.SpawnCoinWithDirectedExplosion(above(start + offset), above(blast + offset),
                                                       _invasion.data->SoftChunk(), distance);
    _links.coinsHandler.SpawnTokenWithDirectedExplosion(start, blast, _invasion.data->TokenChunk(), distance);
  }
}

// Registers the factory during static initialization. The player, damage and coins handlers and
// the spawn manager are dereferenced, so they must exist when it runs; the effects handler is
// handed on as a pointer.
static const scene::SceneObject<InvasionUnitController> row(
    "InvasionUnitController", [](scene::GamePlayHandler& game) {
      return std::make_unique<InvasionUnitController>(
          InvasionUnitController::Links{*game.PlayerHandler, game.Find<npc::SpawnManager>()->Npc,
                                        *game.DamageHandler, game.EffectsHandler, *game.CoinsHandler});
    });

}  // namespace minigames
