// The same loaded street through the engine layer and through bare Bullet: 60 vehicle bodies, 100 people, 500 rays a
// step among 4,000 buildings.

#include <btBulletDynamicsCommon.h>

#include <algorithm>
#include <memory>
#include <vector>

#include "engine/base/rng.h"
#include "engine/engine.h"
#include "engine/physics/character_capsule.h"
#include "engine/physics/collider.h"
#include "engine/physics/rigid_body.h"
#include "engine/physics/static_set.h"
#include "engine/scene/node.h"
#include "engine/testing/bench.h"
#include "engine/testing/test_engine.h"

namespace engine {
namespace {

constexpr float kStep = 0.02f;
constexpr int kVehicles = 60, kPeople = 100, kRays = 500;

struct Building {
  Vec3 center, size;
};

// 63 by 63 blocks of 20 m, 10 m of street between them.
std::vector<Building> City() {
  // The fixed seed gives each call the same heights, so the two worlds that are compared hold the
  // same city.
  Rng random(3);
  std::vector<Building> city;
  for (int i = 0; i < 4000; ++i) {
    float height = random.Range(5.0f, 40.0f);
    // Block 64 is column 1 of row 1, so its centre is (-600, height / 2, -600). Half the height
    // puts its foot at y = 0, the top of the ground slab.
    city.push_back({{float(i % 63) * 20 - 620, height / 2, float(i / 63) * 20 - 620}, {10, height, 10}});
  }
  return city;
}
// Between the buildings, the first ones near each other.
Vec3 Place(int index) { return {float(index % 13) * 20 - 110, 1, float(index / 13) * 5 - 30}; }

// What happens in a step besides the step itself: drivers push, walkers walk, eyes look.
struct Wishes {
  // Both worlds pass seed 1 and draw in the same order in a step: 60 pushes, 100 walks, 500 looks.
  // A draw added to one Step() needs its twin in the other, or the loads drift apart.
  explicit Wishes(unsigned seed) : random(seed) {}
  Rng random;
  // 9000 N on a vehicle of 1200 kg is 7.5 m/s², or 0.15 m/s gained in a step of 0.02 s.
  Vec3 Push() { return Quat::Yaw(random.Range(0.0f, 360.0f)).Forward() * 9000; }
  Vec3 Walk() { return Quat::Yaw(random.Range(0.0f, 360.0f)).Forward() * 2; }
  std::pair<Vec3, Vec3> Look() {
    Vec3 from(random.Range(-150.0f, 150.0f), 1.7f, random.Range(-150.0f, 150.0f));
    return {from, Quat::FromEuler(random.Range(-10.0f, 10.0f), random.Range(0.0f, 360.0f), 0).Forward()};
  }
};

class Layer {
 public:
  Layer() : _wishes(1) {
    Node& ground = Node::Create("ground");
    ground.SetPosition({0, -1, 0});
    ground.AddComponent<BoxCollider>(Vec3(2000, 2, 2000));
    for (const Building& building : City()) _city.AddBox({building.center, {}}, building.size, 0);
    _city.Show();
    for (int i = 0; i < kVehicles + kPeople; ++i) {
      Node& node = Node::Create("body");
      // Place() keeps to the middle of the streets: x = -110 lies between the buildings centred at
      // -120 and -100, whose walls are 5 m away on both sides.
      node.SetPosition(Place(i));
      bool isVehicle = i < kVehicles;
      if (isVehicle) {
        node.AddComponent<BoxCollider>(Vec3(1.8f, 1.2f, 4.2f));
      } else {
        node.AddComponent<CapsuleCollider>(0.35f, 1.8f);
      }
      auto& body = node.AddComponent<RigidBody>(isVehicle ? 1200.0f : 70.0f);
      // Keeps the people upright, as the angular factor of 0 does in the bare world.
      if (!isVehicle) body.SetConstraints(Freeze::Rotation);
      _bodies.push_back(&body);
    }
  }
  int Step() {
    for (int i = 0; i < kVehicles; ++i) _bodies[size_t(i)]->AddForce(_wishes.Push());
    for (int i = kVehicles; i < kVehicles + kPeople; ++i) {
      Vec3 walk = _wishes.Walk();
      // The vertical speed is handed back unchanged, so that walking does not cancel the fall.
      _bodies[size_t(i)]->SetVelocity({walk.x, _bodies[size_t(i)]->Velocity().y, walk.z});
    }
    Physics& physics = ThePhysics();
    // The same order as in a frame: true poses back, step, then poses for the picture. The half
    // fraction makes the nodes take a pose between two steps, so that this cost is measured too.
    physics.BeginSteps();
    physics.Step(kStep);
    physics.Interpolate(0.5f);
    int hits = 0;
    for (int i = 0; i < kRays; ++i) {
      auto [from, way] = _wishes.Look();
      Hit hit;
      hits += physics.Raycast(from, way, 100, kAllLayers, &hit);
    }
    return hits;
  }

