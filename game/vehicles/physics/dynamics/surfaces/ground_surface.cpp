/*
 * Answers which kind of ground lies at a point and how well it grips. Kinds are numbers into one
 * shared table; components beside colliders look up their friction once, when they start, and
 * GripAt then reads those stored values for a wheel's contact. The table therefore has to be set
 * before they start, or they keep a friction of 1.
 */
#include "game/vehicles/physics/dynamics/surfaces/ground_surface.h"

#include <algorithm>

#include "engine/audio/clip.h"
#include "engine/data/archive.h"
#include "engine/physics/collider.h"
#include "engine/scene/node.h"

namespace vehicles {

ENGINE_ASSET(GroundSurfaces);

namespace {

// Full grip on a collider that nobody has given a material.
float OwnFriction(const engine::Collider* collider) {
  // A material's friction counts double, so 0.5 gives the same full grip of 1 as no material.
  return !collider || collider->Material() == engine::PhysicMaterial() ? 1
                                                                       : 2 * collider->Material().friction;
}

float FrictionOf(int surfaceType, const engine::Component& beside) {
  const GroundSurface* surface = GroundSurfaceMaster::Find(surfaceType);
  return surface ? surface->FrictionOn(beside.GetNode().GetComponent<engine::Collider>()) : 1;
}

}  // namespace

void GroundSurface::Fields(engine::Archive& a) {
  a("name", name)("useColliderFriction", useColliderFriction)("friction", friction);
  a("alwaysScrape", alwaysScrape)("leaveSparks", leaveSparks);
  a("tireSnd", tireSnd)("rimSnd", rimSnd)("tireRimSnd", tireRimSnd)("stepSnd", stepSnd, engine::MayBeMissing);
  a("tireMark", tireMark)("rimMark", rimMark)("dust", dust);
}

float GroundSurface::FrictionOn(const engine::Collider* collider) const {
  return useColliderFriction ? OwnFriction(collider) : friction;
}

// An unknown name gives 0 and so falls back to the first surface; of two with the same name the
// earlier one wins.
int GroundSurfaces::IndexOf(const std::string& name) const {
  auto found = std::ranges::find(surfaceTypes, name, &GroundSurface::name);
  return found == surfaceTypes.end() ? 0 : int(found - surfaceTypes.begin());
}

void GroundSurfaces::Fields(engine::Archive& a) { a("surfaceTypes", surfaceTypes); }

void GroundSurfaces::Check(const std::function<void(std::string)>& report) const {
  if (surfaceTypes.empty()) report("surfaceTypes: it needs at least one");
}

void GroundSurfaceInstance::OnStarted() { friction = FrictionOf(surfaceType, *this); }

// The last one enabled with layers set takes over from the one before. Without layers it speaks
// for its own node alone.
void TerrainSurface::OnEnabled() {
  if (layers != 0) GroundSurfaceMaster::_terrain = this;
}

void TerrainSurface::OnStarted() {
  // Frictions run parallel to surfaceTypes, which must not be reordered afterwards.
  for (int type : surfaceTypes) frictions.push_back(FrictionOf(type, *this));
}

int TerrainSurface::GetDominantSurfaceTypeAtPoint(engine::Vec3 pos) const {
  if (surfaceTypes.empty()) return 0;
  // A layer beyond the list takes the last entry: layer 5 of 3 types reads index 2. The check for
  // an empty list must come first, or size() - 1 would wrap round.
  return surfaceTypes[std::min(dominantLayerAt(pos), surfaceTypes.size() - 1)];
}

float TerrainSurface::GetFriction(int sType) const {
  // A type that is not listed yields an index past the end, and so a friction of 1.
  size_t layer = size_t(std::ranges::find(surfaceTypes, sType) - surfaceTypes.begin());
  return layer < frictions.size() ? frictions[layer] : 1;
}

const GroundSurface* GroundSurfaceMaster::Find(int surfaceType) {
  // A negative number turns into a huge size_t and fails the same test as one that is too large.
  if (!surfaceTypesStatic || size_t(surfaceType) >= surfaceTypesStatic->surfaceTypes.size()) return nullptr;
  return &surfaceTypesStatic->surfaceTypes[size_t(surfaceType)];
}

SurfaceGrip GroundSurfaceMaster::GripAt(const engine::Collider& ground, engine::Vec3 point) {
  const engine::Node& node = ground.GetNode();
  // The nearest word wins: an instance on the node, then terrain on the node, then the shared
  // terrain if its layers include this node's. With none of them it is surface 0, but with the
  // collider's own friction.
  if (auto* instance = node.GetComponent<GroundSurfaceInstance>())
    return {instance->surfaceType, instance->friction};
  const TerrainSurface* terrain = node.GetComponent<TerrainSurface>();
  if (!terrain && _terrain && (_terrain->layers & engine::MaskOf(node.layer))) terrain = _terrain.Get();
  if (!terrain) return {0, OwnFriction(&ground)};
  int type = terrain->GetDominantSurfaceTypeAtPoint(point);
  return {type, terrain->GetFriction(type)};
}

}  // namespace vehicles
