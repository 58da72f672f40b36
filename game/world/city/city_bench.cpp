#include "engine/content/content.h"
#include "engine/engine.h"
#include "engine/scene/node.h"
#include "engine/testing/bench.h"
#include "game/world/city/pieces/city_view.h"

namespace world {
namespace {

ENGINE_BENCH(city) {
  engine::Engine engine({.dataFolder = "/tmp/zelvorin_bench"});
  std::shared_ptr<const City> city;
  engine::test::Figure("city_plan",
                       engine::test::Milliseconds([&] { city = City::Make(engine::TheContent()); }), "ms");
  // From nothing to standing in the street, all around it included.
  double ready = engine::test::Milliseconds([&] {
    engine::Node& node = engine::Node::Create("City");
    engine::Task<> task = node.AddComponent<CityView>(city).Prepare(city->Find("home_exit").position);
    while (!task.IsDone()) engine.Frame(0.001);
    node.Destroy();
    engine.Frame(0.001);
  });
  engine::test::Figure("city_ready", ready, "ms");
}

}  // namespace
}  // namespace world
