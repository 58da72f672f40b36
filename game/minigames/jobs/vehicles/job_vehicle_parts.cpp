// What a job adds to its vehicles while they are built: signs over the roof, and an ambulance's doors and seat.

#include "engine/data/archive.h"
#include "engine/engine.h"
#include "engine/model/mesh_builder.h"
#include "engine/render/mesh_renderer.h"
#include "game/core/screens/pieces.h"
#include "game/minigames/jobs/vehicles/job_vehicles.h"
#include "game/pets/upgrades/tokens/token_icon_view.h"
#include "game/player/finder/detector_views.h"
#include "game/player/rigs/rig_universal.h"
#include "game/player/rigs/rigged_actor.h"
#include "game/ui/animation/shows.h"
#include "game/ui/world/camera_faced_sticker.h"
#include "game/vehicles/physics/vehicle_part.h"

namespace minigames {

// One vehicle's row in the fleet asset. The door fields count only for an ambulance.
struct JobFleetEntry {
  vehicles::VehicleData* vehicle = nullptr;
  core::MiniGameType job = core::MiniGameType::Taxi;
  bool hasRearDoors = false;
  engine::Color doorColor = engine::Color::Hex(0xF7F3E8);
  void Fields(engine::Archive& a) {
    a("vehicle", vehicle)("job", job)("hasRearDoors", hasRearDoors)("doorColor", doorColor);
  }
};

// The "Work" part below searches this list from the front, so the first entry for a vehicle wins
// and a later duplicate has no effect.
class JobFleet : public engine::Asset {
 public:
  std::vector<JobFleetEntry> vehicles;
  void Fields(engine::Archive& a) override { a("vehicles", vehicles); }
};

namespace {

namespace make = engine::make;
using engine::Node;
using engine::Vec3;
using vehicles::VehicleBuild;

// It floats where its node is and faces the camera. Its picture is returned.
Node& MakeSign(Node& node, const make::Element& picture) {
  // The sheet is drawn in units and scaled to metres: 0.9 / 128 makes one unit about 7 mm.
  constexpr float kUnits = 128, kMetres = 0.9f;
  auto& sticker = node.AddComponent<ui::CameraFacedSticker>();
  sticker.keepPosition = sticker.blockPitchRotation = true;
  sticker.shrinksWithin = 10;  // or it would cover the display of whoever stands beside the car
  // The caller gets the picture and not the node, so the pulse in AddSigns plays on the picture
  // while the sticker works on the node.
  return ui::FacingSheet("Sign", kUnits, kUnits, kMetres / kUnits).With(picture).Build(node).Child(0);
}

// Registered under the path from which SetActiveRewardIcon later makes its copy.
ENGINE_TEMPLATE(AbstractSpecializedVehicle::RewardIconPath,
                [](Node& node) { MakeSign(node, core::pieces::Badge("film", "purple", 96).Center()); });

// Heights count from the top of the body. With a roof at 1.5 m the arrow floats at 2.15 m and the
// badge at 2.75 m, and the advert icon, OffsetFromHint above the arrow, comes to 3.65 m.
void AddSigns(VehicleBuild& build, AbstractSpecializedVehicle& job, const char* icon, const char* color) {
  Vec3 roof(0, build.shape.Bounds().max.y, 0);
  Node& arrow = build.Add("Hint", roof + Vec3::Up() * 0.65f);
  // OnEnabled and ShowSigns use the hint without a null test, so each kind of job vehicle has to
  // pass through here.
  job.hint = arrow.AddComponent<player::Hint>();
  job.hint->universalAnimation =
      ui::shows::Pulse(MakeSign(arrow, make::Icon("down", 80).Tint("accent").Center()), 1.3f);
  Node& badge = build.Add("Job sign", roof + Vec3::Up() * 1.25f);
  auto token = make::Icon("token", 56).Named("Pays tokens").At(engine::Place::RightBottom, -8, -8);
  MakeSign(badge,
           core::pieces::Badge(icon, color, 120).Center().With(token.Component<pets::TokenIconView>()));
  job.extraHints = {badge};
}

void Show(Node& node, engine::MeshBuilder& builder) {
  node.AddComponent<engine::MeshRenderer>(
      engine::Model::Make(builder.Take(), {.distance = 80, .simplify = false}));
}

// Two leaves in front of a dark opening.
void AddRearDoors(VehicleBuild& build, AmbulanceVehicle& ambulance, engine::Color color) {
  constexpr float kWidth = 0.6f, kThickness = 0.06f, kBottom = 0.68f;
  engine::Bounds body = build.shape.Bounds();
  // The doors reach from 0.68 m to 0.14 m below the roof, so the body must be taller than 0.82 m.
  // A roof at 1.9 m gives a height of 1.08 m and a middle at 1.22 m.
  float height = body.max.y - 0.14f - kBottom;
  Vec3 middle(0, kBottom + height / 2, body.min.z);
  engine::MeshBuilder b;
  b.Paint(0x333B4C);
  // It ends at z -0.02, just where the inner faces of the leaves begin, and is 4 cm wider and
  // higher than both together, so a dark rim shows around them.
  b.Box({0, 0, 0.05f}, {2 * kWidth + 0.04f, height + 0.04f, 0.14f}, 0);
  Show(build.Add("Rear opening", middle), b);

  auto leaf = [&](const char* name, float side) -> Node& {
    // The node sits on the outer edge and the leaf is drawn from there inwards: on the left the
    // hinge is at x -0.6 and the box is centred 0.3 to its right. Turning the node therefore
    // swings the leaf like a real door.
    Node& hinge = build.Add(name, middle + Vec3(side * kWidth, 0, -kThickness / 2 - 0.02f));
    float x = -side * kWidth / 2;
    b.PaintWithTint();
    b.Box({x, 0, 0}, {kWidth - 0.02f, height, kThickness}, 0.02f);
    b.Paint(0x53718C);
    // The pane and the stripe are 1 cm thicker than the leaf, so they stand out 5 mm on both faces
    // and do not flicker against it.
    b.Box({x, height * 0.24f, 0}, {kWidth * 0.68f, height * 0.3f, kThickness + 0.01f}, 0);
    b.Paint(0xE23D3D, engine::Surface::Paint);
    b.Box({x, -height * 0.26f, 0}, {kWidth - 0.04f, 0.2f, kThickness + 0.01f}, 0);
    Show(hinge, b);
    hinge.Require<engine::MeshRenderer>().tint = color;
    return hinge;
  };
  ambulance.rearDoorLeft = leaf("Rear door left", -1);
  ambulance.rearDoorRight = leaf("Rear door right", 1);
}

void AddAmbulance(VehicleBuild& build, const JobFleetEntry& entry) {
  auto& ambulance = build.root.AddComponent<AmbulanceVehicle>();
  AddSigns(build, ambulance, "hud/cross", "danger");
  // Without doors both references stay empty, and TurnDoors then calls back at once.
  if (entry.hasRearDoors) AddRearDoors(build, ambulance, entry.doorColor);
  float back = build.shape.Bounds().min.z;
  // Needed with or without doors, since GetExitPosition reads it in either case.
  ambulance.rearExitPosition = build.Add("Rear exit", {0, 0, back - 1.5f});
  Node& stretcher = build.Add("Stretcher", {0, build.shape.driver.y, back + 0.8f});
  auto& rig = stretcher.AddComponent<player::RigUniversal>();
  rig.isMain = false;
  rig.pivot = stretcher;
  rig.loopIndex = player::RiggedActor::Driving;
  rig.door = {0, 0, -1.4f};
  ambulance.patientRig = rig;
}

// After "Seats": it listens to the door.
const vehicles::VehiclePart part("Work", [](VehicleBuild& build) {
  auto* fleet = engine::TheContent().Find<JobFleet>("jobs/fleet");
  if (!fleet) return;
  // Entries are matched by the address of the vehicle's data, not by a name.
  auto entry = std::ranges::find(fleet->vehicles, &build.data, &JobFleetEntry::vehicle);
  if (entry == fleet->vehicles.end()) return;
  // Any job other than these two makes a taxi, which is also the default of an entry.
  if (entry->job == core::MiniGameType::Ambulance) {
    AddAmbulance(build, *entry);
  } else if (entry->job == core::MiniGameType::Hunter) {
    AddSigns(build, build.root.AddComponent<PoliceVehicle>(), "police", "police");
  } else {
    AddSigns(build, build.root.AddComponent<TaxiVehicle>(), "map/taxi", "orange");
  }
});

}  // namespace
}  // namespace minigames

ENGINE_ASSET(minigames::JobFleet);
