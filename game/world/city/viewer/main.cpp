// Draws the city into PNG files, for those who build it:
//   city_viewer map FILE [west south east north]     the map
//   city_viewer HOURS FOLDER [x y z yaw pitch]       pictures from a list of places, or from one; HOURS: 13 or 7,20,1
//   city_viewer HOURS FOLDER - < FILE                from the places in lines of: name x y z yaw pitch

#include <fmt/core.h>
#include <png.h>

#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <iostream>
#include <sstream>
#include <string>

#include "engine/content/content.h"
#include "engine/engine.h"
#include "engine/render/cameras/camera.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene.h"
#include "game/world/city/pieces/city_view.h"
#include "game/world/city/pieces/map_picture.h"

using namespace world;

namespace {

// One picture to take: the name becomes the file name, the eye is a position in metres, and yaw
// and pitch are in degrees. Main fills it by position in braces, so the order of the fields
// matters.
struct View {
  std::string name;
  Vec3 eye;
  float yaw, pitch;
};
const View kViews[] = {
    {"home", {-50, 1.75f, 8.5f}, 250, 0},        {"promenade", {-113, 1.75f, -20}, 215, 0},
    {"shops", {20, 1.75f, -9}, 40, -4},          {"park", {-30, 1.75f, -50}, 90, 0},
    {"beach", {-142, 1.0f, 20}, 170, 0},         {"roof", {-33, 8.9f, -120}, 330, 6},
    {"crossing", {-6, 1.75f, 106}, 130, 0},      {"playground", {40, 1.75f, -60}, 110, 3},
    {"above", {-170, 70, -190}, 40, 22},         {"east", {197, 1.75f, -30}, 180, -3},
    {"roof_house", {-12, 1.75f, -104}, 235, -5}, {"pier", {-200, 1.9f, -52}, 80, 0},
};

// Expects width * height * 4 bytes of RGBA, which is 3,840,000 for 1200 by 800. A negative row
// stride tells libpng that the first row in memory is the lowest one of the picture.
void Save(const std::string& path, int width, int height, const std::vector<uint8_t>& rgba) {
  // Zeroed first, because libpng wants the fields that aren't set here to be null or zero, and it
  // refuses an image without the version.
  png_image image{};
  image.version = PNG_IMAGE_VERSION, image.format = PNG_FORMAT_RGBA;
  image.width = png_uint_32(width), image.height = png_uint_32(height);
  // Rows run from the bottom up.
  png_image_write_to_file(&image, path.c_str(), 0, rgba.data(), -width * 4, nullptr);
}

// The steady clock has no meaningful zero, so only differences between two calls count; in return,
// setting the system time can't disturb a measurement.
double Seconds() {
  return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

}  // namespace

int main(int count, char** arguments) {
  // Without arguments the map goes to city.png in the working directory.
  std::string what = count > 1 ? arguments[1] : "map", file = count > 2 ? arguments[2] : "city.png";
  // Doesn't look whether the argument exists, so callers test count first. Text that is no number
  // reads as 0.
  auto number = [&](int i) { return float(atof(arguments[i])); };
  engine::EngineOptions options;
  options.width = 800, options.height = 450;
  // The three modes named here do without rendering; whatever else stands in the first argument is
  // taken as a list of hours.
  options.draws = what != "map" && what != "time" && what != "walk";
  engine::Engine engine(options);
  double start = Seconds();
  std::shared_ptr<const City> city = City::Make(engine::TheContent());
  std::printf("%zu buildings, %zu props, %zu places in %.0f ms\n", city->Plan().buildings.size(),
              city->Plan().props.size(), city->Plan().places.size(), (Seconds() - start) * 1000);
  if (what == "map") {
    Area area = city->Bounds();
    // The four edges are arguments 3 to 6, so count must be at least 7; with fewer the whole city
    // is drawn.
    if (count > 6) area = {number(3), number(4), number(5), number(6)};
    // The height follows the proportions of the area: 600 m wide and 400 m deep gives 1200 by 800
    // pixels.
    int width = 1200, height = int(1200 * area.Depth() / area.Width());
    Save(file, width, height, DrawMap(city->Plan(), area, width, height).pixels);
    return 0;
  }
  if (what == "time") {
    ShapeStore shapes;
    double far = 0, near = 0, most = 0;
    int cells = 0;
    // 30 by 30 cells of 100 m, 900 in all, are built one after another with a single shape store.
    for (float z = -2200; z < 800; z += 100) {
      for (float x = -1200; x < 1800; x += 100) {
        start = Seconds();
        MakeFarCell(*city, shapes, {x, z, x + 100, z + 100});
        far += Seconds() - start;
        // Both ends count, so 7 by 7 cells, 49 in all, are also timed in full detail.
        if (x < -300 || x > 300 || z < -300 || z > 300) continue;
        start = Seconds();
        MakeDetail(*city, shapes, {x, z, x + 100, z + 100});
        near += Seconds() - start, most = std::max(most, Seconds() - start), ++cells;
      }
    }
    std::printf("far picture %.0f ms; %d near cells %.0f ms, slowest %.0f ms\n", far * 1000, cells,
                near * 1000, most * 1000);
    return 0;
  }
  if (what == "walk") {  // how long frames take while somebody drives through the city at 25 m/s
    engine::Node& node = engine::Node::Create("City");
    auto& view = node.AddComponent<CityView>(city);
    engine::Node& walker = engine::Node::Create("Walker");
    walker.SetPosition({-97, 1, 190});
    start = Seconds();
    engine::Task<> ready = view.Prepare(walker.Position());
    while (!ready.IsDone()) engine.Frame(0.001);
    std::printf("standing there after %.0f ms\n", (Seconds() - start) * 1000);
    view.SetFocus(walker);
    std::vector<double> frames;
    int unready = 0;
    // 3000 frames of a sixtieth of a second are 50 seconds, or about 1250 m of road.
    for (int i = 0; i < 3000; ++i) {
      // Metres driven so far. The first leg runs from z 190 to -200, the second takes over at 390
      // m along z -203, and the third at 680 m along x 197, ending near z 367.
      float s = float(i) * 25 / 60;
      walker.SetPosition(s < 390   ? Vec3(-97, 1, 190 - s)
                         : s < 680 ? Vec3(s - 487, 1, -203)
                                   : Vec3(197, 1, s - 883));
      double before = Seconds();
      engine.Frame(1 / 60.0);
      // Taken before the waiting loop below, so that only the frame's own work is counted.
      double spent = Seconds() - before;
      frames.push_back(spent * 1000);
      unready += !view.IsReadyAt(walker.Position());
      // Spins away the rest of the sixtieth. Without it quick frames would carry the walker
      // through the city faster than 25 m/s of real time.
      while (Seconds() - before < 1 / 60.0) {
      }
    }
    // Once sorted, a position in the list is a percentile: 1500 of 3000 is the median, 2970 the
    // 99th and 2999 the worst. These indices have to change along with the number of frames.
    std::sort(frames.begin(), frames.end());
    std::printf("frames: median %.2f ms, 99th percentile %.2f, worst %.2f; %d frames without ground nearby\n",
                frames[1500], frames[2970], frames[2999], unready);
    return 0;
  }
  engine::Node& node = engine::Node::Create("City");
  auto& view = node.AddComponent<CityView>(city);
  engine::Node& eye = engine::Node::Create("Eye");
  eye.tag = "MainCamera";
  eye.AddComponent<engine::Camera>().fieldOfView = 60;
  std::vector<float> hours;
  std::istringstream list(what);
  // "7,20,1" becomes 7, 20 and 1; each is drawn at every place.
  for (std::string hour; std::getline(list, hour, ',');) hours.push_back(float(atof(hour.c_str())));
  engine::TheRenderer().environment.SetHour(hours[0]);
  std::vector<View> views(std::begin(kViews), std::end(kViews));
  // Five numbers in arguments 3 to 7 make a single place, whose picture is named "view".
  if (count > 7) {
    views = {{"view", {number(3), number(4), number(5)}, number(6), number(7)}};
  } else if (count > 3 && arguments[3] == std::string("-")) {
    views.clear();
    // Values are split at white space, so a name can't contain blanks. Reading ends at the first
    // entry that doesn't parse or at the end of the input.
    for (View v; std::cin >> v.name >> v.eye.x >> v.eye.y >> v.eye.z >> v.yaw >> v.pitch;) views.push_back(v);
  } else if (count > 3) {
    // Any other third argument picks a place from the list by its name, as "pier" does; an unknown
    // name leaves no places and so no pictures.
    std::erase_if(views, [&](const View& v) { return v.name != arguments[3]; });
  }
  for (const View& v : views) {
    eye.SetPose(v.eye, Quat::FromEuler(v.pitch, v.yaw, 0));
    start = Seconds();
    engine::Task<> ready = view.Prepare(v.eye);
    while (!ready.IsDone() || !view.IsComplete()) engine.Frame(0.005, false);
    // Noted before the extra frames and the pictures, so that the loading time printed below
    // leaves them out.
    double loaded = Seconds();
    for (int i = 0; i < 3; ++i) engine.Frame(0.02);
    for (float hour : hours) {
      engine::TheRenderer().environment.SetHour(hour);
      // A single hour gives "pier.png"; with several the hour is added in two digits, as in
      // "pier_07.png", to keep the files apart.
      std::string name = hours.size() == 1 ? v.name : fmt::format("{}_{:02.0f}", v.name, hour);
      engine::TheRenderer().SavePicture(file + "/" + name + ".png");
      engine.Frame(0.02);
    }
    double before = Seconds();
    // The environment variable FRAMES sets over how many frames the printed frame time is
    // averaged; more of them give a steadier figure.
    int frames = getenv("FRAMES") ? atoi(getenv("FRAMES")) : 2;
    for (int i = 0; i < frames; ++i) engine.Frame(0.02);
    const auto& statistics = engine::TheRenderer().GetStatistics();
    std::printf("%s: loaded in %.0f ms, frame %.0f ms, %d triangles, %d in shadows, %d calls\n",
                v.name.c_str(), (loaded - start) * 1000, (Seconds() - before) * 1000 / frames,
                statistics.triangles, statistics.shadowTriangles, statistics.drawCalls);
  }
}
