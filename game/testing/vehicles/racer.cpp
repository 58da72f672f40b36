#include "game/testing/vehicles/racer.h"

#include <fmt/format.h>

#include "engine/content/content.h"
#include "engine/math/measures.h"
#include "engine/scene/node.h"
#include "engine/ui/box.h"
#include "engine/ui/scroll.h"
#include "game/core/catalogues/unit_settings.h"
#include "game/minigames/races/races_settings.h"
#include "game/npc/spawning/spawn_manager.h"
#include "game/npc/units/car_unit.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/objects/game_objects.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/state/inventory/items.h"
#include "game/state/modes/player_machine.h"
#include "game/vehicles/features/garage/manual_spawner_controller.h"
#include "game/vehicles/physics/i_vehicle.h"
#include "game/world/city/city.h"

namespace game::test {

using minigames::RaceSessionPhase;

minigames::RacesHandler& Racer::Races() const {
  return *scene::GamePlayHandler::Instance->Find<minigames::RacesHandler>();
}

void Racer::WaitFor(RaceSessionPhase phase) {
  _game.WaitFor("the race's phase " + engine::NameOf(phase), [&] { return Races().Phase() == phase; });
}

void Racer::UnlockTracks() {
  for (auto* meeting : engine::TheContent().Find<minigames::RacesSettings>("settings/races")->meetings) {
    for (auto& entry : meeting->Tracks)
      Races().Rewards().Progress().GetOrCreateRecord(entry.Track->id).BestStars = 1;
  }
  for (const char* aircraft : {"items/dragonfly", "items/pelican"})
    scene::GamePlayHandler::Instance->InventoryMachine->AddItem(
        engine::TheContent().Find<state::ItemObject>(aircraft), 1);
}

void Racer::WalkIn(minigames::RacingMeetingTransport meeting) {
  const bool isAir = meeting == minigames::RacingMeetingTransport::Air;
  _game.WaitFor("the meeting's ring",
                [] { return scene::GameObjects::GetSceneObject<minigames::RacingTriggerView>() != nullptr; });
  _walker.PutAt(
      _walker.City().Find(isAir ? "race_meeting_airport" : "race_meeting_school").position - Vec3(0, 0, 12),
      0);
  _game.Seconds(0.2);
  _walker.Push({0, 1});
  WaitFor(RaceSessionPhase::Preview);
  _walker.LetGo();
}

void Racer::Start(int trackNumber, const std::string& unit) {
  const std::string track = fmt::format("RaceTrackItem_{}", trackNumber);
  engine::Node& item = _game.WaitForElement(track);
  item.GetInParents<engine::ScrollView>()->ScrollTo(item.Require<engine::Box>(), true);
  _game.Seconds(0.1);
  _game.Tap(track);
  _game.Tap("ChooseVehicle");
  _game.Tap(fmt::format("RaceVehicleItem_{}", engine::TheContent().Find<core::UnitSettings>(unit)->id));
  _game.Tap("StartRace");
  WaitFor(RaceSessionPhase::Countdown);
}

Vec3 Racer::PointAhead(float metres) const {
  const auto& sections = Session().Route().Sections;
  size_t index = size_t(Session().PlayerProgress()->PassedGates());
  float along = sections[index].Length() - Session().PlayerTargetDistance() + metres;
  while (along > sections[index].Length() && index + 1 < sections.size()) along -= sections[index++].Length();
  return sections[index].GetPosition(along) +
         sections[index].ApproachDirection() * std::max(along - sections[index].Length(), 0.0f);
}

float Racer::FreeLane() const {
  constexpr float kAlongside = -5, kAhead = 35, kRoom = 2.8f;  // metres
  const Vec3 middle = PointAhead(0), ahead = (PointAhead(5) - middle).Flat().Normalized();
  const Vec3 right = Vec3::Cross(Vec3::Up(), ahead);
  const float now = Vec3::Dot(driver.Position() - middle, right);
  auto cost = [&](float lane) {
    float sum = std::fabs(lane - now) + 1.2f * std::fabs(lane);
    for (const npc::CarUnit* car :
         scene::GamePlayHandler::Instance->Find<npc::SpawnManager>()->Car.Spawned()) {
      const float along = Vec3::Dot(car->Position() - middle, ahead),
                  across = Vec3::Dot(car->Position() - middle, right);
      if (car->Vehicle() == driver.Vehicle() || along < kAlongside || along > kAhead) continue;
      const bool cutsAcross = along < 10 && (across - now) * (across - lane) < 0;
      sum += 20 * std::max(kRoom - std::fabs(across - lane), 0.0f) + (cutsAcross ? 50 : 0);
    }
    return sum;
  };
  return std::ranges::min({0.0f, 1.5f, -1.5f, 3.0f, -3.0f, 4.5f, -4.5f}, {}, cost);
}

void Racer::DriveOn(float kmh) {
  constexpr float kLookAhead = 14, kBrakingWay = 45, kCornerSpeed = 42;
  const Vec3 aim = PointAhead(kLookAhead),
             right = Vec3::Cross(Vec3::Up(), PointAhead(kLookAhead + 1) - aim).Normalized();
  const Vec3 way = (aim + right * FreeLane() - driver.Position()).Flat(),
             later = (PointAhead(kBrakingWay) - PointAhead(kBrakingWay - 5)).Flat();
  const float bend = Vec3::Angle(engine::Quat::Yaw(driver.Yaw()).Forward(), later);
  driver.Steer(engine::Clamp(engine::DeltaAngle(driver.Yaw(), YawOf(way)) / 30, -1.0f, 1.0f));
  const float tooFast = driver.Speed() - engine::Lerp(kmh, kCornerSpeed, (bend - 15) / 45);
  driver.Pedal(tooFast < 0 ? "Gas" : tooFast > 4 ? "Reverse" : nullptr);
}

bool Racer::Race(float kmh, int gates) {
  constexpr float kAirLookAhead = 40;  // metres
  auto isOnHisWay = [&] {
    return Races().Phase() == RaceSessionPhase::Racing && Session().PlayerProgress()->PassedGates() < gates;
  };
  WaitFor(RaceSessionPhase::Racing);
  const bool isAir = Session().Track().Transport() == minigames::RacingMeetingTransport::Air;
  while (isOnHisWay() && Session().ElapsedTime() < 90.0f * float(Session().Track().MaxDuration)) {
    if (Session().CanRecoverPlayer()) {
      pilot.LetGo();
      _game.Tap("Recover");
      continue;
    }
    isAir ? pilot.FlyTowards(PointAhead(kAirLookAhead), kmh) : DriveOn(kmh);
    _walker.Frame();
  }
  pilot.LetGo();
  if (Races().Phase() == RaceSessionPhase::Results) WaitForResults();
  return Races().Session() && (Session().Result() || Session().PlayerProgress()->PassedGates() >= gates);
}

void Racer::WaitForResults() {
  WaitFor(RaceSessionPhase::Results);
  _game.Seconds(0.6);
}

void Racer::Leave() {
  _game.Tap("LeaveRace");
  _game.Tap("ConfirmLeave");
  WaitFor(RaceSessionPhase::Idle);
}

void Racer::LeaveVehicle() {
  if (!driver.Vehicle()) return;
  scene::GamePlayHandler& game = *scene::GamePlayHandler::Instance;
  npc::CarUnit* unit =
      game.Find<npc::SpawnManager>()->Car.GetInstanceById(driver.Vehicle()->GetTransform()->ObjectId());
  game.PlayerMachine->TryLeaveVehicle(state::VehicleExitReason::MiniGameVehicleReplace);
  game.ManualSpawnerController->ReleaseVehicle(unit);
  _walker.PutAt(_walker.City().Find("home_exit"));
}

}  // namespace game::test
