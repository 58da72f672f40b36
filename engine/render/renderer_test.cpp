#include "engine/render/renderer.h"

#include <gtest/gtest.h>
#include <unistd.h>

#include <cmath>
#include <filesystem>

#include "engine/app/application.h"
#include "engine/base/log.h"
#include "engine/engine.h"
#include "engine/model/mesh_builder.h"
#include "engine/render/cameras/camera.h"
#include "engine/render/effects.h"
#include "engine/render/material.h"
#include "engine/render/mesh_renderer.h"
#include "engine/render/particles.h"
#include "engine/render/scenery/daylight.h"
#include "engine/render/scenery/light_map.h"
#include "engine/render/scenery/sea.h"
#include "engine/render/scenery/static_batch.h"
#include "engine/scene/node.h"
#include "engine/scene/scene.h"
#include "engine/testing/test_engine.h"

namespace engine {
namespace {

// A real picture, drawn off screen: 160 x 90 pixels are enough to see what is wrong.
class RendererTest : public testing::Test {
 protected:
  static constexpr int kWidth = 160, kHeight = 90;
  static EngineOptions Options() {
    EngineOptions options;
    options.draws = true;
    options.simulatedClock = true;
    options.width = kWidth;
    options.height = kHeight;
    return options;
  }
  RendererTest() : engine(Options()) {
    SetQuality(QualityLevel::Low);
    Renderer& renderer = TheRenderer();
    renderer.environment.mainLight.rotation = Quat::FromEuler(50, 90, 0);  // from the left
    Node& eye = Node::Create("eye");
    eye.tag = "MainCamera";
    camera = &eye.AddComponent<Camera>();
  }
  ~RendererTest() override { EXPECT_EQ(errors, ""); }

  void SetQuality(QualityLevel level) { TheApplication().performance.quality = level; }
  void LookFrom(Vec3 eye, Vec3 at) {
    camera->GetNode().SetPosition(eye);
    camera->GetNode().LookAt(at);
  }
  void Draw(int frames = 1) {
    for (int i = 0; i < frames; ++i) engine.Frame(0.02);
    pixels = TheRenderer().ReadPixels();
    ASSERT_EQ(pixels.size(), size_t(kWidth * kHeight * 4));
  }
  // The mean colour around a point of the world, as the screen shows it.
  Color At(Vec3 world) {
    Vec3 p = camera->ToScreen(world);
    return AtPixel({p.x, p.y});
  }
  Color AtPixel(Vec2 p) {
    Color sum(0, 0, 0);
    for (int y = int(p.y) - 1; y <= int(p.y) + 1; ++y) {
      for (int x = int(p.x) - 1; x <= int(p.x) + 1; ++x) {
        const uint8_t* at =
            &pixels[size_t(std::clamp(y, 0, kHeight - 1) * kWidth + std::clamp(x, 0, kWidth - 1)) * 4];
        sum = {sum.r + float(at[0]) / 2295, sum.g + float(at[1]) / 2295, sum.b + float(at[2]) / 2295};
      }
    }
    return sum;
  }
  static float Bright(Color c) { return c.r * 0.3f + c.g * 0.59f + c.b * 0.11f; }
  template <class Build>
  static ModelRef MakeModel(Build build) {
    MeshBuilder builder;
    build(builder);
    return Model::Make(builder.Get());
  }
  static ModelRef Ground() {
    return MakeModel([](MeshBuilder& b) {
      b.Paint(0xC9BFAE);
      b.Panel({-50, 0, -50}, {100, 0, 0}, {0, 0, 100}, Vec3::Up());
    });
  }
  static ModelRef Cube(uint32_t color, Surface surface = Surface::Matte) {
    return MakeModel([&](MeshBuilder& b) {
      b.Paint(color, surface);
      b.Box({0, 1, 0}, {2, 2, 2});
    });
  }

