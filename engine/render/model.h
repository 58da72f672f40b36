#pragma once
// What the renderer draws: a mesh in several levels of detail, shared by all who show it.

#include <memory>
#include <vector>

#include "engine/model/mesh.h"

namespace engine {

class Model;
using ModelRef = std::shared_ptr<const Model>;

// May be made on any thread; the graphics card gets it when it is first seen.
class Model {
 public:
  struct Detail {
    Mesh mesh;
    float distance = 0;  // m: drawn up to here, for a copy of its own size; 0: as long as it can be seen
  };
  struct Options {
    float distance = 0;     // as above, for the last level of detail
    bool simplify = true;   // simpler levels are made from the mesh by themselves
    float simplerFrom = 0;  // m: where the first of them takes over; 0: by the model's size
  };

  static ModelRef Make(const Mesh& mesh, const Options& options);
  static ModelRef Make(const Mesh& mesh) { return Make(mesh, Options()); }
  // The levels are given, the finest first.
  static ModelRef Make(const std::vector<Detail>& levels);
  // The same with another finest level; the simpler ones are shared.
  ModelRef WithFinest(const Mesh& mesh) const;

  // All that live now, with their bytes here and on the graphics card. Levels that several share count once.
  struct Use {
    int triangles;  // of the finest level
    float radius;
    size_t bytes;
  };
  static std::vector<Use> AllUses();

  const Bounds& GetBounds() const { return _bounds; }
  int TriangleCount(int level = 0) const;
  int LevelCount() const { return int(_levels.size()); }
  ~Model();

  struct Level;  // engine/render/painters/model_level.h, for the renderer
  const std::vector<std::shared_ptr<Level>>& Levels() const { return _levels; }
  float Radius() const { return _radius; }  // around the middle of the bounds

 private:
  Model() = default;
  void Finish();
  std::vector<std::shared_ptr<Level>> _levels;
  Bounds _bounds;
  float _radius = 0;
};

}  // namespace engine
