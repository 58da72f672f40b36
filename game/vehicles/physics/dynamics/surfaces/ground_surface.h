#pragma once
// The kinds of ground that tyres and shoes know, and who says which one lies where.

#include <functional>
#include <string>
#include <vector>

#include "engine/content/asset.h"
#include "engine/scene/component.h"

namespace engine {
class AudioClip;
}

namespace vehicles {

struct GroundSurface {
  static constexpr const char* PopTireTag = "Pop Tire";  // of a collider's node: spikes

  std::string name = "Surface";
  bool useColliderFriction = false;
  float friction = 1;
  bool alwaysScrape = false;  // marks and noise even without slip
  bool leaveSparks = false;   // under a bare rim
  engine::AudioClip *tireSnd = nullptr, *rimSnd = nullptr, *tireRimSnd = nullptr;
  engine::AudioClip* stepSnd = nullptr;  // none: the walker's own
  engine::Color tireMark, rimMark;
  engine::Color dust;  // what a slipping tyre throws up
  void Fields(engine::Archive& a);

  float FrictionOn(const engine::Collider* collider) const;
};

// A surface's number is its place in the list; the first is what holds where nobody says otherwise.
class GroundSurfaces : public engine::Asset {
 public:
  std::vector<GroundSurface> surfaceTypes;
  int IndexOf(const std::string& name) const;  // 0 when there is none
  void Fields(engine::Archive& a) override;
  void Check(const std::function<void(std::string)>& report) const override;
};

struct SurfaceGrip {
  int surfaceType = 0;
  float friction = 1;
};

// Beside a collider that is of one surface all over.
class GroundSurfaceInstance : public engine::Component {
 public:
  explicit GroundSurfaceInstance(int surfaceType) : surfaceType(surfaceType) {}
  int surfaceType;
  float friction = 1;
  void OnStarted() override;
};

// Ground whose surface changes from place to place. It speaks for the colliders on its own node, and for all others
// on the layers that it is given.
class TerrainSurface : public engine::Component {
 public:
  std::function<size_t(engine::Vec3)> dominantLayerAt;  // of the terrain's own kinds of cover
  std::vector<int> surfaceTypes;                        // for each of those
  std::vector<float> frictions;
  uint32_t layers = 0;

  int GetDominantSurfaceTypeAtPoint(engine::Vec3 pos) const;
  float GetFriction(int sType) const;
  void OnStarted() override;
  void OnEnabled() override;
};

// Makes a table of surfaces the one that all wheels read.
class GroundSurfaceMaster : public engine::Component {
 public:
  static inline engine::Ref<const GroundSurfaces> surfaceTypesStatic;

  explicit GroundSurfaceMaster(const GroundSurfaces& surfaces) : _surfaces(surfaces) {}
  static const GroundSurface* Find(int surfaceType);  // null when the table has none
  static SurfaceGrip GripAt(const engine::Collider& ground, engine::Vec3 point);
  void OnCreated() override { surfaceTypesStatic = &_surfaces; }

 private:
  friend class TerrainSurface;
  static inline engine::Ref<TerrainSurface> _terrain;
  const GroundSurfaces& _surfaces;
};

}  // namespace vehicles
