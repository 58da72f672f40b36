#pragma once
// Reads the table of all words. Reading it is slow, so it begins on another thread as soon as the game starts.

#include <memory>
#include <string>
#include <vector>

#include "game/core/base/enums.h"

namespace engine {
class Archive;
}

namespace core {

struct Translation {
  SupportedLanguages language = SupportedLanguages::English;
  std::string word;  // may hold "{0}" and rich-text tags
  void Fields(engine::Archive& a);
};
struct WordRecord {
  std::string ID;  // the identifier's name
  int enumID = 0;  // and number
  std::vector<Translation> translations;
  void Fields(engine::Archive& a);
};
struct WordTable {
  std::vector<WordRecord> allText;
  void Fields(engine::Archive& a);
};

class CSVLoader {
 public:
  static void PreloadJson();
  // Takes what PreloadJson has begun, waiting for it, or reads the table now. Throws when it is not valid JSON.
  static std::shared_ptr<WordTable> LoadJson();
};

}  // namespace core
