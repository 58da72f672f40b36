#include "game/vehicles/physics/boats/boat_ejection.h"

#include "engine/base/rng.h"
#include "engine/engine.h"
#include "game/npc/units/human_bot_unit.h"
#include "game/scene/water/water_level.h"
#include "game/vehicles/features/seats/vehicle_enterable_view.h"
#include "game/vehicles/physics/boats/boat_controller.h"

namespace vehicles {

using engine::Node;
using engine::Quat;
using engine::Vec3;
using scene::WaterLevel;

namespace {

constexpr float kSideMargin = 0.8f, kAboveWater = 1.2f;        // m
constexpr float kSideSpeed = 8, kUpSpeed = 5, kBackSpeed = 1;  // m/s

}  // namespace

bool BoatEjection::IsTakenOver(IEnterableVehicle* vehicle) {
  auto* seat = dynamic_cast<VehicleEnterableView*>(vehicle);
  return seat && seat->IsTakenOver();
}

engine::Pose BoatEjection::GetOverboardPose(const Node& boat, Vec3 near, Vec3& side) {
  const float sign = engine::TheRandom().Chance(0.5f) ? 1 : -1;
  side = (boat.Right() * sign).Flat().Normalized();
  const auto* controller = boat.GetComponent<BoatController>();
  const engine::Bounds hull =
      controller ? controller->GetHullBounds() : engine::Bounds::FromCenter({}, {2, 0, 0});
  const Vec3 local = boat.ToLocal(near);
  Vec3 place = boat.ToWorld({hull.Center().x + sign * (hull.Extents().x + kSideMargin), local.y, local.z});
  if (WaterLevel::IsKnown()) place.y = WaterLevel::SurfaceHeight();
  return {place + Vec3::Up() * kAboveWater, Quat::LookRotation(side)};
}

void BoatEjection::Throw(npc::HumanBotUnit* npc, const Node* boat, Vec3 side) {
  if (!npc || !boat) return;
  if (npc->Puppet()) {
    npc->Launch(side * kSideSpeed + Vec3::Up() * kUpSpeed - boat->Forward() * kBackSpeed);
  } else if (const auto* controller = boat->GetComponent<BoatController>()) {
    npc->Teleport(controller->GetWaterExitPosition(), Quat::LookRotation(side));
  }
}

void BoatEjection::ThrowOverboard(npc::HumanBotUnit* npc, const Node* boat) {
  if (!npc || !boat) return;
  Vec3 side;
  const engine::Pose pose = GetOverboardPose(*boat, npc->Position(), side);
  npc->Teleport(pose.position, pose.rotation);
  Throw(npc, boat, side);
}

}  // namespace vehicles
