/*
 * Runs nodes, components and scenes in a test engine and checks the exact order of their
 * callbacks. Probes append to one shared string, which the tests read and empty between steps, so
 * each expectation covers only what happened since the last reading. Further tests cover world
 * poses under a changing tree and the cancelling of tasks bound to a node.
 */
#include "engine/scene/node.h"

#include <gtest/gtest.h>

#include "engine/async/task.h"
#include "engine/base/event.h"
#include "engine/engine.h"
#include "engine/scene/scene.h"
#include "engine/testing/expect_log.h"
#include "engine/testing/test_engine.h"

namespace engine {
namespace {

std::string said;  // by the probes: which one, what

// Writes its name and a letter for each callback, so \"ae \" means that a was enabled. The
// destructor writes too, which sets deletion apart from OnDestroyed.
class Probe : public Component {
 public:
  explicit Probe(char name, int order = 0) : _name(name), _order(order) {}
  ~Probe() override { Say('~'); }
  void OnCreated() override { Say('c'); }
  void OnEnabled() override { Say('e'); }
  void OnStarted() override { Say('s'); }
  void OnUpdate() override { Say('u'); }
  void OnLateUpdate() override { Say('l'); }
  void OnDisabled() override { Say('d'); }
  void OnDestroyed() override { Say('x'); }
  int UpdateOrder() const override { return _order; }

 private:
  void Say(char what) { said += {_name, what, ' '}; }
  char _name;
  int _order;
};

class NodeTest : public testing::Test {
 protected:
  NodeTest() { said.clear(); }
  // Empties the record as it returns it.
  std::string Said() { return std::exchange(said, {}); }
  test::TestEngine _engine;
};

TEST_F(NodeTest, LivesInAFixedOrder) {
  Node& node = Node::Build("Lamp", nullptr, [](Node& made) {
    made.AddComponent<Probe>('a', 1);
    made.AddComponent<Probe>('b');
    Node::Create("Bulb", &made).AddComponent<Probe>('c');
    EXPECT_EQ(said, "");  // nothing lives before it is whole
  });
  EXPECT_EQ(Said(), "ac ae bc be cc ce ");
  _engine.Frames(1);
  // Starts keep the order of enabling. In the phases b and c, with order 0, come before a, which
  // was given 1.
  EXPECT_EQ(Said(), "as bs cs bu cu au bl cl al ");
  node.SetActive(false);
  EXPECT_EQ(Said(), "ad bd cd ");
  _engine.Frames(1);
  EXPECT_EQ(Said(), "");
  node.SetActive(true);
  _engine.Frames(1);
  // No second start: a component starts once, however often it is switched off and on.
  EXPECT_EQ(Said(), "ae be ce bu cu au bl cl al ");
  Ref<Node> ref(node);
  node.Destroy();
  // The second call returns at once, so each probe is disabled only once and the node is queued
  // only once.
  node.Destroy();
  EXPECT_EQ(Said(), "ad bd cd ");
  EXPECT_TRUE(ref.IsAlive());  // until the end of the frame
  _engine.Frames(1);
  EXPECT_FALSE(ref.IsAlive());
  // First everybody is told, the child before its parent's components; then the child is deleted,
  // then the components, last first.
  EXPECT_EQ(Said(), "cx ax bx c~ b~ a~ ");
}

TEST_F(NodeTest, ANodeThatNeverWokeIsNeitherCreatedNorDestroyed) {
  Node& node = Node::Build("Sleeper", nullptr, [](Node& made) {
    // Switched off while it is built, so the end of Build does not wake it. The probe is never
    // created and therefore gets no OnDestroyed, only its destructor.
    made.SetActive(false);
    made.AddComponent<Probe>('a');
  });
  _engine.Frames(1);
  node.Destroy();
  _engine.Frames(1);
  EXPECT_EQ(Said(), "a~ ");
}

// Does something to its own node while the callbacks of the frame run, once it is armed.
class Troublemaker : public Component {
 public:
  explicit Troublemaker(std::function<void(Node&)> trouble) : _trouble(std::move(trouble)) {}
  void OnUpdate() override {
    // The function is taken out before it is called, so it runs once even if it throws.
    if (armed && _trouble) std::exchange(_trouble, nullptr)(GetNode());
  }
  bool armed = true;

