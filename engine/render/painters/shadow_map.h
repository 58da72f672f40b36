#pragma once
// Shadows around the player. Those of still things are drawn once and kept; when the player or the sun has
// moved on, the next map is drawn little by little beside the old one. Those of moving things are added in
// every frame.

#include "engine/render/gl/gl.h"
#include "engine/render/painters/frame.h"
#include "engine/render/painters/scene_view.h"

namespace engine {

class WorldPainter;

class ShadowMap {
 public:
  struct Area {
    Vec3 center;
    float reach = 0;  // m to each side
  };
  ~ShadowMap();
  void Resize(int size);  // Update does it too
  // `sun`: towards it. `views`: of the cameras that show shadows.
  void Update(const Quality& quality, Vec3 eye, Vec3 forward, Vec3 sun, std::vector<Frustum> views,
              const Skeletons& skeletons, WorldPainter& painter);
  // After the world has been drawn, since no picture waits for it: goes on with the still things' next map,
  // with as many draw calls as the frame has left.
  void Renew(const Quality& quality, int drawCalls, WorldPainter& painter);
  void Bind() const;                                      // to the active unit
  const Matrix& FromWorld() const { return _fromWorld; }  // 0..1
  int Triangles() const { return _triangles; }

 private:
  struct Map {
    unsigned texture = 0, framebuffer = 0;
    Matrix light;
    Area area;
    Vec3 sun;
    unsigned version = 0;
    bool valid = false;
  };
  void Free();
  void Begin(Map& map, const Quality& quality, const Area& area, Vec3 sun, WorldPainter& painter);
  bool Continue(Map& map, int triangles, int drawCalls, WorldPainter& painter);

  Map _still[2], _all;
  Area _area;  // where the shadows are wanted now
  Vec3 _sun;
  int _now = 0, _size = 0;
  unsigned _context = 0;
  bool _building = false, _hasMoving = false;
  size_t _next = 0;
  SceneView _stillView, _movingView;
  gl::Stream _stillInstances, _movingInstances;
  Matrix _fromWorld;
  int _triangles = 0;
};

}  // namespace engine
