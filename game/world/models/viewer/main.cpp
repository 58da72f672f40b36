// Draws shapes of the world into a PNG file, side by side, for those who make them:
//   model_viewer HOUR FILE EYE_HEIGHT DISTANCE YAW NAME...
// A name is a kind of prop or house, with its variant or seed: Tree:2 Bench Shop:7
// or a vehicle, with the angle of its steering: taxi:20
// or somebody who walks so fast, or does something else: people/officer:3 people/seller:Sitting

#include <cmath>
#include <cstdio>
#include <cstdlib>
#include <memory>
#include <string>

#include "engine/content/content.h"
#include "engine/engine.h"
#include "engine/model/mesh_builder.h"
#include "engine/render/cameras/camera.h"
#include "engine/render/mesh_renderer.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene.h"
#include "game/npc/model/person.h"
#include "game/vehicles/model/vehicle_model.h"
#include "game/world/city/parts.h"

using namespace world;
using engine::Model;
using engine::Node;

namespace {

// Puts it below the node and returns how wide it is.
float ShowPerson(Node& node, const npc::Outfit& outfit, const std::string& how) {
  npc::Person person = npc::AddPerson(node, outfit);
  // The figure stands on the spot, so its speed has to come from the argument and not from its
  // movement.
  person.animator->measuresSpeed = false;
  // atof gives 0 for a word, so "Sitting" means no speed and is then looked up among the loops.
  person.animator->VelocityZ = float(atof(how.c_str()));
  // Runs up to and including Lying; a loop placed after it in the enum would not be found by name.
  for (int loop = 0; loop <= int(npc::Loop::Lying); ++loop) {
    if (engine::NameOf(npc::Loop(loop)) == how) person.animator->LoopIndex = loop;
  }
  if (how == "Aim") person.animator->aims = true;
  if (how == "Wave") person.animator->Play(npc::Gesture::Wave);
  if (how == "Punch") person.animator->Play(npc::Gesture::Punch);
  for (int level = 0; level < npc::kFigureLevels; ++level) {
    std::printf("%s%zu", level ? " / " : "person: ",
                npc::MakeFigure(outfit, npc::kWholePerson, level).indices.size() / 3);
  }
  std::printf(" triangles\n");
  // LEVEL draws one level of detail in place of the usual model. Simplifying is off, so that
  // exactly this mesh is seen.
  if (const char* level = getenv("LEVEL")) {
    person.renderer->SetModel(
        Model::Make(npc::MakeFigure(outfit, npc::kWholePerson, atoi(level)), {.simplify = false}));
  }
  return 0.7f;
}

float ShowVehicle(Node& node, const std::string& name, int steering) {
  constexpr uint32_t colors[] = {0xE4572E, 0xF3A712, 0x2E86AB, 0x76B041, 0xF6F4EF, 0x6C5B7B, 0x1F9E89};
  // The colour follows from the length of the name, so a vehicle keeps its colour from one picture
  // to the next: "taxi" has 4 letters and gets colors[4]. The 7 must match the size of the array.
  auto& model = node.AddComponent<vehicles::VehicleModel>(name, Color::Hex(colors[name.size() % 7]));
  model.Roll(0.2f, float(steering));
  model.SetSiren(true);
  std::printf("%s: %d / %d / %d triangles, its wheels %d\n", name.c_str(),
              model.Shape().body->TriangleCount(0), model.Shape().body->TriangleCount(1),
              model.Shape().body->TriangleCount(2), 4 * model.Shape().wheel->TriangleCount(0));
  if (getenv("LEVEL")) {
    // The parked mesh replaces the body and is drawn as one piece, so the separate wheels are
    // switched off.
    for (size_t i = 0; i < model.Shape().wheels.size(); ++i) model.Wheel(i).SetActive(false);
    model.Body().Require<engine::MeshRenderer>().SetModel(
        Model::Make(vehicles::MakeParkedVehicle(name, atoi(getenv("LEVEL"))), {.simplify = false}));
  }
  return model.Shape().Length();
}

float Show(Node& node, const std::string& name, const std::string& how) {
  int variant = atoi(how.c_str());
  Part part;
  // The order matters: a name is tried as a vehicle, then an outfit, a prop and a building, and
  // the first match wins.
  if (vehicles::FindVehicleShape(name)) return ShowVehicle(node, name, variant);
  if (auto* outfit = engine::TheContent().Find<npc::Outfit>(name)) return ShowPerson(node, *outfit, how);
  if (PropRecipe recipe = Recipes::FindProp(name)) {
    part = recipe({name, variant, Color::Hex(0xE4572E)});
  } else if (BuildingRecipe house = Recipes::FindBuilding(name)) {
    // The number after the colon is both the seed and the source of the height: Shop:7 has 2 + 3 =
    // 5 floors.
    BuildingOrder order{name, {13, 13}, 2 + variant % 4, uint32_t(variant)};
    order.wall = Color::Hex(0xF2E3C6), order.roof = Color::Hex(0x8C4A3B), order.accent = Color::Hex(0x3F7F7A);
    order.sign = name == "Shop" ? "CAFE" : "";
    part = house(order);
  } else {
    std::printf("There is nothing called %s.\n", name.c_str());
    // An unknown name still takes up 1 m, so the others are drawn and a hole shows where it would
    // have been.
    return 1;
  }
  for (int level = 0; level < Part::kLevels; ++level) {
    std::printf("%s%zu", level ? " / " : (name + ": ").c_str(), part.levels[level].indices.size() / 3);
  }
  std::printf(" triangles\n");
  const char* level = getenv("LEVEL");
  // LEVEL is used as an index, so it has to be between 0 and Part::kLevels - 1.
  const Mesh& mesh = part.levels[level ? atoi(level) : 0];
  node.AddComponent<engine::MeshRenderer>(Model::Make(mesh, {.simplify = false}), Color::Hex(0xE4572E));
  return mesh.GetBounds().Size().x;
}

}  // namespace

