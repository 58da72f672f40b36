#include "engine/render/painters/town_map.h"

#include <cstring>

#include "engine/render/gl/gl.h"
#include "engine/render/painters/scene_lists.h"
#include "engine/render/scenery/light_map.h"

namespace engine {
namespace {

constexpr float kBlockWidth = LightTile::kTexel * TownMap::kBlock;

}  // namespace

TownMap::~TownMap() { gl::Discard(gl::Kind::Texture, _texture, _context); }

void TownMap::Update(Vec3 eye) {
  if (_context != gl::Context()) {
    _context = gl::Context();
    glGenTextures(1, &_texture);
    glBindTexture(GL_TEXTURE_2D, _texture);
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, kSize, kSize, 0, GL_RGBA, GL_UNSIGNED_BYTE, nullptr);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_REPEAT);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_REPEAT);
    _blocks.assign(kBlocks * kBlocks, {});
  }
  glBindTexture(GL_TEXTURE_2D, _texture);
  _middleX = int(std::floor(eye.x / kBlockWidth + 0.5f));
  _middleZ = int(std::floor(eye.z / kBlockWidth + 0.5f));
  unsigned version = TheSceneLists().lightVersion;
  for (int z = _middleZ - kBlocks / 2; z < _middleZ + kBlocks / 2; ++z) {
    for (int x = _middleX - kBlocks / 2; x < _middleX + kBlocks / 2; ++x) {
      Block& block = _blocks[size_t((z & (kBlocks - 1)) * kBlocks + (x & (kBlocks - 1)))];
      bool isSame = block.x == x && block.z == z;
      if (isSame && block.version == version) continue;
      // A piece of the town that comes or goes changes only the blocks below it.
      FindLights(x, z);
      uint64_t lights = 1;
      for (const TownLight* light : _found)
        lights = lights * 0x9E3779B97F4A7C15u + std::hash<Ref<const TownLight>>()(light);
      if (!isSame || block.lights != lights) Fill(x, z);
      block = {x, z, version, lights};
    }
  }
}

void TownMap::FindLights(int blockX, int blockZ) {
  _found.clear();
  int left = blockX * kBlock, low = blockZ * kBlock;
  for (const TownLight* light : TheSceneLists().lights) {
    const LightTile& tile = light->tile;
    bool isAside = tile.x >= left + kBlock || tile.x + tile.size <= left;
    if (!isAside && tile.z < low + kBlock && tile.z + tile.size > low) _found.push_back(light);
  }
}

void TownMap::Fill(int blockX, int blockZ) {
  _pixels.resize(kBlock * kBlock * 4);
  for (size_t i = 0; i < _pixels.size(); i += 4) {
    std::memset(&_pixels[i], 0, 3);
    _pixels[i + 3] = 255;
  }
  int left = blockX * kBlock, low = blockZ * kBlock;
  for (const TownLight* light : _found) {
    const LightTile& tile = light->tile;
    int fromX = std::max(left, tile.x), toX = std::min(left + kBlock, tile.x + tile.size);
    int fromZ = std::max(low, tile.z), toZ = std::min(low + kBlock, tile.z + tile.size);
    for (int z = fromZ; z < toZ; ++z) {
      std::memcpy(&_pixels[size_t((z - low) * kBlock + fromX - left) * 4],
                  &tile.pixels[(size_t(z - tile.z) * size_t(tile.size) + size_t(fromX - tile.x)) * 4],
                  size_t(toX - fromX) * 4);
    }
  }
  glTexSubImage2D(GL_TEXTURE_2D, 0, (blockX & (kBlocks - 1)) * kBlock, (blockZ & (kBlocks - 1)) * kBlock,
                  kBlock, kBlock, GL_RGBA, GL_UNSIGNED_BYTE, _pixels.data());
}

void TownMap::Bind() const { glBindTexture(GL_TEXTURE_2D, _texture); }

Vec4 TownMap::Constants() const {
  return {1 / (LightTile::kTexel * kSize), float(_middleX) * kBlockWidth, float(_middleZ) * kBlockWidth,
          LightTile::kTexel * kSize * 0.5f - 1};
}

}  // namespace engine
