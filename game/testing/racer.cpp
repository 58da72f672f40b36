/*
 * Takes the player through a race meeting: into the ring, through the menus, round the track and
 * out again. Its steps wait for the race's phases, Preview after WalkIn, Countdown after Start,
 * Racing at the head of Race and Idle after Leave, so they are to be called in that order. Race
 * then steers and works the pedals anew for each frame from points further along the route.
 */
#include "game/testing/racer.h"

#include <fmt/format.h>

#include "engine/content/content.h"
#include "engine/scene/node.h"
#include "game/core/catalogues/unit_settings.h"
#include "game/minigames/races/races_settings.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/objects/game_objects.h"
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
  for (auto& entry : engine::TheContent().Find<minigames::RaceMeetingData>("races/school_parking")->Tracks) {
    // Written straight into the progress, so a better result already there falls to one star.
    Races().Rewards().Progress().GetOrCreateRecord(entry.Track->id).BestStars = 1;
  }
}

void Racer::WalkIn() {
  _game.WaitFor("the meeting's ring",
                [] { return scene::GameObjects::GetSceneObject<minigames::RacingTriggerView>() != nullptr; });
  _walker.PutAt(_walker.City().Find("race_meeting_school").position - Vec3(0, 0, 12), 0);
  _game.Seconds(0.2);
  _walker.Push({0, 1});
  WaitFor(RaceSessionPhase::Preview);
  _walker.LetGo();
}

void Racer::Start(int trackNumber, const std::string& unit) {
  _game.Tap(fmt::format("RaceTrackItem_{}", trackNumber));
  _game.Tap("ChooseVehicle");
  _game.Tap(fmt::format("RaceVehicleItem_{}", engine::TheContent().Find<core::UnitSettings>(unit)->id));
  _game.Tap("StartRace");
  WaitFor(RaceSessionPhase::Countdown);
}

bool Racer::Race(float kmh, int gates) {
  constexpr float kLookAhead = 14, kBrakingWay = 45, kCornerSpeed = 42;
  auto isOnHisWay = [&] {
    // The phase is asked first, because Session() dereferences a session that need not exist
    // outside a race.
    return Races().Phase() == RaceSessionPhase::Racing && Session().PlayerProgress()->PassedGates() < gates;
  };
  auto pointAhead = [&](float metres) {
    const auto& sections = Session().Route().Sections;
    size_t index = size_t(Session().PlayerProgress()->PassedGates());
    // Measured from the start of the current section: if it is 60 long and its gate 10 away, 14
    // ahead gives 64, which the loop turns into 4 on the next section.
    float along = sections[index].Length() - Session().PlayerTargetDistance() + metres;
    while (along > sections[index].Length() && index + 1 < sections.size())
      along -= sections[index++].Length();
    // After the last section the rest runs straight on, so there is still a point to steer for at
    // the finish.
    return sections[index].GetPosition(along) +
           sections[index].ApproachDirection() * std::max(along - sections[index].Length(), 0.0f);
  };
  WaitFor(RaceSessionPhase::Racing);
  while (isOnHisWay() && Session().ElapsedTime() < 90.0f * float(Session().Track().MaxDuration)) {
    if (Session().CanRecoverPlayer()) {
      driver.LetGo();
      _game.Tap("Recover");
      continue;
    }
    const Vec3 way = (pointAhead(kLookAhead) - driver.Position()).Flat(),
               later = (pointAhead(kBrakingWay) - pointAhead(kBrakingWay - 5)).Flat();
    const float bend = Vec3::Angle(engine::Quat::Yaw(driver.Yaw()).Forward(), later);
    // Full lock at 30 degrees off, half at 15.
    driver.Steer(engine::Clamp(
        engine::DeltaAngle(driver.Yaw(), std::atan2(way.x, way.z) * engine::kRadToDeg) / 30, -1.0f, 1.0f));
    // The sharper the bend ahead, the lower the speed: at 120 km/h, a bend of 45 degrees aims for
    // 68 and one of 60 for 42. Up to 4 too fast he merely coasts, which keeps him from switching
    // between gas and reverse.
    const float tooFast = driver.Speed() - engine::Lerp(kmh, kCornerSpeed, (bend - 15) / 45);
    driver.Pedal(tooFast < 0 ? "Gas" : tooFast > 4 ? "Reverse" : nullptr);
    _walker.Frame();
  }
  driver.LetGo();
  return Races().Session() && (Session().Result() || Session().PlayerProgress()->PassedGates() >= gates);
}

void Racer::Leave() {
  _game.Tap("LeaveRace");
  _game.Tap("ConfirmLeave");
  WaitFor(RaceSessionPhase::Idle);
}

}  // namespace game::test
