/*
 * Checks for seven kinds of car that two lines from a camera behind and above to the driver's
 * shoulders meet nothing solid of the body. The car itself only tells where the seat is. The lines
 * are cast at a second body, put together from the same shape out of mesh colliders, without its
 * glass.
 */
#include <gtest/gtest.h>

#include "engine/content/content.h"
#include "engine/engine.h"
#include "engine/physics/collider.h"
#include "engine/scene/node.h"
#include "engine/testing/test_engine.h"
#include "game/player/rigs/rig_universal.h"
#include "game/vehicles/model/vehicle_model.h"
#include "game/vehicles/physics/vehicle_data.h"

namespace vehicles {
namespace {

using engine::Node;
using engine::Vec3;

// Else the player's car seems to drive by itself.
TEST(VehicleSeatsTest, WhoFollowsACarSeesItsDriver) {
  engine::test::TestEngine engine;
  const Vec3 camera(0, 2.95f, -6.4f), shoulders(0, 0.5f, -0.1f);
  for (const std::string name : {"pico", "marlin", "bison", "comet", "taxi", "taxi_estate", "police_car"}) {
    // It hangs 50 m up, so that its own colliders stay clear of the lines, which run near the
    // origin in the body's own space.
    Node& car = engine::TheContent().Find<VehicleData>("vehicles/" + name)->Instantiate({{0, 50, 0}, {}});
    auto& model = *car.GetFirstBelow<VehicleModel>(true);
    const Vec3 seat = model.Body().ToLocal(car.Require<player::RigUniversal>().pivot->Position());
    Node& body = Node::Create("Body");
    for (const BodyPiece& piece : PiecesOf(model.Shape())) {
      if (piece.part == BodyPart::Glass) continue;
      Node& node = Node::Create("Piece", &body);
      node.SetLocalPosition(piece.pivot);
      node.AddComponent<engine::MeshCollider>(piece.mesh);
    }
    for (float side : {-0.12f, 0.12f}) {
      engine::Hit hit;
      EXPECT_FALSE(engine::ThePhysics().Linecast(camera, seat + shoulders + Vec3(side, 0, 0),
                                                 engine::kAllLayers, &hit))
          << name << " at " << hit.point.x << " " << hit.point.y << " " << hit.point.z;
    }
    body.Destroy();
    car.Destroy();
    engine.Frames(1);
  }
}

}  // namespace
}  // namespace vehicles
