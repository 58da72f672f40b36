#pragma once
// What moving things leave behind: a streak in the air, or a strip on the ground or the water.

#include <vector>

#include "engine/render/effects.h"

namespace engine {

// A line through the places where its node has been, from now (`color`, `width`) to the oldest (`endColor`,
// `endWidth`). It is empty whenever it is switched on, so a pooled thing draws no line from its last life.
class TrailRenderer : public LineRenderer {
 public:
  float time = 0.3f;         // seconds that a place stays in it
  float minDistance = 0.2f;  // m between two places
  bool emitting = true;      // off: what is there runs out

  void Clear();

  void OnEnabled() override;
  void OnLateUpdate() override;

 private:
  std::vector<float> _times;  // of each point
};

// A strip between pairs of points that its owner lays, each pair with a colour of its own: tyre marks, wakes.
// It is seen from both sides, casts no shadow and takes the light of the day.
class Ribbon : public Component {
 public:
  struct Edge {
    Vec3 left, right;
    Color color;      // alpha fades along the strip; two clear edges in a row leave a gap
    float along = 0;  // where the texture's y stands here; its x runs from left to right
  };
  std::vector<Edge> edges;
  Color tint;          // multiplies all colours: fades the whole
  bool local = false;  // points from the node; otherwise in the world
  TextureRef texture;

  void OnEnabled() override;
  void OnDisabled() override;
};

}  // namespace engine
