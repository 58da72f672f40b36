#include "game/map/guides/guide_looks.h"

#include "engine/base/clock.h"
#include "engine/content/content.h"
#include "engine/engine.h"
#include "engine/model/mesh_builder.h"
#include "engine/render/effects.h"
#include "engine/render/mesh_renderer.h"
#include "engine/render/trail.h"
#include "engine/ui/make.h"
#include "game/core/screens/screen_plan.h"
#include "game/map/guides/navigation_arrow.h"
#include "game/map/guides/navigation_compass.h"
#include "game/map/navigation/map_markers.h"

namespace map {
namespace {

namespace make = engine::make;
using engine::Color;
using engine::Node;
using engine::Place;
using engine::Vec3;

constexpr uint32_t kYellow = 0xFFC531;
constexpr Color kGuide = Color::Hex(kYellow), kDark = Color::Hex(0x14203A);

// Yellow with dark chevrons and a dark edge, so that it stands out on sand as on asphalt. It runs along y.
engine::TextureRef Chevrons() {
  constexpr int kLong = 128, kWide = 64;
  std::vector<uint8_t> pixels;
  for (int y = 0; y < kLong; ++y) {
    for (int x = 0; x < kWide; ++x) {
      float across = std::fabs(float(x) + 0.5f - kWide / 2.0f);
      float chevron = engine::Clamp01(11 - std::fabs(float(y) + across - 80)),
            edge = engine::Clamp01(across - 27);
      Color color = Color::Lerp(kGuide, Color::Hex(0x8A4B10), std::max(chevron, edge));
      for (float channel : {color.r, color.g, color.b, 1.0f}) pixels.push_back(uint8_t(channel * 255));
    }
  }
  return engine::Texture::FromPixels(kWide, kLong, std::move(pixels));
}

class RunningChevrons : public engine::Component {
 public:
  void OnUpdate() override {
    constexpr float kLengthsASecond = 1.5f;
    GetNode().Require<engine::LineRenderer>().textureOffset =
        -std::fmod(engine::TheClock().Time() * kLengthsASecond, 1.0f);
  }
};

// A band round the node, from one circle to another (radius and height of each), fading from the first to the second.
void AddBand(Node& node, engine::Vec2 from, engine::Vec2 to, float fromAlpha, float toAlpha, int sides = 48) {
  constexpr int kSteps = 6;
  for (int step = 0; step < kSteps; ++step) {
    if (step > 0 && fromAlpha == toAlpha) break;
    float part = fromAlpha == toAlpha ? 1 : 1.0f / kSteps;
    engine::Vec2 a = engine::Vec2::Lerp(from, to, float(step) * part),
                 b = engine::Vec2::Lerp(from, to, float(step + 1) * part);
    auto& band = node.AddComponent<engine::Ribbon>();
    band.local = true;
    Color color = kGuide.WithAlpha(engine::Lerp(fromAlpha, toAlpha, (float(step) + 0.5f) * part));
    for (int i = 0; i <= sides; ++i) {
      Vec3 out = engine::Quat::Yaw(360.0f * float(i) / float(sides)).Forward();
      band.edges.push_back({out * a.x + Vec3::Up() * a.y, out * b.x + Vec3::Up() * b.y, color});
    }
  }
}

// A ring of light that shines by night as well.
void AddRing(Node& node, float radius, float width, float height) {
  engine::MeshBuilder builder;
  builder.Paint(kYellow, engine::Surface::Neon);
  builder.Turned({{radius, 0}, {radius, height}, {radius - width, height}, {radius - width, 0}}, 64);
  node.AddComponent<engine::MeshRenderer>(engine::Model::Make(builder.Take(), {.simplify = false}))
      .castsShadow = false;
}

// A slim light that is seen from afar. It begins over the head of whoever waits in the ring, so that it hides nobody;
// the one inside the other makes its edge soft.
void AddBeam(Node& node) {
  constexpr float kFoot = 3.6f, kFull = 5, kTop = 18, kAlpha = 0.2f;  // m, and of each layer
  constexpr int kSides = 12;
  for (float radius : {0.55f, 0.45f, 0.35f, 0.25f, 0.15f}) {
    AddBand(node, {radius, kFoot}, {radius, kFull}, 0, kAlpha, kSides);
    AddBand(node, {radius, kFull}, {radius, kTop}, kAlpha, 0, kSides);
  }
}

void BuildDestination(Node& node) {
  AddRing(node, 2, 0.25f, 0.2f);
  AddBand(node, {1.8f, 0.2f}, {1.8f, 1.1f}, 0.45f, 0);
  AddBeam(node);
  node.AddComponent<RadarTargetEntity>("map/icons/destination");
}
ENGINE_TEMPLATE("map/destination", BuildDestination);

void BuildSearchZone(Node& node) {
  node.AddComponent<WorldZone>();
  AddRing(node, 1, 0.015f, 0.005f);
  AddBand(node, {1, 0}, {1, 0.09f}, 0.55f, 0);
}
ENGINE_TEMPLATE("map/search_zone", BuildSearchZone);
ENGINE_TEMPLATE("map/search_zone_icon",
                [](Node& node) { node.AddComponent<RadarTargetEntity>("map/icons/search_zone"); });
ENGINE_TEMPLATE("map/mission_icon",
                [](Node& node) { node.AddComponent<RadarTargetEntity>("map/icons/mission", true); });

void BuildCompassMarker(Node& node) {
  auto& marker = node.AddComponent<CompassPosition>();
  marker.container = node.AddComponent<engine::Box>();
  marker.container->SetSize({});
  marker.canvasGroup = node.AddComponent<engine::CanvasGroup>();
  marker.canvasGroup->blocksTouches = false;
  auto rimmed = [](const char* sprite, float size) {
    return make::Icon(sprite, size * 1.25f).Tint(kDark).With(make::Icon(sprite, size).Tint(kGuide).Center());
  };
  make::Element("Marker")
      .Size(200, 200)
      .Center()
      .Keep(marker.icon)
      .With(make::Layer("Pointer").Keep(marker.pointer).With(rimmed("map/heading", 40).At(Place::Top)),
            make::Icon("map/drop", 68)
                .Tint(kDark)
                .Center(0, 12)
                .With(make::Icon("pin", 56).Tint(kGuide).Center()),
            make::Text("", "hud small").Named("Distance").Center(0, -36).Keep(marker.distanceTitle))
      .Build(node);
}
ENGINE_TEMPLATE("map/compass_marker", BuildCompassMarker);

}  // namespace

NavigationArrow& BuildArrow(Node& parent) {
  Node& node = Node::Create("NavigationArrow", &parent);
  node.SetActive(false);
  auto& arrow = node.AddComponent<NavigationArrow>();
  // On foot it lies within the player's own capsule, where no wall can come.
  arrow.walkingModeOffset = {0, 0.09f, 0.3f};
  arrow.drivingModeOffset = {0, 0.3f, 1};
  arrow.model = Node::Create("Model", &node);

  const engine::Outline shape{{0, 0.1f},         {0.075f, 0}, {0.03f, 0},  {0.03f, -0.075f},
                              {-0.03f, -0.075f}, {-0.03f, 0}, {-0.075f, 0}};
  engine::MeshBuilder builder;
  builder.Paint(kYellow, engine::Surface::Neon);
  builder.Extrude(shape, -0.011f, 0.011f, 0.005f, {}, true);
  builder.Paint(0x8A4B10);
  builder.Extrude(engine::Inset(shape, -0.005f), -0.007f, 0.005f, 0, {}, true);
  auto& look = arrow.model->AddComponent<engine::MeshRenderer>(
      engine::Model::Make(builder.Take(), {.simplify = false}));
  look.castsShadow = false;
  return arrow;
}

NavigationLineRenderer& BuildLine(Node& parent, const NavigationLineSettings& settings,
                                  GroundHeight groundHeight) {
  Node& node = Node::Create("NavigationLine", &parent);
  node.SetActive(false);
  auto& line = node.AddComponent<engine::LineRenderer>();
  line.width = line.endWidth = 0.6f;
  line.endColor = line.color.WithAlpha(0.1f);
  line.onGround = true;
  line.texture = Chevrons();
  line.textureLength = 1.2f;
  node.AddComponent<RunningChevrons>();
  return node.AddComponent<NavigationLineRenderer>(line, settings, std::move(groundHeight));
}

NavigationCompass& BuildCompass(Node& parent) {
  // Below all that is pressed or read.
  Node& screen =
      make::Screen("Compass", core::CanvasOrder::kControls - 1).With(make::Layer("Markers")).Build(parent);
  auto& compass = screen.AddComponent<NavigationCompass>();
  compass.compassContainer = screen.Find("Markers");
  compass.positionTemplate = "map/compass_marker";
  // Over 20 m it is as pale as a mark that is out of use, just where he looks for the place to stop.
  compass.positionAlphaFalloffDistance = 9;
  return compass;
}

}  // namespace map
