#include "game/world/map_edge.h"

#include <algorithm>

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/physics/character_capsule.h"
#include "engine/physics/rigid_body.h"
#include "game/player/player_handler.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/objects/scene_part.h"
#include "game/world/city/city.h"

namespace world {

namespace {
constexpr float kCurrent = 0.5f;  // m/s for each metre that a swimmer is outside
constexpr float kSpring = 1;      // m/s² for each metre that a vehicle is outside
constexpr float kBrake = 1;       // the share of its outward speed that it loses each second
constexpr float kMostPush = 60;   // m/s²
constexpr float kHighest = 400;   // m; from up there the island is a stamp
constexpr float kFarthest = 90;   // m outside; a plane that makes its own speed creeps on against any push
}  // namespace

void MapEdge::OnFixedUpdate() {
  engine::Node* node = _traveller();
  if (!node) return;
  Vec3 at = node->Position();
  Vec3 back = Vec3(engine::Clamp(at.x, _map.x0, _map.x1), std::min(at.y, kHighest),
                   engine::Clamp(at.z, _map.z0, _map.z1)) -
              at;
  if (back == Vec3()) return;
  if (auto* body = node->GetInParents<engine::RigidBody>(); body && !body->IsKinematic()) {
    float outwards = std::max(0.0f, -Vec3::Dot(body->Velocity(), back.Normalized()));
    float push = std::min(back.Length() * kSpring + outwards * kBrake, kMostPush);
    body->AddForce(back.Normalized() * push, engine::ForceMode::Acceleration);
    if (float excess = back.Length() - kFarthest; excess > 0)
      body->GetNode().SetPosition(body->Position() + back.Normalized() * excess);
  } else if (auto* capsule = node->GetComponent<engine::CharacterCapsule>()) {
    capsule->Move(back * (kCurrent * engine::TheClock().DeltaTime()));
  }
}

static const scene::ScenePart part("MapEdge", [](scene::SceneBuild& build) {
  build.Add("MapEdge").AddComponent<MapEdge>(build.city.Bounds(), [game = engine::Ref(&build.game)] {
    return game && game->PlayerHandler ? game->PlayerHandler->GetMovingTransform() : nullptr;
  });
});

}  // namespace world
