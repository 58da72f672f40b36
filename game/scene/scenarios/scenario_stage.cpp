// Puts the scenarios' cameras, directors and marks into the scene.

#include <algorithm>
#include <cmath>

#include "engine/anim/camera_track.h"
#include "engine/audio/audio.h"
#include "engine/content/content.h"
#include "engine/engine.h"
#include "engine/physics/physics.h"
#include "engine/render/cameras/camera.h"
#include "engine/render/cameras/follow_camera.h"
#include "engine/render/renderer.h"
#include "engine/render/scenery/environment.h"
#include "game/core/base/tags_layers.h"
#include "game/player/camera/clear_orbit.h"
#include "game/player/player_rig.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/objects/scene_part.h"
#include "game/scene/scenarios/scenario_bindings.h"
#include "game/scene/scenarios/timeline_tracks.h"
#include "game/scene/water/water_level.h"
#include "game/world/city/city.h"

namespace scene {
namespace {

using engine::Node;
using engine::Vec3;

constexpr float kSceneFieldOfView = 48;

engine::LayerMask Walls() {
  return engine::LayerMask(core::TagsLayers::GetGroundLayers() | core::TagsLayers::MaskOf({"Awnings"}));
}

// Circles the actor on its boom, and keeps out of walls and out of the water.
class BustedCamera : public engine::FollowCamera {
 public:
  explicit BustedCamera(Node& boom) : _boom(boom) {
    fieldOfView = kSceneFieldOfView;
    damping = {};
    aimOffset = {0, 0.7f, 0};
    screenY = 0.6f;  // the banner hangs above him
  }
  void OnEnabled() override {
    FollowCamera::OnEnabled();
    _orbit.Reset();
  }
  void Advance(float seconds) override {
    followOffset = _boom->LocalPosition();
    FollowCamera::Advance(seconds);
  }

 private:
  static constexpr float kClearance = 0.25f, kEnough = 2.8f;  // metres

  void AfterFollow(Vec3& position, float seconds) override {
    constexpr float kLeastDistance = 1.5f;  // metres; from nearer by it would look into his body
    if (!follow) return;
    const Vec3 from = follow->Position() + aimOffset, wanted = position - from;
    position = _orbit.Place(from, wanted, seconds);
    if (Vec3::Distance(position, from) < kLeastDistance) {
      // Between a wall and the car that has hit him: from above.
      engine::Hit roof;
      const float most = wanted.Length();
      const bool isLow = engine::ThePhysics().SphereCast(from, kClearance, Vec3::Up(), most, Walls(), &roof);
      const float above = isLow ? roof.distance : most;
      if (above > Vec3::Distance(position, from))
        position = from + Vec3::Up() * above + wanted.Flat().Normalized() * kClearance / 2;
    }
    position.y = std::max(position.y, WaterLevel::SurfaceHeight() + kClearance);
    subject = from, subjectRadius = 0.6f;  // metres: no tree hides him
    // A wall behind it brings it nearer: it then takes in more, or the banner would hide all but his legs.
    constexpr float kWidest = 80;  // degrees
    float nearer = wanted.Length() / std::max((position - from).Length(), kLeastDistance);
    float half = std::tan(kSceneFieldOfView / 2 * engine::kDegToRad) * std::max(nearer, 1.0f);
    fieldOfView = std::min(2 * std::atan(half) * engine::kRadToDeg, kWidest);
  }

  engine::Ref<Node> _boom;
  player::ClearOrbit _orbit{Walls() | engine::LayerMask(core::TagsLayers::GetVehiclesLayer()), kClearance,
                            kEnough};
};

// Beside a room's director: while it plays, the lights are on, whatever the hour outside. Its windows show that hour.
class RoomLight : public engine::Component {
 public:
  explicit RoomLight(engine::Camera& camera) : _camera(camera) {}
  void OnEnabled() override { _camera->ownLight = &_light; }
  void OnUpdate() override { _light.hour = engine::TheRenderer().environment.hour; }
  void OnDisabled() override {
    if (_camera) _camera->ownLight = nullptr;
  }

