#include "game/world/city/pieces/turning_parts.h"

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/physics/rigid_body.h"
#include "engine/scene/node.h"
#include "game/world/city/pieces/ferris_wheel.h"
#include "game/world/city/pieces/prop_node.h"

namespace world {
namespace {

using engine::Node;

class Turning : public engine::Component {
 public:
  Turning(Vec3 axis, float secondsPerTurn) : _axis(axis), _secondsPerTurn(secondsPerTurn) {}
  void OnCreated() override { _rest = GetNode().Rotation(); }
  void OnUpdate() override {
    _angle = engine::Repeat(_angle + float(engine::TheClock().DeltaTime()) * 360 / _secondsPerTurn, 360);
    GetNode().SetRotation(_rest * Quat::AngleAxis(_angle, _axis));
  }

 private:
  Vec3 _axis;
  float _secondsPerTurn, _angle = 0;
  Quat _rest;
};

}  // namespace

void AddTurningPart(Node& parent, const PlacedBuilding& building) {
  const std::string& kind = building.order.kind;
  const Quat facing = Quat::Yaw(building.yaw);
  if (kind == "FerrisWheel") {
    Node& wheel = Node::Create("Ferris wheel", &parent);
    wheel.SetPose(building.position, facing);
    wheel.AddComponent<FerrisWheel>();
  } else if (kind == "Windmill") {
    Vec3 hub(0, 15.6f, building.order.size.x / 2 + 0.2f);
    MakeProp("WindmillSails", &parent, {building.position + facing * hub, facing})
        .AddComponent<Turning>(Vec3::Forward(), 14.0f);
  } else if (kind == "Carousel") {
    Node& horses = MakeProp("CarouselHorses", &parent, {building.position, facing});
    horses.AddComponent<engine::RigidBody>().SetKinematic(true);
    horses.AddComponent<Turning>(Vec3::Up(), 24.0f);
  }
}

}  // namespace world
