#pragma once
// Small components that make scenery move.

#include "engine/math/vec.h"
#include "engine/scene/node.h"

namespace scene {

// Turns about its own axes. Degrees a second.
class Generic_SimpleRotate : public engine::Component {
 public:
  bool rotX = false, rotY = false, rotZ = false;
  float rotXSpeed = 50, rotYSpeed = 50, rotZSpeed = 50;
  void OnUpdate() override;
};

// Moves along its own axes. Metres a second.
class Generic_SimpleTranslate : public engine::Component {
 public:
  bool moveX = false, moveY = false, moveZ = false;
  float moveXSpeed = 2, moveYSpeed = 2, moveZSpeed = 2;
  void OnUpdate() override;
};

// Floats: up and down and a little to all sides.
class Generic_WaterBob : public engine::Component {
 public:
  float bobbingHeight = 0.08f;           // metres
  float bobbingSpeed = 1.5f;             // radians a second
  float rotationAmount = 0.8f;           // degrees
  bool randomOffset = true;              // adds a little to speed and turn, so that no two move alike
  engine::Vec2 randomRange{0.1f, 1.0f};  // how much: from, to
  void OnStarted() override;
  void OnUpdate() override;

 private:
  engine::Pose _start;
};

// Keeps an element as it stands in the world, whatever its parent does.
class PreserveWorldRotation : public engine::Component {
 public:
  engine::Ref<engine::Node> element;  // empty: the object itself
  void OnCreated() override;
  void OnLateUpdate() override;

 private:
  engine::Quat _rotation;
};

// Marks what a camera may look through.
class ObstructionIgnored : public engine::Component {};

}  // namespace scene
