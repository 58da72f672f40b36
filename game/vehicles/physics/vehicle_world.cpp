/*
 * Sets up the one node whose components serve all vehicles: time, global control, ground surfaces
 * and stunts. The scene part builds it with the scene and then adds the city's terrain, which
 * translates covers into surfaces. Settings come from content by key, and a missing record stops
 * the build with a ContentError.
 */
#include "game/vehicles/physics/vehicle_world.h"

#include "engine/audio/audio.h"
#include "engine/content/content.h"
#include "engine/engine.h"
#include "game/scene/objects/scene_part.h"
#include "game/vehicles/physics/dynamics/global_control.h"
#include "game/vehicles/physics/dynamics/stunts/stunt_manager.h"
#include "game/vehicles/physics/dynamics/surfaces/ground_surface.h"
#include "game/vehicles/physics/time_master.h"
#include "game/world/city/city.h"

namespace vehicles {
namespace {

template <class T>
const T& Settings(const std::string& key) {
  if (const T* found = engine::TheContent().Find<T>(key)) return *found;
  throw engine::ContentError("Vehicles need \"" + key + "\", which is missing.");
}

// Each cover of the city is the surface of the same name, or else the first one.
void AddCitySurfaces(engine::Node& node, const world::City& city) {
  const auto& surfaces = Settings<GroundSurfaces>("vehicles/surfaces");
  auto& terrain = node.AddComponent<TerrainSurface>();
  terrain.layers = engine::LayerMask(core::TagsLayers::MaskOf({core::TagsLayers::LayerGround}));
  // The list must follow the covers' numbers, since the function below returns a cover's number as
  // the index into it.
  for (const auto& [cover, name] : NamesOf(world::Cover()).All())
    terrain.surfaceTypes.push_back(surfaces.IndexOf(name));
  // Holds the city by reference, so the city must outlive this component.
  terrain.dominantLayerAt = [&city](engine::Vec3 point) { return size_t(city.CoverAt({point.x, point.z})); };
}

const scene::ScenePart part("VehicleWorld", [](scene::SceneBuild& build) {
  AddCitySurfaces(AddVehicleWorld(build.scene), build.city);
});

}  // namespace

engine::Node& AddVehicleWorld(engine::Scene& scene, bool quickRestart) {
  engine::Node& node = engine::Node::Create("Vehicle World", scene);
  node.SetSiblingIndex(0);  // it wakes before any vehicle
  // Kept inactive while components are added, so that none comes to life before its fields, such
  // as the mixer and quickRestart, are set.
  node.SetActive(false);
  auto& time = node.AddComponent<TimeMaster>();
  time.masterMixer = &Settings<engine::MixerGroup>("mixer/effects");
  time.destroyOnLoad = true;
  node.AddComponent<GlobalControl>(Settings<GlobalSettings>("vehicles/global")).quickRestart = quickRestart;
  node.AddComponent<GroundSurfaceMaster>(Settings<GroundSurfaces>("vehicles/surfaces"));
  node.AddComponent<StuntManager>(Settings<StuntSettings>("vehicles/stunts"));
  // From here on the components can wake, with all of them in place.
  node.SetActive(true);
  return node;
}

}  // namespace vehicles
