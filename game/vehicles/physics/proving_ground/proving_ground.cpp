// A scene for trying vehicles without the game: ./play --scene ProvingGround
// Keys as in the city. Tab: the next vehicle; T: another steering; G: back on its wheels; Home: back to the start;
// I, J, K, L: look around; Backspace: all anew.

#include "engine/audio/audio.h"
#include "engine/engine.h"
#include "engine/render/cameras/camera.h"
#include "engine/scene/scene.h"
#include "engine/ui/make.h"
#include "game/vehicles/physics/cars/car_data.h"
#include "game/vehicles/physics/dynamics/global_control.h"
#include "game/vehicles/physics/dynamics/surfaces/ground_surface.h"
#include "game/vehicles/physics/dynamics/surfaces/spike_strip.h"
#include "game/vehicles/physics/proving_ground/camera_control.h"
#include "game/vehicles/physics/proving_ground/follow_ai.h"
#include "game/vehicles/physics/proving_ground/stand_alone_input.h"
#include "game/vehicles/physics/proving_ground/track.h"
#include "game/vehicles/physics/proving_ground/vehicle_hud.h"
#include "game/vehicles/physics/proving_ground/vehicle_menu.h"
#include "game/vehicles/physics/vehicle_world.h"

namespace vehicles {
namespace {

namespace make = engine::make;
using engine::Node;
using engine::Place;
using engine::Quat;
using engine::Vec3;

const CarData* Car(const std::string& name) { return engine::TheContent().Find<CarData>("vehicles/" + name); }

// The start is at the origin and looks along the straight. Ramps stand to its right; kerb, hill and spikes to its left.
void AddTrack(engine::Scene& scene) {
  constexpr uint32_t kAsphalt = 0x706E74, kRamp = 0xE6A78C, kPavement = 0xC9BFAE;
  const auto& surfaces = engine::TheContent().Require<GroundSurfaces>("vehicles/surfaces");
  // Lays a named surface on a plain by its index in the shared list. The asphalt plains go without
  // a GroundSurfaceInstance.
  auto cover = [&](Node& ground, const char* name) {
    ground.AddComponent<GroundSurfaceInstance>(surfaces.IndexOf(name));
  };
  // Read as x, z, width and length, the plains meet edge to edge without overlapping: this one
  // spans x from -200 to 200 and z from -300 to 400, where the long straight begins. Move one and
  // its neighbours must follow, or a gap opens.
  track::AddPlain(scene, {-200, -300, 400, 700}, kAsphalt);
  track::AddPlain(scene, {-600, -1500, 1200, 1200}, kAsphalt);  // room for a circle at any speed
  track::AddPlain(scene, {-20, 400, 40, 2000}, kAsphalt);
  cover(track::AddPlain(scene, {-600, 400, 580, 2000}, 0x7DB257), "Grass");
  cover(track::AddPlain(scene, {20, 400, 580, 2000}, 0x7DB257), "Grass");
  cover(track::AddPlain(scene, {-600, -300, 400, 700}, 0x7DB257), "Grass");
  cover(track::AddPlain(scene, {200, -300, 400, 700}, 0xF0DDA8), "Sand");

  // It rises 2 over a length of 8, about 14 degrees; the next one rises 5 over 14, nearly 20.
  track::AddSlab(scene, {{16, 0, 110}}, {8, 2, 8}, true, kRamp);
  track::AddSlab(scene, {{34, 0, 170}}, {10, 5, 14}, true, kRamp);
  track::AddSlab(scene, {{-24, 0, 70}}, {24, 0.15f, 60}, false, kPavement);
  constexpr Vec3 kSlope(24, 10.92f, 30);  // 20 degrees
  // The hill is three pieces that must meet: up from z 80 to 110, level to 130, and down to 160.
  // The last is the same slope turned about, so it is placed at its low end and its high end meets
  // the top.
  track::AddSlab(scene, {{-60, 0, 80}}, kSlope, true, 0xB9D3C2);
  track::AddSlab(scene, {{-60, 0, 110}}, {kSlope.x, kSlope.y, 20}, false, 0xB9D3C2);
  track::AddSlab(scene, {{-60, 0, 160}, Quat::Yaw(180)}, kSlope, true, 0xB9D3C2);
  AddSpikeStrip(scene, {{-24, 0, 30}}, 8);
}

// A taxi laps the square behind the start.
void AddLap(engine::Scene& scene) {
  // In driving order, on the asphalt around the origin. The taxi starts at z -60 facing right, so
  // the first corner lies 120 m straight ahead.
  constexpr Vec3 kCorners[] = {{120, 0.5f, -60}, {120, 0.5f, -230}, {-120, 0.5f, -230}, {-120, 0.5f, -60}};
  std::vector<VehicleWaypoint*> points;
  for (Vec3 corner : kCorners) {
    Node& node = Node::Create("Waypoint", scene);
    node.SetPosition(corner);
    points.push_back(&node.AddComponent<VehicleWaypoint>());
    // Wider than the default 10, so that it turns towards the next corner well before it reaches
    // this one.
    points.back()->radius = 25;
  }
  // A second pass, as a point can only be linked once its successor exists. The remainder joins
  // the last to the first (3 + 1 gives 0), so the chain never ends and the driver never runs out
  // of targets.
  for (size_t i = 0; i < points.size(); ++i) points[i]->nextPoint = points[(i + 1) % points.size()];
  auto& driver = VehicleMenu::SpawnBare(*Car("taxi"), {0, 0, -60}, Vec3::Right()).AddComponent<FollowAI>();
  driver.target = points.front()->GetNode();
  // Caps the speed; the waypoints all keep their default speed of 1, so PassWaypoint never makes
  // it brake.
  driver.targetVelocity = 17;
}

// The camera comes without a target and stands still until someone sets one and calls Initialize.
CameraControl& AddCamera(engine::Scene& scene) {
  Node& eye = Node::Create("Camera", scene);
  eye.tag = core::TagsLayers::TagMainCamera;
  eye.AddComponent<engine::Camera>();
  // It may come before the CameraControl it needs, because it looks for that only at a fixed step.
  auto& look = eye.AddComponent<BasicCameraInput>();
  look.xInputAxis = "Look X";
  look.yInputAxis = "Look Y";
  auto& camera = eye.AddComponent<CameraControl>();
  // Takes the mask as it is now, so the static must be filled in before this runs.
  camera.castMask = GlobalControl::groundMaskStatic;
  return camera;
}

// Sends 1 when pressed and 0 when let go. Both handlers hold their own copy of the setter, since
// the one passed in is gone once the screen is built.
make::Element Pedal(const char* name, const char* icon, std::function<void(float)> set) {
  return make::HoldButton(name, icon, 168).Do([set](Node& node) {
    auto& button = node.Require<engine::HoldButton>();
    button.OnDown.Add([set] { set(1); });
    button.OnUp.Add([set] { set(0); });
  });
}

// The buttons keep a reference to the touch input, which must therefore outlive the screen. The
// upper row on the right sits at 240, which is the lower row's 48 plus a button of 168 and a gap
// of 24.
make::Element Pedals(MobileInput& touch) {
  // Makes the setter for one side: held, the left button sends -1 and the right one 1; let go,
  // either sends 0.
  auto steers = [&touch](float side) { return [&touch, side](float held) { touch.SetSteer(side * held); }; };
  return make::Layer().With(
      make::Row(24)
          .At(Place::LeftBottom, 48, 48)
          .With(Pedal("Left", "back", steers(-1)), Pedal("Right", "next", steers(1))),
      make::Row(24)
          .At(Place::RightBottom, 48, 48)
          .With(Pedal("Brake", "down", [&touch](float held) { touch.SetBrake(held); }),
                Pedal("Throttle", "up", [&touch](float held) { touch.SetAccel(held); })),
      make::Row(24)
          .At(Place::RightBottom, 48, 240)
          .With(Pedal("HandBrake", "stop", [&touch](float held) { touch.SetEbrake(held); }),
                Pedal("Nitro", "bolt", [&touch](float held) { touch.SetBoost(held > 0); })));
}

// The texts start empty. Keep ties each label and bar to a field of the hud or the stats, which
// fill them in later, so both must exist before the screen is built. Tests find the labels by the
// names given here.
make::Element Instruments(VehicleHud& hud, PerformanceStats& stats) {
  return make::Layer().With(
      make::Panel("Instruments")
          .Width(400)
          .At(Place::LeftTop, 32, 32)
          .With(make::Title("").Named("Speed").Keep(hud.speedText),
                make::Text("").Named("Gear").Keep(hud.gearText), make::Bar("Rpm").Keep(hud.rpmMeter),
                make::Bar("Boost", "confirm").Keep(hud.boostMeter),
                make::Text("").Named("Preset").Keep(hud.propertySetterText),
                make::Text("").Named("Score").Keep(hud.scoreText), make::Text("FPS:").Keep(stats.fpsText)),
      make::Title("")
          .Named("Stunt")
          .Size(900, 80)
          .Align(Place::Center)
          .At(Place::Top, 0, 120)
          .Keep(hud.stuntText));
}

make::Element Menu(VehicleMenu& menu, PerformanceStats& stats) {
  // One row with a label and a switch that starts on. Every switch calls the same ApplyToggles,
  // whichever of them changed, so a new option needs its field in the menu and its handling there.
  auto choice = [&menu](const char* name, engine::Ref<engine::Toggle>& field) {
    return make::Row().With(
        make::Text(name).Grow(), make::Toggle(name, true).Keep(field).Do([&menu](Node& node) {
          node.Require<engine::Toggle>().OnChanged.Add(&menu, [&menu](bool) { menu.ApplyToggles(); });
        }));
  };
  // The label serves as the button's name too, so rewording it also changes what a test has to
  // tap.
  auto action = [&menu](const char* name, void (VehicleMenu::*act)()) {
    return make::Button(name, name).OnClick(&menu, act);
  };
  return make::Row()
      .Across(engine::LayoutGroup::Align::Start)
      .At(Place::RightTop, 32, 32)
      .With(make::Panel("Menu").Hidden().With(
                make::Grid(2, 300, 96)
                    .With(action("Next vehicle", &VehicleMenu::SpawnNextVehicle),
                          action("Steering", &VehicleMenu::ChangeSteering),
                          action("Chase car", &VehicleMenu::SpawnChaseVehicle),
                          action("Ramming car", &VehicleMenu::SpawnChaseVehicleDamage),
                          action("To the start", &VehicleMenu::ResetVehicle),
                          make::Button("Restart", "Restart", "danger")
                              .OnClick(&stats, &PerformanceStats::Restart)),
                choice("Automatic gears", menu.autoShiftToggle), choice("Assists", menu.assistToggle),
                choice("Stunts", menu.stuntToggle), choice("Level camera", menu.camToggle),
                choice("Tilt to steer", menu.tiltToggle)),
            make::IconButton("OpenMenu", "menu").Do([](Node& button) {
              // Finds the panel once, while the screen is being built, and not at each tap. It
              // must already hang beside the button under the name "Menu", hence its place before
              // the button in the row. A tap then flips between shown and hidden.
              button.Require<engine::Button>().OnClick.Add(
                  [&panel = *button.Parent()->Find("Menu")] { panel.SetActive(!panel.IsActiveSelf()); });
            }));
}

// Not before the scene is awake: vehicles are made in the active one.
class ProvingGround : public engine::Component {
 public:
  // Order matters: the components come first and the screen last, because Pedals, Instruments and
  // Menu take references to them and tie their widgets to their fields.
  void OnStarted() override {
    Node& node = GetNode();
    engine::Scene& scene = node.GetScene();
    AddTrack(scene);
    AddLap(scene);
    auto& stats = node.AddComponent<PerformanceStats>();
    auto& menu = node.AddComponent<VehicleMenu>();
    menu.cam = &AddCamera(scene);
    menu.hud = &node.AddComponent<VehicleHud>();
    menu.touchControls = &node.AddComponent<MobileInput>();
    // Both kinds of pursuer use the same car; the menu has a separate action for each.
    menu.chaseVehicle = menu.chaseVehicleDamage = Car("police_car");
    for (const char* name : {"marlin", "pico", "mule", "bison", "comet", "police_car", "taxi", "ambulance",
                             "buggy", "wasp", "scooter", "skimmer", "tank", "bison_with_trailer", "sundae",
                             "duchess", "sandhopper", "nightjar"}) {
      // In the order of the list above. Each name must match an entry under "vehicles/", where Car
      // looks it up.
      menu.vehicles.push_back(Car(name));
    }
    make::Screen("ProvingGround")
        .With(Pedals(*menu.touchControls), Instruments(*menu.hud, stats), Menu(menu, stats))
        .Build();
  }
};

// Only the layers and the vehicle world are set up here, before the component that relies on them.
// Track, cars and screen wait for its OnStarted. Nothing here has to be awaited, so the task is
// already done when it returns.
engine::Task<> BuildProvingGround(engine::Scene& scene, engine::SceneProgress) {
  core::TagsLayers::ApplyTo(engine::ThePhysics());
  AddVehicleWorld(scene, true);
  Node::Create("Proving Ground", scene).AddComponent<ProvingGround>();
  return engine::Task<>::Done();
}

// Makes the scene known by the name that the command line and the tests open it with.
ENGINE_SCENE("ProvingGround", BuildProvingGround);

}  // namespace
}  // namespace vehicles
