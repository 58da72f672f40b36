#pragma once
// Bends a posed body towards places of the world: a hand onto a wheel, a head towards a sight, a whole pose
// onto another one. Call these after the bones have been posed (OnLateUpdate); each frame anew.
// A weight runs from 0 (nothing changes) to 1 (all the way).

#include <vector>

#include "engine/base/object.h"
#include "engine/math/vec.h"

namespace engine {

class Node;

// An arm or a leg: each bone hangs on the one before it.
struct Limb {
  Node &upper, &lower, &end;
};

// Turns the upper and the lower bone so that the end comes to the target, or as near as the limb reaches.
// The elbow or knee points towards `bend`, a direction of the world.
void SolveTwoBones(const Limb& limb, Vec3 target, Vec3 bend, float weight = 1);

// Turns a head, whose face looks along its z, towards a place. It goes no farther than `mostDegrees` from where
// `body` faces.
void TurnHead(Node& head, const Quat& body, Vec3 target, float weight = 1, float mostDegrees = 70);

// Gives the bones of one figure the pose of those of the same name in another.
class PoseCopy {
 public:
  PoseCopy() = default;
  PoseCopy(const std::vector<Ref<Node>>& bones, const Node& sourceRoot);
  void Apply(float weight) const;  // bones that are gone are left out

 private:
  struct Pair {
    Ref<Node> bone, source;
  };
  std::vector<Pair> _pairs;
};

}  // namespace engine