int main(int count, char** arguments) {
  // The program's own name, five settings and at least one thing to show make seven.
  if (count < 7) {
    std::printf("model_viewer HOUR FILE EYE_HEIGHT DISTANCE YAW NAME...\n");
    return 1;
  }
  auto number = [&](int i) { return float(atof(arguments[i])); };
  engine::EngineOptions options;
  options.dataFolder = "/tmp/model_viewer";
  options.draws = options.simulatedClock = true;
  engine::Engine engine(options);
  engine::MeshBuilder ground;
  ground.Paint(0xC9BFAE, engine::Surface::Pavement);
  ground.Panel({-60, 0, -60}, {120, 0, 0}, {0, 0, 120}, {0, 1, 0});
  Node::Create("Ground").AddComponent<engine::MeshRenderer>(Model::Make(ground.Take(), {.simplify = false}));

  float x = 0;
  for (int i = 6; i < count; ++i) {
    std::string name = arguments[i];
    size_t colon = name.find(':');
    std::string how = colon == std::string::npos ? "" : name.substr(colon + 1);
    Node& node = Node::Create(name);
    // Comes before the pose, which needs the width. Without a colon, substr(0, npos) is the whole
    // name.
    float width = Show(node, name.substr(0, colon), how);
    // They face the viewer, and the first one stands on the left.
    node.SetPose({x + width / 2, 0.01f, 0}, Quat::Yaw(180 + number(5)));
    // The gap is 15 % of the width but at least 0.3 m: something 4 m wide stands at x = 2 and the
    // next begins at 4.6, while a person of 0.7 m gets 0.3 m.
    x += width + std::max(0.3f, width * 0.15f);
  }
  Node& eye = Node::Create("Eye");
  eye.tag = "MainCamera";
  eye.AddComponent<engine::Camera>().fieldOfView = 40;
  // Before the middle of the row, on the side of negative z, which is why the things are turned by
  // 180 degrees.
  eye.SetPosition({x / 2, number(3), -number(4)});
  // Without AIM the camera looks at a height of a fifth of the distance: 2 m from 10 m away.
  float aim = getenv("AIM") ? float(atof(getenv("AIM"))) : number(4) * 0.2f;
  eye.LookAt({x / 2, aim, 0});
  engine::TheRenderer().environment.SetHour(number(1));
  // Twelve steps of 0.05 make 0.6 s in which animations get going before the picture is taken.
  for (int i = 0; i < 12; ++i) engine.Frame(0.05);
  engine::TheRenderer().SavePicture(arguments[2]);
  engine.Frame(0.05);
}
