// Where a boat that the player calls comes to lie.

#include "engine/engine.h"
#include "engine/physics/physics.h"
#include "game/core/base/tags_layers.h"
#include "game/npc/spawning/unit_manager.h"
#include "game/npc/units/car_unit.h"
#include "game/player/player_handler.h"
#include "game/scene/water/water_level.h"
#include "game/vehicles/features/garage/manual_spawner_controller.h"
#include "game/vehicles/features/garage/manual_spawner_manager_data.h"
#include "game/vehicles/physics/boats/boat_controller.h"
#include "game/vehicles/physics/boats/boat_navigation.h"

namespace vehicles {

using core::TagsLayers;
using engine::Pose;
using engine::Quat;
using engine::Vec3;
using npc::CarUnit;
using scene::WaterLevel;

namespace {

constexpr float kBoatStagingHeight = 300;  // m: up there it is measured, out of everybody's way
constexpr int kBoatProbeDirections = 8;
constexpr float kBoatTurns[] = {0, 90};

// Tests the hull's box, widened by the clearance on all sides, against whatever vehicles collide
// with. Water is taken out, since a boat is meant to lie in it. One slot is enough for the answer,
// as a single hit already means no room.
bool HasRoom(const Pose& pose, const engine::Bounds& hull, float clearance) {
  const auto blockers = TagsLayers::GetPhysicsLayerMask(TagsLayers::LayerIndex(TagsLayers::Vehicles)) &
                        ~TagsLayers::MaskOf({TagsLayers::LayerWater});
  engine::Found any[1];
  return engine::ThePhysics().OverlapBox(pose.position + pose.rotation * hull.Center(),
                                         hull.Extents() + Vec3::One() * clearance, pose.rotation,
                                         engine::LayerMask(blockers), any) == 0;
}

}  // namespace

// Of a kind that has not been measured yet, any open water must do.
std::optional<Pose> ManualSpawnerController::GetBoatSpawnPose(const core::UnitSettings* settings) const {
  // A measured kind is judged by its real hull, and if that finds no room there is no second try
  // with open water.
  if (auto known = _boatHulls.find(settings); known != _boatHulls.end())
    return TryFindBoatRoom(known->second);
  const std::optional<Pose> aim = GetAim();
  Vec3 water;
  if (!aim || !WaterLevel::IsKnown() ||
      !BoatNavigation::TryFindNearbyOpenWater(aim->position, _data.boatSpawn.searchRadius, water)) {
    return std::nullopt;
  }
  return Pose{{water.x, WaterLevel::Height() + _data.boatSpawn.height, water.z}, aim->rotation};
}

// Searches in growing rings around the aim and takes the first place with room, so nearer rings
// win. With a radius of 10, a step of 5 and a hull reaching 8 from its middle, the limit is 18:
// rings at 0, 5, 10 and 15 give 1 + 3 * 8 = 25 probes, each tried lengthwise and across.
std::optional<Pose> ManualSpawnerController::TryFindBoatRoom(const engine::Bounds& hull) const {
  const BoatSpawnSettings& search = _data.boatSpawn;
  const std::optional<Pose> aim = GetAim();
  // With a step of zero or less the ring would never reach the limit. Written this way, the test
  // refuses a NaN too.
  if (!aim || !WaterLevel::IsKnown() || !(search.searchStep > 0)) return std::nullopt;
  const float limit = search.searchRadius + std::max(hull.Extents().x, hull.Extents().z);
  for (float ring = 0; ring <= limit; ring += search.searchStep) {
    const int probes = ring > 0 ? kBoatProbeDirections : 1;
    for (int i = 0; i < probes; ++i) {
      const float angle = 2 * engine::kPi * float(i) / float(probes);
      Vec3 water;
      if (!BoatNavigation::TrySample(aim->position + Vec3(std::cos(angle), 0, std::sin(angle)) * ring,
                                     search.searchStep, water))
        continue;
      water.y = WaterLevel::Height() + search.height;
      for (float turn : kBoatTurns) {
        if (Pose pose{water, aim->rotation * Quat::Yaw(turn)}; HasRoom(pose, hull, search.clearance))
          return pose;
      }
    }
  }
  return std::nullopt;
}

// The hull is known only once the boat exists, so it is fetched high up, measured there, and then
// set down where it fits. The given pose is a first guess, kept only for a unit without a boat
// controller.
engine::Task<CarUnit*> ManualSpawnerController::TrySpawnBoat(core::UnitSettings* settings, Pose pose) {
  engine::Ref self(this);
  SpawnRequest request(*this, settings);
  CarUnit* unit = co_await _carsManager->PoolAsync(settings, pose.position + Vec3::Up() * kBoatStagingHeight,
                                                   pose.rotation);
  // The controller may have gone during the wait, and its members must not be touched then.
  if (!self) throw engine::Cancelled();
  if (auto* boat = unit->Vehicle() ? unit->Vehicle()->GetController<BoatController>() : nullptr) {
    // The hull is stored before the search, so even a failed call lets the next one of this kind
    // look with the real size.
    const std::optional<Pose> room = TryFindBoatRoom(_boatHulls[settings] = boat->GetHullBounds());
    if (!room) {
      // It has not been registered yet, so the list and the listeners never hear of it.
      _carsManager->Release(unit);
      TellThereIsNoPlace();
      co_return nullptr;
    }
    pose = *room;
  }
  unit->Respawn(pose.position, pose.rotation);  // which also ends its fall
  RegisterSpawnedVehicle(*unit);
  co_return unit;
}

}  // namespace vehicles
