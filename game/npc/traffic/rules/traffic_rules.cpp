#include "game/npc/traffic/rules/traffic_rules.h"

#include "engine/nav/nav_agent.h"
#include "engine/physics/rigid_body.h"
#include "game/npc/spawning/unit_manager.h"
#include "game/npc/units/human_bot_unit.h"
#include "game/player/movement/player_controller.h"
#include "game/player/player_handler.h"
#include "game/vehicles/features/ai/traffic_car_driver_brain.h"

namespace npc {

using engine::Vec3;

TrafficRules::TrafficRules(const Links& links, const std::vector<Vec3>& crossings)
    : _links(links), _policeLines(crossings), _rightOfWay(crossings), _drawAside(crossings) {}

void TrafficRules::Update(const RoleList<StreetRider>& riders, float deltaTime) {
  if ((_untilNext -= deltaTime) <= 0) {
    _untilNext = RightOfWay::kInterval;
    UpdateAll(riders);
  }
  _kerbDrill.StepAside(deltaTime);
}

const engine::Node* TrafficRules::PlayerOnFoot() const {
  return _links.player.IsDriver() ? nullptr : _links.player.GetMovingTransform();
}

void TrafficRules::UpdateAll(const RoleList<StreetRider>& riders) {
  std::vector<vehicles::TrafficCarDriverBrain*> drivers;
  for (const auto& rider : riders)
    drivers.push_back(&static_cast<vehicles::TrafficCarDriverBrain&>(rider->Brain()));
  const std::vector<Siren> sirens = FindSirens();
  _policeLines.Update(drivers, sirens);
  _rightOfWay.Update(drivers, sirens);
  _drawAside.Update(drivers, sirens);

  std::vector<HumanBotUnit*> all = _links.people.Spawned();
  std::erase_if(all, [](const HumanBotUnit* one) { return !one->IsValid(); });
  std::vector<HumanBotUnit*> onFoot = all;
  std::erase_if(onFoot, [](const HumanBotUnit* one) { return !one->IsVisible(); });
  std::vector<RoadManners::Person> people;
  for (const HumanBotUnit* one : onFoot) {
    people.push_back({one->Position(), one->IsAgentReady() ? one->Agent()->Velocity() : Vec3()});
  }
  // Whoever stands in a lane is seen by the cars themselves.
  constexpr float kStrolls = 0.8f;  // m/s
  const engine::Node* player = PlayerOnFoot();
  const player::PlayerController* rig = player ? _links.player.GetPlayerController() : nullptr;
  if (rig && rig->playerVelocity.Flat().Length() > kStrolls)
    people.push_back({player->Position(), rig->playerVelocity.Flat()});
  _manners.Update(drivers, people);
  _kerbDrill.ClearLanes(onFoot, _manners);
  _kerbDrill.WaitAtKerbs(all, _links.streets, _manners);
  _wayRound.Update(drivers, FindThingsInTheWay(riders, onFoot));
}

std::vector<Siren> TrafficRules::FindSirens() const {
  std::vector<Siren> sirens;
  for (const CarUnit* car : _links.cars.Spawned()) {
    const auto* vehicle = car->Transform() ? car->Transform()->GetComponent<vehicles::IVehicle>() : nullptr;
    if (vehicle && vehicle->IsSirenOn())
      sirens.push_back({car->ID(), car->Position(), vehicle->GetRigidBody()->Velocity()});
  }
  return sirens;
}

std::vector<WayRound::Thing> TrafficRules::FindThingsInTheWay(const RoleList<StreetRider>& riders,
                                                              std::span<HumanBotUnit* const> onFoot) const {
  constexpr Vec3 kPerson(0.35f, 0.9f, 0.35f);
  std::vector<WayRound::Thing> things;
  auto isNearTraffic = [&](Vec3 place) {
    return std::ranges::any_of(riders, [&](const auto& rider) {
      return Vec3::Distance(rider->GetPosition(), place) < WayRound::kLookAhead;
    });
  };
  auto isDrivenByTraffic = [&](const CarUnit* car) {
    return std::ranges::any_of(
        riders, [&](const auto& rider) { return rider->CarUnit() == car && rider->HasBrainControl(); });
  };
  for (const CarUnit* car : _links.cars.Spawned()) {
    const auto* body = car->Transform() ? car->Transform()->GetComponent<engine::RigidBody>() : nullptr;
    if (!body || !isNearTraffic(car->Position()) || isDrivenByTraffic(car)) continue;
    things.push_back({car->ID(), vehicles::TrafficBodyBounds::FromBody(*body), body->Velocity()});
  }
  for (const HumanBotUnit* one : onFoot) {
    if (isNearTraffic(one->Position()))
      things.push_back({one->ID(), {one->Position() + Vec3::Up(), kPerson, Vec3::Forward()}, {}, true});
  }
  if (const engine::Node* player = PlayerOnFoot())
    things.push_back({0, {player->Position() + Vec3::Up(), kPerson, Vec3::Forward()}, {}, true});
  return things;
}

}  // namespace npc
