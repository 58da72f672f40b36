#include "game/wanted/police/arrest_guards.h"

#include "engine/engine.h"
#include "game/core/base/tags_layers.h"
#include "game/core/catalogues/unit_settings.h"
#include "game/npc/model/person_animator.h"
#include "game/npc/units/human_bot_unit.h"
#include "game/player/player_handler.h"
#include "game/wanted/police/police_unit_registry.h"

namespace wanted {

using engine::Quat;
using engine::Vec3;

void ArrestGuards::Gather() {
  constexpr float kNear = 25,
                  kAtOnce = 12;  // m; as the picture changes, nobody sees that they were elsewhere
  constexpr int kUntilDismissed = -1;
  Dismiss();
  engine::Node& player = _world.player.GetActorAnimator()->GetNode();
  _place = player.Position();
  std::vector<Officer> near;
  for (const Officer& officer : _units.PedestriansReserve()) {
    if (officer->CanMove() && !officer->IsOnBoatDeck() &&
        Vec3::Distance(officer->GetPosition(), player.Position()) < kNear)
      near.push_back(officer);
  }
  for (const Vec3 place : FindPlaces(player)) {
    if (near.empty()) break;
    auto away = [place](const Officer& officer) { return Vec3::Distance(officer->GetPosition(), place); };
    const auto nearest = std::ranges::min_element(near, {}, away);
    npc::HumanBotUnit& unit = *(*nearest)->HumanBotUnit();
    if (away(*nearest) < kAtOnce)
      unit.Teleport(place, Quat::LookRotation((player.Position() - place).Flat()));
    unit.SetWanderType(npc::WanderType::Destination);
    unit.SetDestinationPosition(place);
    unit.RotateTowards(&player, kUntilDismissed);
    _guards.push_back(*nearest);
    near.erase(nearest);
  }
}

// Beside him, then behind him: who films him sees his face.
std::vector<Vec3> ArrestGuards::FindPlaces(const engine::Node& player) const {
  constexpr float kSides[] = {100, -100, 140, -140, 180}, kDistances[] = {1.4f, 2.4f};  // degrees, m
  constexpr float kOff = 0.4f, kChest = 1.2f;                                           // m
  const auto obstacles =
      engine::LayerMask(core::TagsLayers::WorldLayers | core::TagsLayers::GetVehiclesLayer());
  std::vector<Vec3> places;
  for (float distance : kDistances) {
    for (float side : kSides) {
      const Vec3 wanted = player.Position() + Quat::Yaw(side) * player.Forward() * distance;
      const Vec3 chest = Vec3::Up() * kChest;
      Vec3 place;
      if (_world.paths.GetNearestGroundPedestrianPosition(wanted, place, kOff) &&
          !engine::ThePhysics().Linecast(player.Position() + chest, place + chest, obstacles))
        places.push_back(place);
    }
  }
  return places;
}

// Helicopters would fall, and nobody stands in the way of boats.
bool ArrestGuards::KeepsWaiting(const npc::PoliceRider& rider) const {
  constexpr float kNear = 40;  // m
  return _place && !rider.IsBoat() && rider.GetTemplate()->unitCategory != core::UnitCategory::Helicopter &&
         Vec3::Distance(rider.GetPosition(), *_place) < kNear;
}

void ArrestGuards::Dismiss() {
  _place.reset();
  for (const auto& guard : std::exchange(_guards, {})) {
    const Officer officer = guard.lock();
    if (!officer || !officer->IsActive() || officer->TargetMode() != PoliceTargetMode::Neutral) continue;
    npc::HumanBotUnit& unit = *officer->HumanBotUnit();
    unit.StopRotateTowards();
    unit.SetWanderDynamic();
    unit.UpdateDynamicWanderPosition();
  }
}

}  // namespace wanted
