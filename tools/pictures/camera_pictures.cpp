// What the player's cameras show where houses are near, for those who tune them. The places are drawn by chance, always
// the same ones.
//   camera_pictures FOLDER drive UNIT...   the worst of 120 places to stand with such a vehicle, and how bad all are
//   camera_pictures FOLDER along UNIT...   the same, close along a house front
//   camera_pictures FOLDER scrape UNIT...  such a vehicle driven along house fronts: whatever shows much of a wall
//   camera_pictures FOLDER back UNIT...    with a wall right behind such a vehicle
//   camera_pictures FOLDER fly             through the windscreen against a house
//   camera_pictures FOLDER walk            selfies at a wall, arrests and deaths
//   camera_pictures FOLDER caught          the worst that the cameras of arrest and death see at hundreds of places
#include <fmt/core.h>

#include <functional>
#include <map>
#include <random>

#include "engine/physics/physics.h"
#include "engine/physics/rigid_body.h"
#include "engine/render/cameras/camera.h"
#include "engine/render/cameras/virtual_camera.h"
#include "engine/render/renderer.h"
#include "game/core/base/tags_layers.h"
#include "game/npc/model/person_animator.h"
#include "game/player/health/player_health.h"
#include "game/player/player_handler.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/state/modes/game_machine.h"
#include "game/state/modes/player_machine.h"
#include "game/testing/driver.h"
#include "game/testing/story/story_player.h"
#include "game/testing/street_watch.h"
#include "game/vehicles/model/vehicle_shape.h"

namespace {

using engine::Node;
using engine::Quat;
using engine::ThePhysics;
using engine::Vec3;

engine::LayerMask World() { return engine::LayerMask(core::TagsLayers::WorldLayers); }
engine::LayerMask Houses() {
  return engine::LayerMask(core::TagsLayers::MaskOf({"ImportantBuildings", "SecondaryBuildings"}));
}

struct Spot {
  Vec3 ground;
  float yaw = 0, covered = 0;
};

// The share of the picture that is nearer than 1.5 m.
float CoveredShare() {
  constexpr float kNear = 1.5f;
  const engine::Camera& camera = *engine::Camera::Main();
  const engine::Matrix projection = camera.Projection();
  int near = 0, all = 0;
  for (float x = -0.95f; x < 1; x += 0.19f) {
    for (float y = -0.9f; y < 1; y += 0.2f, ++all) {
      const Vec3 way(x / projection.At(0, 0), y / projection.At(1, 1), 1);
      near += ThePhysics().Raycast(camera.GetNode().Position(), camera.GetNode().Rotation() * way,
                                   way.Length() * kNear, World());
    }
  }
  return float(near) / float(all);
}

class Studio {
 public:
  explicit Studio(std::string folder) : _folder(std::move(folder)) {
    engine::TheRenderer().skipsFrames = true;
    game::test::KeepStreetsEmpty();
  }

  using Put = std::function<void(const Spot&)>;

  void Drive(const std::string& unit) {
    SitIn(unit, [&](const engine::Bounds& bounds, const Put& put) {
      const Vec3 half = bounds.Size() / 2;
      FindWorst("drive_" + unit, put, [&](Spot& spot) {
        spot = Any();
        const Vec3 middle = spot.ground + Vec3::Up() * (bounds.Center().y + 0.2f);
        const Quat turn = Quat::Yaw(spot.yaw);
        return ThePhysics().OverlapBox(middle, half, turn, World()).empty() &&
               !ThePhysics().OverlapBox(middle, half + Vec3(2, 0, 2), turn, Houses()).empty();
      });
    });
  }

  void DriveAlong(const std::string& unit) {
    SitIn(unit, [&](const engine::Bounds& bounds, const Put& put) {
      const Vec3 half = bounds.Size() / 2;
      FindWorst("along_" + unit, put, [&](Spot& spot) {
        if (!FindWall(spot, half.x + Between(0.05f, 0.5f))) return false;
        spot.yaw += (_dice() % 2 ? 90.0f : -90.0f) + Between(-12, 12);
        return ThePhysics()
            .OverlapBox(spot.ground + Vec3::Up() * (bounds.Center().y + 0.2f), half, Quat::Yaw(spot.yaw),
                        World())
            .empty();
      });
    });
  }

