// Draws people in the middle of their motions into a PNG file, ten in a row, for those who make them:
//   people_sheet FILE YAW WHO:MOTION@SECONDS[+THING]...
//   people_sheet /tmp/a.png 30 student:Idle4@1+Phone gangster_bat:Attack3@0.44+bat
// WHO may also be a skin of the shop. "Pace" walks so many metres a second; loops such as "Sitting" are motions too.

#include <cstdio>
#include <regex>

#include "engine/content/content.h"
#include "engine/engine.h"
#include "engine/model/mesh_builder.h"
#include "engine/render/cameras/camera.h"
#include "engine/render/renderer.h"
#include "engine/scene/node.h"
#include "game/npc/brain/npc_brain.h"
#include "game/npc/model/person.h"

using engine::Node;
using engine::Vec3;

namespace {

constexpr int kPerRow = 10;
constexpr float kWidth = 1.35f, kHeight = 2.45f;  // m for each

// Somebody of the city, or just a look.
npc::NpcAnimator* Make(const std::string& name, Vec3 place, float yaw) {
  engine::Content& content = engine::TheContent();
  const engine::Quat turn = engine::Quat::Yaw(180 + yaw);
  if (auto* source = content.Find<engine::Template>("npc/" + name)) {
    auto& brain = *Node::Build(name, nullptr, source->build).GetFirstBelow<npc::NpcBrain>();
    brain.SetEnabled(false);
    brain.GetNode().SetPose(place, turn);
    return &brain.Animator();
  }
  for (const char* folder : {"people/", "people/skins/"}) {
    const auto* outfit = content.Find<npc::Outfit>(folder + name);
    if (!outfit) continue;
    npc::Person person = npc::MakePerson(nullptr, *outfit);
    person.node->SetPose(place, turn);
    return person.animator;
  }
  return nullptr;
}

// What they stand, sit and lie on.
void AddGround(Vec3 place) {
  static const engine::ModelRef model = [] {
    engine::MeshBuilder b;
    b.Paint(0xC9BFAE);
    b.Box({0, -0.02f, 0}, {1.1f, 0.04f, 1}, 0);
    return engine::Model::Make(b.Take());
  }();
  Node& node = Node::Create("Ground");
  node.SetPosition(place);
  node.AddComponent<engine::MeshRenderer>(model);
}

bool Show(const std::string& order, Vec3 place, float yaw) {
  std::smatch parts;
  if (!std::regex_match(order, parts, std::regex(R"((\w+):(\w+)@([\d.]+)(?:\+(\w+))?)"))) return false;
  auto* animator = dynamic_cast<npc::PersonAnimator*>(Make(parts.str(1), place, yaw));
  if (!animator) return false;
  if (Node* thing = parts[4].matched ? animator->GetNode().FindBelow(parts.str(4)) : nullptr)
    thing->SetActive(true);
  const float number = std::stof(parts.str(3));
  animator->measuresSpeed = false;
  if (parts.str(2) == "Pace") return animator->SetSpeed(number), true;
  if (npc::Loop loop; engine::ParseEnum(parts.str(2), loop)) return animator->LoopIndex = int(loop), true;
  animator->overlay = {.first = {animator->Find(parts.str(2)), number}, .weight = 1};
  return animator->overlay.first.motion != nullptr;
}

}  // namespace

int main(int count, char** arguments) {
  if (count < 4) return std::puts("people_sheet FILE YAW WHO:MOTION@SECONDS[+THING]..."), 1;
  engine::EngineOptions options;
  options.dataFolder = "/tmp/people_sheet";
  options.draws = options.simulatedClock = true;
  options.width = 2560, options.height = 1440;
  engine::Engine engine(options);
  int people = count - 3, rows = (people + kPerRow - 1) / kPerRow;
  for (int i = 0; i < people; ++i) {
    Vec3 place(float(i % kPerRow) * kWidth, float(rows - 1 - i / kPerRow) * kHeight, 0);
    AddGround(place);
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
  for (int i = 0; i < 20; ++i) engine.Frame(0.02);  // until they are in their pose
  engine::TheRenderer().SavePicture(arguments[1]);
  engine.Frame(0.02);
}
