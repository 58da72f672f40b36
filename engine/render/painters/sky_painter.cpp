#include "engine/render/painters/sky_painter.h"

#include <fmt/core.h>

#include "engine/math/matrix.h"
#include "engine/model/mesh_builder.h"
#include "engine/render/painters/scene_lists.h"
#include "engine/render/painters/scene_view.h"
#include "engine/render/scenery/sea.h"
#include "engine/render/scenery/sea_mask.h"
#include "engine/render/shaders/shaders.h"
#include "engine/scene/node.h"

namespace engine {
namespace {

constexpr float kSeaReach = 3900;  // m
constexpr float kUnderLand = 30;   // m: this far the sea reaches in under beaches and quays

// The sea is a net of square rings around the eye, finer near it.
constexpr int kSeaRings = 12;
// Where a line of the net lies, as a share of the sea's reach.
float SeaLine(int line) { return std::pow(float(line) / kSeaRings, 3.0f); }
int SeaIndicesWithin(int ring) { return 4 * ring * ring * 6; }

struct Cloud {
  float angle, distance, height, size;  // degrees, m
};
// All round the sky, a few in each direction and none alike.
constexpr Cloud kClouds[] = {
    {-22, 1850, 210, 62}, {-2, 1920, 320, 84},  {17, 1850, 170, 50},  {37, 1930, 330, 85},
    {58, 2100, 190, 55},  {80, 1900, 250, 66},  {103, 1800, 340, 78}, {121, 2000, 180, 58},
    {141, 1750, 380, 55}, {163, 1900, 210, 82}, {186, 2050, 290, 60}, {207, 1800, 170, 48},
    {226, 1900, 340, 82}, {249, 2100, 200, 60}, {268, 1700, 290, 62}, {291, 1840, 180, 52},
    {313, 1950, 350, 80}, {-3, 1560, 520, 46},  {128, 1500, 560, 50},
};

}  // namespace

SkyPainter::~SkyPainter() {
  gl::Discard(gl::Kind::Texture, _coast, _context);
  gl::Discard(gl::Kind::VertexArray, _empty, _context);
  gl::Discard(gl::Kind::VertexArray, _grid, _context);
  gl::Discard(gl::Kind::Buffer, _gridPoints, _context);
  gl::Discard(gl::Kind::Buffer, _gridIndices, _context);
}

void SkyPainter::BuildClouds() {
  for (int kind = 0; kind < 3; ++kind) {
    MeshBuilder builder(uint64_t(kind) + 3);
    builder.Paint(0xFFFFFF, Surface::Cloud);
    float x = -2.6f;
    for (int i = 0; i < 6; ++i) {
      float r = i == 2 ? 1.5f : i == 3 ? 1.75f : builder.random.Range(0.75f, 1.2f);
      builder.Blob({x, r * 0.55f, builder.random.Range(-0.5f, 0.5f)}, {r * 1.15f, r * 0.95f, r}, 2, 0.05f, 0);
      x += 0.95f + 0.1f * float(kind);
    }
    _cloudModels.push_back(Model::Make(builder.Get(), {0, false}));
  }
}

void SkyPainter::Begin(int streaks) {
  if (_context != gl::Context()) {
    _coastOwner = {};
    _seas.clear();
    glGenVertexArrays(1, &_empty);
    constexpr int half = kSeaRings, across = 2 * half + 1;
    std::vector<Vec2> points;
    std::vector<uint16_t> rings[kSeaRings], indices;
    for (int z = -half; z <= half; ++z) {
      for (int x = -half; x <= half; ++x) {
        points.push_back({SeaLine(x), SeaLine(z)});
        if (x == half || z == half) continue;
        int a = (z + half) * across + x + half, ring = std::max({x, z, -x - 1, -z - 1});
        for (int i : {a, a + across, a + 1, a + 1, a + across, a + across + 1})
          rings[ring].push_back(uint16_t(i));
      }
    }
    for (const auto& ring : rings) indices.insert(indices.end(), ring.begin(), ring.end());
    glGenVertexArrays(1, &_grid);
    glBindVertexArray(_grid);
    glGenBuffers(1, &_gridPoints);
    glBindBuffer(GL_ARRAY_BUFFER, _gridPoints);
    glBufferData(GL_ARRAY_BUFFER, long(points.size() * sizeof(Vec2)), points.data(), GL_STATIC_DRAW);
    gl::Attribute(0, 2, GL_FLOAT, false, sizeof(Vec2), 0);
    glGenBuffers(1, &_gridIndices);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, _gridIndices);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, long(indices.size() * 2), indices.data(), GL_STATIC_DRAW);
    glGenTextures(1, &_coast);
    _context = gl::Context();
    _sky =
        std::make_unique<gl::Program>("sky", "#define STARS\n", shaders::kSkyVertex, shaders::kSkyFragment);
    _clouds = std::make_unique<gl::Program>("clouds", "", shaders::kCloudVertex, shaders::kCloudFragment);
    _seaMask =
        std::make_unique<gl::Program>("sea mask", "", shaders::kSeaMaskVertex, shaders::kEmptyFragment);
    if (_cloudModels.empty()) BuildClouds();
  }
  auto& sea = _seas[streaks];
  if (!sea) {
    std::string defines = streaks > 0 ? fmt::format("#define STREAKS {}\n", streaks) : "";
    sea = std::make_unique<gl::Program>("sea", defines, shaders::kSeaVertex, shaders::kSeaFragment);
  }
  _sea = sea.get();
}

