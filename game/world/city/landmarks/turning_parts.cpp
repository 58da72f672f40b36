/*
 * Gives landmarks their moving parts, the climbing rock its slanted wall, and the buoys their
 * rocking nodes. AddTurningPart chooses by the building's kind and turns local offsets by its yaw;
 * other kinds get nothing. IsAfloat lets the city leave a prop out of its still copies, since
 * AddAfloat makes a node for it.
 */
#include "game/world/city/landmarks/turning_parts.h"

#include <cmath>

#include "engine/physics/collider.h"
#include "engine/physics/rigid_body.h"
#include "engine/scene/node.h"
#include "game/core/base/tags_layers.h"
#include "game/scene/markers/decorations.h"
#include "game/world/city/landmarks/ferris_wheel.h"
#include "game/world/city/pieces/prop_node.h"

namespace world {

using engine::Node;

void AddTurningPart(Node& parent, const PlacedBuilding& building) {
  const std::string& kind = building.order.kind;
  const Quat facing = Quat::Yaw(building.yaw);
  if (kind == "FerrisWheel") {
    Node& wheel = Node::Create("Ferris wheel", &parent);
    wheel.SetPose(building.position, facing);
    wheel.AddComponent<FerrisWheel>();
  } else if (kind == "Windmill") {
    Vec3 hub(0, 15.6f, building.order.size.x / 2 + 0.2f);
    Node& sails = MakeProp("WindmillSails", &parent, {building.position + facing * hub, facing});
    auto& turning = sails.AddComponent<scene::Generic_SimpleRotate>();
    turning.rotZ = true, turning.rotZSpeed = 25;
  } else if (kind == "Carousel") {
    Node& horses = MakeProp("CarouselHorses", &parent, {building.position, facing});
    // Kinematic, so the body follows the rotation of its node and is not pushed about by what hits
    // it.
    horses.AddComponent<engine::RigidBody>().SetKinematic(true);
    auto& turning = horses.AddComponent<scene::Generic_SimpleRotate>();
    turning.rotY = true, turning.rotYSpeed = 15;
  } else if (kind == "ClimbingRock") {
    // Its front, with the grips; the player climbs what lies on this layer.
    const Vec3 foot(0, 0, building.order.size.y / 2), top = foot + Vec3(0, 4, -2.6f);
    // The wall leans back 2.6 m over 4 m of height, so up is about 4.77 m long. The cross product
    // gives (0, 2.6, 4) before it is normalised: out of the front and upwards. Swapping its
    // operands would face the wall into the rock.
    const Vec3 up = top - foot, outwards = Vec3::Cross(Vec3::Right(), up).Normalized();
    Node& wall = Node::Create("Climbing wall", &parent);
    wall.SetPose(building.ToWorld((foot + top) / 2), facing * Quat::LookRotation(outwards, up));
    wall.layer = core::TagsLayers::LayerIndex(core::TagsLayers::LayerImportantGround);
    wall.AddComponent<engine::BoxCollider>(Vec3(building.order.size.x, up.Length(), 0.1f));
  }
}

bool IsAfloat(const PlacedProp& prop) { return prop.order.kind == "Buoy"; }

void AddAfloat(Node& parent, const PlacedProp& prop) {
  Node& node = MakeProp(prop.order.kind, &parent, {prop.position, Quat::Yaw(prop.yaw)},
                        {prop.order.variant, prop.order.color});
  auto& rocking = node.AddComponent<scene::Generic_WaterBob>();
  rocking.rotationAmount = 0.4f;  // a rope joins it to the next one
  rocking.randomOffset = false;
  // The speed depends on the place alone and lies from 1.2 to below 1.7. For x + z = 50, 50 / 40 =
  // 1.25 leaves 0.25, which gives 1.45.
  rocking.bobbingSpeed = 1.2f + std::fmod(std::fabs(prop.position.x + prop.position.z) / 40, 0.5f);
}

}  // namespace world
