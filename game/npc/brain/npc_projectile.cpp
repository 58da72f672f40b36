#include "game/npc/brain/npc_projectile.h"

#include "engine/audio/audio.h"
#include "engine/base/clock.h"
#include "engine/content/content.h"
#include "engine/engine.h"
#include "engine/physics/collider.h"
#include "engine/render/effects.h"
#include "game/core/base/tags_layers.h"
#include "game/npc/brain/body_area.h"
#include "game/npc/brain/npc_brain.h"
#include "game/npc/brain/npc_effects.h"
#include "game/npc/brain/npc_pool.h"
#include "game/scene/effects/effects_handler.h"
#include "game/scene/gameplay/game_play_handler.h"

namespace npc {

using core::TagsLayers;
using engine::Node;
using engine::Vec3;

namespace {

constexpr float kGrazes = 0.3f;  // m from its target's aim point at which it counts as a hit

engine::LayerMask Cover() { return engine::LayerMask(TagsLayers::GetEyeContactObstaclesLayers()); }

engine::LayerMask Solid() {
  static const core::LayerMask bodies =
      TagsLayers::MaskOf({TagsLayers::LayerPlayer, TagsLayers::LayerAIRagdoll, TagsLayers::LayerVehicles});
  return engine::LayerMask(bodies | TagsLayers::GetGroundLayers()) | Cover();
}

// A streak of light, hot in front: a solid one looks like a pole that flies by day.
void MakeTracer(Node& node) {
  auto& streak = node.AddComponent<engine::LineRenderer>();
  streak.local = true;
  streak.points = {{}, {0, 0, -1.2f}};
  streak.width = 0.035f, streak.endWidth = 0.01f;
  node.AddComponent<NpcProjectile>();
  node.AddComponent<NpcAiProjectileCoverExtension>();
}

void ShowImpact(const engine::Hit& hit) {
  auto* game = scene::GamePlayHandler::Instance;
  if (!game || !game->EffectsHandler) return;
  game->EffectsHandler->PlayImpactEffect(core::ImpactMaterial::Bullet, hit.collider->GetNode(), hit.point,
                                         engine::Quat::FromToRotation(Vec3::Up(), hit.normal));
}

}  // namespace

NpcProjectile& NpcProjectile::Fire(const Shot& shot, Vec3 from, Vec3 direction) {
  Node& node = NpcPool::Spawn(MakeTracer, {from, engine::Quat::LookRotation(direction)});
  auto& streak = node.Require<engine::LineRenderer>();
  streak.color = engine::Color::Lerp(shot.ability->color, {}, 0.6f);
  streak.endColor = shot.ability->color.WithAlpha(0);
  auto& projectile = node.Require<NpcProjectile>();
  projectile._shot = shot;
  projectile._position = projectile._before = from;
  projectile._direction = direction.Normalized();
  projectile._age = 0;
  projectile._hasCollided = false;
  if (shot.ability->sound) {
    NpcTargets::MakeNoise(from);
    engine::TheAudio().PlayAt(shot.ability->sound, from, 1,
                              engine::TheContent().Find<engine::MixerGroup>("mixer/effects"));
  }
  return projectile;
}

void NpcProjectile::Land(const Target& victim, Vec3 point) {
  _hasCollided = true;
  NpcPool::Despawn(GetNode());
  PlayEffect(_shot.ability->impactEffect, point);
  victim.Hurt(_shot.damage, _shot.shooter ? &_shot.shooter->GetNode() : nullptr);
}

// False when it flies on through this one.
bool NpcProjectile::Meets(const engine::Hit& hit) {
  if (Cover() >> hit.layer & 1) return true;  // the cover extension ends it
  Node* node = hit.node;
  if (auto* area = node ? node->GetComponent<BodyArea>() : nullptr) {
    NpcBrain* brain = area->Brain();
    if (!brain || brain == _shot.shooter.Get() || brain->IsDead()) return false;
    bool isComrade = _shot.shooter && brain->faction != 0 && brain->faction == _shot.shooter->faction;
    if (isComrade && brain != _shot.target.Brain()) return false;
    node = &brain->GetNode();
  }
  ShowImpact(hit);
  Land(Target(node), hit.point);
  return true;
}

void NpcProjectile::OnFixedUpdate() {
  float delta = engine::TheClock().DeltaTime(), step = _shot.ability->speed * delta;
  _age += delta;
  if (_age > _shot.ability->lifetime) return NpcPool::Despawn(GetNode());
  _before = _position;
  _position += _direction * step;

  std::array<engine::Hit, 8> hits;
  int count = engine::ThePhysics().RaycastAll(_before, _direction, step, Solid(), hits);
  for (int i = 0; i < count; ++i) {
    if (Meets(hits[size_t(i)])) return;
  }
  // A target may have no collider: far people have none.
  if (!_shot.target.IsThere()) return;
  Vec3 mark = _shot.target.AimPoint(_before);
  Vec3 nearest = _before + _direction * engine::Clamp(Vec3::Dot(mark - _before, _direction), 0.0f, step);
  if (Vec3::Distance(nearest, mark) <= kGrazes && !IsCoverBetween(_before, mark))
    Land(Target(_shot.target), mark);
}

void NpcProjectile::OnUpdate() {
  GetNode().SetPosition(Vec3::Lerp(_before, _position, engine::TheClock().StepFraction()));
}

void NpcAiProjectileCoverExtension::OnFixedUpdate() {
  if (!_projectile) _projectile = GetNode().GetComponent<NpcProjectile>();
  if (!_projectile) return;
  Vec3 position = _projectile->Position();
  engine::Hit hit;
  if (_hasLastPosition && !_projectile->HasCollided() &&
      engine::ThePhysics().Linecast(_lastPosition, position, Cover(), &hit)) {
    ShowImpact(hit);
    return NpcPool::Despawn(GetNode());
  }
  _lastPosition = position, _hasLastPosition = true;
}

}  // namespace npc
