#pragma once
// What stands behind the main menu, and how it is seen. The water lies at +z; x grows to the right of the picture.

#include <string>
#include <vector>

#include "engine/content/asset.h"
#include "engine/math/vec.h"

namespace scene {

struct StageProp {
  std::string kind;  // as the city's props and buildings are called
  engine::Vec3 at;   // m
  float yaw = 0;     // degrees
  float scale = 1;
  int variant = 0;
  engine::Vec2 size{10, 10};        // m, of buildings
  engine::Color color{0, 0, 0, 0};  // of what can be had in any colour
  void Fields(engine::Archive& a);
};

class MenuStageData : public engine::Asset {
 public:
  float hour = 20;
  float sunYaw = 180;  // degrees: where its light goes; 180 straight to the viewer
  // A soft light from the viewer's side, so that faces can be seen before the low sun.
  engine::Color fillColor = engine::Color::Hex(0xFFD9B0);
  float fillStrength = 0.4f, fillPitch = 25, fillYaw = 30;  // degrees: where it goes

  engine::Vec3 eye{0, 1.4f, 0};      // m
  float pitch = 0;                   // degrees, below 0 upwards
  float fieldOfView = 40;            // degrees
  engine::Vec2 drift{0.25f, 0.06f};  // m to each side and up and down
  float driftTime = 24;              // s for one way round
  float driftFocus = 9;              // m: what lies so far away keeps its place in the picture

  engine::Vec3 person{-1.3f, 0, 4.2f};
  float personYaw = 165;
  float firstWave = 1.5f;         // s after the menu has opened
  engine::Vec2 waveEvery{9, 16};  // s, least and most
  float glance = 24;              // degrees that the head turns to each side

  std::string car = "comet";
  engine::Color carColor = engine::Color::Hex(0xE4572E);
  engine::Vec3 carAt{3.4f, -0.12f, 8};
  float carYaw = 200;
  engine::Vec3 wheel{60, 0, 170};  // the turning part of the ferris wheel
  float wheelYaw = 0;

  std::vector<StageProp> props;

  void Fields(engine::Archive& a) override;
  void Check(const std::function<void(std::string)>& report) const override;
};

}  // namespace scene
