#pragma once
// The limbs of a body as a ragdoll needs them: a person's, a beast's, a giant's. All sizes are in metres, for a figure
// whose scale is 1; the limbs follow that scale, also when it changes later.

#include <string>
#include <vector>

#include "engine/base/object.h"
#include "engine/scene/node.h"

namespace npc {

struct LimbPlan {
  engine::Ref<engine::Node> bone;  // moves the limb while it stands, and is moved by it once it is limp
  engine::Vec3 joint;              // where that bone rests, unturned, in the figure's space
  int parent = -1;                 // the limb that it hangs on; that one comes first
  float mass = 5;                  // kg
  engine::Vec3 from, to;           // the bone's space: the middles of a capsule's round ends
  float radius = 0.1f;
  engine::Vec3 box;              // of another size than 0: a box in the middle between the two instead
  engine::Vec3 middle;           // degrees: the turn in the middle of the joint's play
  float swing = 40, twist = 25;  // round that middle; without a twist it is a hinge about x
  std::string area = "Body";     // what the damage of a hit goes by: Head, Body, Arm or Leg
};

struct BodyPlan {
  engine::Ref<engine::Node> figure;              // its scale is the body's
  std::vector<engine::Ref<engine::Node>> bones;  // all that a pose turns
  std::vector<LimbPlan> limbs;                   // the trunk first
  size_t chest = 0, head = 0;                    // among them
  float lyingHeight = 0.14f;                     // of the trunk's joint while it lies on the ground
  bool standsUpright = true;                     // as people do; others lie along the way they face
};

}  // namespace npc
