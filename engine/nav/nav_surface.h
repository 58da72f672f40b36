#pragma once
// Covers a large world with navigation meshes while it is switched on. Tiles are made in the background, nearest
// first, and stay. Each is kept on disk under a hash of its own triangles, so a change in the world costs only the
// tiles that it touches.
//
// On a simulated clock work takes no time: there a tile is made at the moment when a query needs it. A test pays only
// for the ground that it uses, and runs the same with a cold cache as with a warm one.

#include <functional>
#include <memory>
#include <vector>

#include "engine/async/task.h"
#include "engine/content/disk_cache.h"
#include "engine/nav/navigation.h"
#include "engine/scene/component.h"

namespace engine {

class NavObstacle;

class NavSurface : public Component {
 public:
  // Gives all triangles that touch an area (x and z). Called on worker threads.
  using Geometry = std::function<NavSource(const Rect& area)>;
  NavSurface(const Rect& area, Geometry geometry, DiskCache cache);
  ~NavSurface() override;

  // Tiles near this place come first.
  void SetFocus(Vec3 position) { _focus = position; }
  // What stands there for good and is no part of the geometry.
  void AddSolids(const NavSource& solids);
  // Ends when the tiles within this reach can be asked.
  Task<> Prepare(Vec3 position, float reach);
  bool IsComplete() const { return _missing == 0; }

  void OnEnabled() override;
  void OnDisabled() override;
  void OnUpdate() override;

 private:
  struct Maker;
  struct Tile {
    int x = 0, z = 0;
    int version = 0;  // of the newest wish; 0: nobody has asked for it
    bool isThere = false;
    Task<> making;
  };
  struct Cut {
    Ref<NavObstacle> obstacle;
    Pose pose;
    Vec3 size;
    float stillFor = 0;  // s
    bool isMade = false;
  };
  template <class Use>
  void ForEachTile(const Bounds& bounds, Use use);
  NavSource Cuts() const;
  void MakeNow(const Bounds& bounds);
  void Start(Tile& tile, bool isAwaited);
  static Task<> Make(Ref<NavSurface> surface, Tile* tile, bool isAwaited);
  void Show(Tile& tile, const NavTile& made);
  void StartNearest();
  void WatchObstacles();
  void Remake(const Cut& cut);

  std::shared_ptr<const Maker> _maker;
  std::vector<Tile> _tiles;
  int _columns = 0, _rows = 0, _missing = 0, _underWay = 0, _lastVersion = 0;
  NavSource _solids;
  std::vector<Cut> _cuts;
  Vec3 _focus;
};

}  // namespace engine
