// The dumpster in its three colours. It stands with its lid up, and its front looks along +z.

#include "engine/content/content.h"
#include "engine/feedback/feedback.h"
#include "engine/model/mesh_builder.h"
#include "engine/nav/nav_obstacle.h"
#include "engine/physics/collider.h"
#include "engine/render/mesh_renderer.h"
#include "game/minigames/jobs/dumpsters/dumpster_view.h"
#include "game/ui/animation/animations.h"

namespace minigames {
namespace {

using engine::BoxCollider;
using engine::FeedbackPlayer;
using engine::MeshBuilder;
using engine::Node;
using engine::Quat;
using engine::Surface;
using engine::Vec3;

// Metres. The player jumps 1.2 high, and his eyes must lie below kHeadroom when he stands inside.
constexpr float kWidth = 2.6f, kDepth = 1.6f, kRim = 0.95f, kWall = 0.1f, kFloor = 0.2f, kHeadroom = 2.6f;
// Comes to (-1.54, 1.3, 0.6), which is 0.24 outside the outer face of the side wall at x = -1.3.
constexpr Vec3 kButtonPlace(-kWidth / 2 - 0.24f, 1.3f, kDepth / 2 - 0.2f);  // on the right of who faces it
// At zero the lid lies flat on the rim; -100 lifts its front edge and leans it 10 degrees back
// past upright.
constexpr Vec3 kLidOpen(-100, 0, 0);                                        // degrees
constexpr float kLaunchTilt = 50;                                           // degrees
constexpr uint32_t kSteel = 0x3D4654, kCream = 0xF7F3E8, kYellow = 0xFFC531;

// The walls and the raised panels of the lid take body; the rim, the front ribs and the lid's slab
// take trim. Steel, cream and yellow parts look the same on every dumpster.
struct Paint {
  uint32_t body, trim;
};

Node& AddPart(Node& parent, const char* name, Vec3 position = {}, const Quat& rotation = {}) {
  Node& part = Node::Create(name, &parent);
  part.SetLocalPose(position, rotation);
  return part;
}

void Show(Node& node, MeshBuilder& b) {
  node.AddComponent<engine::MeshRenderer>(engine::Model::Make(b.Take(), {.simplify = false}));
}

// Three arrows that chase each other.
void RecyclingSign(MeshBuilder& b) {
  b.Paint(kCream);
  // One arrow is drawn three times, a third of a turn apart about z. The head is an outline in the
  // ground plane, so a quarter turn about x stands it up to face the front.
  for (float turn : {0.0f, 120.0f, 240.0f}) {
    auto arm = b.At({}, Quat::FromEuler(0, 0, turn));
    b.Bar({-0.05f, -0.13f, 0}, {0.2f, 0.06f, 0.03f});
    auto upright = b.At({0, -0.13f, 0}, Quat::FromEuler(90, 0, 0));
    b.Extrude({{0.04f, -0.08f}, {0.17f, 0}, {0.04f, 0.08f}}, -0.015f, 0.015f, 0, {}, true);
  }
}

// Draws the whole body as one mesh, while separate boxes make it solid. The two differ on purpose:
// a wall's panel begins at 0.16, but its collider reaches from the ground to the rim at 0.95. The
// painted floor and its collider both end at kFloor, so things rest on what is seen.
void AddBody(Node& root, Paint paint) {
  constexpr float kMiddle = (kRim + kFloor) / 2, kHeight = kRim - kFloor;
  Node& body = AddPart(root, "Body");
  body.layer = core::TagsLayers::LayerIndex("ImportanrProps");
  MeshBuilder b;
  auto solid = [&](Vec3 centre, Vec3 size) { body.AddComponent<BoxCollider>(size, centre); };
  // Takes x and z from its arguments and sets the heights itself, so callers pass 0 for y. It
  // leaves the trim colour set for whatever is drawn next.
  auto wall = [&](Vec3 centre, Vec3 size) {
    b.Paint(paint.body, Surface::Paint);
    b.Box({centre.x, kMiddle - 0.04f, centre.z}, {size.x, kHeight, size.z}, 0.03f);
    b.Paint(paint.trim, Surface::Paint);
    b.Box({centre.x, kRim - 0.05f, centre.z}, {size.x + 0.1f, 0.1f, size.z + 0.1f}, 0.03f);
    solid({centre.x, kRim / 2, centre.z}, {size.x, kRim, size.z});
  };
  for (float side : {-1.0f, 1.0f}) {
    wall({0, 0, side * (kDepth - kWall) / 2}, {kWidth, 0, kWall});
    // The 0.01 taken off keeps the ends of the side walls 5 mm behind the outer faces of the long
    // walls, as faces in one plane would flicker.
    wall({side * (kWidth - kWall) / 2, 0, 0}, {kWall, 0, kDepth - 0.01f});
    for (float x : {0.55f, 1.05f})
      b.Box({side * x, kMiddle - 0.05f, kDepth / 2}, {0.12f, 0.6f, 0.08f}, 0.02f);
    b.Paint(kSteel);
    for (float z : {-0.55f, 0.55f}) b.Ball({side * (kWidth / 2 - 0.15f), 0.08f, z}, {0.1f, 0.16f, 0.16f}, 10);
  }
  // Still in steel from the wheels. It spans 0.12 to 0.2, level with the top of the solid floor
  // below.
  b.Box({0, kFloor - 0.04f, 0}, {kWidth - kWall, 0.08f, kDepth - kWall}, 0);
  solid({0, kFloor / 2, 0}, {kWidth, kFloor, kDepth});
  // What is thrown too far drops in from the open lid.
  solid({0, kRim + kDepth / 2, -kDepth / 2 - 0.1f}, {kWidth, kDepth, 0.2f});

  b.Rod({-kWidth / 2, 0.6f, kButtonPlace.z}, {kButtonPlace.x, 0.75f, kButtonPlace.z}, 0.05f, 0.05f);
  b.Capsule({kButtonPlace.x, 0.75f, kButtonPlace.z}, kButtonPlace - Vec3(0, 0.15f, 0), 0.05f, 0.05f);
  b.Paint(kYellow, Surface::Paint);
  // Reaches from 1.1 to 1.3: it hides the end of the post at 1.15, and its top is level with
  // kButtonPlace, where the domes stand.
  b.Box(kButtonPlace - Vec3(0, 0.1f, 0), {0.38f, 0.2f, 0.38f}, 0.04f);
  {
    auto front = b.At(Vec3(0, kMiddle - 0.06f, kDepth / 2));
    RecyclingSign(b);
  }
  Show(body, b);
}

// Adds one direction of the lid's movement, with its own sound on a child node. The lid gets two
// of these, and DumpsterView::Play() runs one at a time.
ui::AbstractRunnable& AddSwing(Node& lid, Vec3 from, Vec3 to, core::EasingName easing, const char* sound) {
  auto& swing = lid.AddComponent<ui::AniChangeLocalRotation>(
      ui::AnimationParameters{.duration = 0.5f, .easingName = easing});
  swing.element = lid;
  swing.startRotation = from, swing.finishRotation = to;
  auto& heard = AddPart(lid, "Sound").AddComponent<FeedbackPlayer>(sound);
  swing.Events().onStarted.Add(&heard, [&heard] { heard.PlayFeedbacks(); });
  return swing;
}

void AddLid(DumpsterView& view, Paint paint) {
  // The node sits on the hinge, at the top of the back wall, and the lid's shapes run forward from
  // there. Turning the node therefore swings the lid about its back edge.
  Node& lid = AddPart(view.GetNode(), "Lid", {0, kRim, -kDepth / 2}, Quat::FromEuler(kLidOpen));
  MeshBuilder b;
  b.Paint(paint.trim, Surface::Paint);
  b.Box({0, 0.05f, kDepth / 2}, {kWidth + 0.1f, 0.1f, kDepth + 0.1f}, 0.04f);
  b.Paint(paint.body, Surface::Paint);
  // Thicker than the slab, so each panel stands out 0.035 above and below it: -0.035 to 0.135
  // against 0 to 0.1.
  for (float x : {-0.84f, 0.0f, 0.84f}) b.Box({x, 0.05f, kDepth / 2}, {0.66f, 0.17f, kDepth - 0.3f}, 0.03f);
  b.Paint(kSteel);
  b.Capsule({-kWidth / 2, 0, 0}, {kWidth / 2, 0, 0}, 0.06f, 0.06f);
  b.Tube({{-0.3f, 0.05f, kDepth},
          {-0.25f, 0.05f, kDepth + 0.16f},
          {0.25f, 0.05f, kDepth + 0.16f},
          {0.3f, 0.05f, kDepth}},
         {0.03f});
  Show(lid, b);
  // Each swing must start where the other ends, since Play() puts the lid at the start rotation
  // before it runs; otherwise the lid would jump.
  view.closeAnimation = AddSwing(lid, kLidOpen, {}, core::EasingName::EaseIn, "dumpsters/lid_close");
  view.openAnimation = AddSwing(lid, {}, kLidOpen, core::EasingName::EaseOutBack, "dumpsters/lid_open");
}

Node& AddDome(Node& button, const char* name, uint32_t colour) {
  Node& dome = AddPart(button, name);
  MeshBuilder b;
  b.Paint(colour, Surface::Neon);
  // Pairs of radius and height. The lowest ring lies 0.03 under the top of the yellow box, so no
  // gap shows.
  b.Turned({{0.15f, -0.03f}, {0.15f, 0.07f}, {0.12f, 0.12f}, {0.06f, 0.15f}, {0, 0.155f}}, 16, true);
  Show(dome, b);
  return dome;
}

// On a post, so that it is in reach from all sides and from inside.
void AddButton(DumpsterView& view) {
  constexpr float kReach = 0.28f;  // metres
  Node& node = AddPart(view.GetNode(), "Button", kButtonPlace);
  auto& button = node.AddComponent<DumpsterInteractiveButton>();
  // Sits on the button's node and not on the green dome, so it stays in place while the dome is
  // pressed down.
  button.buttonCollider = node.AddComponent<engine::SphereCollider>(kReach);
  button.clickFeedback = node.AddComponent<FeedbackPlayer>("dumpsters/button");
  button.greenButton = AddDome(node, "Green", 0x58B947);
  button.redButton = AddDome(node, "Red", 0xE23D3D);
  // Disabling the button leaves its own collider as it was, so the red one has to enclose it: 0.30
  // against 0.28 about the same centre. Show() switches the red node off together with this
  // collider, which opens the way to the green button.
  button.redButton->AddComponent<engine::SphereCollider>(kReach + 0.02f);  // covers the other one
  button.redButton->AddComponent<DumpsterInteractiveRedButton>();
  // The dome's top is at 0.155, so when pressed it still stands 0.075 above the box.
  button.offset = {0, -0.08f, 0};
  button.duration = 0.15f;
  view.interactiveButton = button;
}

// The view comes first because the lid and the button are written into its fields. triggerObserver
// and interactiveButton must be set before DumpsterView::OnEnabled() runs, as it subscribes to
// both.
void BuildDumpster(Node& node, Paint paint) {
  auto& view = node.AddComponent<DumpsterView>();
  AddBody(node, paint);
  AddLid(view, paint);
  AddButton(view);

  // On "Default": the layer of other triggers does not meet loose things. A heap may rise above the rim.
  constexpr float kHeap = kRim + 0.15f, kMargin = 2 * kWall + 0.1f;
  Node& inside = AddPart(node, "Inside");
  // Comes to 2.3 x 0.9 x 1.3, from the floor at 0.2 up to 1.1, and stays 0.05 clear of the inner
  // faces of the walls.
  view.TriggerCollider = inside.AddComponent<BoxCollider>(
      Vec3(kWidth - kMargin, kHeap - kFloor, kDepth - kMargin), Vec3(0, (kHeap + kFloor) / 2, 0));
  view.TriggerCollider->SetTrigger(true);
  view.triggerObserver = inside.AddComponent<DumpsterTriggerObserver>();

  // Its size has a second use: DumpsterView::Init() copies it to Paddings, against which
  // Dumpster::Contains() measures. A change here moves that limit too.
  view.obstacle =
      node.AddComponent<engine::NavObstacle>(Vec3(kWidth, kHeadroom, kDepth), Vec3(0, kHeadroom / 2, 0));
  view.obstacle->carves = true;
  view.obstacle->carvingMoveThreshold = 0.5f;  // the shake is no move
  view.shakeFeedback = AddPart(node, "Shake", {0, kRim, 0}).AddComponent<FeedbackPlayer>("dumpsters/shake");
  // The tilt turns its forward 50 degrees up from the front, about (0, 0.77, 0.64), so that
  // pickups fly out over the front rim.
  view.BonusSpawnPoint =
      AddPart(node, "Bonus", {0, kRim + 0.35f, kDepth / 2 - 0.2f}, Quat::FromEuler(-kLaunchTilt, 0, 0));
  view.BonusSpawnPoint->AddComponent<FeedbackPlayer>("dumpsters/coin");
  view.PlayerTeleportPoint = AddPart(node, "Arrival", {0, 1, 4.5f}, Quat::Yaw(180));  // of his middle
}

void BuildGreen(Node& node) { BuildDumpster(node, {0x1F9E89, 0x17756B}); }
void BuildBlue(Node& node) { BuildDumpster(node, {0x2E86AB, 0x1E6286}); }
void BuildOrange(Node& node) { BuildDumpster(node, {0xE4572E, 0xA8402A}); }

ENGINE_TEMPLATE("dumpsters/green", BuildGreen);
ENGINE_TEMPLATE("dumpsters/blue", BuildBlue);
ENGINE_TEMPLATE("dumpsters/orange", BuildOrange);

}  // namespace
}  // namespace minigames
