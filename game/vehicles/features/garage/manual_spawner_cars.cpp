// Where a car that the player calls comes to stand: at a kerb near him, along the road, and before his eyes if any kerb
// is. In the lane it would hold up the traffic. Only a plane stands in the middle of the road: at the kerb its wings
// would catch on the first tree.

#include <limits>

#include "engine/engine.h"
#include "engine/math/measures.h"
#include "engine/physics/physics.h"
#include "game/core/base/tags_layers.h"
#include "game/core/catalogues/unit_settings.h"
#include "game/npc/spawning/rest_height.h"
#include "game/npc/traffic/path_handler.h"
#include "game/player/player_handler.h"
#include "game/vehicles/features/garage/manual_spawner_controller.h"
#include "game/vehicles/features/garage/manual_spawner_manager_data.h"

namespace vehicles {

using core::TagsLayers;
using engine::Pose;
using engine::Quat;
using engine::Vec3;

namespace {

constexpr float kBesideMiddle = 5.8f;    // m from the middle of the road
constexpr float kLeastDistance = 5;      // m from him
constexpr float kHalfView = 40;          // degrees to each side of where he looks
constexpr Vec3 kRoom{1.5f, 0.7f, 3.2f};  // m to each side
constexpr Vec3 kRoomOfAPlane{5.2f, 0.7f, 4};
constexpr float kRoomHeight = 1.2f;  // m, of its middle
constexpr float kBehindHim = 15;     // m that a place which he does not see counts further
constexpr float kLeastDrop = 0.3f;   // m: a robot is taller than a car is dropped

engine::LayerMask Blockers() {
  return engine::LayerMask(TagsLayers::GetPhysicsLayerMask(TagsLayers::LayerIndex(TagsLayers::Vehicles)) &
                           ~TagsLayers::MaskOf({TagsLayers::LayerWater}));
}

bool HasRoom(const Pose& place, Vec3 room = kRoom) {
  engine::Found any[1];
  return engine::ThePhysics().OverlapBox(place.position + Vec3::Up() * kRoomHeight, room, place.rotation,
                                         Blockers(), any) == 0;
}

bool IsBeforeHisEyes(const engine::Node& camera, Vec3 place) {
  const Vec3 eye = camera.Position(), way = place + Vec3::Up() * kRoomHeight - eye;
  const auto walls = engine::LayerMask(TagsLayers::GetGroundLayers());
  return Vec3::Angle(camera.Forward().Flat(), way.Flat()) < kHalfView &&
         !engine::ThePhysics().Raycast(eye, way.Normalized(), way.Length(), walls);
}

}  // namespace

std::optional<Pose> ManualSpawnerController::FindKerb(bool isPlane) const {
  const engine::Node& camera = *_playerHandler->GetCameraTransform();
  std::optional<Pose> best;
  float least = std::numeric_limits<float>::max();
  for (const Pose& kerb :
       _pathHandler->GetKerbs(camera.Position(), MaxSpawnOnRoadDistance, isPlane ? 0 : kBesideMiddle)) {
    float distance = Vec3::Distance(kerb.position, camera.Position());
    if (distance < kLeastDistance || distance >= least) continue;
    if (!IsBeforeHisEyes(camera, kerb.position)) distance += kBehindHim;
    if (distance >= least || !HasRoom(kerb, isPlane ? kRoomOfAPlane : kRoom)) continue;
    best = kerb, least = distance;
  }
  return best;
}

// A car that is already there would carry the new one on its roof.
Vec3 ManualSpawnerController::FindRoomNear(const Pose& place) const {
  constexpr float kRingWidth = 4, kReach = 16, kSnap = 1;  // m
  constexpr int kProbes = 8;
  for (float ring = 0; ring <= kReach; ring += kRingWidth) {
    for (int i = 0; i < (ring > 0 ? kProbes : 1); ++i) {
      Vec3 spot = place.position;
      const Vec3 probe = spot + Quat::Yaw(360.0f * float(i) / kProbes) * Vec3::Forward() * ring;
      if (ring > 0 && !_pathHandler->GetNearestVehiclePosition(probe, spot, kSnap)) continue;
      if (HasRoom({spot, place.rotation})) return spot;
    }
  }
  return place.position;
}

// Away from all kerbs it drops onto whatever can be driven on before him, else on the road however far, and stands
// across his view, so that he looks at a door.
std::optional<Pose> ManualSpawnerController::GetVehicleSpawnPose(const core::UnitSettings& settings) const {
  const engine::Node* camera = _playerHandler->GetCameraTransform();
  if (!camera) return std::nullopt;
  std::optional<Pose> place = FindKerb(settings.UnitCategory() == core::UnitCategory::Plane);
  if (!place) {
    place = Pose{{}, Quat::Yaw(engine::YawOf(camera->Right()))};
    if (!_pathHandler->GetNearestVehiclePosition(GetAim()->position, place->position,
                                                 _data.spawnRadiusError)) {
      const std::optional<Vec3> road = _pathHandler->GetNearestRoadNode(camera->Position());
      if (!road) return std::nullopt;
      place->position = *road;
    }
    place->position = FindRoomNear(*place);
  }
  place->position.y += std::max(_data.spawnHeight, npc::RestHeightOf(&settings) + kLeastDrop);
  return place;
}

}  // namespace vehicles
