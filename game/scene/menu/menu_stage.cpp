#include "game/scene/menu/menu_stage.h"

#include <cmath>

#include "engine/base/clock.h"
#include "engine/base/rng.h"
#include "engine/engine.h"
#include "engine/render/cameras/camera.h"
#include "engine/render/renderer.h"
#include "game/npc/model/person_animator.h"
#include "game/npc/model/skeleton.h"

namespace scene {

using engine::Node;
using engine::Quat;
using engine::Vec3;

void MenuStage::OnCreated() {
  _nextWave = _data.firstWave;
  camera->Require<engine::Camera>().fieldOfView = _data.fieldOfView;
  MoveCamera();
  character->SetPose(_data.person, Quat::Yaw(_data.personYaw));
}

// The scene before has gone by now, and its hours with it.
void MenuStage::OnStarted() {
  engine::Environment light;
  light.SetHour(_data.hour);
  light.mainLight.rotation =
      Quat::Yaw(_data.sunYaw) * Quat::FromEuler(light.mainLight.rotation.Euler().x, 0, 0);
  light.backLight.color = _data.fillColor;
  light.backLight.intensity = _data.fillStrength;
  light.backLight.rotation = Quat::FromEuler(_data.fillPitch, _data.fillYaw, 0);
  engine::TheRenderer().environment = light;
}

void MenuStage::MoveCamera() {
  float angle = _time / _data.driftTime * 2 * engine::kPi;
  Vec3 moved(std::sin(angle) * _data.drift.x, std::sin(angle * 2) * _data.drift.y, 0);
  Vec3 ahead = Quat::FromEuler(_data.pitch, 0, 0) * Vec3(0, 0, _data.driftFocus);
  camera->SetPosition(_data.eye + moved);
  camera->LookAt(_data.eye + ahead);
}

void MenuStage::OnUpdate() {
  _time += engine::TheClock().DeltaTime();
  MoveCamera();
  auto* animator = character->GetComponent<npc::PersonAnimator>();
  if (!animator) return;
  animator->LoopIndex = int(npc::Loop::Showcase);
  if (_time < _nextWave) return;
  animator->Play(npc::Gesture::Wave);
  _nextWave = _time + engine::TheRandom().Range(_data.waveEvery.x, _data.waveEvery.y);
}

// Looks to one side for a while, then to the other, and mostly to the viewer.
void MenuStage::OnLateUpdate() {
  auto* animator = character->GetComponent<npc::PersonAnimator>();
  auto* skeleton = character->GetFirstBelow<npc::Skeleton>();
  if (!animator || !skeleton || animator->IsPlaying()) return;
  float turn = std::sin(_time * 0.43f) * std::sin(_time * 0.31f + 0.4f);
  turn = std::copysign(engine::Clamp01(std::fabs(turn) * 2.2f - 0.5f), turn) * _data.glance;
  Node& head = skeleton->Get(npc::Bone::Head);
  head.SetLocalRotation(Quat::Yaw(turn) * head.LocalRotation());
}

}  // namespace scene