  void Scrape(const std::string& unit) {
    Node& vehicle = _driver.Park("units/" + unit, {-90, 0, 0}, 0);
    _driver.PutBeside(vehicle);
    if (!_driver.GetIn(vehicle)) return fmt::print(stderr, "{}\n", _driver.Where());
    const float lift = vehicle.Position().y;
    auto& body = vehicle.Require<engine::RigidBody>();
    float sum = 0;
    int frames = 0, shots = 0;
    for (int ride = 0; ride < 40;) {
      Spot spot;
      if (!FindWall(spot, 1.2f)) continue;
      const float side = _dice() % 2 ? 1.0f : -1.0f;
      const Quat turn = Quat::Yaw(spot.yaw + side * 90);
      if (ThePhysics().Raycast(spot.ground + Vec3::Up(), turn.Forward(), 25, World())) continue;
      vehicle.SetPose(spot.ground + Vec3::Up() * lift, turn);
      body.SetVelocity(turn.Forward() * 12);
      body.SetAngularVelocity({});
      _driver.Pedal("Gas");
      float worst = 0;
      for (int i = 0; i < 15; ++i) {
        _driver.Steer(side * (i % 5 == 4 ? -0.6f : 0.35f));  // into the wall, and off it now and then
        _run.Seconds(0.15);
        const float covered = CoveredShare();
        sum += covered, ++frames;
        if (covered > std::max(0.25f, worst) && shots < 40) {
          worst = covered;
          Snap(fmt::format("scrape_{}_{:02}_{:02.0f}", unit, shots++, covered * 100), 0);
        }
      }
      ++ride;
    }
    _driver.LetGo();
    fmt::print("{}: {:.1f} % of the pictures are nearer than 1.5 m\n", unit, 100 * sum / float(frames));
    _driver.GetOut();
    vehicle.Destroy();
  }

  void BackAgainstWalls(const std::string& unit) {
    SitIn(unit, [&](const engine::Bounds& bounds, const Put& put) {
      const Vec3 half = bounds.Size() / 2;
      for (int i = 0; i < 6;) {
        Spot spot = Any();
        engine::Hit wall;
        const Vec3 middle = spot.ground + Vec3::Up();
        if (!ThePhysics().Raycast(middle, Quat::Yaw(spot.yaw).Forward(), 8, Houses(), &wall)) continue;
        const Vec3 away = wall.normal.Flat().Normalized();
        spot.ground = wall.point - Vec3::Up() + away * (half.z - bounds.Center().z + 0.3f);
        spot.yaw = Quat::LookRotation(away).Euler().y;
        const Vec3 above = Vec3::Up() * (bounds.Center().y + 0.2f);
        if (!ThePhysics().OverlapBox(spot.ground + above, half, Quat::Yaw(spot.yaw), World()).empty())
          continue;
        put(spot);
        Snap(fmt::format("back_{}_{}", unit, i++), 0);
      }
    });
  }

  void FindWorst(const std::string& name, const Put& put, const std::function<bool(Spot&)>& choose) {
    std::vector<Spot> spots;
    float sum = 0;
    while (spots.size() < 120) {
      Spot spot;
      if (!choose(spot)) continue;
      put(spot);
      sum += spot.covered = CoveredShare();
      spots.push_back(spot);
    }
    fmt::print("{}: {:.1f} % of the pictures are nearer than 1.5 m\n", name, 100 * sum / float(spots.size()));
    std::ranges::sort(spots, std::greater(), &Spot::covered);
    for (int i = 0; i < 12; ++i) {
      put(spots[size_t(i)]);
      Snap(fmt::format("{}_{:02}", name, i), 0);
    }
  }

