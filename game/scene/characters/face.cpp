#include "game/scene/characters/face.h"

#include "engine/base/rng.h"
#include "engine/content/content.h"
#include "engine/engine.h"
#include "engine/render/material.h"
#include "engine/render/mesh_renderer.h"
#include "engine/scene/node.h"
#include "game/core/catalogues/catalogues.h"
#include "game/npc/brain/npc_brain.h"

namespace scene {

using engine::Wait;

void Face::OnCreated() {
  const core::FaceInfo& face = facesCatalog->GetNpcFace(faceType);
  GetNode().SetPosition(GetNode().Position() - GetNode().Forward() * kSetBack);
  if (!disableMaterialInit) SetFace(face);
  _blinkInterval = facesCatalog->blinkInterval.Random();
  _blinkDuration = facesCatalog->blinkSpeed.Random();
  _rageDuration = facesCatalog->rageDuration.Random();
  _rageChance = facesCatalog->GetRageChance();
  _ai = GetNode().GetInParents<npc::NpcBrain>();
  if (!_ai) return;
  _ai->OnDeath.Add(this, &Face::OnDead);
  _ai->OnDamage.Add(this, [this](int) { OnDamaged(); });
}

void Face::SetFace(const core::FaceInfo& face) {
  auto coat = [](const engine::Ref<engine::MeshRenderer>& renderer, const core::MaterialReference& material) {
    if (renderer) renderer->material = engine::TheContent().Find<engine::Material>(material.key);
  };
  coat(openedEyesMesh, face.faceMaterial);
  coat(closedEyesMesh, face.faceClosedEyesMaterial);
  coat(rageMesh, face.faceRageMaterial);
}

void Face::Show(FaceState state) {
  _state = state;
  if (openedEyesMesh) openedEyesMesh->SetEnabled(state == FaceState::Opened);
  if (closedEyesMesh) closedEyesMesh->SetEnabled(state == FaceState::Closed);
  if (rageMesh) rageMesh->SetEnabled(state == FaceState::Rage);
}

bool Face::IsDead() const { return _ai && _ai->IsDead(); }

bool Face::CanBlinking() const { return IsActive() && !IsDead() && !_sleeps; }

void Face::StartBlinking() {
  if (!CanBlinking()) return;
  StopBlinking();
  _blinking = StartCoroutine(Blink());
}

void Face::Sleep() {
  StopBlinking();
  CloseEyes();
  _sleeps = true;
}

void Face::Wake() {
  _sleeps = false;
  OpenEyes();
  StartBlinking();
}

void Face::StopBlinking() {
  if (!_blinking) return;
  StopCoroutine(std::exchange(_blinking, {}));
  if (_state == FaceState::Closed && !IsDead()) OpenEyes();  // stopped in the middle of a blink
}

engine::Routine Face::Blink() {
  for (;;) {
    co_yield Wait::Seconds(_blinkInterval);
    if (_state != FaceState::Rage) CloseEyes();
    co_yield Wait::Seconds(_blinkDuration);
    if (_state != FaceState::Rage) OpenEyes();
  }
}

void Face::OnDamaged() {
  if (IsDead() || _state == FaceState::Rage || !IsActive()) return;
  if (engine::TheRandom().Value() <= _rageChance) StartCoroutine(ShowRage());
}

engine::Routine Face::ShowRage() {
  Rage();
  co_yield Wait::Seconds(_rageDuration);
  if (_state != FaceState::Closed) OpenEyes();
}

void Face::OnDead() {
  StopBlinking();
  CloseEyes();
}

}  // namespace scene