  std::string errors;
  log::Listener listener{[this](log::Level level, std::string_view text) {
    if (level == log::Level::Error) errors += text;
  }};
  Engine engine;
  Camera* camera = nullptr;
  std::vector<uint8_t> pixels;
};

TEST_F(RendererTest, SolidsStandTheRightWayRoundInTheLight) {
  Node::Create("ground").AddComponent<MeshRenderer>(Ground());
  Node& box = Node::Create("box");
  box.AddComponent<MeshRenderer>(Cube(0xE23D3D));
  LookFrom({0, 4, -8}, {0, 1, 0});
  Draw();
  // Nothing is inside out: its front hides its back, and x runs to the right.
  Color front = At({0, 1, -1}), top = At({0, 2, 0}), ground = At({-4, 0, 0}), shadow = At({2.1f, 0, 0});
  EXPECT_GT(front.r, front.g * 2);
  EXPECT_GT(Bright(top), Bright(front) * 1.15f) << "the sun stands high";
  // The light comes from the left, so the shadow lies on the right, and is blue rather than black.
  EXPECT_LT(Bright(shadow), Bright(ground) * 0.8f);
  EXPECT_GT(Bright(shadow), 0.2f);
  EXPECT_GT(shadow.b / shadow.r, ground.b / ground.r);
  Color sky = AtPixel({kWidth / 2, kHeight - 3});
  EXPECT_GT(sky.b, sky.r * 1.2f);

  // What moves takes its shadow along.
  box.SetPosition({-4, 0, 0});
  Draw();
  EXPECT_NEAR(Bright(At({2.1f, 0, 0})), Bright(At({4, 0, 0})), 0.03f);
  EXPECT_GT(At({-4, 1, -1}).r, 0.5f);

  // Who has faded away has none.
  box.Require<MeshRenderer>().tint.a = 0;
  Draw();
  EXPECT_NEAR(Bright(At({-1.9f, 0, 0})), Bright(At({4, 0, 0})), 0.03f);
}

TEST_F(RendererTest, AWallDoesNotGoDarkAtOnceWhenTheSunSets) {
  Node::Create("box").AddComponent<MeshRenderer>(Cube(0xC9BFAE));
  LookFrom({-8, 2, 0}, {0, 1, 0});
  std::vector<float> wall;
  for (float height = 18; height >= -3; height -= 3) {
    TheRenderer().environment.mainLight.rotation = Quat::FromEuler(height, 90, 0);
    Draw();
    wall.push_back(Bright(At({-1, 1, 0})));
  }
  const float all = wall.front() - wall.back();
  EXPECT_GT(all, 0.15f);
  for (size_t i = 1; i < wall.size(); ++i) EXPECT_LT(wall[i - 1] - wall[i], all * 0.4f) << i;
}

TEST_F(RendererTest, NewShadowsOfStillThingsAreSpreadOverFramesThatHaveRoomForThem) {
  SetQuality(QualityLevel::High);  // allows enough triangles for all at once
  Node::Create("ground").AddComponent<MeshRenderer>(Ground());
  auto build = [](const char* name, const std::vector<Vec3>& places) {
    Node& node = Node::Create(name);
    node.SetActive(false);
    auto& batch = node.AddComponent<StaticBatch>();
    for (Vec3 place : places) batch.Add(Cube(0xE23D3D), {place, 0, {1, 1, 1}, {}});
    node.SetActive(true);
  };
  std::vector<Vec3> behindTheCamera;
  for (int i = 0; i < 500; ++i) behindTheCamera.push_back({float(i % 25) - 12, 0, -12 - float(i / 25)});
  build("town", behindTheCamera);
  LookFrom({0, 4, -8}, {0, 1, 0});
  Draw();
  EXPECT_GT(TheRenderer().GetStatistics().drawCalls, 500) << "the first picture has all shadows";

  build("new house", {{0, 0, 0}});
  for (int frame = 0; frame < 4; ++frame) {
    Draw();
    EXPECT_LE(TheRenderer().GetStatistics().drawCalls, 375);
  }
  EXPECT_LT(Bright(At({2.1f, 0, 0})), Bright(At({-4, 0, 0})) * 0.8f);
}

TEST_F(RendererTest, NothingChangesItsColourWhenItsSurfacesAreDrawnTogetherFromAfar) {
  constexpr float kNear = 95, kBeyond = 115;  // m
  Node& box = Node::Create("box");
  auto& shown = box.AddComponent<MeshRenderer>();
  camera->fieldOfView = 2;
  for (float hour : {13.0f, 1.0f}) {
    TheRenderer().environment.SetHour(hour);
    for (Surface surface : {Surface::Matte, Surface::Glass, Surface::Paint, Surface::Metal, Surface::Lamp,
                            Surface::Leaf, Surface::Sand, Surface::Neon, Surface::ShopGlass}) {
      shown.SetModel(Cube(0xE6A78C, surface));
      Color seen[2];
      for (int i = 0; i < 2; ++i) {
        LookFrom({0, 1, i == 0 ? -kNear : -kBeyond}, {0, 1, 0});
        Draw(2);
        seen[i] = At({0.2f, 1.3f, -1});
      }
      EXPECT_NEAR(seen[0].r, seen[1].r, 0.04f) << "surface " << int(surface) << " at " << hour;
      EXPECT_NEAR(seen[0].b, seen[1].b, 0.04f) << "surface " << int(surface) << " at " << hour;
    }
  }
}

TEST_F(RendererTest, AWallInTheShadeKeepsItsColour) {
  constexpr uint32_t kCream = 0xF2E3C6;
  Node::Create("ground").AddComponent<MeshRenderer>(Ground());
  Node::Create("house").AddComponent<MeshRenderer>(Cube(kCream));
  LookFrom({8, 1.5f, 0}, {0, 1, 0});  // at its right side: the light comes from the left
  Draw();
  const Color wall = At({1, 1.5f, 0});
  EXPECT_GT(wall.r, wall.b * 1.12f);
  EXPECT_LT(Bright(wall), Bright(Color::Hex(kCream)) * 0.9f);
}

TEST_F(RendererTest, OnlyShadowsThatFallIntoThePictureAreDrawn) {
  Node& town = Node::Create("town");
  town.SetActive(false);
  town.AddComponent<StaticBatch>().Add(Ground());
  town.SetActive(true);
  Node& tower = Node::Create("tower");
  tower.AddComponent<MeshRenderer>(Cube(0xE23D3D));
  tower.SetLocalScale({1, 5, 1});
  LookFrom({0, 4, -8}, {0, 1, 0});
  tower.SetPosition({-12, 0, 0});  // left of the picture, as the light is
  Draw(12);
  EXPECT_LT(Bright(At({-6, 0, 0})), Bright(At({-6, 0, 4})) * 0.8f);
  tower.SetPosition({25, 0, 0});  // and right of it
  Draw();
  const int calls = TheRenderer().GetStatistics().drawCalls;
  tower.SetActive(false);
  Draw();
  EXPECT_EQ(TheRenderer().GetStatistics().drawCalls, calls);
}

TEST_F(RendererTest, AMaterialLiesOverTheColours) {
  auto& box = Node::Create("box").AddComponent<MeshRenderer>(Cube(0xE23D3D));
  LookFrom({0, 4, -8}, {0, 1, 0});
  Draw();
  Color bare = At({0, 1, -1});
  Material soot;
  soot.cover = Color::Hex(0x2A2522, 0.85f);
  box.material = &soot;
  Draw();
  Color burnt = At({0, 1, -1});
  EXPECT_LT(Bright(burnt), Bright(bare) * 0.7f);
  EXPECT_LT(burnt.r / burnt.b, bare.r / bare.b * 0.6f);
  box.material = nullptr;
  Draw();
  EXPECT_NEAR(Bright(At({0, 1, -1})), Bright(bare), 0.01f);
}

TEST_F(RendererTest, WhatHidesTheCamerasSubjectTurnsSeeThroughUntilItIsOutOfTheWay) {
  Node::Create("ground").AddComponent<MeshRenderer>(Ground());
  Node& car = Node::Create("car");
  car.AddComponent<MeshRenderer>(Cube(0xE23D3D));
  Node& garden = Node::Create("garden");
  garden.SetActive(false);
  auto& batch = garden.AddComponent<StaticBatch>();
  const ModelRef bush = Cube(0x2E9B45, Surface::Leaf);
  batch.Add(bush, {{{0, 0, -6}, 0, {1, 1, 1}, {}}, {{6, 0, -6}, 0, {1, 1, 1}, {}}});
  garden.SetActive(true);
  LookFrom({0, 1.5f, -14}, {0, 1, 0});
  auto redness = [&](Vec3 place) {
    Draw(20);
    const Color seen = At(place);
    return seen.r / seen.g;
  };
  EXPECT_LT(redness({0, 1, -7}), 1) << "nothing is to be kept in sight yet";
  camera->subject = {0, 1, 0}, camera->subjectRadius = 1;
  EXPECT_GT(redness({0, 1, -7}), 1.5f);
  EXPECT_LT(redness({6, 1, -7}), 1) << "beside the way it stays as it is";
  camera->subject = car.Position() + Vec3(-5, 1, 0);
  EXPECT_LT(redness({0, 1, -7}), 1);

  camera->subject = {0, 1, 0};
  LookFrom({0, 1, -7.2f}, {0, 1, 0});
  const float amidLeaves = redness({0, 1, -1});
  garden.SetActive(false);
  EXPECT_NEAR(amidLeaves, redness({0, 1, -1}), 0.02f) << "no veil lies over the picture";

  // So does a bush that is a node of its own.
  Node& shrub = Node::Create("shrub");
  shrub.SetPosition({0, 0, -6});
  auto& leaves = shrub.AddComponent<MeshRenderer>(bush);
  LookFrom({0, 1.5f, -14}, {0, 1, 0});
  EXPECT_LT(redness({0, 1, -7}), 1);
  leaves.givesWayToTheView = true;
  EXPECT_GT(redness({0, 1, -7}), 1.5f);
}

TEST_F(RendererTest, ADrawnPictureIsTheSameAtEveryQualityLevelAndAfterALostContext) {
  Node& city = Node::Create("city");
  city.SetActive(false);
  auto& batch = city.AddComponent<StaticBatch>();
  batch.Add(Ground());
  batch.Add(Cube(0xE23D3D), {{-2, 0, 0}, 0, {1, 1, 1}, {}});
  batch.Add(MakeModel([](MeshBuilder& b) {
              b.PaintWithTint();
              b.Box({0, 1, 0}, {2, 2, 2});
            }),
            {{2, 0, 0}, 0, {1, 1, 1}, Color::Hex(0x2E86AB)});
  city.SetActive(true);
  LookFrom({0, 3, -7}, {0, 1, 0});
  auto check = [&](const char* when) {
    SCOPED_TRACE(when);
    Draw(2);
    Color red = At({-2, 1, -1}), blue = At({2, 1, -1}), shadow = At({0.1f, 0, 0.5f}),
          ground = At({-4, 0, -2});
    EXPECT_GT(red.r, red.b * 1.8f);
    EXPECT_GT(blue.b, blue.r * 1.4f);
    EXPECT_LT(Bright(shadow), Bright(ground) * 0.85f);
  };
  for (QualityLevel level :
       {QualityLevel::Low, QualityLevel::Medium, QualityLevel::High, QualityLevel::Ultra}) {
    SetQuality(level);
    check("at a quality level");
  }
  TheRenderer().Restart();
  check("after a lost context");
  camera->hasShadows = false;
  Draw();
  EXPECT_NEAR(Bright(At({0.1f, 0, 0.5f})), Bright(At({-4, 0, -2})), 0.05f);
}

TEST_F(RendererTest, LampsShineAtNightAlone) {
  Node::Create("ground").AddComponent<MeshRenderer>(Ground());
  auto& town = Node::Create("town");
  town.AddComponent<TownLight>(
      BakeLightTile({-20, -20}, 40, {{{-3, 4, 0}, {2, 1.5f, 1}, 3}}, {{{2, -4, 8, 8}, 1}}));
  Node::Create("glow").AddComponent<GlowSprite>(Color::Hex(0xFFDEAC), 1.0f).GetNode().SetPosition({0, 3, 0});
  Environment& environment = TheRenderer().environment;
  LookFrom({0, 6, -8}, {0, 0, 0});
  environment.SetHour(1);
  Draw();
  EXPECT_GT(Bright(At({-3, 0, 0})), Bright(At({0, 0, -3})) * 1.5f) << "the lamp's light on the ground";
  EXPECT_GT(Bright(At({0, 3, 0})), Bright(At({2, 3, 0})) + 0.1f) << "the shine around a lamp";
  float lit = Bright(At({-3, 0, 0}));
  town.SetActive(false);
  Draw();
  EXPECT_LT(Bright(At({-3, 0, 0})), lit * 0.7f) << "the lamps go with their piece of the town";
  town.SetActive(true);
  Draw();
  EXPECT_NEAR(Bright(At({-3, 0, 0})), lit, 0.02f);
  camera->hasEffects = false;
  Draw();
  EXPECT_NEAR(Bright(At({0, 3, 0})), Bright(At({2, 3, 0})), 0.05f);
  environment.SetHour(13);
  Draw();
  EXPECT_NEAR(Bright(At({-3, 0, 0})), Bright(At({0, 0, -3})), 0.05f);
  EXPECT_LT(Bright(At({5, 0, 0})), Bright(At({0, 0, -3})) - 0.05f) << "shade at the foot of a house";
  Node::Create("blue light")
      .AddComponent<GlowSprite>(Color::Hex(0x3F7FFF), 1.0f, false)
      .GetNode()
      .SetPosition({0, 3, 0});
  Draw();
  EXPECT_GT(Bright(At({0, 3, 0})), Bright(At({2, 3, 0})) + 0.1f) << "a signal, whatever the settings";
}

TEST_F(RendererTest, HeadLampsLightTheRoadAndWhatStandsOnIt) {
  Node::Create("ground").AddComponent<MeshRenderer>(Ground());
  MeshBuilder builder;
  builder.Paint(0xF2E3C6);
  builder.Box({0, 1, 10}, {4, 2, 1});
  Node::Create("wall").AddComponent<MeshRenderer>(Model::Make(builder.Get()));
  TheRenderer().environment.SetHour(1);
  LookFrom({0, 5, -6}, {0, 0, 5});
  const Vec3 road(1, 0, 6), wall(1, 0.6f, 9.5f), above(1, 1.9f, 9.5f), besideOther(-5, 0, 6);
  Draw();
  const float darkRoad = Bright(At(road)), darkWall = Bright(At(wall)), darkOther = Bright(At(besideOther));
  const float darkAbove = Bright(At(above));
  for (float x : {0.0f, -5.0f}) {  // the nearer ones are drawn in another way than the rest
    auto& lamps = Node::Create("lamps").AddComponent<GroundLight>(Color::Hex(0xFFE6B0), 11.0f, 24.0f);
    lamps.GetNode().SetPosition({x, 0.7f, 0});
    lamps.height = 0.7f, lamps.apart = 1.3f;
  }
  Draw();
  EXPECT_GT(Bright(At(road)), darkRoad + 0.1f);
  EXPECT_GT(Bright(At(besideOther)), darkOther + 0.05f);
  EXPECT_GT(Bright(At(wall)), darkWall + 0.1f);
  EXPECT_LT(Bright(At(above)) - darkAbove, Bright(At(wall)) - darkWall) << "dipped";
}

TEST_F(RendererTest, BonesMoveWhatHangsOnThem) {
  Node& person = Node::Create("person");
  Node& arm = Node::Create("arm", &person);
  arm.SetLocalPosition({0, 1, 0});
  MeshBuilder builder;
  builder.Paint(0xE23D3D);
  builder.SetBone(1);
  builder.Box({0, 2, 0}, {0.5f, 2, 0.5f});
  auto& skin = person.AddComponent<SkinnedRenderer>(Model::Make(builder.Get()));
  skin.SetBones({person, arm});
  LookFrom({0, 1, -6}, {0, 1, 0});
  Draw();
  EXPECT_GT(At({0, 2, -0.25f}).r, At({0, 2, -0.25f}).b * 1.5f);
  arm.SetLocalRotation(Quat::FromEuler(0, 0, -90));  // the arm now points to the right
  Draw();
  EXPECT_GT(At({1.2f, 1, -0.25f}).r, At({1.2f, 1, -0.25f}).b * 1.5f);
  EXPECT_LT(At({0, 2.4f, 0}).r, At({0, 2.4f, 0}).b);
}

TEST_F(RendererTest, CamerasShowTheirLayersInTheirPlace) {
  Node& red = Node::Create("red");
  red.AddComponent<MeshRenderer>(Cube(0xE23D3D));
  Node& blue = Node::Create("blue");
  blue.layer = 5;
  blue.AddComponent<MeshRenderer>(Cube(0x2F5FD0));
  LookFrom({0, 1, -5}, {0, 1, 0});
  camera->layers = ~(1u << 5);
  Node& second = Node::Create("second");
  second.SetPosition({0, 1, -5});
  auto& other = second.AddComponent<Camera>();
  other.layers = 1u << 5;
  other.clear = Camera::Clear::Color;
  other.background = {0, 0, 0};
  other.order = 1;
  other.view = {0.75f, 0.5f, 0.25f, 0.5f};
  Draw();
  EXPECT_GT(AtPixel({80, 45}).r, 0.5f);
  EXPECT_GT(AtPixel({140, 67}).b, AtPixel({140, 67}).r * 1.5f);
  EXPECT_LT(Bright(AtPixel({122, 88})), 0.1f);

  // The same into a texture, which the interface shows.
  other.view = {0, 0, 1, 1};
  other.target = Texture::ForCamera(32, 32);
  TheRenderer().Canvas().Picture({0, 0, 32, 32}, other.target);
  Draw();
  EXPECT_GT(AtPixel({16, 16}).b, AtPixel({16, 16}).r * 1.5f);
  EXPECT_GT(AtPixel({80, 45}).r, 0.5f);
}

TEST_F(RendererTest, TheInterfaceLiesOnTopAndKeepsToItsFrame) {
  UiCanvas& canvas = TheRenderer().Canvas();
  canvas.Box({10, 10, 60, 40}, Color::Hex(0xFF0000), 10);
  canvas.PushClip({20, 20, 20, 20});
  canvas.Box({0, 0, 160, 90}, Color::Hex(0x00FF00));
  canvas.PopClip();
  // The lower half red, the upper half blue.
  auto picture = Texture::FromPixels(1, 2, {255, 0, 0, 255, 0, 0, 255, 255}, Texture::Format::Color, false);
  canvas.Picture({100, 10, 40, 40}, picture);
  Draw();
  EXPECT_GT(AtPixel({60, 30}).r, 0.95f);
  EXPECT_GT(AtPixel({11, 11}).g, 0.3f) << "a round corner shows what lies below";
  EXPECT_GT(AtPixel({30, 30}).g, 0.95f);
  EXPECT_LT(AtPixel({45, 30}).g, 0.1f);
  EXPECT_GT(AtPixel({120, 20}).r, 0.95f);
  EXPECT_GT(AtPixel({120, 40}).b, 0.95f);
  Draw();
  EXPECT_LT(AtPixel({60, 30}).r, 0.9f) << "what is not drawn again is gone";
}

TEST_F(RendererTest, PlainPartsOfTheInterfaceAreDrawnWithThePicturesAroundThem) {
  Draw();
  const int without = TheRenderer().GetStatistics().drawCalls;
  UiCanvas& canvas = TheRenderer().Canvas();
  const TextureRef blue = Texture::FromPixels(1, 1, {0, 0, 255, 255}, Texture::Format::Color, false);
  for (float x : {10.0f, 50.0f, 90.0f}) {
    canvas.Box({x, 10, 30, 40}, Color(1, 0, 0, 1));
    canvas.Picture({x + 10, 20, 10, 20}, blue);
  }
  canvas.Box({130, 10, 20, 40}, Color(1, 0, 0, 1));
  Draw();
  EXPECT_EQ(TheRenderer().GetStatistics().drawCalls, without + 1);
  for (float x : {15.0f, 55.0f, 95.0f, 140.0f}) EXPECT_GT(AtPixel({x, 30}).r, 0.95f) << x;
  for (float x : {25.0f, 65.0f, 105.0f}) EXPECT_GT(AtPixel({x, 30}).b, 0.95f) << x;
}

TEST_F(RendererTest, AnUpdatedPictureIsRightAtEverySize) {
  constexpr int kWide = 200, kHigh = 330, kFrom = 101, kRows = 150;  // none of them halves evenly for long
  auto filled = [](int rows, uint8_t red, uint8_t blue) {
    std::vector<uint8_t> bytes;
    for (int i = 0; i < kWide * rows; ++i) bytes.insert(bytes.end(), {red, 0, blue, 255});
    return bytes;
  };
  TextureRef picture = Texture::FromPixels(kWide, kHigh, filled(kHigh, 255, 0));
  TheRenderer().Canvas().Picture({0, 0, 20, 20}, picture);
  Draw();
  picture->Update(0, kFrom, kWide, kRows, filled(kRows, 0, 255).data());
  for (float size : {90.0f, 45.0f, 22.0f}) {
    TheRenderer().Canvas().Picture({0, 0, size / 2, size}, picture);
    Draw();
    for (auto [height, isBlue] : {std::pair(0.13f, false), {0.53f, true}, {0.91f, false}}) {
      Color seen = AtPixel({size / 4, size * height});
      EXPECT_GT(isBlue ? seen.b : seen.r, 0.85f) << size << " pixels, at " << height;
    }
  }
}

TEST_F(RendererTest, ALoadingScreenIsDrawnNowAndThenAndTheWorldAtOnceWhenItGoes) {
  Renderer& renderer = TheRenderer();
  renderer.isCovered = true;
  int drawn = 0;
  for (int i = 0; i < 200; ++i) {  // a second
    uint8_t mark = uint8_t(i + 1);
    renderer.Canvas().Box({0, 0, kWidth, 60}, Color(float(mark) / 255, 0, 0));
    engine.Frame(0.005);
    drawn += renderer.ReadPixels()[kWidth * (kHeight + 1) * 2] == mark;
  }
  EXPECT_GE(drawn, 8);
  EXPECT_LE(drawn, 60);
  renderer.isCovered = false;
  Draw();
  EXPECT_GT(AtPixel({80, 80}).b, 0.3f);  // the sky
}

TEST_F(RendererTest, APictureOfRunsLooksAsItsPixelsDo) {
  // 300 red pixels, more than one run holds, and then 100 blue ones.
  std::vector<uint8_t> pixels;
  for (int i = 0; i < 400; ++i)
    pixels.insert(pixels.end(), {uint8_t(i < 300 ? 255 : 0), 0, uint8_t(i < 300 ? 0 : 255), 255});
  std::vector<uint8_t> runs = Texture::ToRuns(pixels);
  EXPECT_THROW(Texture::FromPixels(20, 21, runs, Texture::Format::Runs), ArgumentError);
  TheRenderer().Canvas().Picture({0, 0, 80, 80},
                                 Texture::FromPixels(20, 20, runs, Texture::Format::Runs, false));
  Draw();
  EXPECT_GT(AtPixel({78, 58}).r, 0.95f);
  EXPECT_GT(AtPixel({2, 62}).b, 0.95f);
}

TEST_F(RendererTest, APictureThatNoCameraHasDrawnYetTakesNothingFromTheScreen) {
  UiCanvas& canvas = TheRenderer().Canvas();
  canvas.Picture({0, 0, 20, 20}, Texture::ForCamera(32, 32));
  canvas.Box({40, 20, 80, 50}, Color(1, 0, 0, 1));
  Draw();
  EXPECT_GT(AtPixel({80, 45}).r, 0.95f);
  EXPECT_LT(AtPixel({80, 45}).g, 0.05f);
}

TEST_F(RendererTest, ParticlesAreThereUntilTheyHaveDied) {
  ParticleSettings settings;
  settings.duration = 0.1f;
  settings.burst = 20;
  settings.lifetime = 0.5f;
  settings.speed = 0;
  settings.size = 2;
  settings.color = settings.colorTo = Color::Hex(0xE23D3D);
  settings.look = ParticleSettings::Look::Square;
  Node& node = Node::Create("splash");
  auto& splash = node.AddComponent<ParticleSystem>(settings);
  LookFrom({0, 0, -5}, {0, 0, 0});
  Draw(2);
  EXPECT_TRUE(splash.IsAlive());
  EXPECT_EQ(splash.Count(), 20);
  EXPECT_GT(AtPixel({80, 45}).r, 0.6f);
  Draw(30);
  EXPECT_FALSE(splash.IsAlive());
  EXPECT_LT(AtPixel({80, 45}).r, 0.95f);
  splash.Play();
  EXPECT_EQ(splash.Count(), 20);
  splash.StopEmitting();
  splash.Clear();
  EXPECT_FALSE(splash.IsAlive());
}

TEST_F(RendererTest, AStarThatFliesIntoTheEyeDoesNotHideTheView) {
  ParticleSettings settings;
  settings.burst = 1;
  settings.lifetime = 9;
  settings.speed = 0;
  settings.size = 0.5f;
  settings.color = settings.colorTo = Color::Hex(0xE23D3D);
  settings.look = ParticleSettings::Look::Star;
  auto& star = Node::Create("star").AddComponent<ParticleSystem>(settings);
  LookFrom({0, 0, -2}, {0, 0, 0});
  Draw(2);
  EXPECT_GT(AtPixel({80, 45}).r, AtPixel({80, 45}).b + 0.3f);
  LookFrom({0, 0, -0.25f}, {0, 0, 0});
  Draw(2);
  EXPECT_TRUE(star.IsAlive());
  EXPECT_LT(AtPixel({80, 45}).r, AtPixel({80, 45}).b + 0.1f);
}

TEST_F(RendererTest, PicturesAreSaved) {
  std::string path =
      std::filesystem::temp_directory_path() / ("picture-" + std::to_string(getpid()) + ".png");
  EXPECT_TRUE(TheRenderer().SavePicture(path));
  TheRenderer().Canvas().Box({0, 0, 160, 90}, Color::Hex(0x00FF00));
  Draw();
  TextureRef picture = Texture::FromFile(path);
  EXPECT_EQ(picture->Width(), kWidth);
  EXPECT_EQ(picture->Height(), kHeight);
  std::filesystem::remove(path);
}

TEST(Daylight, TheSkyChangesSmoothlyOverTheWholeDay) {
  test::TestEngine engine;
  const Daylight& day = TheDaylight();
  for (float hour = 0; hour < 24; hour += 0.05f) {
    const float before = Repeat(hour - 0.05f, 24);
    const Sky a = day.SkyAt(before), b = day.SkyAt(hour);
    const Color ambientA = day.AmbientAt(before), ambientB = day.AmbientAt(hour);
    for (auto part : {&Color::r, &Color::g, &Color::b}) {
      ASSERT_NEAR(a.top.*part, b.top.*part, 0.02f) << hour;
      ASSERT_NEAR(a.horizon.*part, b.horizon.*part, 0.02f) << hour;
      ASSERT_NEAR(ambientA.*part, ambientB.*part, 0.02f) << hour;
    }
    ASSERT_NEAR(a.lamps, b.lamps, 0.07f) << hour;
    const Light lightA = day.LightAt(before), lightB = day.LightAt(hour);
    const bool isUp = lightB.rotation.Forward().y < 0;
    if (isUp) ASSERT_LT(Vec3::Angle(lightA.rotation.Forward(), lightB.rotation.Forward()), 4) << hour;
  }
  for (const HourLook& look : day.hours) {
    EXPECT_NEAR(day.SkyAt(std::nextafter(look.hour, 0.0f)).top.b, look.skyTop.b, 1e-4f) << look.hour;
  }
  EXPECT_EQ(day.SkyAt(13).lamps, 0);
  EXPECT_EQ(day.SkyAt(1).stars, 1);
}

TEST(CoastMap, KnowsLandFromSea) {
  CoastMap map =
      CoastMap::FromIslands({{{-10, -10}, {10, -10}, {10, 10}, {-10, 10}}}, {-50, -50, 100, 100}, 200);
  EXPECT_NEAR(map.At({0, 0}), -10, 0.6f);
  EXPECT_NEAR(map.At({20, 0}), 10, 0.6f);
  EXPECT_NEAR(map.At({10, 0}), 0, 0.6f);
}

}  // namespace
}  // namespace engine
