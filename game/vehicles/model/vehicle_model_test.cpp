#include "game/vehicles/model/vehicle_model.h"

#include <gtest/gtest.h>

#include "engine/content/content.h"
#include "engine/engine.h"
#include "engine/scene/node.h"
#include "game/core/catalogues/unit_settings.h"
#include "game/vehicles/physics/vehicle_data.h"

namespace vehicles {
namespace {

struct VehicleModelTest : ::testing::Test {
  engine::Engine engine{engine::EngineOptions{.simulatedClock = true}};
};

TEST_F(VehicleModelTest, EveryVehicleOfTheCityHasAShape) {
  int cars = 0;
  for (auto* unit : engine::TheContent().FindAll<core::UnitSettings>()) {
    if (unit->unitCategory != core::UnitCategory::Car && unit->unitCategory != core::UnitCategory::Motorcycle)
      continue;
    ++cars;
    auto* data = engine::TheContent().Find<VehicleData>(unit->Template().key);
    EXPECT_TRUE(data && FindVehicleShape(data->shape)) << unit->Key();
  }
  EXPECT_GT(cars, 0);
}

TEST_F(VehicleModelTest, VehiclesStandOnTheirWheelsWithinTheirBoxes) {
  for (const std::string& name : VehicleShapeNames()) {
    const VehicleShape& shape = *FindVehicleShape(name);
    EXPECT_LE(MakeParkedVehicle(name, 2).indices.size() / 3, 200u) << name;
    if (!shape.rotors.empty() || shape.wheel->TriangleCount(0) == 0 || shape.wheels.empty())
      continue;  // flies or floats
    engine::Bounds boxes, whole = MakeParkedVehicle(name, 0).GetBounds();
    for (const BodyBox& box : shape.boxes) {
      boxes.Add(box.center - box.size * 0.5f);
      boxes.Add(box.center + box.size * 0.5f);
    }
    EXPECT_NEAR(whole.min.y, 0, 0.02f) << name;
    for (const WheelSpot& wheel : shape.wheels) EXPECT_FLOAT_EQ(wheel.center.y, shape.wheelRadius) << name;
    // Nobody sees a car touch something that it does not touch.
    EXPECT_NEAR(whole.Size().z, boxes.Size().z, 0.45f) << name;
    EXPECT_NEAR(whole.max.y, boxes.max.y, 0.4f) << name;
    EXPECT_LE(shape.body->TriangleCount(0) + int(shape.wheels.size()) * shape.wheel->TriangleCount(0), 2100)
        << name;
  }
}

TEST_F(VehicleModelTest, WhatADentedCarHasLostIsMissingFromAfarToo) {
  for (const BodyPiece& piece : PiecesOf(*FindVehicleShape("marlin")))
    EXPECT_GT(piece.model->TriangleCount(piece.model->LevelCount() - 1), 0)
        << "the shell has part " << int(piece.part);
}

}  // namespace
}  // namespace vehicles
