#include "game/world/lift.h"

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/physics/rigid_body.h"
#include "game/core/tags_layers.h"
#include "game/player/player_controller.h"
#include "game/scene/markers.h"
#include "game/scene/scene_part.h"
#include "game/world/city/city.h"
#include "game/world/city/prop_node.h"

namespace world {

using core::TagsLayers;
using engine::Vec3;

constexpr float kAboveGround = 0.03f;  // metres that the platform shows above the pavement when it is down

int Lift::UpdateOrder() const { return player::kRigPlatforms; }
void Lift::OnCreated() { _bottom = GetNode().Position(); }

void Lift::OnUpdate() {
  float time = engine::TheClock().DeltaTime();
  if (time <= 0) return;
  if (_waited < waiting) {
    _waited += time;
    return;
  }
  if (!_goesUp && IsSomebodyBelow()) return;
  // Starts and stops softly: twice the mean speed in the middle would be too fast, so the ride takes longer.
  float length = travel / speed * 1.5f;
  _way = engine::Clamp(_way + (_goesUp ? time : -time), 0.0f, length);
  float share = _way / length;
  GetNode().SetPosition(_bottom + Vec3::Up() * (travel * share * share * (3 - 2 * share)));
  if (_way > 0 && _way < length) return;
  _goesUp = !_goesUp;
  _waited = 0;
}

bool Lift::IsSomebodyBelow() const {
  constexpr float kReach = 1;  // metres under the platform
  static const auto kWho = engine::LayerMask(
      TagsLayers::MaskOf({TagsLayers::LayerPlayer, TagsLayers::LayerAICharacter, TagsLayers::LayerVehicles}));
  float free = GetNode().Position().y - _bottom.y - 0.3f;
  if (free <= 0) return false;
  float height = std::min(free, kReach);
  engine::Found found[1];
  Vec3 middle = GetNode().Position() - Vec3::Up() * (0.25f + height / 2);
  return engine::ThePhysics().OverlapBox(middle, {1, height / 2, 1}, GetNode().Rotation(), kWho, found) > 0;
}

namespace {
const scene::ScenePart part("Lifts", [](scene::SceneBuild& build) {
  for (const Place* place : build.city.FindAll(PlaceKind::Lift)) {
    engine::Node& node = build.Add(place->name);
    node.SetPose(place->position + Vec3::Up() * kAboveGround, engine::Quat::Yaw(place->yaw));
    engine::Node& platform = MakeProp("LiftPlatform", &node, {node.Position(), node.Rotation()});
    platform.AddComponent<engine::RigidBody>().SetKinematic(true);
    platform.AddComponent<scene::Platform>();
    node.AddComponent<Lift>(place->travel - kAboveGround);
  }
});
}  // namespace

}  // namespace world
