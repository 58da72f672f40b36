#include "game/adventures/boss/boss_meal.h"

#include <cmath>

#include "engine/base/clock.h"
#include "engine/base/rng.h"
#include "engine/content/content.h"
#include "engine/engine.h"
#include "engine/nav/nav_agent.h"
#include "game/adventures/world/biome_root.h"
#include "game/adventures/world/boss_mushroom.h"
#include "game/core/assets/instantiate.h"
#include "game/npc/brain/npc_brain.h"
#include "game/npc/units/human_bot_unit.h"

namespace adventures {

using engine::Vec3;

namespace {
constexpr float kEffectTime = 4;  // s
float Now() { return engine::TheClock().Time(); }

engine::Task<> RemoveAfter(engine::Ref<engine::Node> node, float seconds) {
  co_await engine::Delay(seconds);
  if (node) node->Destroy();
}
}  // namespace

void BossMeal::Begin(BiomeRoot& biome, npc::HumanBotUnit& boss, AdventureBoss& mind) {
  End();
  _biome = biome, _boss = boss, _mind = mind;
  _healsLeft = mind.Heal().uses;
  _retryAt = 0;
  RestoreMushrooms();
  mind.OnMushroomEatenEvent.Add(this, &BossMeal::OnMushroomEaten);
  mind.OnHealFinishedEvent.Add(this, &BossMeal::OnHealFinished);
}

void BossMeal::End() {
  if (_mind) {
    _mind->OnMushroomEatenEvent.Remove(this, &BossMeal::OnMushroomEaten);
    _mind->OnHealFinishedEvent.Remove(this, &BossMeal::OnHealFinished);
    _mind->CancelEat();
  }
  if (_biome) RestoreMushrooms();
  _biome.Clear(), _boss.Clear(), _mind.Clear(), _mushroom.Clear();
  _phase = HealPhase::None;
  _pendingHeal = _healFraction = 0;
}

void BossMeal::RestoreMushrooms() const {
  for (BossMushroom* mushroom : _biome->GetNode().GetBelow<BossMushroom>(true)) mushroom->Restore();
}

bool BossMeal::IsDue(float healthShare) const {
  return _mind && _healsLeft > 0 && Now() >= _retryAt && healthShare <= _mind->Heal().healthPercent &&
         !_mind->IsBusy();
}

void BossMeal::Start() {
  _phase = HealPhase::Walking;
  _hasRepicked = false;
  OnStarted();
  if (TryWalkToMushroom(nullptr)) return;
  _healsLeft = 0;
  Finish(false);
}

// One that he can reach.
BossMushroom* BossMeal::Pick(const BossMushroom* except, Vec3& place) const {
  std::vector<BossMushroom*> all;
  for (BossMushroom* one : _biome->GetNode().GetBelow<BossMushroom>()) {
    if (one != except && one->IsAvailable() && _biome->IsInArena(one->GetNode().Position()))
      all.push_back(one);
  }
  const engine::NavAgent* agent = _boss->Agent();
  int type = agent ? agent->agentType : 0;
  std::vector<Vec3> corners;
  while (!all.empty()) {
    auto drawn = all.begin() + engine::TheRandom().Range(0, int(all.size()));
    engine::NavHit hit;
    if (engine::TheNavigation().FindNearest((*drawn)->GetNode().Position(), MushroomNavMeshRadius, type,
                                            engine::kAllAreas, &hit) &&
        engine::TheNavigation().FindPath(_boss->Position(), hit.position, type, engine::kAllAreas, corners) ==
            engine::PathState::Complete) {
      place = hit.position;
      return *drawn;
    }
    all.erase(drawn);
  }
  return nullptr;
}

bool BossMeal::TryWalkToMushroom(const BossMushroom* except) {
  Vec3 place;
  BossMushroom* found = Pick(except, place);
  if (!found) return false;
  _mushroom = found;
  found->Take();
  _walkStart = _lastMoved = Now();
  _boss->Follow(place);
  return true;
}

void BossMeal::UpdateWalk() {
  if (_phase != HealPhase::Walking) return;
  if (!_mushroom || !_mushroom->IsAvailable()) return Finish(false);
  const engine::NavAgent* agent = _boss->Agent();
  Vec3 meal = _mushroom->GetNode().Position();
  float reach = (agent ? agent->stoppingDistance : 0) + MushroomReach;
  if (!_boss->HasReachedDestination() && (meal - _boss->Position()).Flat().Length() > reach) {
    if (agent && agent->Velocity().SqrLength() > StuckSpeedSqr) _lastMoved = Now();
    bool isStuck = Now() - _lastMoved > StuckSeconds || Now() - _walkStart >= _mind->Heal().walkTimeout;
    if (isStuck && (std::exchange(_hasRepicked, true) || !TryWalkToMushroom(_mushroom.Get()))) Finish(false);
    return;
  }
  _phase = HealPhase::Eating;
  _boss->StopMovement();
  _mind->StartEat(_mushroom->GetNode());
}

void BossMeal::OnMushroomEaten() {
  if (_phase != HealPhase::Eating || !_boss) return;
  _pendingHeal += _mind->Heal().healPercent * float(_boss->Brain()->startingHealth);
  --_healsLeft;
  if (_mushroom) _mushroom->Consume();
  PlayEffect();
}

void BossMeal::OnHealFinished() {
  if (_phase == HealPhase::Eating) Finish(true);
}

void BossMeal::Finish(bool hasEaten) {
  _mushroom.Clear();
  _phase = HealPhase::None;
  _mind->CancelEat();
  if (!hasEaten) _retryAt = Now() + HealRetryDelay;
  OnFinished();
}

void BossMeal::HealOverTime() {
  if (_pendingHeal <= 0 || !_boss) return;
  const HealSettings& heal = _mind->Heal();
  int most = _boss->Brain()->startingHealth;
  float step = heal.healDuration > 0
                   ? engine::TheClock().DeltaTime() * heal.healPercent * float(most) / heal.healDuration
                   : _pendingHeal;
  step = std::min(step, _pendingHeal);
  _pendingHeal -= step;
  _healFraction += step;
  float whole = _pendingHeal > 0 ? std::floor(_healFraction) : std::nearbyint(_healFraction);
  if (whole < 1) return;
  _healFraction -= whole;
  _boss->SetHealth(most, std::min(most, _boss->Brain()->currentHealth + int(whole)));
}

void BossMeal::PlayEffect() const {
  const HealSettings& heal = _mind->Heal();
  auto* effect =
      heal.effect.IsValid() ? engine::TheContent().Find<engine::Template>(heal.effect.key) : nullptr;
  const engine::Node* model = _boss->Model();
  if (!effect || !model) return;
  const engine::Node* hips = model->FindBelow("Hips");
  Vec3 place = hips ? hips->Position() : model->Position();
  place.y = model->Position().y;
  engine::Node& shown = core::Instantiate(*effect, {.pose = {place, {}}});
  shown.SetLocalScale(Vec3::One() * std::max(heal.effectScale, 0.01f));
  RemoveAfter(shown, kEffectTime).Forget();
}

}  // namespace adventures
