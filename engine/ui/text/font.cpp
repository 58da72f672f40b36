/*
 * Reads typefaces through FreeType, draws their glyphs as coverage pictures, and takes UTF-8 text
 * apart and puts it together. Measures come unscaled and are divided by the em, so they hold for
 * every text size and are kept in the face's caches; only Draw sets a pixel size. Named opens a
 * font of the look on first use and keeps it, and With goes through the look's fonts for one that
 * has a letter.
 */
#include "engine/ui/text/font.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_GLYPH_H
#include FT_STROKER_H
#include FT_TRUETYPE_TABLES_H

#include <algorithm>
#include <filesystem>
#include <map>
#include <unordered_map>

#include "engine/base/errors.h"
#include "engine/base/log.h"
#include "engine/content/content.h"
#include "engine/engine.h"
#include "engine/ui/style.h"
#include "engine/ui/text/free_type.h"
#include "engine/ui/text/kerning_table.h"

namespace engine {

FT_Library TheFreeType() {
  // Runs at the first call only; if it throws, the static stays unmade and the next call tries
  // again.
  static FT_Library library = [] {
    FT_Library made = nullptr;
    if (FT_Init_FreeType(&made)) throw IoError("FreeType doesn't start.");
    return made;
  }();
  return library;
}

struct Font::Face {
  FT_Face face = nullptr;
  KerningTable kerning;
  // By glyph, and below by pair. Const methods fill both, hence mutable.
  mutable std::unordered_map<unsigned, float> advances;
  mutable std::unordered_map<uint64_t, float> kernings;
  ~Face() {
    if (face) FT_Done_Face(face);
  }
};

Font::Font(const std::string& path) : _face(std::make_unique<Face>()) {
  static int last = 0;
  _id = ++last;
  if (FT_New_Face(TheFreeType(), path.c_str(), 0, &_face->face))
    throw IoError("The font " + path + " cannot be read.");
  FT_ULong length = 0;
  // The call without a buffer only asks for the length, the second one fetches the bytes. A font
  // without the table keeps an empty KerningTable, which sends Kerning to FreeType instead.
  if (!FT_Load_Sfnt_Table(_face->face, FT_MAKE_TAG('G', 'P', 'O', 'S'), 0, nullptr, &length) && length > 0) {
    std::vector<uint8_t> table(length);
    if (!FT_Load_Sfnt_Table(_face->face, FT_MAKE_TAG('G', 'P', 'O', 'S'), 0, table.data(), &length)) {
      _face->kerning = KerningTable(std::move(table));
    }
  }
  if (!FT_Load_Char(_face->face, 'H', FT_LOAD_NO_SCALE)) {
    // Both are font units: 700 of an em of 1000 gives 0.7. If the glyph doesn't load, the default
    // from the header stays.
    _capHeight = float(_face->face->glyph->metrics.height) / float(_face->face->units_per_EM);
  }
}
Font::~Font() = default;

unsigned Font::GlyphOf(char32_t letter) const { return FT_Get_Char_Index(_face->face, letter); }

float Font::Advance(unsigned glyph) const {
  // The 0 goes in first, so a glyph that fails to load measures 0 from then on and isn't tried
  // again.
  auto [place, isNew] = _face->advances.try_emplace(glyph, 0.0f);
  if (isNew && !FT_Load_Glyph(_face->face, glyph, FT_LOAD_NO_SCALE)) {
    place->second = float(_face->face->glyph->metrics.horiAdvance) / float(_face->face->units_per_EM);
  }
  return place->second;
}

float Font::Kerning(unsigned left, unsigned right) const {
  if (!left || !right) return 0;
  // The left glyph fills the upper 32 bits, so (1, 2) and (2, 1) are different keys. The cast must
  // come before the shift, which would otherwise exceed the width of unsigned.
  auto [place, isNew] = _face->kernings.try_emplace(uint64_t(left) << 32 | right, 0.0f);
  if (isNew) {
    float units = float(_face->face->units_per_EM);
    // FreeType's own kerning counts only for a font without pair subtables in GPOS; the two are
    // never added up.
    if (!_face->kerning.IsEmpty()) {
      place->second = float(_face->kerning.Between(left, right)) / units;
    } else if (FT_Vector delta{}; !FT_Get_Kerning(_face->face, left, right, FT_KERNING_UNSCALED, &delta)) {
      place->second = float(delta.x) / units;
    }
  }
  return place->second;
}

Bitmap Font::Draw(unsigned glyph, int pixels, float outline) const {
  Bitmap out;
  FT_Face face = _face->face;
  FT_Glyph shape = nullptr;
  // The size is a state of the shared face, so it is set before each load. The stroker needs an
  // outline, hence no embedded bitmaps. Any failure gives an empty picture of 0 by 0.
  if (FT_Set_Pixel_Sizes(face, 0, FT_UInt(pixels)) ||
      FT_Load_Glyph(face, glyph, FT_LOAD_TARGET_LIGHT | FT_LOAD_NO_BITMAP) ||
      FT_Get_Glyph(face->glyph, &shape)) {
    return out;
  }
  if (outline > 0) {
    FT_Stroker stroker = nullptr;
    if (!FT_Stroker_New(TheFreeType(), &stroker)) {
      // The radius is in 1/64 pixel: an outline of 1.5 becomes 96.
      FT_Stroker_Set(stroker, FT_Fixed(outline * 64), FT_STROKER_LINECAP_ROUND, FT_STROKER_LINEJOIN_ROUND, 0);
      // Takes the outer border, which fills to the whole grown shape and not just a ring. The last
      // argument frees the old glyph and puts the new one in `shape`.
      FT_Glyph_StrokeBorder(&shape, stroker, false, true);
      FT_Stroker_Done(stroker);
    }
  }
  // On success this too replaces `shape` and frees the outline, so one FT_Done_Glyph below is
  // enough either way.
  if (!FT_Glyph_To_Bitmap(&shape, FT_RENDER_MODE_NORMAL, nullptr, true)) {
    auto* bitmap = reinterpret_cast<FT_BitmapGlyph>(shape);
    out.width = int(bitmap->bitmap.width);
    out.height = int(bitmap->bitmap.rows);
    out.left = bitmap->left;
    out.top = bitmap->top;
    out.pixels.resize(size_t(out.width) * size_t(out.height));
    for (int y = 0; y < out.height; ++y) {
      // The pitch is the distance between rows in bytes and may differ from the width, so rows are
      // copied one by one.
      const uint8_t* row = bitmap->bitmap.buffer + long(y) * bitmap->bitmap.pitch;
      std::copy(row, row + out.width, out.pixels.begin() + long(y) * out.width);
    }
  }
  FT_Done_Glyph(shape);
  return out;
}

// --- the fonts of the look ---------------------------------------------------------------------------------

namespace {

std::unique_ptr<Font> Open(const std::vector<std::string>& paths) {
  for (std::string path : paths) {
    if (!path.starts_with('/')) path = TheContent().Folder() + "/" + path;
    // Being there decides: a file that exists but cannot be read throws, and the next path isn't
    // tried.
    if (std::filesystem::exists(path)) return std::make_unique<Font>(path);
  }
  return nullptr;
}

// Made once for the whole process: faces are large and never change.
std::map<std::string, std::unique_ptr<Font>>& Fonts() {
  static std::map<std::string, std::unique_ptr<Font>> fonts;
  return fonts;
}

}  // namespace

const Font& Font::Named(const std::string& name) {
  auto& fonts = Fonts();
  if (auto found = fonts.find(name); found != fonts.end()) return *found->second;
  const UiLook& look = TheLook();
  auto listed = look.fonts.find(name);
  std::unique_ptr<Font> font = listed == look.fonts.end() ? nullptr : Open(listed->second);
  if (!font) {
    log::Warning("[Ui] There is no font \"{}\" on this machine; another one stands in for it.", name);
    // The map has no order, so which font stands in isn't fixed.
    for (auto& [other, paths] : look.fonts) {
      if (!font) font = Open(paths);
    }
  }
  if (!font)
    throw IoError(
        "None of the fonts in content/ui/ is on this machine (packages fonts-inter, fonts-comfortaa).");
  return *(fonts[name] = std::move(font));
}

const Font& Font::With(char32_t letter, const Font& preferred) {
  if (letter < 32 || preferred.GlyphOf(letter)) return preferred;
  for (auto& [name, paths] : TheLook().fonts) {
    const Font& other = Named(name);
    if (other.GlyphOf(letter)) return other;
  }
  return preferred;
}

// --- UTF-8 -------------------------------------------------------------------------------------------------

char32_t NextLetter(std::string_view text, size_t& at) {
  auto byte = [&](size_t i) { return uint8_t(text[i]); };
  uint8_t first = byte(at++);
  if (first < 0x80) return first;
  // 0xC3 leads one more byte, 0xE2 two, 0xF0 three. 0x80 to 0xC1 cannot begin a letter and give 0.
  int more = first >= 0xF0 && first < 0xF5 ? 3 : first >= 0xE0 ? 2 : first >= 0xC2 ? 1 : 0;
  if (more == 0 || first >= 0xF5) return 0xFFFD;
  // Keeps the payload of the first byte. E2 82 AC: 2, then 0x82, then 0x20AC, the euro sign.
  char32_t letter = first & (0x3F >> more);
  for (int i = 0; i < more; ++i) {
    // `at` stays on the byte that doesn't fit, so the next call begins there and a good letter
    // after a broken one isn't lost.
    if (at >= text.size() || (byte(at) & 0xC0) != 0x80) return 0xFFFD;
    letter = letter << 6 | (byte(at++) & 0x3F);
  }
  // By number of further bytes, the least letter that needs them: E0 80 80 would be 0, below
  // 0x800, and is refused.
  constexpr char32_t least[] = {0, 0x80, 0x800, 0x10000};
  bool surrogate = letter >= 0xD800 && letter < 0xE000;
  return letter < least[more] || letter > 0x10FFFF || surrogate ? 0xFFFD : letter;
}

size_t PreviousLetter(std::string_view text, size_t at) {
  if (at == 0) return 0;
  do --at;
  while (at > 0 && (uint8_t(text[at]) & 0xC0) == 0x80);
  return at;
}

size_t CountLetters(std::string_view text) {
  // Counts the bytes that don't continue a letter; in valid text that is one for each.
  return size_t(std::ranges::count_if(text, [](char c) { return (uint8_t(c) & 0xC0) != 0x80; }));
}

void AppendLetter(std::string& text, char32_t letter) {
  if (letter < 0x80) {
    text += char(letter);
  } else if (letter < 0x800) {
    // U+00E9 becomes C3 A9: the upper bits 3, the lower six 0x29.
    text += {char(0xC0 | letter >> 6), char(0x80 | (letter & 0x3F))};
  } else if (letter < 0x10000) {
    text += {char(0xE0 | letter >> 12), char(0x80 | (letter >> 6 & 0x3F)), char(0x80 | (letter & 0x3F))};
  } else {
    text += {char(0xF0 | letter >> 18), char(0x80 | (letter >> 12 & 0x3F)), char(0x80 | (letter >> 6 & 0x3F)),
             char(0x80 | (letter & 0x3F))};
  }
}

}  // namespace engine
