// Lays a meeting out round each of the city's places of that kind: the ring in the middle, flags round it, and the
// vehicles in a row on one side, with the people among them.

#include <span>

#include "engine/content/content.h"
#include "engine/model/mesh_builder.h"
#include "engine/physics/collider.h"
#include "engine/render/cameras/camera.h"
#include "engine/render/mesh_renderer.h"
#include "game/core/base/tags_layers.h"
#include "game/minigames/races/meetings/racing_meeting_view.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/objects/scene_part.h"
#include "game/world/city/city.h"
#include "game/world/city/pieces/city_solids.h"
#include "game/world/city/pieces/city_view.h"

namespace minigames {

namespace {

using engine::Node;
using engine::Quat;
using engine::Surface;
using engine::Vec3;

// Metres. The ring's mesh, the flags on its rim and the trigger sphere all take their size from
// this, so that they stay in step.
constexpr float kRingRadius = 8;
constexpr uint32_t kPink = 0xFF5FA2, kLight = 0xF7F3E8, kDark = 0x1C2640;

// Metres east and north of the middle, and yaw.
struct Spot {
  float x, z, yaw;
};
// People meet half way between their places. With all on one side nobody gathers in the ring, where the next racer
// drives in or lands.
constexpr Spot kDrivers[] = {{-3, 12, 90},    {-2, 14, 150},   {-4.6f, 13.5f, 60},
                             {3, 12.4f, 270}, {2, 14.4f, 210}, {4.6f, 13, 300}};
// The two inner cars leave 15 m between them, and the drivers stand in that gap, within 4.6 m of
// its middle.
constexpr Spot kCars[] = {{-13.5f, 13.5f, 180}, {-7.5f, 13.5f, 180}, {7.5f, 13.5f, 180}, {13.5f, 13.5f, 180}};
// Two threes, one in each gap between neighbouring aircraft, turned towards the middle of their
// own three.
constexpr Spot kPilots[] = {{-6.4f, -13.4f, 150}, {-7.4f, -15.6f, 50}, {-5.6f, -15.4f, 320},
                            {6.4f, -13.4f, 210},  {7.4f, -15.6f, 310}, {5.6f, -15.4f, 40}};
constexpr Spot kAircraft[] = {{-13, -14.5f, 0}, {0, -17.5f, 0}, {13, -14.5f, 0}};

// Draws a pole with a cloth of 5 by 3 chequered squares at the builder's current placement, so the
// caller places it first. The cloth flies towards local +x.
void AddFlag(engine::MeshBuilder& b) {
  constexpr float kPole = 5, kSquare = 0.4f;
  b.Paint(kLight);
  b.Rod({}, {0, kPole, 0}, 0.07f, 0.05f);
  for (int x = 0; x < 5; ++x) {
    for (int y = 0; y < 3; ++y) {
      b.Paint((x + y) % 2 ? kDark : kLight);
      // The first column is centred 0.24 m from the pole and the top row 0.28 m below its tip. The
      // sine shifts whole columns, up to 0.07 m either way, so the cloth looks as if it waves.
      b.Box({kSquare * (float(x) + 0.6f), kPole - kSquare * (float(y) + 0.7f),
             0.07f * std::sin(float(x) * 1.4f)},
            {kSquare, kSquare, 0.1f}, 0);
    }
  }
  b.Paint(kPink, Surface::Lamp, 3);
  b.Ball({0, kPole + 0.1f, 0}, {0.16f, 0.16f, 0.16f}, 8);
}

// Takes the shape out of the builder, so this comes after the last thing drawn with it.
void Show(Node& node, engine::MeshBuilder& shape) {
  node.AddComponent<engine::MeshRenderer>(
          engine::Model::Make(shape.Take(), {.distance = 250, .simplify = false}))
      .castsShadow = false;
}

// Upright, so that it reads from whichever side he comes.
class FacingTheCamera : public engine::Component {
 public:
  void OnLateUpdate() override {
    const engine::Camera* camera = engine::Camera::Main();
    // Without the height the sign turns about the vertical only. With no camera the vector is
    // zero, and the test below leaves the sign as it is.
    const Vec3 way = camera ? (camera->GetNode().Position() - GetNode().Position()).Flat() : Vec3();
    // Closer than a metre the direction would swing wildly, or be zero and give no rotation at
    // all.
    if (way.SqrLength() > 1) GetNode().SetRotation(Quat::LookRotation(way));
  }
};

void BuildRing(Node& node) {
  engine::MeshBuilder b;
  b.Paint(kPink, Surface::Lamp, 3);
  // The profile goes up the outer wall, across the top and down the inner wall: a band 0.35 m wide
  // and 0.2 m high.
  b.Turned({{kRingRadius, 0}, {kRingRadius, 0.2f}, {kRingRadius - 0.35f, 0.2f}, {kRingRadius - 0.35f, 0}},
           48);
  for (float yaw : {40.0f, 140.0f, 220.0f, 320.0f}) {
    // Held in a variable so that the placement lasts until the flag is drawn. Turned by yaw - 90,
    // local +x points away from the middle, and so the cloth flies outwards.
    auto onTheRim = b.At(Quat::Yaw(yaw).Forward() * (kRingRadius + 0.4f), yaw - 90);
    AddFlag(b);
  }
  Show(node, b);

  // A node of its own, since it turns to the camera and the ring with its flags must not turn
  // along.
  Node& sign = Node::Create("Sign", &node);
  sign.SetLocalPosition({0, 5.4f, 0});
  sign.AddComponent<FacingTheCamera>();
  engine::MeshBuilder letters;
  letters.Paint(kPink, Surface::Lamp, 3);
  letters.Letters("RACE", 1.5f, 0.16f);
  Show(sign, letters);

  node.layer = core::TagsLayers::LayerIndex(core::TagsLayers::LayerIgnoreRaycast);
  // A trigger, so it stops nobody. Being a sphere it also reaches 8 m up over the middle, where a
  // racer may come down.
  node.AddComponent<engine::SphereCollider>(kRingRadius).SetTrigger(true);
  node.AddComponent<RacingTriggerView>();
}

// Turns the spots into world poses, all at the height of the middle. With the middle at (100, 5,
// 200) the first car goes to (86.5, 5, 213.5), facing back to the ring's side.
RacingMeetingView LayOut(RacingMeetingPlace place, Vec3 middle) {
  RacingMeetingView meeting;
  const bool isAir = place == RacingMeetingPlace::Airport;
  meeting.Place = place;
  meeting.Transport = isAir ? RacingMeetingTransport::Air : RacingMeetingTransport::Cars;
  meeting.MeetingSpawnPosition = middle;
  auto add = [&](std::vector<engine::Pose>& places, std::span<const Spot> spots) {
    for (Spot spot : spots) places.push_back({middle + Vec3(spot.x, 0, spot.z), Quat::Yaw(spot.yaw)});
  };
  add(meeting.npcPlaces, isAir ? std::span<const Spot>(kPilots) : kDrivers);
  // Three aircraft and four cars are arrays of different types, so one branch is made a span and
  // the other converts to it.
  add(meeting.transportPlaces, isAir ? std::span<const Spot>(kAircraft) : kCars);
  return meeting;
}

const scene::ScenePart part("RaceMeetings", [](scene::SceneBuild& build) {
  RacesBindings bindings;
  bindings.Solids = build.view.Solids();
  // The function outlives this build step, so it holds a share in the city to keep it alive.
  bindings.GroundHeight = [city = build.city.shared_from_this()](engine::Vec2 at) {
    return city->GroundHeight(at);
  };
  for (const world::Place* place : build.city.FindAll(world::PlaceKind::RaceMeeting)) {
    // A place is matched by the name of the enum value. One that has neither name gets no meeting.
    for (auto known : {RacingMeetingPlace::SchoolParking, RacingMeetingPlace::Airport}) {
      if (place->what == engine::NameOf(known)) bindings.Meetings.push_back(LayOut(known, place->position));
    }
  }
  build.game.Bind(std::move(bindings));
});

}  // namespace

// LayOut gives positions only. The ring itself is a template, found under this name.
ENGINE_TEMPLATE("races/meeting_ring", BuildRing);

}  // namespace minigames
