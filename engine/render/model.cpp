#include "engine/render/model.h"

#include <meshoptimizer.h>

#include <mutex>
#include <set>
#include <unordered_map>

#include "engine/math/linear.h"
#include "engine/render/gl/gl.h"
#include "engine/render/painters/model_level.h"

namespace engine {
namespace {

uint8_t RootOfLinear(uint8_t srgb) {
  static const std::array<uint8_t, 256> table = [] {
    std::array<uint8_t, 256> t{};
    for (size_t i = 0; i < 256; ++i) t[i] = uint8_t(std::sqrt(ToLinear(float(i) / 255)) * 255 + 0.5f);
    return t;
  }();
  return table[srgb];
}

uint32_t PackNormal(Vec3 n) {
  auto part = [](float v) { return uint32_t(int(std::lround(Clamp(v, -1.0f, 1.0f) * 511)) & 1023); };
  return part(n.x) | part(n.y) << 10 | part(n.z) << 20;
}

// Fewer triangles of the same outline.
std::vector<uint32_t> Simplified(const Mesh& mesh, const std::vector<uint32_t>& indices, float share,
                                 float error, bool mayMelt) {
  std::vector<uint32_t> result(indices.size());
  if (indices.empty()) return result;
  size_t wanted = size_t(float(indices.size()) * share) / 3 * 3;
  const float* positions = &mesh.vertices[0].position.x;
  size_t count = meshopt_simplify(result.data(), indices.data(), indices.size(), positions,
                                  mesh.vertices.size(), sizeof(Vertex), wanted, error);
  // Many small parts: melt them together.
  if (mayMelt && count > wanted * 3 / 2) {
    count = meshopt_simplifySloppy(result.data(), indices.data(), indices.size(), positions,
                                   mesh.vertices.size(), sizeof(Vertex), wanted, error * 1.5f);
  }
  result.resize(count);
  return result;
}

// Leaves, awnings and wings are seen from both sides: two triangles back to back. They would vanish when they
// melt, so they are kept apart, one side of each.
struct Sides {
  std::vector<uint32_t> solid, thin;
};
Sides Separate(const Mesh& mesh) {
  auto key = [&](size_t i, bool turned) {
    uint64_t hash = 1469598103934665603ull;
    Vec3 corner[3];
    for (size_t k = 0; k < 3; ++k) corner[k] = mesh.vertices[mesh.indices[i + k]].position;
    if (turned) std::swap(corner[1], corner[2]);
    size_t first = 0;  // any of the three may come first
    for (size_t k = 1; k < 3; ++k) {
      auto less = [](Vec3 a, Vec3 b) { return a.x != b.x ? a.x < b.x : a.y != b.y ? a.y < b.y : a.z < b.z; };
      if (less(corner[k], corner[first])) first = k;
    }
    for (size_t k = 0; k < 3; ++k) {
      Vec3 p = corner[(first + k) % 3];
      for (float part : {p.x, p.y, p.z})
        hash = (hash ^ uint64_t(int64_t(std::lround(part * 1000)))) * 1099511628211ull;
    }
    return hash;
  };
  std::unordered_map<uint64_t, size_t> seen;
  for (size_t i = 0; i + 2 < mesh.indices.size(); i += 3) seen.emplace(key(i, false), i);
  Sides sides;
  for (size_t i = 0; i + 2 < mesh.indices.size(); i += 3) {
    auto other = seen.find(key(i, true));
    auto& list = other == seen.end() ? sides.solid : sides.thin;
    if (other != seen.end() && other->second < i) continue;  // its back has been taken
    list.insert(list.end(), mesh.indices.begin() + long(i), mesh.indices.begin() + long(i) + 3);
  }
  return sides;
}

Mesh Simpler(const Mesh& mesh, const Sides& sides, float share, float error) {
  Mesh result;
  result.vertices = mesh.vertices;
  result.indices = Simplified(mesh, sides.solid, share, error, true);
  std::vector<uint32_t> thin = Simplified(mesh, sides.thin, share, error * 4, share < 0.2f);
  for (size_t i = 0; i < thin.size(); i += 3) {
    result.indices.insert(result.indices.end(),
                          {thin[i], thin[i + 1], thin[i + 2], thin[i], thin[i + 2], thin[i + 1]});
  }
  return result;
}

}  // namespace

void PackColor(const Color& color, uint8_t out[4]) {
  for (int i = 0; i < 3; ++i) {
    out[i] = uint8_t(std::sqrt(ToLinear(i == 0 ? color.r : i == 1 ? color.g : color.b)) * 255 + 0.5f);
  }
  out[3] = uint8_t(Clamp01(color.a) * 255 + 0.5f);
}

SurfaceGroup GroupOf(Surface surface) {
  switch (surface) {
    case Surface::Leaf:
    case Surface::Grass:
    case Surface::Sand:
      return SurfaceGroup::Nature;
    case Surface::Pavement:
    case Surface::Asphalt:
      return SurfaceGroup::Ground;
    case Surface::Glass:
    case Surface::ShopGlass:
    case Surface::Paint:
    case Surface::Metal:
    case Surface::Sea:
      return SurfaceGroup::Glossy;
    case Surface::Lamp:
    case Surface::Neon:
    case Surface::FarWindows:
      return SurfaceGroup::Shining;
    default:
      return SurfaceGroup::Plain;
  }
}

Model::Level::Level(const Mesh& mesh, float distance) : distance(distance) {
  if (mesh.indices.empty()) return;
  std::vector<Packed> all;
  all.reserve(mesh.vertices.size());
  for (const Vertex& v : mesh.vertices) {
    Packed p{v.position, PackNormal(v.normal), {}, {v.surface, v.random, v.bone, 0}, v.uv};
    for (int i = 0; i < 3; ++i) p.color[i] = RootOfLinear(v.color[i]);
    p.color[3] = v.color[3];
    all.push_back(p);
  }
  // Sorted by the surfaces' groups; equal vertices become one, and neighbours follow each other.
  std::vector<uint32_t> sorted;
  sorted.reserve(mesh.indices.size());
  for (int group = 0; group < kSurfaceGroups; ++group) {
    ranges[size_t(group)] = uint32_t(sorted.size());
    for (size_t i = 0; i + 2 < mesh.indices.size(); i += 3) {
      if (int(GroupOf(Surface(mesh.vertices[mesh.indices[i]].surface))) != group) continue;
      sorted.insert(sorted.end(), mesh.indices.begin() + long(i), mesh.indices.begin() + long(i) + 3);
    }
  }
  ranges[kSurfaceGroups] = uint32_t(sorted.size());
  std::vector<uint32_t> remap(all.size());
  size_t count = meshopt_generateVertexRemap(remap.data(), sorted.data(), sorted.size(), all.data(),
                                             all.size(), sizeof(Packed));
  vertices.resize(count);
  indices.resize(sorted.size());
  meshopt_remapVertexBuffer(vertices.data(), all.data(), all.size(), sizeof(Packed), remap.data());
  meshopt_remapIndexBuffer(indices.data(), sorted.data(), sorted.size(), remap.data());
  for (int group = 0; group < kSurfaceGroups; ++group) {
    uint32_t first = ranges[size_t(group)], size = ranges[size_t(group) + 1] - first;
    if (size > 0) meshopt_optimizeVertexCache(&indices[first], &indices[first], size, count);
  }
  meshopt_optimizeVertexFetch(vertices.data(), indices.data(), indices.size(), vertices.data(), count,
                              sizeof(Packed));
}

Model::Level::~Level() {
  gl::Discard(gl::Kind::VertexArray, _array, _context);
  gl::Discard(gl::Kind::Buffer, _vertexBuffer, _context);
  gl::Discard(gl::Kind::Buffer, _indexBuffer, _context);
}

bool Model::Level::Bind() {
  if (indices.empty()) return false;
  if (_context == gl::Context()) {
    glBindVertexArray(_array);
    return true;
  }
  _context = gl::Context();
  glGenVertexArrays(1, &_array);
  glBindVertexArray(_array);
  glGenBuffers(1, &_vertexBuffer);
  glBindBuffer(GL_ARRAY_BUFFER, _vertexBuffer);
  glBufferData(GL_ARRAY_BUFFER, long(vertices.size() * sizeof(Packed)), vertices.data(), GL_STATIC_DRAW);
  gl::Attribute(0, 3, GL_FLOAT, false, sizeof(Packed), offsetof(Packed, position));
  gl::Attribute(1, 4, GL_INT_2_10_10_10_REV, true, sizeof(Packed), offsetof(Packed, normal));
  gl::Attribute(2, 4, GL_UNSIGNED_BYTE, true, sizeof(Packed), offsetof(Packed, color));
  gl::Attribute(3, 4, GL_UNSIGNED_BYTE, false, sizeof(Packed), offsetof(Packed, kind));
  gl::Attribute(4, 2, GL_FLOAT, false, sizeof(Packed), offsetof(Packed, uv));
  for (unsigned index = 5; index <= 11; ++index) {  // the copies' places, given anew for each drawing
    glEnableVertexAttribArray(index);
    glVertexAttribDivisor(index, 1);
  }
  glGenBuffers(1, &_indexBuffer);
  glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, _indexBuffer);
  glBufferData(GL_ELEMENT_ARRAY_BUFFER, long(indices.size() * 4), indices.data(), GL_STATIC_DRAW);
  return true;
}

