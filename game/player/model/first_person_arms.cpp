#include "game/player/model/first_person_arms.h"

#include <cmath>

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/scene/node.h"
#include "game/npc/model/figure.h"
#include "game/npc/model/poses.h"

namespace player {

using engine::Vec3;

namespace {

constexpr Vec3 kElbow(0.27f, -0.3f, 0.16f);  // m from the eyes
constexpr float kRunning = 4;                // m/s: from here on the arms pump

}  // namespace

void FirstPersonArms::OnCreated() {
  for (int i = 0; i < 2; ++i) {
    engine::Node& arm = engine::Node::Create(i ? "Right arm" : "Left arm", &GetNode());
    arm.AddComponent<engine::MeshRenderer>().castsShadow = false;
    _arms[i] = &arm;
  }
  OnAnimate();
}

void FirstPersonArms::Wear(const npc::Outfit& outfit) {
  for (int i = 0; i < 2; ++i) {
    auto model = engine::Model::Make(npc::MakeFirstPersonArm(outfit, i == 0), {.simplify = false});
    _arms[i]->Require<engine::MeshRenderer>().SetModel(model);
  }
}

void FirstPersonArms::OnAnimate() {
  if (!swingsItself) return;
  float delta = engine::TheClock().DeltaTime(), follow = std::min(1.0f, delta * 7);
  _time += delta;
  _pace += (speed - _pace) * follow;
  _lift += ((inAir ? 1.0f : 0.0f) - _lift) * follow;
  _step = engine::Repeat(_step + delta * _pace / npc::StrideOf(_pace), 1);
  float walk = engine::Clamp01(_pace / 1.5f), run = engine::Clamp01((_pace - 2) / (kRunning - 2));
  float swing = std::sin(_step * 2 * engine::kPi),
        bounce = std::fabs(std::sin(_step * 2 * engine::kPi + 0.4f));
  float breath = std::sin(_time * 1.7f);
  for (int i = 0; i < 2; ++i) {
    float side = i ? 1.0f : -1.0f, forward = swing * side * walk;
    Vec3 elbow(kElbow.x * side, kElbow.y, kElbow.z);
    elbow += Vec3(0, breath * 0.004f - bounce * 0.012f * walk, 0);
    elbow += Vec3(-side * 0.02f, 0.03f + 0.035f * forward, 0.07f * forward) * (0.4f + 0.5f * run);
    elbow += Vec3(side * 0.05f, 0.07f, 0.02f) * _lift;
    float pitch = -14 + breath * 0.8f - run * (9 + 12 * forward) - walk * 5 * forward - 16 * _lift;
    _arms[i]->SetLocalPose(elbow,
                           engine::Quat::FromEuler(pitch, side * (-13 - 8 * run + 14 * _lift), side * 18));
  }
}

}  // namespace player
