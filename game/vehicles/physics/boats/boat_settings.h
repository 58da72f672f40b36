#pragma once
// How a boat floats, drives and comes to grief. Forces are accelerations, so its mass matters only in a crash.

#include "engine/math/vec.h"

namespace engine {
class Archive;
class Template;
}  // namespace engine

namespace vehicles {

struct BoatBuoyancySettings {
  float waterLineOffset = 0;   // m above the water level: the height that lifts the hull
  float fullLiftDepth = 0.8f;  // m: there a float point lifts twice its share of the weight
  float verticalDamping = 1.5f;
  float waterDrag = 0.3f, waterAngularDrag = 1.5f;
  float uprightTorque = 6;  // for each radian that it leans
  float tiltDamping = 3;
  void Fields(engine::Archive& a);
};

struct BoatEngineSettings {
  float maxSpeed = 70, reverseMaxSpeed = 15;  // km/h
  float acceleration = 7;                     // m/s²
  float turnRate = 60;                        // degrees a second
  float turnResponse = 4;                     // 1/s
  float lowSpeedTurnFactor = 0.35f;           // the share of the turn rate that is left at rest
  float lateralGrip = 2.5f;                   // drag on sliding sideways
  float brakeDrag = 1.5f;
  float minEnginePitch = 0.7f, maxEnginePitch = 1.6f;
  void Fields(engine::Archive& a);
};

struct BoatNitroSettings {
  float duration = 20;  // s that a full tank lasts
  float thrustMultiplier = 1.5f, maxSpeedMultiplier = 1.3f;
  float windFadeInTime = 1.5f, windFadeOutTime = 0.5f;  // s
  void Fields(engine::Archive& a);
};

struct BoatMassSettings {
  engine::Vec3 centerOfMass;
  engine::Vec3 inertiaTensor;  // zero: both follow from its colliders
  void Fields(engine::Archive& a);
};

struct BoatSinkSettings {
  float buoyancyFadeTime = 6;  // s
  float maxSinkSpeed = 0.8f;   // m/s
  float bowDownTorque = 0.25f;
  void Fields(engine::Archive& a);
};

struct BoatCapsizeSettings {
  float minEngineUpright = 0.5f;  // the least y of its up axis at which the engine works
  float flipDelay = 1.5f;         // s upside down until it turns itself over
  float flipDuration = 1;         // s
  float flipLift = 0.6f;          // m
  int maxFlipAttempts = 3;        // in a row; then it stays capsized
  void Fields(engine::Archive& a);
};

// The spray at the bow.
struct BoatSplashSettings {
  float minSpeed = 5, fullSpeed = 40;  // km/h
  void Fields(engine::Archive& a);
};

// Where the hull slams into the water.
struct BoatImpactSplashSettings {
  engine::Template* splashTemplate = nullptr;         // null: none
  float minImpactSpeed = 2.5f, fullImpactSpeed = 12;  // m/s downwards
  float minScale = 0.35f, maxScale = 1.5f, boatScale = 1;
  float cooldown = 0.3f;  // s
  int poolSize = 3;
  void Fields(engine::Archive& a);
};

struct BoatPropellerSettings {
  float maxSpinSpeed = 1440;  // degrees a second
  float spinResponse = 3;     // 1/s
  void Fields(engine::Archive& a);
};

struct BoatSettings {
  BoatBuoyancySettings buoyancy;
  BoatEngineSettings engine;
  BoatNitroSettings nitro;
  BoatSinkSettings sinking;
  BoatMassSettings massDistribution;
  BoatCapsizeSettings capsize;
  BoatSplashSettings splash;
  BoatImpactSplashSettings impactSplash;
  BoatPropellerSettings propellerSpin;
  void Fields(::engine::Archive& a);
};

}  // namespace vehicles