  void Fly() {
    for (int i = 0; i < 8;) {
      const Spot spot = Any();
      const Quat turn = Quat::Yaw(spot.yaw);
      if (!ThePhysics().Raycast(spot.ground + Vec3::Up(), turn.Forward(), 8, Houses())) continue;
      if (!ThePhysics().OverlapBox(spot.ground + Vec3::Up() * 1.2f, {1, 0.8f, 2.3f}, turn, World()).empty())
        continue;
      Node& car = _driver.Park("units/pico", spot.ground, spot.yaw);
      _driver.PutBeside(car);
      if (_driver.GetIn(car)) {
        _run.Seconds(1);
        _walker.Player().VehicleEjectionExit();
        for (int shot = 0; shot < 4; ++shot) Snap(fmt::format("fly{}_{}", i, shot), 0.5);
        _run.Seconds(6);
        ++i;
      }
      car.Destroy();
    }
  }

  // The figure is carried from wall to wall while the scene runs.
  void Catch() {
    scene::GamePlayHandler& game = *scene::GamePlayHandler::Instance;
    for (int round = 0; round < 8; ++round) {
      const bool isArrest = round % 2 == 0;
      _walker.PutAt(Any().ground, 0);
      _run.Seconds(0.5);
      if (isArrest) {
        game.Machine->Wanted();
        game.Machine->Arrest();
      } else {
        _walker.Player().GetHealthManager()->Damage(1000, nullptr);
      }
      _run.Seconds(0.3 + 0.15 * round);
      Node& figure = _walker.Player().GetActorAnimator()->GetNode();
      int hidden = 0, within = 0, shots = 0;
      for (int i = 0; i < 40;) {
        Spot spot;
        if (!FindWall(spot, Between(0.35f, 1.2f))) continue;
        figure.SetPose(spot.ground, Quat::Yaw(Between(0, 360)));
        Node& camera = engine::VirtualCamera::Live()->GetNode();
        camera.SetActive(false);  // so that it begins anew here
        camera.SetActive(true);
        _run.engine.Frames(2);
        const Vec3 eye = engine::Camera::Main()->GetNode().Position();
        const bool isWithin = !ThePhysics().OverlapSphere(eye, 0.1f, World()).empty();
        const bool isHidden =
            ThePhysics().Linecast(eye, figure.Position() + Vec3::Up() * (isArrest ? 1.6f : 0.5f), World());
        hidden += isHidden, within += isWithin;
        if ((isHidden || isWithin || CoveredShare() > 0.3f) && shots < 8)
          Snap(fmt::format("caught{}_{}_{}{}{}", round, isArrest ? "arrest" : "death", shots++,
                           isHidden ? "_hidden" : "", isWithin ? "_within" : ""),
               0);
        ++i;
      }
      fmt::print("{}: of 40 places {} hide him, and at {} the camera stands in something\n",
                 isArrest ? "arrest" : "death", hidden, within);
      _run.Seconds(10);
      _walker.GetOut();
    }
  }

  void Walk() {
    scene::GamePlayHandler& game = *scene::GamePlayHandler::Instance;
    for (int i = 0; i < 8;) {
      const Spot spot = Any();
      engine::Hit wall;
      const Vec3 ahead = Quat::Yaw(spot.yaw).Forward();
      if (!ThePhysics().Raycast(spot.ground + Vec3::Up(), ahead, 8, Houses(), &wall)) continue;
      const Vec3 feet = wall.point - Vec3::Up() + wall.normal.Flat() * 0.45f;
      const float toTheWall = Quat::LookRotation(-wall.normal.Flat()).Euler().y;
      for (float turn : {0.0f, 180.0f}) {
        _walker.PutAt(feet, toTheWall + turn);
        game.PlayerMachine->SelfieWalking();
        Snap(fmt::format("walk{}_selfie_{}", i, turn), 1.2);
        game.PlayerMachine->NormalWalking();
      }
      _run.Seconds(0.5);
      if (i % 2) {
        game.Machine->Wanted();
        game.Machine->Arrest();
      } else {
        _walker.Player().GetHealthManager()->Damage(1000, nullptr);
      }
      Snap(fmt::format("walk{}_then", i), 2);
      _run.Seconds(10);
      _walker.GetOut();
      ++i;
    }
  }

