#pragma once
// Lines, billboards and glowing lights.

#include <vector>

#include "engine/render/texture.h"
#include "engine/scene/component.h"

namespace engine {

// A band along points in the world that always turns its width to the camera.
class LineRenderer : public Component {
 public:
  std::vector<Vec3> points;
  float width = 0.1f, endWidth = 0.1f;  // m
  Color color, endColor;
  bool lit = false;       // takes the light of the day; otherwise it keeps its colour
  bool onGround = false;  // lies flat, as navigation lines do
  bool local = false;     // points from the node
  TextureRef texture;     // repeats along the line every `textureLength` metres
  float textureLength = 1;
  float textureOffset = 0;

  void OnEnabled() override;
  void OnDisabled() override;
};

// A picture in the world.
class Billboard : public Component {
 public:
  enum class Facing {
    Camera,   // always turns to it
    Upright,  // turns about y only
    Fixed,    // as its node stands, read from +z: posters, screens, signs
  };
  TextureRef texture;
  Color color;
  Vec2 size{1, 1};  // m
  Facing facing = Facing::Camera;
  bool alwaysOnTop = false;

  void OnEnabled() override;
  void OnDisabled() override;
};

// Triangles painted on a flat sheet that stands in the world: signs, labels and bars of the interface. It is
// seen from both sides; its node's forward points away from the reader.
class PaintedSheet : public Component {
 public:
  struct Point {
    Vec2 position, uv;  // in the node's own x and y
    Color color;
  };
  struct Part {
    TextureRef texture;
    std::vector<Point> points;  // three a triangle
  };
  std::vector<Part> parts;  // the first one lies below
  bool alwaysOnTop = false;

  void OnEnabled() override;
  void OnDisabled() override;
};

// The shine around a lamp. It adds light, so it needs no picture.
class GlowSprite : public Component {
 public:
  explicit GlowSprite(Color color = {}, float radius = 1, bool atNightOnly = true)
      : color(color), radius(radius), atNightOnly(atNightOnly) {}
  Color color;   // alpha: how strong it shines
  float radius;  // m
  bool atNightOnly;
  bool streak = true;  // leaves a long reflection on the asphalt

  void OnEnabled() override;
  void OnDisabled() override;
};

// Light that falls on the ground in front of the node, where it moves: head lamps, torches, blue lights.
// Lamps that stand still belong into the town's light map, which costs nothing.
class GroundLight : public Component {
 public:
  explicit GroundLight(Color color = {}, float width = 3, float length = 9)
      : color(color), width(width), length(length) {}
  Color color;             // alpha: how strong it shines
  float width, length;     // m; as long as wide: a round pool around the node
  float height = 0;        // m of the node above the ground
  bool isOnGround = true;  // false, as on a helicopter: seen only while no other vehicle's lamps are nearer
  float apart = 0;         // m between two lamps that shine side by side
  bool atNightOnly = true;

  void OnEnabled() override;
  void OnDisabled() override;
};

}  // namespace engine
