#pragma once
// What the agents share: turns at searching, and knowing of each other and of obstacles.

#include <deque>
#include <vector>

#include "engine/math/vec.h"

namespace engine {

class NavAgent;
class NavObstacle;

class NavCrowd {
 public:
  static constexpr int kSearchesPerFrame = 4;

  void Add(NavAgent& agent) { _agents.push_back(&agent); }
  void Remove(NavAgent& agent);
  void Add(NavObstacle& obstacle);
  void Remove(NavObstacle& obstacle);
  const std::vector<NavObstacle*>& Obstacles() const { return _obstacles; }

  void RequestSearch(NavAgent& agent);
  // The first call in a frame runs the searches whose turn it is and looks where everybody stands.
  void BeginFrame(int frame);

  // The velocity that leads past boxes and people instead of `wanted`. `target` is the agent's next corner.
  Vec3 Steer(const NavAgent& agent, Vec3 wanted, Vec3 target) const;
  // How far the agent must move to stand in nobody and nothing.
  Vec3 Overlap(const NavAgent& agent) const;

 private:
  struct Disc {
    const NavAgent* agent;  // null for an obstacle, which gives no way
    Vec3 feet, velocity;
    float radius, height;
  };
  struct Box {
    Pose pose;
    Vec3 half;
  };
  Vec3 RoundBoxes(const NavAgent& agent, Vec3 feet, Vec3 target) const;

  std::vector<NavAgent*> _agents;
  std::vector<NavObstacle*> _obstacles;
  std::deque<NavAgent*> _searches;
  std::vector<Disc> _discs;
  std::vector<Box> _boxes;
  int _frame = -1;
};

}  // namespace engine
