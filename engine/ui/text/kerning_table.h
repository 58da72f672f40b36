#pragma once
// Pair kerning from a font's GPOS table, which FreeType doesn't read.

#include <cstddef>
#include <cstdint>
#include <vector>

namespace engine {

class KerningTable {
 public:
  KerningTable() = default;
  explicit KerningTable(std::vector<uint8_t> gpos);
  bool IsEmpty() const { return _pairs.empty(); }
  int Between(unsigned left, unsigned right) const;  // font units

 private:
  uint16_t U16(size_t at) const {
    return at + 2 <= _data.size() ? uint16_t(_data[at] << 8 | _data[at + 1]) : 0;
  }
  uint32_t U32(size_t at) const { return uint32_t(U16(at)) << 16 | U16(at + 2); }
  int Coverage(size_t table, unsigned glyph) const;  // -1: not covered
  int ClassOf(size_t table, unsigned glyph) const;
  bool Find(size_t table, unsigned left, unsigned right, int& value) const;

  std::vector<uint8_t> _data;
  std::vector<size_t> _pairs;  // subtables that adjust pairs
};

}  // namespace engine
