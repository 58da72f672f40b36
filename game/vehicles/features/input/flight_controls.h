#pragma once
// What lever and stick of the touch controls ask of an aircraft.

#include "engine/math/vec.h"

namespace vehicles {

class HelicopterController;
class SimpleAirPlaneController;

// In the middle a helicopter's lever keeps the height; towards its ends it climbs and sinks.
struct LiftLever {
  static constexpr float kMiddle = 0.08f;  // share of the way that still counts as the middle
  static constexpr float kMostClimb = 18;  // m/s
  static float InputFor(const HelicopterController& helicopter, float lever);
  static float PositionFor(float climb);  // m/s
  // Where it stands for what the helicopter does now.
  static float PositionFor(const HelicopterController& helicopter);
};

// What a stick that is let go of still asks for, until the wings are level and it neither climbs nor dives steeply: x
// rolls to the right, y lowers the nose. Nothing on the ground.
engine::Vec2 Levelling(const SimpleAirPlaneController& plane);

}  // namespace vehicles