 private:
  test::TestEngine _engine;
  StaticSet _city;
  std::vector<RigidBody*> _bodies;
  Wishes _wishes;
};

class Bare {
 public:
  Bare() : _wishes(1) {
    _world.setGravity({0, -9.81f, 0});
    // Bullet then refreshes the bounds of objects it counts as active, not of each object in the
    // world.
    _world.setForceUpdateAllAabbs(false);
    AddStatic({0, -1, 0}, {2000, 2, 2000});
    for (const Building& building : City()) AddStatic(building.center, building.size);
    for (int i = 0; i < kVehicles + kPeople; ++i) {
      bool isVehicle = i < kVehicles;
      std::unique_ptr<btCollisionShape> shape;
      if (isVehicle) {
        // Bullet takes half extents: 1.8 by 1.2 by 4.2 m becomes 0.9, 0.6, 2.1.
        shape = std::make_unique<btBoxShape>(btVector3(0.9f, 0.6f, 2.1f));
      } else {
        // Bullet's height is the distance between the centres of the two spheres: 1.8 - 2 * 0.35 =
        // 1.1.
        shape = std::make_unique<btCapsuleShape>(0.35f, 1.1f);
      }
      float mass = isVehicle ? 1200.0f : 70.0f;
      btVector3 inertia(0, 0, 0);
      // People keep zero inertia, which Bullet reads as a body that torque cannot turn.
      if (isVehicle) shape->calculateLocalInertia(mass, inertia);
      Vec3 place = Place(i);
      _bodies.push_back(std::make_unique<btRigidBody>(mass, nullptr, shape.get(), inertia));
      // There is no motion state to bring a pose, so it is set here, before the world computes the
      // body's bounds on adding it.
      _bodies.back()->setWorldTransform(
          btTransform(btQuaternion::getIdentity(), {place.x, place.y, place.z}));
      if (!isVehicle) _bodies.back()->setAngularFactor(0);
      _world.addRigidBody(_bodies.back().get());
      // The body has only a plain pointer to its shape. Moving the unique_ptr leaves the shape
      // where it is, and _shapes keeps it alive.
      _shapes.push_back(std::move(shape));
    }
  }
  ~Bare() {
    // The world does not own its objects and is destroyed after the vectors that do, so they must
    // be taken out first, or its destructor would reach into freed memory.
    for (auto& body : _bodies) _world.removeRigidBody(body.get());
    for (auto& object : _static) _world.removeCollisionObject(object.get());
  }
  int Step() {
    for (int i = 0; i < kVehicles; ++i) {
      Vec3 push = _wishes.Push();
      // Bullet does not wake a sleeping body for a force or a new velocity, so both loops do it
      // themselves.
      _bodies[size_t(i)]->activate();
      _bodies[size_t(i)]->applyCentralForce({push.x, push.y, push.z});
    }
    for (int i = kVehicles; i < kVehicles + kPeople; ++i) {
      btRigidBody& body = *_bodies[size_t(i)];
      Vec3 walk = _wishes.Walk();
      body.activate();
      body.setLinearVelocity({walk.x, body.getLinearVelocity().y(), walk.z});
    }
    // With 0 substeps Bullet makes one step of just this length, without its own clock or
    // interpolation.
    _world.stepSimulation(kStep, 0);
    int hits = 0;
    for (int i = 0; i < kRays; ++i) {
      auto [from, way] = _wishes.Look();
      Vec3 to = from + way * 100;
      hits += Raycast({from.x, from.y, from.z}, {to.x, to.y, to.z});
    }
    return hits;
  }

