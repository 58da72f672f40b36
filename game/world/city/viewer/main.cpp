// Draws the city into PNG files: city_viewer map FILE [west south east north]

#include <png.h>

#include <cstdio>
#include <cstdlib>
#include <string>

#include "engine/content/content.h"
#include "engine/engine.h"
#include "game/world/city/city.h"
#include "game/world/city/map_picture.h"

using namespace world;

namespace {

void Save(const std::string& path, int width, int height, const std::vector<uint8_t>& rgba) {
  png_image image{};
  image.version = PNG_IMAGE_VERSION, image.format = PNG_FORMAT_RGBA;
  image.width = png_uint_32(width), image.height = png_uint_32(height);
  // Rows run from the bottom up.
  png_image_write_to_file(&image, path.c_str(), 0, rgba.data(), -width * 4, nullptr);
}

}  // namespace

int main(int count, char** arguments) {
  engine::EngineOptions options;
  options.dataFolder = "/tmp/city_viewer";
  engine::Engine engine(options);
  std::shared_ptr<const City> city = City::Make(engine::TheContent());
  std::string what = count > 1 ? arguments[1] : "map", file = count > 2 ? arguments[2] : "city.png";
  if (what == "map") {
    Area area = city->Bounds();
    if (count > 6) area = {float(atof(arguments[3])), float(atof(arguments[4])), float(atof(arguments[5])), float(atof(arguments[6]))};
    int width = 1200, height = int(1200 * area.Depth() / area.Width());
    Save(file, width, height, DrawMap(city->Plan(), area, width, height).pixels);
  }
  std::printf("%zu buildings, %zu props, %zu places\n", city->Plan().buildings.size(), city->Plan().props.size(),
              city->Plan().places.size());
}
