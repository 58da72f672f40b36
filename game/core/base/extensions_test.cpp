// The small helpers for objects and lists.

#include <gmock/gmock.h>

#include "engine/physics/collider.h"
#include "engine/physics/rigid_body.h"
#include "engine/testing/test_engine.h"
#include "game/core/base/component_extensions.h"
#include "game/core/base/filtering.h"
#include "game/core/base/list_extensions.h"
#include "game/core/base/selecting.h"
#include "game/core/base/sorting.h"
#include "game/core/base/task_extension.h"
#include "game/core/base/vector_utils.h"
#include "game/core/screens/awake_state_initiator.h"
#include "game/core/screens/elements_state.h"

namespace core {
namespace {

using engine::Node;
using testing::ElementsAre;
using testing::IsEmpty;

struct ExtensionsTest : testing::Test {
  engine::test::TestEngine running;
};

TEST_F(ExtensionsTest, ObjectsThatAreGoneAreLeftAlone) {
  Node &shown = Node::Create("shown"), &hidden = Node::Create("hidden"), &gone = Node::Create("gone"),
       &other = Node::Create("other");
  engine::Ref<engine::SphereCollider> part = gone.AddComponent<engine::SphereCollider>();
  ElementsState all{{&gone, &shown, &hidden}}, state{{&shown, &other}};
  other.SetActive(false);
  ComponentExtensions::DestroySafe(part);
  EXPECT_FALSE(ComponentExtensions::IsNullOrDestroyed(part)) << "until the end of the frame";
  running.Frames(1);
  EXPECT_TRUE(ComponentExtensions::IsNullOrDestroyed(part));
  ComponentExtensions::SetGameObjectState(part, true);
  ComponentExtensions::DestroySafe(part);
  ElementsState::EnterState(all, state);
  EXPECT_TRUE(shown.IsActive());
  EXPECT_FALSE(hidden.IsActive() || other.IsActive());
}

TEST_F(ExtensionsTest, FirstStateIsSentOnCreation) {
  std::string sent;
  Node::Build("initiator", nullptr, [&](Node& node) {
    auto& initiator = node.AddComponent<AwakeStateInitiator>();
    initiator.floatCallbacks = {{[&](float value) { sent += std::to_string(int(value)); }, 3}};
    initiator.boolCallbacks = {{nullptr, true}, {[&](bool value) { sent += value ? "yes" : "no"; }, true}};
  });
  EXPECT_EQ(sent, "yes3");
}

TEST_F(ExtensionsTest, CollidersOfABodyCountOnce) {
  auto make = [](Node& node, float x) -> engine::Collider* {
    return &node.AddComponent<engine::SphereCollider>(0.5f, engine::Vec3(x, 0, 0));
  };
  Node &first = Node::Create("first"), &wall = Node::Create("wall"), &second = Node::Create("second");
  first.AddComponent<engine::RigidBody>();
  second.AddComponent<engine::RigidBody>();
  auto *a = make(first, 9), *b = make(first, 7), *c = make(wall, 5), *d = make(second, -1);
  EXPECT_THAT(Filtering::UniqueRigidbodies({a, b, c, c, d}), ElementsAre(a, c, d));
  std::vector<engine::Collider*> all{a, b, c, d};
  Sorting::SortCollidersByDistance({0, 0, 0}, all);
  EXPECT_THAT(all, ElementsAre(d, c, b, a));
}

TEST_F(ExtensionsTest, Lists) {
  std::vector<int> list{1, 2, 3, 2, 2};
  Filtering::RemoveRange(list, std::vector{2, 2, 7});
  EXPECT_THAT(list, ElementsAre(1, 3, 2));
  EXPECT_THAT(ListExtensions::GetFirstElements(list, 2), ElementsAre(1, 3));
  EXPECT_THAT(ListExtensions::GetFirstElements(list, 9), ElementsAre(1, 3, 2));
  EXPECT_THAT(ListExtensions::GetFirstElements(list, -1), IsEmpty());
  EXPECT_THAT(ListExtensions::GetLastElements(list, 2), ElementsAre(3, 2));
  EXPECT_THAT(ListExtensions::GetLastElements(list, 9), ElementsAre(1, 3, 2));
  EXPECT_THROW(ListExtensions::GetLastElements(list, -1), engine::ArgumentError);
  EXPECT_EQ(ListExtensions::AsDictionary(list, [](int one) { return one * 10; }).at(30), 3);
  EXPECT_THROW(ListExtensions::AsDictionary(list, [](int one) { return one > 1; }), engine::ArgumentError);
  int positions[3][3] = {};
  for (int i = 0; i < 3000; ++i) {
    int order[]{0, 1, 2};
    Sorting::Shuffle(order);
    for (int at = 0; at < 3; ++at) ++positions[order[at]][at];
  }
  for (auto& row : positions)
    EXPECT_THAT(row, testing::Each(testing::AllOf(testing::Gt(850), testing::Lt(1150))));
}

TEST_F(ExtensionsTest, HeavyOnesAreSelectedMoreOften) {
  struct Weight {
    float weight;
    float GetWeight() const { return weight; }
  };
  auto count = [](std::vector<Weight> list) {
    std::vector<int> counts(list.size());
    for (int i = 0; i < 4000; ++i) ++counts[size_t(&Selecting::SelectOneByWeights(list) - list.data())];
    return counts;
  };
  EXPECT_THAT(count({{1}, {0}, {3}}), ElementsAre(testing::Gt(850), testing::Lt(3), testing::Gt(2850)));
  EXPECT_THAT(count({{0}, {0}, {0}}), testing::Each(testing::Gt(1150)));
  std::vector<Weight> none;
  EXPECT_THROW(Selecting::SelectOneByWeights(none), engine::ArgumentError);
}

TEST_F(ExtensionsTest, YawTurns) {
  engine::Quat rotation(1, 0, 0, 0);
  EXPECT_FALSE(VectorUtils::TryGetYawLookRotation({}, rotation));
  EXPECT_EQ(rotation, engine::Quat());
  engine::Vec3 direction = VectorUtils::GetYawDirection({1, 5, 1}, {3, 9, 1});
  EXPECT_TRUE(VectorUtils::TryGetYawLookRotation(direction, rotation));
  EXPECT_NEAR(rotation.Euler().y, 90, 1e-3);
}

TEST_F(ExtensionsTest, TasksGoOnWhenTheyAreDone) {
  engine::TaskSource<int> source;
  int seen = 0;
  engine::Task<> after = TaskExtension::ContinueWithOnMainThread(
      source.Task(), [&](const engine::Task<int>& task) { seen = task.IsFailed() ? -1 : task.Result(); });
  EXPECT_FALSE(after.IsDone());
  source.TryFinish(4);
  EXPECT_TRUE(after.IsSucceeded());
  EXPECT_EQ(seen, 4);
  EXPECT_THROW((void)TaskExtension::ContinueWithOnMainThread(engine::Task<>(), [](auto&) {}),
               engine::ArgumentError);
}

}  // namespace
}  // namespace core
