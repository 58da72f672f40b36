#pragma once
// Sky, clouds and sea. Only for the renderer.

#include <map>
#include <memory>

#include "engine/base/object.h"
#include "engine/render/gl/gl.h"
#include "engine/render/painters/frame.h"
#include "engine/render/painters/model_level.h"

namespace engine {

class Sea;

class SkyPainter {
 public:
  ~SkyPainter();
  void Begin(int streaks);
  // After all that is solid.
  void DrawSea(const Sea& sea, Vec3 eye);
  void DrawSky(float time);

 private:
  void BuildClouds();
  void UploadCoast(const Sea& sea);
  void DrawSeaMasks();
  std::unique_ptr<gl::Program> _sky, _clouds, _seaMask;
  std::map<int, std::unique_ptr<gl::Program>> _seas;  // by the number of reflections
  gl::Program* _sea = nullptr;
  std::vector<ModelRef> _cloudModels;
  gl::Stream _cloudPlaces;
  unsigned _context = 0, _empty = 0, _grid = 0, _gridPoints = 0, _gridIndices = 0, _coast = 0;
  Life _coastOwner;
};

}  // namespace engine
