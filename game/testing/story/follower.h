#pragma once
// A player who does not know the story. He reads the tips and his goal, follows the line, the arrow and the signs over
// heads, and has nothing but his fingers: nobody puts him anywhere, and he can be hurt, arrested and late. He hears
// every line to its end, knows no cover in a fight, and his hand shakes a little.
//
//   GameRun game;
//   BeginAsNewPlayer();
//   Follower player(game);                     // he watches the intro
//   EXPECT_TRUE(player.PlayUntil([&] { return player.MissionsWon() == 3; }, 600)) << player.Where();

#include <functional>

#include "engine/base/rng.h"
#include "engine/scene/node.h"
#include "game/testing/jobs/cook.h"
#include "game/testing/story/pupil.h"
#include "game/testing/story/wayfinder.h"

namespace story {
class AbstractMissionData;
class MissionFoodData;
}  // namespace story

namespace game::test {

class Follower : public Pupil {
 public:
  explicit Follower(engine::test::GameRun& game, uint64_t seed = 1);

  // The next small thing: a frame of walking or driving, a tap, a shot, a step of the tutorial. Without a goal he
  // stands for a frame. He may be handed the game in any state, but does not outlive its scene.
  void Act();
  bool PlayUntil(const std::function<bool()>& done, double seconds);

  int MissionsWon() const;
  std::string Goal() const;   // the id of the story's step; empty between two missions
  std::string Where() const;  // for a test that fails

 protected:
  // --- follower.cpp ---
  bool AnswerScreen();
  bool Answer(const char* button);  // false while it does not show
  void Pursue(const story::AbstractMissionData& step);
  bool AskTheWay();
  enum class By { AnyMeans, AnyMeansThrough, CarThrough };  // through: without stopping at the end
  void Travel(By means = By::AnyMeans);
  void WalkOrDrive(const Wayfinder::Path& way, float kmhAtEnd = 0);
  void Meet(const story::AbstractMissionData& step);
  void Use();
  void BuyFood(const story::MissionFoodData& step);
  bool FetchCard();  // false while none is near
  void Steal();
  void MakePizzas();
  void Work(const char* vehicle);
  bool Sees(Vec3 point, float distance) const;

  // --- follower_cars.cpp ---
  engine::Node* FreeCarWithin(float metres, const std::string& unit = {}) const;
  bool GetACar();  // false when there is none to be had just now
  bool CallHisCar();
  void Board(engine::Node& car);
  void LeaveCar();
  bool IsTrafficComing() const;
  void Flee();
  bool SlipAway();  // from an officer who is arresting him

  // --- follower_fights.cpp ---
  bool Fight();  // false while he sees nobody to fight
  bool WreckVans();
  void Attack(Vec3 chest);
  Vec2 Dodge(float enemyDistance) const;  // for the stick
  bool Draw(const char* weapon, const char* ammunition);

 private:
  engine::test::GameRun& _run;
  engine::Rng _random;
  Cook _cook;
  std::string _doing = "waiting";
  engine::Ref<engine::Node> _lastTarget;  // he remembers it when the line goes
  std::string _lastGoal;
  int _wonBefore = 0;  // missions, when he got that goal
  Wayfinder::Path _escape;
  float _enemyBars = 0;
  int _misses = 0;  // shots since he last hurt somebody
  Vec3 _tremor;     // by which his next shot is off, for each metre of its way
  engine::Ref<engine::Node> _givenUpCar;
  bool _hasLoot = false;                                 // sits in the car that he is to steal
  double _nextAsking = 0, _nextCall = 0, _nextShot = 0;  // seconds of game time
};

}  // namespace game::test
