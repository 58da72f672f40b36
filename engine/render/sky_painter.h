#pragma once
// Sky, clouds and sea. Only for the renderer.

#include <memory>

#include "engine/render/frame.h"
#include "engine/render/gl/gl.h"
#include "engine/render/model_level.h"

namespace engine {

class Sea;

class SkyPainter {
 public:
  ~SkyPainter();
  void Begin(const Quality& quality);
  // After all that is solid.
  void DrawSea(const Sea& sea);
  void DrawSky(float time, Vec2 wind);

 private:
  void BuildClouds();
  void UploadCoast(const Sea& sea);
  std::unique_ptr<gl::Program> _sky, _clouds, _sea;
  std::vector<ModelRef> _cloudModels;
  gl::Stream _cloudPlaces;
  unsigned _context = 0, _empty = 0, _grid = 0, _gridPoints = 0, _gridIndices = 0, _coast = 0;
  int _gridCount = 0, _streaks = -1, _coastOwner = 0;
};

}  // namespace engine