void Model::Level::UseCopies(unsigned buffer, size_t first) {
  glBindBuffer(GL_ARRAY_BUFFER, buffer);
  auto part = [&](unsigned index, int size, GLenum type, bool normalized, size_t offset) {
    glVertexAttribPointer(index, size, type, normalized, sizeof(Instance),
                          reinterpret_cast<const void*>(first * sizeof(Instance) + offset));
  };
  for (unsigned row = 0; row < 3; ++row) part(5 + row, 4, GL_FLOAT, false, row * sizeof(Vec4));
  part(8, 4, GL_UNSIGNED_BYTE, true, offsetof(Instance, tint));
  part(9, 2, GL_FLOAT, false, offsetof(Instance, boneRow));
  part(10, 4, GL_UNSIGNED_BYTE, true, offsetof(Instance, cover));
  part(11, 4, GL_UNSIGNED_BYTE, true, offsetof(Instance, emission));
}

namespace {

struct LivingModels {  // they are made on several threads
  std::mutex guard;
  std::set<const Model*> all;
};
LivingModels& Living() {
  static auto& living = *new LivingModels;
  return living;
}

}  // namespace

Model::~Model() {
  std::scoped_lock lock(Living().guard);
  Living().all.erase(this);
}

std::vector<Model::Use> Model::AllUses() {
  std::scoped_lock lock(Living().guard);
  std::vector<Use> uses;
  std::set<const Level*> counted;
  for (const Model* model : Living().all) {
    size_t bytes = 0;
    for (const auto& level : model->_levels) {
      if (counted.insert(level.get()).second) bytes += level->Bytes();
    }
    uses.push_back({model->TriangleCount(), model->_radius, bytes});
  }
  return uses;
}

