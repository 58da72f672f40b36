#pragma once
// The part of the town's light map around the eye, on the graphics card. It wraps round: when the player
// walks on, only the new border is filled. Only for the renderer.

#include <cstdint>
#include <vector>

#include "engine/math/vec.h"

namespace engine {

class TownLight;

class TownMap {
 public:
  static constexpr int kSize = 1024, kBlock = 64, kBlocks = kSize / kBlock;
  ~TownMap();
  void Update(Vec3 eye);
  void Bind() const;
  Vec4 Constants() const;  // 1 / width, its middle, half its valid width; all in metres

 private:
  struct Block {
    int x = 1 << 30, z = 0;
    unsigned version = 0;
    uint64_t lights = 0;  // which ones lie on it, as one number
  };
  void FindLights(int blockX, int blockZ);
  void Fill(int blockX, int blockZ);
  std::vector<Block> _blocks;
  std::vector<const TownLight*> _found;  // on the block at hand
  std::vector<uint8_t> _pixels;
  unsigned _texture = 0, _context = 0;
  int _middleX = 0, _middleZ = 0;  // in blocks
};

}  // namespace engine
