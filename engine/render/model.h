#pragma once
// What the renderer draws: a mesh in several levels of detail, shared by all who show it.

#include <memory>
#include <vector>

#include "engine/model/mesh.h"

namespace engine {

class Model;
using ModelRef = std::shared_ptr<const Model>;

// May be made on any thread; the graphics card gets it little by little, when it is first needed.
class Model {
 public:
  struct Detail {
    Mesh mesh;
    float distance = 0;  // m: drawn up to here, for a copy of its own size; 0: as long as it can be seen
  };
  struct Options {
    float distance = 0;    // as above, for the last level of detail
    bool simplify = true;  // simpler levels are made from the mesh by themselves
  };

  static ModelRef Make(const Mesh& mesh, const Options& options);
  static ModelRef Make(const Mesh& mesh) { return Make(mesh, Options()); }
  // The levels are given, the finest first.
  static ModelRef Make(const std::vector<Detail>& levels);

  const Bounds& GetBounds() const { return _bounds; }
  int TriangleCount() const;
  ~Model();

 private:
  friend class ModelStore;
  Model() = default;
  struct Level;
  std::vector<std::unique_ptr<Level>> _levels;
  Bounds _bounds;
};

}  // namespace engine