void SkyPainter::UploadCoast(const Sea& sea) {
  _coastOwner = sea.Life();
  static const std::vector<float> open(4, 1000.0f);
  bool known = sea.coast.size > 0;
  int size = known ? sea.coast.size : 2;
  std::vector<float> near = known ? sea.coast.distance : open;
  for (float& d : near) d = Clamp(d, -30.0f, 200.0f);
  glTexImage2D(GL_TEXTURE_2D, 0, GL_R16F, size, size, 0, GL_RED, GL_FLOAT, near.data());
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
}

// They leave only their depth behind.
void SkyPainter::DrawSeaMasks() {
  _seaMask->Use();
  glDisable(GL_CULL_FACE);
  glBindVertexArray(_empty);
  glColorMask(GL_FALSE, GL_FALSE, GL_FALSE, GL_FALSE);
  for (const SeaMask* mask : TheSceneLists().seaMasks) {
    Vec3 corners[SeaMask::kMostCorners];
    size_t count = std::min(mask->outline.size(), SeaMask::kMostCorners);
    for (size_t i = 0; i < count; ++i)
      corners[i] = mask->GetNode().ToWorld({mask->outline[i].x, 0, mask->outline[i].y});
    glUniform3fv(_seaMask->Uniform("corners"), int(count), &corners[0].x);
    glDrawArrays(GL_TRIANGLE_FAN, 0, int(count));
    ++gl::drawCalls;
  }
  glColorMask(GL_TRUE, GL_TRUE, GL_TRUE, GL_TRUE);
}

void SkyPainter::DrawSea(const Sea& sea, Vec3 eye) {
  if (!TheSceneLists().seaMasks.empty()) DrawSeaMasks();
  glActiveTexture(GL_TEXTURE3);
  glBindTexture(GL_TEXTURE_2D, _coast);
  if (_coastOwner != sea.Life()) UploadCoast(sea);
  glActiveTexture(GL_TEXTURE0);
  _sea->Use();
  glUniform1i(_sea->Uniform("coastMap"), 3);
  Rect area = sea.coast.size > 0 ? sea.coast.area : Rect{0, 0, 1, 1};
  glUniform4f(_sea->Uniform("coastArea"), area.x, area.y, 1 / area.width, 1 / area.height);
  glUniform2f(_sea->Uniform("height"), sea.GetNode().Position().y, kSeaReach);
  glDisable(GL_CULL_FACE);
  glBindVertexArray(_grid);
  // The rings that lie wholly under the land are left out.
  const float dry = (-sea.coast.At({eye.x, eye.z}) - kUnderLand) / std::sqrt(2.0f);
  int ring = 0;
  while (ring < kSeaRings && SeaLine(ring + 1) * kSeaReach < dry) ++ring;
  const int first = SeaIndicesWithin(ring);
  glDrawElements(GL_TRIANGLES, SeaIndicesWithin(kSeaRings) - first, GL_UNSIGNED_SHORT,
                 reinterpret_cast<const void*>(size_t(first) * sizeof(uint16_t)));
  ++gl::drawCalls;
}

void SkyPainter::DrawSky(float time) {
  glDepthFunc(GL_LEQUAL);
  // Clouds hide the sky, so they come first. Behind the world, with depths of their own.
  glEnable(GL_CULL_FACE);
  glDepthRangef(kWorldDepth, 1);
  std::vector<Instance> places;
  size_t starts[4] = {};
  for (size_t kind = 0; kind < 3; ++kind) {
    starts[kind] = places.size();
    for (size_t i = kind; i < std::size(kClouds); i += 3) {
      const Cloud& c = kClouds[i];
      float angle = (c.angle + time * 0.01f) * kDegToRad;
      Vec3 at(std::sin(angle) * c.distance, c.height, std::cos(angle) * c.distance);
      Quat turn = Quat::Yaw(angle * kRadToDeg + float(i % 5) * 9 - 18);
      places.push_back(MakeInstance(Matrix::FromPose(at, turn, Vec3(1, 0.8f, 1) * c.size), {}));
    }
  }
  starts[3] = places.size();
  _cloudPlaces.Fill(GL_ARRAY_BUFFER, places.data(), places.size() * sizeof(Instance));
  _clouds->Use();
  for (size_t kind = 0; kind < 3; ++kind) {
    Model::Level& level = *_cloudModels[kind]->Levels()[0];
    level.Bind();
    Model::Level::UseCopies(_cloudPlaces.Name(), starts[kind]);
    glDrawElementsInstanced(GL_TRIANGLES, int(level.indices.size()), GL_UNSIGNED_INT, nullptr,
                            int(starts[kind + 1] - starts[kind]));
    ++gl::drawCalls;
  }
  glDepthRangef(0, 1);
  glDisable(GL_CULL_FACE);
  _sky->Use();
  glBindVertexArray(_empty);
  glDrawArrays(GL_TRIANGLES, 0, 3);
  ++gl::drawCalls;
  glDepthFunc(GL_LESS);
}

}  // namespace engine
