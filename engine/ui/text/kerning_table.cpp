/*
 * Finds how far two neighbouring glyphs move together or apart, straight from the bytes of a GPOS
 * table. The constructor walks from the features to their lookups and keeps the offsets of the
 * pair subtables. Between asks these in turn through Find, which uses Coverage for the left glyph
 * and then either a list of single pairs or a grid of glyph classes.
 */
#include "engine/ui/text/kerning_table.h"

#include <algorithm>
#include <bit>

namespace engine {

// Offsets in the table may point anywhere: U16 reads 0 beyond its end, and every loop is bounded by a 16-bit
// count.
KerningTable::KerningTable(std::vector<uint8_t> gpos) : _data(std::move(gpos)) {
  if (_data.size() < 10) return;
  size_t features = U16(6), lookups = U16(8);
  std::vector<int> wanted;
  for (int i = 0; i < U16(features); ++i) {
    // A count of two bytes, then records of six: a tag of four and an offset of two from the start
    // of the feature list.
    size_t record = features + 2 + size_t(i) * 6;
    if (U32(record) != 0x6B65726E) continue;  // 'kern'
    size_t feature = features + U16(record + 4);
    for (int k = 0; k < U16(feature + 2); ++k) wanted.push_back(U16(feature + 4 + size_t(k) * 2));
  }
  // Several features may name the same lookup. Each is taken once, in the order of the lookup
  // list.
  std::sort(wanted.begin(), wanted.end());
  wanted.erase(std::unique(wanted.begin(), wanted.end()), wanted.end());
  for (int index : wanted) {
    if (index >= U16(lookups)) continue;
    size_t lookup = lookups + U16(lookups + 2 + size_t(index) * 2);
    for (int i = 0; i < U16(lookup + 4); ++i) {
      size_t table = lookup + U16(lookup + 6 + size_t(i) * 2);
      int type = U16(lookup);
      if (type == 9) {  // the real one lies farther away
        type = U16(table + 2);
        // This offset has 32 bits and counts from the extension subtable itself.
        table += U32(table + 4);
      }
      if (type == 2 && table < _data.size()) _pairs.push_back(table);
    }
  }
}

int KerningTable::Coverage(size_t table, unsigned glyph) const {
  // Both forms are sorted by glyph, which the search relies on. A count of 0 makes `high` -1 and
  // skips the loop.
  int low = 0, high = U16(table + 2) - 1;
  bool ranges = U16(table) == 2;
  while (low <= high) {
    int middle = (low + high) / 2;
    size_t at = table + 4 + size_t(middle) * (ranges ? 6 : 2);
    unsigned first = U16(at), last = ranges ? U16(at + 2) : first;
    if (glyph < first) {
      high = middle - 1;
    } else if (glyph > last) {
      low = middle + 1;
    } else {
      // A range from glyph 20 whose first index is 5 gives 8 for glyph 23; in a plain list the
      // place itself is the index.
      return ranges ? int(U16(at + 4) + glyph - first) : middle;
    }
  }
  return -1;
}

int KerningTable::ClassOf(size_t table, unsigned glyph) const {
  if (U16(table) == 1) {
    unsigned first = U16(table + 2);
    // A glyph that isn't listed has class 0, a class like the others with its own row and column.
    return glyph >= first && glyph < first + U16(table + 4) ? U16(table + 6 + size_t(glyph - first) * 2) : 0;
  }
  int low = 0, high = U16(table + 2) - 1;
  while (low <= high) {
    int middle = (low + high) / 2;
    size_t at = table + 4 + size_t(middle) * 6;
    if (glyph < U16(at)) {
      high = middle - 1;
    } else if (glyph > U16(at + 2)) {
      low = middle + 1;
    } else {
      return U16(at + 4);
    }
  }
  return 0;
}

bool KerningTable::Find(size_t table, unsigned left, unsigned right, int& value) const {
  int covered = Coverage(table + U16(table + 2), left);
  if (covered < 0) return false;
  unsigned format1 = U16(table + 4), format2 = U16(table + 6);
  // A value takes two bytes for each bit set in its format: format 5 has two values, four bytes,
  // and its advance stands two bytes in.
  size_t size1 = size_t(std::popcount(format1)) * 2, size2 = size_t(std::popcount(format2)) * 2;
  // The horizontal advance stands behind the two placements.
  size_t advance = size_t(std::popcount(format1 & 3u)) * 2;
  bool hasAdvance = format1 & 4;
  if (U16(table) == 1) {
    if (covered >= U16(table + 8)) return false;
    size_t set = table + U16(table + 10 + size_t(covered) * 2);
    int low = 0, high = U16(set) - 1;
    while (low <= high) {
      int middle = (low + high) / 2;
      size_t record = set + 2 + size_t(middle) * (2 + size1 + size2);
      unsigned second = U16(record);
      if (right < second) {
        high = middle - 1;
      } else if (right > second) {
        low = middle + 1;
      } else {
        // Signed, as letters mostly move closer: 0xFFCE is -50.
        value = hasAdvance ? int16_t(U16(record + 2 + advance)) : 0;
        return true;
      }
    }
    return false;
  }
  int class1 = ClassOf(table + U16(table + 8), left), class2 = ClassOf(table + U16(table + 10), right);
  int count1 = U16(table + 12), count2 = U16(table + 14);
  if (class1 >= count1 || class2 >= count2) return false;
  // The grid lies row by row: class 2 before class 3 with 10 columns is record 23.
  size_t record = table + 16 + (size_t(class1) * size_t(count2) + size_t(class2)) * (size1 + size2);
  value = hasAdvance ? int16_t(U16(record + advance)) : 0;
  return true;
}

int KerningTable::Between(unsigned left, unsigned right) const {
  int value = 0;
  for (size_t table : _pairs) {
    // The first subtable that has the pair decides, even with 0; later ones aren't asked.
    if (Find(table, left, right, value)) break;
  }
  return value;
}

}  // namespace engine
