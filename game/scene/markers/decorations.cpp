#include "game/scene/markers/decorations.h"

#include <cmath>

#include "engine/base/clock.h"
#include "engine/base/rng.h"
#include "engine/engine.h"

namespace scene {

using engine::Quat;
using engine::Vec3;

namespace {
const Vec3 kLeft(-1, 0, 0), kBack(0, 0, -1);
}

void Generic_SimpleRotate::OnUpdate() {
  float time = engine::TheClock().DeltaTime();
  Quat rotation = GetNode().LocalRotation();
  if (rotX) rotation = rotation * Quat::AngleAxis(rotXSpeed * time, kLeft);
  if (rotY) rotation = rotation * Quat::AngleAxis(rotYSpeed * time, Vec3::Up());
  if (rotZ) rotation = rotation * Quat::AngleAxis(rotZSpeed * time, kBack);
  GetNode().SetLocalRotation(rotation);
}

void Generic_SimpleTranslate::OnUpdate() {
  Vec3 step;
  if (moveX) step += kLeft * moveXSpeed;
  if (moveY) step += Vec3::Up() * moveYSpeed;
  if (moveZ) step += kBack * moveZSpeed;
  engine::Node& node = GetNode();
  node.SetPosition(node.Position() + node.Rotation() * step * engine::TheClock().DeltaTime());
}

void Generic_WaterBob::OnStarted() {
  _start = {GetNode().Position(), GetNode().Rotation()};
  if (!randomOffset) return;
  bobbingSpeed += engine::TheRandom().Range(randomRange.x, randomRange.y);
  rotationAmount += engine::TheRandom().Range(randomRange.x, randomRange.y);
}

void Generic_WaterBob::OnUpdate() {
  float phase = engine::TheClock().Time() * bobbingSpeed;
  Vec3 position = GetNode().Position();
  position.y = _start.position.y + bobbingHeight * std::sin(phase);
  Vec3 turn = Vec3(std::sin(phase * 0.5f), std::sin(phase * 0.7f), std::sin(phase * 0.9f)) * rotationAmount;
  GetNode().SetPose(position, _start.rotation * Quat::FromEuler(turn));
}

void PreserveWorldRotation::OnCreated() {
  if (element.IsEmpty()) element = GetNode();
  _rotation = element->Rotation();
}

// After everything that may have turned the parent.
void PreserveWorldRotation::OnLateUpdate() {
  if (element) element->SetRotation(_rotation);
}

}  // namespace scene
