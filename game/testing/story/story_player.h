#pragma once
// Somebody who plays the story. He walks up to people and things and drives by touches; over long ways he is put near
// his goal, the police let him go, and his enemies fall when he gets there.
//
//   GameRun game;
//   StoryPlayer::BeginAt(4);
//   StoryPlayer player(game);
//   player.PlayUntil("m5_fight");
//   player.PlayMission();

#include <functional>
#include <string>

#include "game/testing/driver.h"
#include "game/testing/jobs/job_shift.h"
#include "game/testing/walker.h"

namespace story {
class AbstractMissionData;
class IMission;
class MissionCheckpointsData;
class MissionFoodData;
class MissionHostageData;
class MissionStealVehicleData;
class MissionsHandler;
struct MissionContext;
}  // namespace story

namespace game::test {

// For a test that the first mission would disturb: no goal, no marker, no Marla. Call it right after making the GameRun.
void KeepStoryAway();
// The same as a fixture's member, between its GameRun and its Walker.
struct WithoutStory {
  WithoutStory() { KeepStoryAway(); }
};

story::IMission* CurrentStoryStep();  // null between two missions
// The button of this step's food at a stand.
std::string FoodButton(const story::MissionFoodData& step);

class StoryPlayer : public Walker {
 public:
  static void BeginAt(int missionIndex);  // before the game's first frame
  explicit StoryPlayer(engine::test::GameRun& game);

  story::MissionsHandler& Missions() const;
  const story::MissionContext& Context() const;
  story::IMission* Step() const { return CurrentStoryStep(); }
  std::string StepId() const;
  int MissionsWon() const;
  void WaitForStep();

  // Whatever does not come off in time ends the test.
  void PlayStep();
  void PlayUntil(const std::string& stepId);
  void PlayMission();  // until its reward has been shown

  void Approach(Vec3 goal, float distance);  // puts him there, looking at it

  // Told whenever there is something to see.
  std::function<void(const std::string& what)> onSight = [](const std::string&) {};
  Driver driver;

 private:
  Vec3 Place(const core::WorldId* id) const;
  void Talk(const story::AbstractMissionData& step);
  void Collect(const story::AbstractMissionData& step);
  void Race(const story::MissionCheckpointsData& step);
  void Steal(const story::MissionStealVehicleData& step);
  void Fight(const story::AbstractMissionData& step);
  void Escort(const story::MissionHostageData& step);
  void BeginJob(const char* vehicle);
  void BeginCooking();
  void BakePizzas();
  void Work(const std::function<void()>& nextMove);
  void DriveTaxi();
  void DriveAmbulance();
  void HuntCriminals();
  void LookDownForUse();
  void TakeCard(const std::string& card);  // by its item
  void UseTarget(const story::AbstractMissionData& step);
  void BuyFood(const story::MissionFoodData& step);
  void TakeCar(Vec3 at, float yaw);
  void DriveByRoad(Vec3 goal);
  void LoseThePolice();
  void Insist(bool happened, const char* what) const;

  engine::test::GameRun& _run;
  std::optional<JobShift> _shift;
};

}  // namespace game::test
