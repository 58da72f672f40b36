// What it costs to draw a street without a graphics card.

#include <algorithm>
#include <vector>

#include "engine/app/application.h"
#include "engine/engine.h"
#include "engine/render/cameras/camera.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene.h"
#include "engine/testing/bench.h"
#include "game/world/city/pieces/city_view.h"

namespace world {
namespace {

ENGINE_BENCH(street_draw) {
  engine::EngineOptions options;
  options.draws = options.simulatedClock = true;
  engine::Engine engine(options);
  std::shared_ptr<const City> city = City::Make(engine::TheContent());
  auto& view = engine::Node::Create("City").AddComponent<CityView>(city);
  engine::Node& eye = engine::Node::Create("Eye");
  eye.tag = "MainCamera";
  eye.AddComponent<engine::Camera>();
  engine::Renderer& renderer = engine::TheRenderer();
  renderer.measures = true;

  const Vec3 at(-6, 1.75f, 106);  // a crossing with shops, looking down two streets
  eye.SetPose(at, Quat::Yaw(130));
  engine::Task<> ready = view.Prepare(at);
  while (!ready.IsDone()) engine.Frame(0.01);
  // Named as in the settings. Only Auto and the weak-device profile reach the lowest, which draws the world smaller.
  struct Level {
    engine::QualityLevel level;
    const char* name;
  };
  for (Level level : {Level{engine::QualityLevel::Low, "street_draw_lowest"},
                      Level{engine::QualityLevel::Medium, "street_draw_low"},
                      Level{engine::QualityLevel::High, "street_draw_medium"},
                      Level{engine::QualityLevel::Ultra, "street_draw_high"}}) {
    engine::TheApplication().performance.quality = level.level;
    std::vector<double> times;
    for (int i = 0; i < 60; ++i) {
      engine.Frame(1 / 60.0);
      if (i >= 20) times.push_back(renderer.GetStatistics().milliseconds);
    }
    engine::test::Figure(level.name, engine::test::Median(times), "ms");
  }
}

}  // namespace
}  // namespace world
