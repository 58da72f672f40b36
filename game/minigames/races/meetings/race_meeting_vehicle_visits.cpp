// The people of a meeting at its vehicles.

#include "engine/base/rng.h"
#include "engine/engine.h"
#include "engine/scene/node.h"
#include "game/core/catalogues/spawn_volume.h"
#include "game/minigames/races/meetings/race_meeting_npc_controller.h"
#include "game/npc/units/car_unit.h"
#include "game/npc/units/human_bot_unit.h"
#include "game/vehicles/features/seats/i_enterable_vehicle.h"
#include "game/vehicles/physics/i_vehicle.h"

namespace minigames {

using engine::TheRandom;
using engine::Vec3;
using Self = RaceMeetingNpcController;

namespace {

constexpr int kTurnSeconds = 2;
// Extents are half sizes, so a vehicle 4 m long lets people go 1.5 m either way from its middle.
constexpr float kInspectedShare = 0.75f;  // of a vehicle's length

// Starts the list at a random element and keeps its order: a, b, c may become b, c, a. Each
// element is thus still tried once. Works on a copy, so the caller's list stays as it was.
template <class T>
std::vector<T> FromAnywhere(std::vector<T> list) {
  std::ranges::rotate(list, list.begin() + TheRandom().Range(0, int(list.size())));
  return list;
}

// A vehicle without a box is treated as a point at its position, and people then stand
// VehicleDistance from that.
core::SpawnVolume BoxOf(const npc::CarUnit& vehicle) {
  return core::SpawnVolume::TryCreate(vehicle.Transform(), vehicle.Position(), vehicle.Rotation(), 0)
      .value_or(core::SpawnVolume{vehicle.Position(), {}, {}});
}

// 1 to its right, -1 to its left.
float SideOf(const npc::CarUnit& vehicle, Vec3 point) {
  return vehicle.Transform()->ToLocal(point).x < 0 ? -1 : 1;
}

}  // namespace

bool Self::IsParked(const Vehicle& vehicle) const {
  // These come first because the reads below need a vehicle that is there.
  if (!vehicle || !vehicle->IsSpawned() || !vehicle->Transform() || !vehicle->Transform()->IsActive())
    return false;
  return !vehicle->IsDead() && !vehicle->EnterableVehicle()->HasDriver() &&
         vehicle->Vehicle()->GetSpeed() <= _settings.MaxVehicleSpeedKmh &&
         (vehicle->Position() - _center).Flat().Length() <= _settings.ActivityRadius;
}

// Measured from the side of the box: with a half width of 1 m and a VehicleDistance of 0.8 m the
// point lies 1.8 m from the middle line. The height is the vehicle's own, not that of the box's
// centre.
Vec3 Self::SidePoint(const npc::CarUnit& vehicle, float side, float along) const {
  const core::SpawnVolume box = BoxOf(vehicle);
  const Vec3 point =
      box.Center + vehicle.Rotation() * Vec3(side * (box.Extents.x + _settings.VehicleDistance), 0, along);
  return {point.x, vehicle.Position().y, point.z};
}

bool Self::TryVisitVehicles() {
  // Those of the last conversation come first, and as TryLineUp gives out spots in this order,
  // they end up side by side.
  Group visitors = _companions;
  for (Participant& participant : _participants) {
    if (std::ranges::count(visitors, &participant) == 0) visitors.push_back(&participant);
  }
  std::erase_if(visitors, [](const Participant* visitor) { return !visitor->CanAct(); });
  if (visitors.empty() || _vehicles.empty()) return false;

  const RaceMeetingVehicleActivitiesSettings& kinds = _settings.VehicleActivities;
  // The chances are weights and needn't add up to 1. With 0.5, 0.3 and 0.2, a roll below 0.5 sends
  // all together, one below 0.8 a single visitor, and the rest send them separately.
  const float roll =
      TheRandom().Value() * (kinds.TogetherChance + kinds.SingleVisitorChance + kinds.SeparateChance);
  // The attempt stands last because it already sends people off. If it fails, the roll is still
  // below TogetherChance, and so a single visitor goes instead.
  _talkTogether = visitors.size() > 1 && roll < kinds.TogetherChance && TryVisitTogether(visitors);
  if (!_talkTogether) {
    const bool separately = roll >= kinds.TogetherChance + kinds.SingleVisitorChance;
    for (Participant* visitor : FromAnywhere(visitors)) {
      if (TryVisitAlone(*visitor) && !separately) break;
    }
  }
  if (_active.empty()) return false;
  _activity = Activity::WalkingToVehicle;
  _visitVehiclesNext = false;
  // The last to leave may wait this long before he starts, and needs the full time to walk after
  // that.
  _remaining = _settings.MoveTimeout + std::max(kinds.DepartureDelay.max, 0.0f);
  return true;
}

bool Self::TryVisitTogether(const Group& visitors) {
  Vec3 middle;
  for (const Participant* visitor : visitors) middle += visitor->Unit->Position() / float(visitors.size());
  // The side nearer to the group's average position is tried first, then the other, before the
  // next vehicle.
  for (const Vehicle& vehicle : FromAnywhere(_vehicles)) {
    if (!IsParked(vehicle)) continue;
    const float side = SideOf(*vehicle, middle);
    if (TryLineUp(visitors, vehicle, side) || TryLineUp(visitors, vehicle, -side)) return true;
  }
  return false;
}

// Finds a spot for everybody before anyone moves, so that a failure leaves the group free for the
// other side.
bool Self::TryLineUp(const Group& visitors, const Vehicle& vehicle, float side) {
  float spacing = _settings.ConversationDistance;
  for (const Participant* visitor : visitors) spacing = std::max(spacing, 2 * visitor->Radius());
  std::vector<Vec3> spots;
  for (const Participant* visitor : visitors) {
    // Centres the row on the vehicle: with a spacing of 1 m, three people stand at -1, 0 and 1,
    // and two at -0.5 and 0.5.
    const float along = spacing * (float(spots.size()) - float(visitors.size() - 1) / 2);
    const auto spot = FindDestination(*visitor, SidePoint(*vehicle, side, along));
    if (!spot) return false;
    // A path may end a little off the wanted point, which can bring two spots closer than the
    // spacing.
    for (size_t other = 0; other < spots.size(); ++other) {
      if ((spots[other] - *spot).Flat().Length() < visitor->Radius() + visitors[other]->Radius())
        return false;
    }
    spots.push_back(*spot);
  }
  for (size_t i = 0; i < spots.size(); ++i) BeginMove(*visitors[i], spots[i], vehicle, 0);
  return true;
}

bool Self::TryVisitAlone(Participant& visitor) {
  for (const Vehicle& vehicle : FromAnywhere(_vehicles)) {
    // Passes over the vehicle that the visitor before him was sent to, so that the two don't
    // follow each other.
    if (!IsParked(vehicle) || (!_active.empty() && _active.back()->Vehicle == vehicle)) continue;
    const float nearSide = SideOf(*vehicle, visitor.Unit->Position());
    for (float side : {nearSide, -nearSide}) {
      if (auto spot = FindFreeDestination(visitor, SidePoint(*vehicle, side, 0))) {
        // The first sets off at once and the later ones after a random delay, so they don't all
        // start in step.
        BeginMove(visitor, *spot, vehicle,
                  _active.empty() ? 0 : Duration(_settings.VehicleActivities.DepartureDelay));
        return true;
      }
    }
  }
  return false;
}

// Everybody has arrived by now. Each gets a pause of his own, so that they don't move along in
// unison.
void Self::BeginInspection() {
  _activity = Activity::AtVehicle;
  _remaining = Duration(_settings.VehicleIdleDuration);
  for (Participant* participant : _active) {
    participant->Unit->RotateTowards(participant->Vehicle->Position(), kTurnSeconds);
    participant->InspectionRemaining = Duration(_settings.VehicleActivities.InspectionPause);
  }
}

// Either he is walking a step, and this sees him to its end, or he stands, and after each pause
// may start another one. UpdateFrame has found his vehicle parked just before.
void Self::Inspect(Participant& participant, float deltaTime) {
  const RaceMeetingVehicleActivitiesSettings& settings = _settings.VehicleActivities;
  const npc::CarUnit& vehicle = *participant.Vehicle;
  if (!participant.Arrived) {
    if (Advance(participant, deltaTime)) participant.Unit->RotateTowards(vehicle.Position(), kTurnSeconds);
    return;
  }
  if ((participant.InspectionRemaining -= deltaTime) > 0) return;
  participant.InspectionRemaining = Duration(settings.InspectionPause);
  if (!TheRandom().Chance(settings.InspectionChance)) return;

  const Vec3 here = participant.Unit->Position();
  const float step = settings.InspectionStepDistance.Random() * (TheRandom().Chance(0.5f) ? -1.0f : 1.0f);
  const float limit = kInspectedShare * BoxOf(vehicle).Extents.z,
              offset = vehicle.Transform()->ToLocal(here).z;
  // Tries the chosen way, then the opposite one. At 1.2 m with a step of 0.6 and a limit of 1.5,
  // the first is cut to 1.5 and the second gives 0.6.
  for (float along : {offset + step, offset - step}) {
    const auto spot = FindFreeDestination(
        participant, SidePoint(vehicle, SideOf(vehicle, here), std::clamp(along, -limit, limit)));
    // So short a step would be over almost as soon as it began.
    if (!spot || (*spot - here).Flat().Length() <= 2 * _settings.ArrivalDistance) continue;
    participant.Destination = *spot;
    // Not BeginMove, which would enter him in _active a second time.
    return SetOff(participant);
  }
}

}  // namespace minigames
