// The templates of the kitchen's items. What is carried has its origin in its middle, so that it hangs well in the
// cook's hands; the board, the box and the pieces have it on their underside.

#include "engine/content/content.h"
#include "engine/engine.h"
#include "engine/model/mesh_builder.h"
#include "engine/physics/collider.h"
#include "engine/physics/rigid_body.h"
#include "engine/render/mesh_renderer.h"
#include "game/core/base/tags_layers.h"
#include "game/minigames/jobs/kitchen/kitchen_items.h"
#include "game/player/finder/detector_views.h"
#include "game/ui/animation/idle_animations.h"

namespace minigames {
namespace {

using engine::Color;
using engine::MeshBuilder;
using engine::Node;
using engine::Quat;
using engine::Surface;
using engine::Vec3;
using Shape = void (*)(MeshBuilder&);

constexpr uint32_t kWhite = 0xF7F3E8, kDough = 0xF3DDB0, kTomato = 0xE23D3D, kCream = 0xFFF6E0,
                   kCheese = 0xFFD04A, kSalami = 0xB23A3A, kFat = 0xF2C4B4, kLeaf = 0x4C9468,
                   kPepper = 0x58B947, kOlive = 0x3F3A4F, kPineapple = 0xFFE04D, kCap = 0xB98A5E;

// Returns the renderer so that the caller can still change it, as the pieces do to cast no shadow.
engine::MeshRenderer& Show(Node& node, Shape shape) {
  MeshBuilder b;
  shape(b);
  return node.AddComponent<engine::MeshRenderer>(
      engine::Model::Make(b.Take(), {.distance = 40, .simplify = false}));
}

// The upper edge is bevelled by 0.3 of the height. For a radius of 0.33 and a height of 0.005 the
// wall ends at 0.0035 and the flat top begins at radius 0.3285.
void Disc(MeshBuilder& b, Vec3 foot, float radius, float height, int segments = 12) {
  auto place = b.At(foot);
  b.Turned({{0, 0}, {radius, 0}, {radius, height * 0.7f}, {radius - height * 0.3f, height}, {0, height}},
           segments);
}

// Thickness is both the width and the height of the band. The profile has an outer wall, a top and
// an inner wall but no underside, which would lie hidden on the pizza.
void Ring(MeshBuilder& b, float radius, float thickness, int segments, float degrees = 360) {
  b.Turned({{radius, 0}, {radius, thickness}, {radius - thickness, thickness}, {radius - thickness, 0}},
           segments, false, 0, degrees);
}

// A point on a level circle about the vertical axis, with 0 degrees straight ahead and y as its
// height.
Vec3 Around(float degrees, float radius, float y) {
  return Quat::Yaw(degrees).Forward() * radius + Vec3::Up() * y;
}

// --- the ingredients ---

void Dough(MeshBuilder& b) {
  b.Paint(kDough);
  b.Ball({0, -0.02f, 0}, {0.19f, 0.13f, 0.19f}, 14);
  b.Paint(0xDDB97E);
  for (float x : {-0.07f, 0.0f, 0.07f}) {
    // The marks sink with the ball's curve: the middle one lies at 0.104 and the outer two at
    // 0.0935, while the dough's top is at 0.11.
    float y = 0.104f - std::fabs(x) * 0.15f;
    b.Capsule({x - 0.015f, y - 0.004f, -0.055f}, {x + 0.015f, y - 0.004f, 0.055f}, 0.011f, 0.011f, 6);
  }
}

void Tomato(MeshBuilder& b) {
  b.Paint(kTomato, Surface::Paint);
  b.Ball({0, -0.01f, 0}, {0.17f, 0.14f, 0.17f}, 14);
  b.Paint(kLeaf);
  // Five leaves at 72 degrees close the circle. They start at 0.13, the very top of the ball, and
  // droop outwards.
  for (int i = 0; i < 5; ++i)
    b.Capsule({0, 0.13f, 0}, Around(72.0f * float(i), 0.09f, 0.112f), 0.02f, 0.008f, 5);
  b.Capsule({0, 0.12f, 0}, {0.015f, 0.18f, 0}, 0.014f, 0.014f, 5);
}

void Cream(MeshBuilder& b) {
  b.Paint(kCream, Surface::Paint);
  b.Turned({{0, -0.15f}, {0.11f, -0.15f}, {0.11f, 0.03f}, {0.055f, 0.12f}, {0.055f, 0.17f}}, 14);
  b.Paint(0x3F97DB);
  // The label stands 0.003 outside the pot's wall of 0.11, so that the two surfaces do not
  // flicker.
  b.Turned({{0.113f, -0.1f}, {0.113f, -0.01f}}, 14);
  // The cap begins at 0.16, below the neck's open end at 0.17, and so covers the hole.
  Disc(b, {0, 0.16f, 0}, 0.066f, 0.04f);
}

void Cheese(MeshBuilder& b) {
  b.Paint(kCheese);
  b.Extrude({{-0.19f, 0.1f}, {0.16f, 0.1f}, {0.18f, -0.03f}, {0.12f, -0.15f}}, -0.15f, 0.04f, 0.012f, {},
            true);
  b.Paint(0xE0A030);
  // The holes are balls pressed flat along the axis their face looks to: z for these three, y for
  // the two on top.
  for (Vec3 at : {Vec3(-0.07f, -0.06f, 0.1f), Vec3(0.04f, -0.01f, 0.1f), Vec3(0.09f, -0.1f, 0.1f)})
    b.Ball(at, {0.03f, 0.03f, 0.005f}, 8);
  for (Vec3 at : {Vec3(0.09f, 0.04f, -0.03f), Vec3(-0.01f, 0.04f, 0.04f)})
    b.Ball(at, {0.03f, 0.005f, 0.03f}, 8);
}

void SalamiFace(MeshBuilder& b, float radius, float y) {
  b.Paint(kFat);
  // Steps of 100 degrees put the spots at 0, 100, 200, 300 and 40, and their distance alternates
  // between 0.62 and 0.35 of the radius, so they look scattered without a random number.
  for (int i = 0; i < 5; ++i)
    Disc(b, Around(100.0f * float(i), radius * (i % 2 ? 0.35f : 0.62f), y), radius * 0.13f, 0.002f, 5);
}

void Salami(MeshBuilder& b) {
  // The parts that follow are given upright, with y running along the sausage, and are laid down
  // by this frame.
  auto lying = b.Along({-0.1f, -0.06f, -0.13f}, {0.1f, -0.06f, 0.13f});
  b.Paint(0x8C3A34, Surface::Paint);
  b.Turned({{0, -0.03f}, {0.06f, -0.01f}, {0.09f, 0.04f}, {0.09f, 0.34f}}, 12, true);
  b.Paint(kSalami);
  // The cut face ends at 0.335 + 0.008 = 0.343, which is where the spots of fat are put.
  Disc(b, {0, 0.335f, 0}, 0.088f, 0.008f);
  SalamiFace(b, 0.088f, 0.343f);
  b.Paint(kWhite);
  for (float y : {0.1f, 0.22f}) b.Turned({{0.093f, y}, {0.093f, y + 0.015f}}, 12);
}

void Mushroom(MeshBuilder& b) {
  b.Paint(kWhite);
  b.Turned({{0, -0.15f}, {0.075f, -0.15f}, {0.06f, 0}}, 10, true);
  b.Paint(0x8A6244);
  // The gills begin at radius 0.05, inside the stem's 0.06, so no gap shows between them.
  b.Turned({{0.05f, 0}, {0.16f, -0.01f}}, 14);
  b.Paint(kCap);
  b.Turned({{0.16f, -0.01f}, {0.165f, 0.04f}, {0.13f, 0.11f}, {0.07f, 0.145f}, {0, 0.155f}}, 14, true);
}

void Pepper(MeshBuilder& b) {
  b.Paint(kPepper, Surface::Paint);
  for (int i = 0; i < 4; ++i) {
    float yaw = 90.0f * float(i) + 45;
    // Each lobe is thicker than its distance from the axis, 0.06 against 0.045 below and 0.08
    // against 0.06 above, so the four merge into one body.
    b.Capsule(Around(yaw, 0.045f, -0.09f), Around(yaw, 0.06f, 0.05f), 0.06f, 0.08f, 10);
  }
  b.Paint(0x2F6B45);
  b.Tube({{0, 0.09f, 0}, {0, 0.16f, 0}, {0.04f, 0.2f, 0}}, {0.025f, 0.018f}, 6);
}

void Olives(MeshBuilder& b) {
  b.Paint(0x42B8C8, Surface::Paint);
  b.Turned({{0, -0.15f}, {0.09f, -0.15f}, {0.17f, -0.03f}, {0.15f, -0.03f}, {0, -0.06f}}, 14);
  b.Paint(kOlive, Surface::Paint);
  // Six olives fill the bowl in a ring, and three more rest on them closer to the middle.
  for (int i = 0; i < 6; ++i) b.Ball(Around(60.0f * float(i), 0.095f, -0.01f), {0.048f, 0.042f, 0.052f}, 8);
  for (int i = 0; i < 3; ++i) b.Ball(Around(120.0f * float(i), 0.045f, 0.045f), {0.052f, 0.042f, 0.048f}, 8);
}

void Pineapple(MeshBuilder& b) {
  b.Paint(0xF3A712);
  b.Blob({}, {0.115f, 0.15f, 0.115f}, 2, 0.08f, 1);
  b.Paint(kLeaf);
  // Six leaves lean outwards and a seventh stands taller in the middle; all taper to a point.
  for (int i = 0; i < 6; ++i) b.Rod({0, 0.12f, 0}, Around(60.0f * float(i), 0.1f, 0.25f), 0.035f, 0, 4);
  b.Rod({0, 0.12f, 0}, {0, 0.31f, 0}, 0.04f, 0, 4);
}

// Gives a node what it needs to be carried and thrown. The box is placed by its centre, so the
// caller decides where the origin lies within it.
engine::RigidBody& AddBody(Node& node, Vec3 size, Vec3 center) {
  node.layer = core::TagsLayers::LayerIndex(core::TagsLayers::LayerDynamics);
  node.AddComponent<engine::BoxCollider>(size, center);
  auto& body = node.AddComponent<engine::RigidBody>();
  // Continuous detection keeps a thrown item from passing through something thin between two
  // physics steps.
  body.SetContinuous(true);
  body.SetExcludedLayers(engine::MaskOf(node.layer));  // what he carries sweeps nothing off the counter
  return body;
}

// The shape is a template argument, so each ingredient gets a plain function of its own that
// ENGINE_TEMPLATE can register.
template <Shape shape>
void Ingredient(Node& node) {
  Show(node, shape);
  // One box serves all ingredients. It reaches 0.15 below the origin, and the models are drawn
  // down to about -0.15 too, so that they stand on a counter and neither float nor sink. A new
  // shape should keep to that.
  AddBody(node, {0.32f, 0.3f, 0.32f}, {}).SetAngularDrag(3);
  node.AddComponent<KitchenIngredientView>();
}

ENGINE_TEMPLATE("kitchen/dough", Ingredient<Dough>);
ENGINE_TEMPLATE("kitchen/tomato", Ingredient<Tomato>);
ENGINE_TEMPLATE("kitchen/cream", Ingredient<Cream>);
ENGINE_TEMPLATE("kitchen/cheese", Ingredient<Cheese>);
ENGINE_TEMPLATE("kitchen/salami", Ingredient<Salami>);
ENGINE_TEMPLATE("kitchen/mushroom", Ingredient<Mushroom>);
ENGINE_TEMPLATE("kitchen/pepper", Ingredient<Pepper>);
ENGINE_TEMPLATE("kitchen/olive", Ingredient<Olives>);
ENGINE_TEMPLATE("kitchen/pineapple", Ingredient<Pineapple>);

// --- what they become on the pizza; they begin painted with the tint ---

void Crust(MeshBuilder& b) {
  // The rim rises to 0.055 around a flat middle at 0.028, on which sauce and toppings lie.
  b.Turned({{0.37f, 0}, {0.39f, 0.025f}, {0.375f, 0.055f}, {0.345f, 0.055f}, {0.325f, 0.028f}, {0, 0.028f}},
           24, true);
}
// At 0.33 the sauce reaches just past the crust's flat middle of 0.325, so no bare dough shows at
// the rim.
void Sauce(MeshBuilder& b) { Disc(b, {}, 0.33f, 0.005f, 24); }
void CheesePiece(MeshBuilder& b) { b.Blob({}, {0.085f, 0.007f, 0.07f}, 1, 0.15f, 0); }

void SalamiPiece(MeshBuilder& b) {
  Disc(b, {0, 0.006f, 0}, 0.052f, 0.01f);
  // The slice ends at 0.006 + 0.01 = 0.016, where the fat goes. The fat has a paint of its own and
  // so does not follow the tint as the slice browns.
  SalamiFace(b, 0.052f, 0.016f);
}

void MushroomPiece(MeshBuilder& b) {
  b.Extrude({{-0.016f, -0.04f},
             {0.016f, -0.04f},
             {0.014f, 0},
             {0.048f, -0.004f},
             {0.038f, 0.03f},
             {0, 0.045f},
             {-0.038f, 0.03f},
             {-0.048f, -0.004f},
             {-0.014f, 0}},
            0, 0.02f);
}

void PepperPiece(MeshBuilder& b) {
  b.Tube({{-0.05f, 0.014f, -0.02f},
          {-0.025f, 0.014f, 0.015f},
          {0.025f, 0.014f, 0.015f},
          {0.05f, 0.014f, -0.02f}},
         {0.012f}, 5);
}
// A radius of 0.032 less a band of 0.02 leaves a hole of 0.012.
void OlivePiece(MeshBuilder& b) { Ring(b, 0.032f, 0.02f, 9); }
void PineapplePiece(MeshBuilder& b) {
  b.Extrude({{-0.016f, -0.03f}, {0.016f, -0.03f}, {0.04f, 0.03f}, {-0.04f, 0.03f}}, 0, 0.028f, 0.005f);
}

// Raw and baked are the colours between which the view moves the tint. The lambda can use the
// shape without capturing it only because it is a template argument; a capture would not convert
// to Shape.
template <Shape shape, uint32_t raw, uint32_t baked>
void Piece(Node& node) {
  Show(node, [](MeshBuilder& b) { b.PaintWithTint(Surface::Matte), shape(b); }).castsShadow = false;
  node.AddComponent<KitchenExtraView>(Color::Hex(raw), Color::Hex(baked));
}

ENGINE_TEMPLATE("kitchen/dough_piece", (Piece<Crust, kDough, 0xE0A04A>));
ENGINE_TEMPLATE("kitchen/tomato_piece", (Piece<Sauce, kTomato, 0xD0452D>));
ENGINE_TEMPLATE("kitchen/cream_piece", (Piece<Sauce, kCream, 0xFBE9BE>));
ENGINE_TEMPLATE("kitchen/cheese_piece", (Piece<CheesePiece, 0xFFE27A, kCheese>));
ENGINE_TEMPLATE("kitchen/salami_piece", (Piece<SalamiPiece, kSalami, 0x962E2A>));
ENGINE_TEMPLATE("kitchen/mushroom_piece", (Piece<MushroomPiece, 0xD9BE9A, kCap>));
ENGINE_TEMPLATE("kitchen/pepper_piece", (Piece<PepperPiece, kPepper, 0x4C9A3C>));
// Both colours are the same, so an olive changes only once it begins to burn.
ENGINE_TEMPLATE("kitchen/olive_piece", (Piece<OlivePiece, kOlive, kOlive>));
ENGINE_TEMPLATE("kitchen/pineapple_piece", (Piece<PineapplePiece, kPineapple, 0xF7B82E>));

// --- the board, the box and the arrow ---

// It stays level, however it is carried or thrown.
void AddLevelBody(Node& node, float side) {
  // The centre lies at half the height, so the box stands on the origin, as the board and the
  // package do.
  AddBody(node, {side, 0.12f, side}, {0, 0.06f, 0}).SetConstraints(engine::Freeze::Rotation);
}

void Meal(Node& node) {
  Show(node, [](MeshBuilder& b) {
    b.Paint(0xA9713F);
    Disc(b, {}, KitchenMealView::kRadius, 0.03f, 24);
  });
  // A square of 1.6 radii lies between the one that fits inside the board, about 1.41, and the one
  // around it, 2.
  AddLevelBody(node, KitchenMealView::kRadius * 1.6f);
  node.AddComponent<KitchenMealView>();
}

void Package(Node& node) {
  constexpr float kSide = 0.72f;
  Show(node, [](MeshBuilder& b) {
    b.Paint(0xE4572E);
    // The lower part ends at 0.08 and the lid starts at 0.07. They overlap, and the lid stands out
    // by 0.01 on each side.
    b.Box({0, 0.04f, 0}, {kSide - 0.02f, 0.08f, kSide - 0.02f}, 0.008f);
    b.Paint(kWhite);
    b.Box({0, 0.095f, 0}, {kSide, 0.05f, kSide}, 0.008f);
    b.Paint(kPepper);
    // Green disc, white disc and letters each lie 0.002 above the last so that they do not
    // flicker. The white one is 0.03 smaller in radius, which leaves a green border.
    Disc(b, {0, 0.12f, 0}, 0.3f, 0.002f, 24);
    b.Paint(kWhite);
    Disc(b, {0, 0.122f, 0}, 0.27f, 0.002f, 24);
    b.Paint(kTomato);
    // Letters stand upright by themselves; the quarter turn lays them flat on the lid.
    auto lid = b.At({0, 0.124f, 0.06f}, Quat::FromEuler(-90, 0, 0));
    b.Letters("PIZZA", 0.115f, 0.012f, 4);
  });
  AddLevelBody(node, kSide);
  node.AddComponent<KitchenPackageView>();
}

// Its tip is its origin. It is shown at a third of this size.
void Arrow(Node& node) {
  // The look is a child of its own so that its bobbing leaves the node itself, and the point it
  // marks, in place.
  Node& look = Node::Create("Arrow", &node);
  Show(look, [](MeshBuilder& b) {
    b.Paint(0xFFC531, Surface::Lamp, 3);
    b.Turned({{0, 0}, {0.42f, 0.6f}, {0.17f, 0.6f}, {0.17f, 1.1f}, {0, 1.1f}}, 6);
  }).castsShadow = false;
  look.AddComponent<ui::AniWorldIcon>().paramPingPongHeight = 0.3f;
  node.AddComponent<player::Hint>();
}

ENGINE_TEMPLATE("kitchen/meal", Meal);
ENGINE_TEMPLATE("kitchen/package", Package);
ENGINE_TEMPLATE("kitchen/arrow", Arrow);

}  // namespace
}  // namespace minigames
