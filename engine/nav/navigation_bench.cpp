/*
 * Builds a navigation mesh over a generated city and times the build, a search for a path to a
 * place nearby, and one between two places picked anywhere. The random numbers start from fixed
 * seeds, so that runs can be compared.
 */
#include "engine/base/rng.h"
#include "engine/nav/navigation.h"
#include "engine/testing/bench.h"

namespace engine {
namespace {

// 2 km by 2 km with 4,000 buildings and a low pavement around each.
NavSource City() {
  NavSource source;
  Rng random(3);
  source.AddBox({{0, -0.5f, 0}, {}}, {2000, 1, 2000});
  for (int i = 0; i < 4000; ++i) {
    // There are 63 to a row, 31 m apart: i = 64 is column 1 of row 1, at (-929, -929). Pavements
    // are 24 m wide, which leaves 7 m of road between them.
    Vec3 place(float(i % 63) * 31 - 960, 0, float(i / 63) * 31 - 960);
    source.AddBox({place + Vec3(0, 0.07f, 0), {}}, {24, 0.14f, 24});
    source.AddBox({place + Vec3(0, 10, 0), Quat::Yaw(random.Chance(0.2f) ? 20.0f : 0.0f)}, {16, 20, 16}, 1);
  }
  return source;
}

ENGINE_BENCH(nav) {
  NavSource source = City();
  Navigation navigation;
  double build = test::Milliseconds([&] { navigation.BuildNow(source, {{-999, -5, -999}, {999, 50, 999}}); });
  test::Figure("navmesh_build", build, "ms");
  int humanoid = navigation.FindAgentType("Humanoid");
  Rng random(5);
  std::vector<Vec3> path;
  auto place = [&] {
    // -944.5 is 15.5 m past the first column's centre, so x is in the middle of a road.
    return Vec3(float(random.Range(0, 60)) * 31 - 944.5f, 0, random.Range(-900.0f, 900.0f));
  };
  double query = test::Milliseconds([&] {
    Vec3 from = place();
    navigation.FindPath(from, from + Vec3(random.Range(-3, 4) * 31.0f, 0, random.Range(-100.0f, 100.0f)),
                        humanoid, kAllAreas, path);
  });
  test::Figure("nav_query", query, "ms");
  double far = test::Milliseconds([&] { navigation.FindPath(place(), place(), humanoid, kAllAreas, path); });
  test::Figure("nav_query_across_the_city", far, "ms");
}

}  // namespace
}  // namespace engine