 private:
  void SitIn(const std::string& unit, const std::function<void(const engine::Bounds&, const Put&)>& work) {
    const vehicles::VehicleShape* shape = vehicles::FindVehicleShape(unit);
    if (!shape) return fmt::print(stderr, "There is no shape \"{}\".\n", unit);
    Node& vehicle = _driver.Park("units/" + unit, {-90, 0, 0}, 0);
    _driver.PutBeside(vehicle);
    if (!_driver.GetIn(vehicle)) return fmt::print(stderr, "{}\n", _driver.Where());
    _run.Seconds(1);
    vehicle.Require<engine::RigidBody>().SetKinematic(true);
    const Vec3 lift = Vec3::Up() * vehicle.Position().y;
    work(shape->Bounds(), [&](const Spot& spot) {
      vehicle.SetPose(spot.ground + lift, Quat::Yaw(spot.yaw));
      _run.Seconds(1.2);
    });
    vehicle.Require<engine::RigidBody>().SetKinematic(false);
    _driver.GetOut();
    vehicle.Destroy();
  }
  void Snap(const std::string& name, double after) {
    _run.Seconds(after);
    engine::TheRenderer().SavePicture(fmt::format("{}/{}.png", _folder, name));
    _run.engine.Frames(1);
  }
  float Between(float least, float most) { return engine::Lerp(least, most, float(_dice() % 10000) / 10000); }
  // In the street or in a yard, never under a roof.
  Spot Any() {
    for (;;) {
      engine::Hit ground;
      const Vec3 sky(Between(-120, 195), 60, Between(-195, 195));
      if (ThePhysics().Raycast(sky, -Vec3::Up(), 100, World(), &ground) && ground.point.y < 0.3f)
        return {ground.point, Between(0, 360)};
    }
  }

  // So far from the front of a house, with his back to it.
  bool FindWall(Spot& spot, float away) {
    spot = Any();
    engine::Hit wall;
    if (!ThePhysics().Raycast(spot.ground + Vec3::Up(), Quat::Yaw(spot.yaw).Forward(), 8, Houses(), &wall))
      return false;
    const Vec3 out = wall.normal.Flat().Normalized();
    spot.ground = wall.point - Vec3::Up() + out * away;
    spot.yaw = Quat::LookRotation(out).Euler().y;
    return true;
  }

  std::string _folder;
  std::mt19937 _dice{7};
  engine::test::GameRun _run{[](engine::EngineOptions& options) {
    options.draws = true, options.width = 960, options.height = 540;
  }};
  game::test::WithoutStory _quiet;
  game::test::Walker _walker{_run};
  game::test::Driver _driver{_run, _walker};
};

}  // namespace

int main(int count, char** arguments) {
  using Sweep = void (Studio::*)(const std::string&);
  const std::map<std::string, Sweep> drives{{"drive", &Studio::Drive},
                                            {"along", &Studio::DriveAlong},
                                            {"scrape", &Studio::Scrape},
                                            {"back", &Studio::BackAgainstWalls}};
  const std::map<std::string, void (Studio::*)()> others{
      {"fly", &Studio::Fly}, {"walk", &Studio::Walk}, {"caught", &Studio::Catch}};
  const std::string what = count > 2 ? arguments[2] : "";
  const bool needsUnits = drives.contains(what);
  if (needsUnits ? count < 4 : !others.contains(what) || count != 3) {
    fmt::print(stderr,
               "camera_pictures FOLDER (drive | along | scrape | back) UNIT...\n"
               "camera_pictures FOLDER (fly | walk | caught)\n");
    return 1;
  }
  Studio studio(arguments[1]);
  if (!needsUnits) (studio.*others.at(what))();
  for (int i = 3; i < count; ++i) (studio.*drives.at(what))(arguments[i]);
}
