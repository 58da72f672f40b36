#pragma once
// A place that holds a figure: a seat, a saddle, a stand. It says where hands and feet go and where the head
// looks; RiggedActor does it.

#include <vector>

#include "engine/scene/component.h"

namespace player {

class RiggedActor;

enum class RigEffector {
  Body,
  LeftShoulder,
  RightShoulder,
  LeftThigh,
  RightThigh,
  LeftHand,
  RightHand,
  LeftFoot,
  RightFoot
};
enum class RigChain { LeftArm, RightArm, LeftLeg, RightLeg };

// Weights run from 0 to 1.
struct RigItem {
  RigEffector effector = RigEffector::Body;
  engine::Ref<engine::Node> target;
  float positionWeight = 1, rotationWeight = 0;
};

// Where an elbow or a knee points.
struct RigConstraintItem {
  RigChain chain = RigChain::LeftArm;
  engine::Ref<engine::Node> bendGoal;
  float weight = 1;
};

struct RigSettings {
  float maintainHeadRotation = 1;  // the head stays level while the trunk leans
  std::vector<RigItem> items;
  std::vector<RigConstraintItem> constraints;
};

struct RigHeadSettings {
  engine::Ref<engine::Node> target;
  float weight = 0;
  bool HasTarget() const { return weight > 0 && target; }
};

class RigUniversal : public engine::Component {
 public:
  bool isMain = true;               // the driver's
  engine::Ref<engine::Node> pivot;  // where the figure's own node goes: for those who sit, the seat
  float headRoom = 0;  // m from the seat to the roof, under which tall people duck; 0: there is none
  engine::Vec3 door;   // m from the seat to just outside its door; zero: one hops in and out from above
  bool isFollowRequired = true;     // the figure goes along with the pivot
  bool isVelocityRequired = false;  // and its legs walk as the pivot moves
  RigHeadSettings rigHeadSettings;
  RigSettings rigSettings;
  int loopIndex = 0;  // what the figure does there; see RiggedActor
  engine::Ref<RiggedActor> Actor;

  bool IsMain() const { return isMain; }
};

}  // namespace player
