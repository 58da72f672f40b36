// Draws people in the middle of their motions into a PNG file, ten in a row, for those who make them:
//   people_sheet FILE YAW WHO:MOTION@SECONDS[+THING]...
//   people_sheet /tmp/a.png 30 student:Idle4@1+Phone gangster_bat:Attack3@0.44+bat

#include <cstdio>
#include <regex>

#include "engine/content/content.h"
#include "engine/engine.h"
#include "engine/render/cameras/camera.h"
#include "engine/render/renderer.h"
#include "engine/scene/node.h"
#include "game/npc/brain/npc_brain.h"
#include "game/npc/model/npc_animator.h"

using engine::Node;
using engine::Vec3;

namespace {

constexpr int kPerRow = 10;
constexpr float kWidth = 1.35f, kHeight = 2.45f;  // m for each

bool Show(const std::string& order, Vec3 place, float yaw) {
  std::smatch parts;
  if (!std::regex_match(order, parts, std::regex(R"((\w+):(\w+)@([\d.]+)(?:\+(\w+))?)"))) return false;
  auto* source = engine::TheContent().Find<engine::Template>("npc/" + parts.str(1));
  if (!source) return false;
  auto& brain = *Node::Build(order, nullptr, source->build).GetFirstBelow<npc::NpcBrain>();
  brain.SetEnabled(false);
  brain.GetNode().SetPose(place, engine::Quat::Yaw(180 + yaw));
  npc::NpcAnimator& animator = brain.Animator();
  animator.overlay = {.first = {animator.Find(parts.str(2)), std::stof(parts.str(3))}, .weight = 1};
  if (Node* thing = parts[4].matched ? brain.GetNode().FindBelow(parts.str(4)) : nullptr)
    thing->SetActive(true);
  return animator.overlay.first.motion != nullptr;
}

}  // namespace

int main(int count, char** arguments) {
  if (count < 4) return std::puts("people_sheet FILE YAW WHO:MOTION@SECONDS[+THING]..."), 1;
  engine::EngineOptions options;
  options.dataFolder = "/tmp/people_sheet";
  options.draws = options.simulatedClock = true;
  engine::Engine engine(options);
  int people = count - 3, rows = (people + kPerRow - 1) / kPerRow;
  for (int i = 0; i < people; ++i) {
    Vec3 place(float(i % kPerRow) * kWidth, float(rows - 1 - i / kPerRow) * kHeight, 0);
    if (Show(arguments[3 + i], place, std::stof(arguments[2]))) continue;
    return std::printf("There is no such person or motion: %s\n", arguments[3 + i]), 1;
  }
  Node& eye = Node::Create("Eye");
  eye.tag = "MainCamera";
  auto& camera = eye.AddComponent<engine::Camera>();
  camera.clear = engine::Camera::Clear::Color;
  camera.background = engine::Color::Hex(0xCFE9F5);
  camera.hasShadows = false;
  camera.fieldOfView = 40;
  eye.SetPosition({(kPerRow - 1) * kWidth / 2, float(rows) * kHeight / 2 - 0.1f, -11});
  engine::TheRenderer().environment.SetHour(13);
  for (int i = 0; i < 3; ++i) engine.Frame(0.02);
  engine::TheRenderer().SavePicture(arguments[1]);
  engine.Frame(0.02);
}
