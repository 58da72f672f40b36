#pragma once
// Keeps a camera that watches somebody out of walls: it swings round him to where there is room, and comes nearer
// where there is none.

#include "engine/math/vec.h"
#include "engine/physics/physics.h"

namespace player {

class ClearOrbit {
 public:
  ClearOrbit(engine::LayerMask walls, float gap, float enough) : _walls(walls), _gap(gap), _enough(enough) {}

  void Reset() { _distance = 0; }  // the next place is taken at once
  // Where to stand in place of `from` + `way`.
  engine::Vec3 Place(engine::Vec3 from, engine::Vec3 way, float seconds);

  // The way, turned about the vertical by as little as gives it room; degrees on the map.
  float FindSide(engine::Vec3 from, engine::Vec3 way) const;

 private:
  float Room(engine::Vec3 from, engine::Vec3 way) const;
  float FindSide(engine::Vec3 from, engine::Vec3 way, float now) const;

  const engine::LayerMask _walls;
  const float _gap, _enough;           // m: kept from a wall; of room
  float _side = 0, _sideVelocity = 0;  // degrees on the map: where it stands, seen from him
  float _distance = 0;                 // m; 0: not placed yet
};

}  // namespace player