 private:
  std::function<void(Node&)> _trouble;
};

TEST_F(NodeTest, CallbacksMayChangeTheTreeUnderTheirFeet) {
  struct Case {
    const char* name;
    std::function<void(Node&)> trouble;
    std::string expected;  // in this frame and the next
  };
  // The troublemaker updates before the probe, so a probe that is switched off then misses that
  // update. Off and on clears its list entry and queues it anew; the update list is not refilled
  // while it runs, so \"al\" comes before the next \"au\". An added b is created and enabled at
  // once, but starts only before the late update and joins the updates in the next frame. The
  // throw keeps nobody else from being called.
  const Case cases[] = {
      {"destroys itself", [](Node& n) { n.Destroy(); }, "ad ax a~ "},
      {"switches itself off", [](Node& n) { n.SetActive(false); }, "ad "},
      {"off and on", [](Node& n) { n.SetActive(false), n.SetActive(true); }, "ad ae al au al "},
      {"removes the other", [](Node& n) { n.RemoveComponent(n.Require<Probe>()); }, "ad ax a~ "},
      {"adds one", [](Node& n) { n.AddComponent<Probe>('b'); }, "bc be au bs al bl au bu al bl "},
      {"throws", [](Node&) { throw InvalidOperation("trouble"); }, "au al au al "},
  };
  test::ExpectLog("InvalidOperation: trouble");
  for (const Case& each : cases) {
    Node& node = Node::Create(each.name);
    auto& troublemaker = node.AddComponent<Troublemaker>(each.trouble);
    node.AddComponent<Probe>('a');
    // One quiet frame first, so that the starts are over and do not show in the expected text.
    troublemaker.armed = false;
    _engine.Frames(1);
    troublemaker.armed = true;
    Said();
    Ref<Node> ref(node);
    _engine.Frames(2);
    EXPECT_EQ(Said(), each.expected) << each.name;
    // Some cases have destroyed the node already.
    if (ref) ref->Destroy();
    _engine.Frames(1);
    Said();
  }
}

TEST_F(NodeTest, SceneChangesTakeDownTheOldOneFirstAndKeepWhatIsKept) {
  Node& kept = Node::Create("Kept");
  kept.AddComponent<Probe>('k');
  kept.KeepAcrossScenes();
  Ref<Node> old(Node::Create("Old"));
  old->AddComponent<Probe>('o');
  Scene& next = TheScenes().Create("Next");
  // Made in a scene that is not activated, so n stays silent until Replace wakes it.
  Node::Create("New", next).AddComponent<Probe>('n');
  EXPECT_EQ(Said(), "kc ke oc oe ");  // the next one sleeps
  std::string unloaded;
  TheScenes().OnUnloaded.Add([&](const std::string& name) { unloaded = name; });
  // Asked for by an object of the old scene, which must still be there when the call returns.
  old->AddComponent<Troublemaker>([&](Node& node) {
    TheScenes().Replace(next);
    EXPECT_EQ(node.name, "Old");
  });
  _engine.Frames(1);
  EXPECT_FALSE(old.IsAlive());
  EXPECT_EQ(unloaded, "Empty");
  EXPECT_EQ(&TheScenes().Active(), &next);
  EXPECT_EQ(TheScenes().Kept().Find("Kept"), &kept);
  // In the middle of the update o is disabled and told of its end, then n is created and enabled.
  // n starts before the late update, where k and n run; o is deleted only when the frame ends.
  EXPECT_EQ(Said(), "ks os ku ou od ox nc ne ns kl nl o~ ");
}

TEST_F(NodeTest, PosesFollowTheTree) {
  Node& car = Node::Create("Car");
  car.SetPose({10, 0, 0}, Quat::FromEuler({0, 90, 0}));
  car.SetLocalScale({2, 2, 2});
  Node& wheel = Node::Create("Wheel", &car);
  wheel.SetLocalPosition({0, 0, 1});  // ahead, which is +x now
  EXPECT_LT((wheel.Position() - Vec3(12, 0, 0)).Length(), 1e-5f);
  wheel.SetParent(nullptr);
  EXPECT_LT((wheel.Position() - Vec3(12, 0, 0)).Length(), 1e-5f);
  // The local scale of 1 below a car of 2 has become 2 at the top, so the world scale is
  // unchanged.
  EXPECT_NEAR(wheel.Scale().x, 2, 1e-5f);
  car.SetParent(&wheel, false);
  // The car is now below the wheel, so this would close a circle.
  EXPECT_THROW(wheel.SetParent(&car), ArgumentError);
  EXPECT_EQ(wheel.Find("Car"), &car);
}

// Writes to end only if the delay is cancelled; a delay that runs out leaves it empty.
Task<> Follow(Ref<Node> node, CancellationToken token, std::string* end) {
  try {
    co_await Delay(100, TimeKind::Scaled, token);
  } catch (const Cancelled&) {
    *end = node->name;  // still whole when its tasks are called off
  }
}

TEST_F(NodeTest, DestroyingItCallsOffItsTasks) {
  Node& node = Node::Create("Guest");
  std::string end;
  Follow(&node, node.DestroyToken(), &end).Forget();
  node.Destroy();
  // Destroy only queues the node; the token is cancelled in the sweep of this frame.
  _engine.Frames(1);
  EXPECT_EQ(end, "Guest");
}

// What is made by somebody's last words.
class Testator : public Component {
 public:
  void OnDestroyed() override { Node::Create("Heir", GetNode().GetScene()).AddComponent<Probe>('h'); }
};

TEST_F(NodeTest, NothingComesToLifeInASceneThatEnds) {
  Scene& scene = TheScenes().Create("Short");
  // The scene must be awake, or Testator would never be created and would get no OnDestroyed.
  TheScenes().Show(scene);
  Node::Create("Old", scene).AddComponent<Testator>();
  TheScenes().Unload(scene);
  _engine.Frames(2);
  // The scene counts as not activated before its nodes are told, so the heir's probe is never
  // created, only deleted along with the scene.
  EXPECT_EQ(Said(), "h~ ");
}

}  // namespace
}  // namespace engine