 private:
  // Asks the broadphase and tests boxes itself: twice as fast as the library's own ray test.
  struct RayCallback : btBroadphaseRayCallback {
    RayCallback(const btVector3& from, const btVector3& to) : from(from) {
      btVector3 way = to - from;
      direction = way.normalized();
      for (int i = 0; i < 3; ++i) {
        // The broadphase multiplies by these inverses to reject tree nodes; a huge number stands
        // in for the division by zero along an axis.
        m_rayDirectionInverse[i] = direction[i] == 0 ? BT_LARGE_FLOAT : 1 / direction[i];
        m_signs[i] = m_rayDirectionInverse[i] < 0;
      }
      m_lambda_max = nearest = way.length();
    }
    bool process(const btBroadphaseProxy* proxy) override {
      auto* object = static_cast<const btCollisionObject*>(proxy->m_clientObject);
      if (object->getCollisionShape()->getShapeType() != BOX_SHAPE_PROXYTYPE) {
        // People are capsules and go through the library's test, on a ray cut at the nearest hit
        // so far.
        btTransform start(btQuaternion::getIdentity(), from),
            end(btQuaternion::getIdentity(), from + direction * nearest);
        btCollisionWorld::ClosestRayResultCallback result(start.getOrigin(), end.getOrigin());
        btCollisionWorld::rayTestSingle(start, end, const_cast<btCollisionObject*>(object),
                                        object->getCollisionShape(), object->getWorldTransform(), result);
        // The fraction refers to the shortened ray: with nearest at 40, a fraction of 0.25 gives
        // 10.
        if (result.hasHit()) nearest *= result.m_closestHitFraction, isHit = true;
        return true;
      }
      btVector3 half =
          static_cast<const btBoxShape*>(object->getCollisionShape())->getHalfExtentsWithMargin();
      const btMatrix3x3& turn = object->getWorldTransform().getBasis();
      // A vector times the matrix is turned by its transpose, which brings the ray into the box's
      // own axes.
      btVector3 start = (from - object->getWorldTransform().getOrigin()) * turn, step = direction * turn;
      // The ray is inside the box between the last entry and the first exit over three axes.
      // Starting `leave` at `nearest` drops boxes behind a closer hit.
      float enter = -1, leave = nearest;
      for (int i = 0; i < 3; ++i) {
        // `reach` takes the sign of the direction, so the first product is the entry either way.
        // With half 5, start -20 and step 1 the ray enters at 15 and leaves at 25.
        float speed = 1 / step[i], reach = std::copysign(half[i], step[i]);
        enter = std::max(enter, (-reach - start[i]) * speed);
        leave = std::min(leave, (reach - start[i]) * speed);
      }
      // A ray that starts inside has a negative entry and counts as no hit, the rule of the
      // engine's queries too.
      if (enter >= 0 && enter <= leave) nearest = enter, isHit = true;
      return true;
    }
    btVector3 from, direction;
    float nearest;
    bool isHit = false;
  };
  bool Raycast(const btVector3& from, const btVector3& to) {
    RayCallback callback(from, to);
    _broadphase.rayTest(from, to, callback);
    return callback.isHit;
  }
  void AddStatic(Vec3 center, Vec3 size) {
    _shapes.push_back(std::make_unique<btBoxShape>(btVector3(size.x, size.y, size.z) * 0.5f));
    _static.push_back(std::make_unique<btCollisionObject>());
    _static.back()->setCollisionShape(_shapes.back().get());
    _static.back()->setWorldTransform(
        btTransform(btQuaternion::getIdentity(), {center.x, center.y, center.z}));
    _world.addCollisionObject(_static.back().get());
  }

  btDefaultCollisionConfiguration _configuration;
  btCollisionDispatcher _dispatcher{&_configuration};
  btDbvtBroadphase _broadphase;
  btSequentialImpulseConstraintSolver _solver;
  // Holds pointers to the four members above, which therefore must be declared before it.
  btDiscreteDynamicsWorld _world{&_dispatcher, &_broadphase, &_solver, &_configuration};
  std::vector<std::unique_ptr<btCollisionShape>> _shapes;
  std::vector<std::unique_ptr<btCollisionObject>> _static;
  std::vector<std::unique_ptr<btRigidBody>> _bodies;
  Wishes _wishes;
};

ENGINE_BENCH(physics_layer_over_bare) {
  Layer layer;
  Bare bare;
  auto time = [](auto& world) { return test::MillisecondsOnce([&] { world.Step(); }); };
  for (int i = 0; i < 100; ++i) layer.Step(), bare.Step();  // until all stand on the ground
  std::vector<double> ours, theirs;
  // Taking turns lets both worlds meet the same state of the machine, and the medians shrug off
  // single slow steps.
  for (int i = 0; i < 1000; ++i) ours.push_back(time(layer)), theirs.push_back(time(bare));
  test::Figure("physics_step", test::Median(ours), "ms");
  test::Figure("physics_step_bare", test::Median(theirs), "ms");
  test::Figure("physics_layer_over_bare", test::Median(ours) / test::Median(theirs), "times");
}

// A cell of the city that comes and goes while the game runs, and people who walk through it.
ENGINE_BENCH(physics_city) {
  test::TestEngine engine;
  StaticSet cell;
  for (const Building& building : City()) cell.AddBox({building.center, {}}, building.size, 0);
  double both = test::Milliseconds([&] { cell.Show(), cell.Hide(); });
  test::Figure("static_piece_show_and_hide", both * 1000 / cell.Count(), "us");
  cell.Show();
  Node& ground = Node::Create("ground");
  ground.SetPosition({0, -1, 0});
  ground.AddComponent<BoxCollider>(Vec3(2000, 2, 2000));
  std::vector<CharacterCapsule*> people;
  for (int i = 0; i < kPeople; ++i) {
    Node& node = Node::Create("walker");
    node.SetPosition(Place(i));
    people.push_back(&node.AddComponent<CharacterCapsule>());
  }
  Wishes wishes(1);
  double moves = test::Milliseconds([&] {
    // Up to 4 cm sideways (2 m/s for 0.02 s) and 5 cm down, so that the capsules also have the
    // ground to deal with.
    for (CharacterCapsule* capsule : people) capsule->Move(wishes.Walk() * kStep + Vec3(0, -0.05f, 0));
  });
  // Milliseconds for the whole crowd become microseconds for one: 0.5 ms would be 5 us.
  test::Figure("capsule_move", moves * 1000 / kPeople, "us");
}

}  // namespace
}  // namespace engine