 private:
  engine::Ref<engine::Camera> _camera;
  engine::Environment _light;
};

// The city falls silent for whoever is taken inside, so the room has a sound of its own.
void AddRoom(Node& director, engine::Camera& camera, const char* sound) {
  director.AddComponent<RoomLight>(camera);
  auto& source =
      director.AddComponent<engine::AudioSource>(engine::TheContent().Find<engine::AudioClip>(sound), true);
  source.group = engine::TheContent().Find<engine::MixerGroup>("mixer/ambience");
  source.volume = 0.6f;
  source.playOnEnabled = true;
}

Node& AddSleeping(const char* name, Node& parent) {
  Node& node = Node::Create(name, &parent);
  node.SetActive(false);
  return node;
}

Node& AddCamera(const char* name, Node& parent, float fieldOfView = kSceneFieldOfView) {
  Node& stand = AddSleeping(name, parent);
  Node::Create("Lens", &stand).AddComponent<engine::VirtualCamera>().fieldOfView = fieldOfView;
  return stand;
}

// A timeline with its one camera, which its track of cameras calls "Main".
engine::TimelineDirector& AddDirector(const std::string& key, Node& camera, Node& parent) {
  auto& timeline = engine::TheContent().Require<engine::Timeline>(key);
  Node& node = AddSleeping(key.c_str(), parent);
  auto& director = node.AddComponent<engine::TimelineDirector>(&timeline);
  node.AddComponent<engine::CameraTrack>().AddCamera("Main", camera);
  director.Bind(TimelineTracks::CameraMovementTrack, camera.Find("Lens"));
  return director;
}

Node& AddMark(const world::City& city, const char* name, Node& parent, float pitch = 0) {
  const world::Place& place = city.Find(name);
  Node& mark = Node::Create(name, &parent);
  mark.SetPose(place.position, engine::Quat::FromEuler(pitch, place.yaw, 0));
  return mark;
}

const ScenePart part("Scenarios", [](SceneBuild& build) {
  constexpr float kWardPitch = 22, kCellPitch = 6, kPropertyFieldOfView = 60;  // degrees
  Node& root = build.Add("Scenarios");
  engine::Camera& main = *build.game.Bindings<player::PlayerRig>().camera;
  ScenarioBindings b;
  b.cameraBrain = main.GetNode().Require<engine::CameraBrain>();
  b.prisonStartPosition = AddMark(build.city, "prison_cell", root);
  b.hospitalStartPosition = AddMark(build.city, "hospital_ward", root);
  b.hospitalCameraPosition = AddMark(build.city, "hospital_camera", root, kWardPitch);

  Node& busted = AddSleeping("BustedCamera", root);
  b.bustedCameraBoom = Node::Create("Boom", &root);
  b.bustedVirtualCamera = busted.AddComponent<BustedCamera>(*b.bustedCameraBoom);
  Node& cell = AddCamera("CellCamera", AddMark(build.city, "prison_camera", root, kCellPitch));
  b.hospitalVirtualCamera = AddCamera("HospitalCamera", root);
  b.propertyPresentCamera = AddCamera("PropertyPresentCamera", root, kPropertyFieldOfView);
  b.propertyOverviewCamera = AddCamera("PropertyOverviewCamera", root, kPropertyFieldOfView);
  b.cinematicVirtualCamera = AddCamera("CinematicCamera", root, main.fieldOfView);

  b.arrestProcess = AddDirector("timelines/arrest", busted, root);
  b.deathProcess = AddDirector("timelines/death", busted, root);
  b.prisonDirector = AddDirector("timelines/prison", cell, root);
  b.hospitalDirector = AddDirector("timelines/hospital", *b.hospitalVirtualCamera, root);
  AddRoom(b.prisonDirector->GetNode(), main, "ambience/cell");
  AddRoom(b.hospitalDirector->GetNode(), main, "ambience/ward");
  b.propertyPresentDirector = AddDirector("timelines/property_present", *b.propertyPresentCamera, root);
  b.propertyOverviewDirector = AddDirector("timelines/property_overview", *b.propertyOverviewCamera, root);
  build.game.Bind(b);
});

}  // namespace
}  // namespace scene
