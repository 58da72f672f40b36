/*
 * Moves the parts of a suspension along with its wheels, once a frame. A hub takes the rim's pose,
 * other parts turn or stretch towards a point on connectObj, and an axle connector is laid between
 * two wheels. OnStarted notes the length and scale at rest, against which Reach stretches.
 */
#include "game/vehicles/physics/dynamics/wheels/suspension_part.h"

#include "engine/scene/node.h"
#include "game/vehicles/physics/dynamics/wheels/suspension.h"
#include "game/vehicles/physics/dynamics/wheels/wheel.h"

namespace vehicles {

using engine::Node;
using engine::Quat;
using engine::Vec3;

void SuspensionPart::OnStarted() {
  initialConnectPoint = connectPoint;
  if (suspension) suspension->movingParts.push_back(this);
  if (isHub || !connectObj) return;
  // The lower limit keeps Reach from dividing by zero when the part starts on its connect point.
  _initialDist = std::max(Vec3::Distance(GetNode().Position(), connectObj->ToWorld(connectPoint)), 0.01f);
  _initialScale = GetNode().LocalScale();
}

void SuspensionPart::OnUpdate() {
  if (isHub && !solidAxle) {
    FollowRim();
  } else if (connectObj) {
    Reach();
  }
  // Runs last, so its pose replaces the one that Reach has set.
  if (solidAxleConnector && wheel1 && wheel2 && wheel1->Connected && wheel2->Connected) SpanWheels();
}

void SuspensionPart::FollowRim() {
  const Node& rim = *suspension->wheel->Rim;
  GetNode().SetPose(rim.Position(), Quat::LookRotation(rim.Forward(), suspension->GetNode().Up()));
  LeanWithCaster();
}

void SuspensionPart::Reach() {
  Node& node = GetNode();
  Vec3 way = connectObj->ToWorld(connectPoint) - node.Position();
  if (rotate) {
    node.SetRotation(
        Quat::LookRotation(way, solidAxle ? node.Parent()->Forward() : suspension->GetNode().Up()));
    if (!solidAxle) LeanWithCaster();
  }
  // Scales from the start, not from the last frame, so nothing adds up: 0.5 m at rest and 0.6 m
  // now give 1.2 times the first z scale.
  if (stretch) node.SetLocalScale(_initialScale * Vec3(1, 1, way.Length() / _initialDist));
}

void SuspensionPart::SpanWheels() {
  auto end = [](const Wheel& wheel) {
    return wheel.Rim->ToWorld({0, 0, -wheel.SuspensionParent->pivotOffset});
  };
  Vec3 first = end(*wheel1), second = end(*wheel2);
  Vec3 along = invertRotation ? second - first : first - second;
  GetNode().SetPose((first + second) * 0.5f, Quat::LookRotation(along, GetNode().Parent()->Up()));
}

void SuspensionPart::LeanWithCaster() {
  Vec3 angles = GetNode().LocalRotation().Euler();
  angles.z = suspension->flippedSideFactor * -suspension->casterAngle;
  GetNode().SetLocalRotation(Quat::FromEuler(angles));
}

}  // namespace vehicles
