#pragma once
// Looks along its node's forward. Several cameras draw one after the other.

#include <array>

#include "engine/math/matrix.h"
#include "engine/render/texture.h"
#include "engine/scene/component.h"

namespace engine {

class Environment;

using LayerDistances = std::array<float, 32>;

class Camera : public Component {
 public:
  enum class Clear {
    Sky,    // sky, clouds and sea of the environment
    Color,  // the background colour
    Depth,  // draws over what is there: the player's hands
    Nothing,
  };

  float fieldOfView = 60;  // degrees from bottom to top
  float near = 0.1f, far = 4000;
  int order = 0;                    // lower ones draw first
  uint32_t layers = 0xFFFFFFFF;     // bit n: shows nodes on layer n
  LayerDistances layerDistances{};  // m beyond which it leaves out the models of a layer; 0: never
  Clear clear = Clear::Sky;
  Color background;
  bool hasShadows = true;  // the sun's
  bool hasEffects = true;  // glows around lamps, and their streaks on the ground
  // In place of the world's sun, lamps and haze; it outlives the camera.
  const Environment* ownLight = nullptr;
  TextureRef target;  // draws into this texture; otherwise on the screen
  Vec3 subject;       // as a VirtualCamera has it
  float subjectRadius = 0;
  Rect view{0, 0, 1, 1};  // its part of the screen or texture

  // The active one whose node has the tag "MainCamera"; null when there is none.
  static Camera* Main();

  Matrix ViewMatrix() const;
  Matrix Projection() const;
  // Pixels from the lower left corner; z is the distance in front of the camera, below 0 behind it.
  Vec3 ToScreen(Vec3 worldPoint) const;
  Ray ScreenRay(Vec2 pixel) const;

  void OnEnabled() override;
  void OnDisabled() override;

 private:
  Vec2 TargetSize() const;
};

}  // namespace engine