int Model::TriangleCount(int level) const { return _levels[size_t(level)]->TriangleCount(); }

void Model::Finish() {
  _radius = _bounds.Size().Length() * 0.5f;
  // Without a word about it, a thing is drawn until it is smaller than a pixel or two.
  float& last = _levels.back()->distance;
  if (last <= 0) last = std::max(30.0f, _radius * 450);
  std::scoped_lock lock(Living().guard);
  Living().all.insert(this);
}

ModelRef Model::Make(const Mesh& mesh, const Options& options) {
  std::shared_ptr<Model> model(new Model);
  model->_bounds = mesh.GetBounds();
  if (mesh.indices.empty()) model->_bounds = Bounds::FromCenter({}, {});
  float radius = model->_bounds.Size().Length() * 0.5f;
  if (options.simplerFrom > 0) radius = options.simplerFrom / 14;
  struct Step {
    float share, error, distance;  // the distance in radii
  };
  static const Step steps[] = {{0.4f, 0.01f, 14}, {0.12f, 0.03f, 40}, {0.03f, 0.08f, 110}};
  std::vector<Detail> levels{{mesh, options.distance}};
  if (options.simplify) {
    Sides sides = Separate(mesh);
    for (const Step& step : steps) {
      if (float(mesh.indices.size()) * step.share < 3 * 40) break;
      Mesh simple = Simpler(mesh, sides, step.share, step.error);
      if (simple.indices.empty() || simple.indices.size() * 4 > levels.back().mesh.indices.size() * 3)
        continue;
      levels.back().distance = radius * step.distance;
      levels.push_back({std::move(simple), options.distance});
    }
  }
  for (const Detail& level : levels)
    model->_levels.push_back(std::make_shared<Level>(level.mesh, level.distance));
  model->Finish();
  return model;
}

ModelRef Model::Make(const std::vector<Detail>& levels) {
  std::shared_ptr<Model> model(new Model);
  for (const Detail& level : levels) {
    model->_bounds.Add(level.mesh.GetBounds());
    model->_levels.push_back(std::make_shared<Level>(level.mesh, level.distance));
  }
  if (model->_levels.empty()) model->_levels.push_back(std::make_shared<Level>(Mesh(), 0));
  if (model->_bounds.IsEmpty()) model->_bounds = Bounds::FromCenter({}, {});
  model->Finish();
  return model;
}

ModelRef Model::WithFinest(const Mesh& mesh) const {
  std::shared_ptr<Model> model(new Model(*this));
  model->_bounds = mesh.GetBounds();
  model->_levels[0] = std::make_shared<Level>(mesh, _levels[0]->distance);
  model->Finish();
  return model;
}

}  // namespace engine
