#pragma once
// Finds his way as a player does: he reads the line on the ground and the arrow, walks round what he can see, and
// frees himself when he is stuck. Walking and driving take about a frame a call, so that he can change his mind.
//
//   Wayfinder way(game, walker, driver);
//   while (way.Target()) way.WalkAlong(way.Way());

#include <span>

#include "game/testing/driver.h"

namespace map {
class NavigationArrow;
class NavigationLineRenderer;
}  // namespace map

namespace game::test {

class Wayfinder {
 public:
  using Path = std::vector<Vec3>;

  Wayfinder(engine::test::GameRun& game, Walker& walker, Driver& driver);

  // --- what he sees ---
  engine::Node* Target() const;  // of the line, or else of the arrow; null while neither shows
  Path Way();             // the line from here on; near its end, where it is not drawn, the way that he sees
  Path WayTo(Vec3 goal);  // to something in sight, round what stands between
  static float LengthOf(std::span<const Vec3> way);

  bool StaysOnStreet(std::span<const Vec3> way, float metres) const;

  // --- his fingers ---
  void WalkAlong(std::span<const Vec3> way);
  // He slows down for bends, and has `kmhAtEnd` left where the way ends.
  void DriveAlong(std::span<const Vec3> way, float kmh, float kmhAtEnd);
  void PullOver();  // to the kerb, where there is one
  void LetGo();
  int TimesStuck() const { return _timesStuck; }  // since he last got well ahead
  void BeginAfresh() { _timesStuck = 0; }

 private:
  bool IsStuck(double patience);
  bool MustLetACarPass();
  void StepAside();
  void BackOff(float steering);
  float EvadeWhatIsAhead(Vec3& aim, float kmh) const;  // returns the speed that he then keeps to
  float SafeSpeed(std::span<const Vec3> way, float kmh, float kmhAtEnd) const;

  engine::test::GameRun& _run;
  Walker& _walker;
  Driver& _driver;
  const map::NavigationLineRenderer& _line;
  const map::NavigationArrow& _arrow;
  Path _seenWay;
  Vec3 _seenGoal, _anchor, _stuckAt;
  double _seenTime = -1, _anchorTime = 0, _lastMove = 0, _lastFreeRoad = 0;  // seconds of game time
  int _timesStuck = 0;
};

}  // namespace game::test
