#pragma once
// Critically damped smoothing: follows a target without overshooting, at any frame rate.

#include "engine/math/vec.h"

namespace engine {

// `velocity` is kept by the caller from call to call; smoothTime is roughly the time to reach the target.
float SmoothDamp(float current, float target, float& velocity, float smoothTime, float deltaTime,
                 float maxSpeed = 1e30f);
float SmoothDampAngle(float current, float target, float& velocity, float smoothTime, float deltaTime,
                      float maxSpeed = 1e30f);
Vec2 SmoothDamp(Vec2 current, Vec2 target, Vec2& velocity, float smoothTime, float deltaTime,
                float maxSpeed = 1e30f);
Vec3 SmoothDamp(Vec3 current, Vec3 target, Vec3& velocity, float smoothTime, float deltaTime,
                float maxSpeed = 1e30f);

}  // namespace engine
