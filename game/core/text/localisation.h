#pragma once
// The words of the game in the player's language.

#include <memory>
#include <string>
#include <unordered_map>

#include "engine/base/event.h"
#include "game/core/base/enums.h"
#include "game/core/base/forward.h"

namespace core {

struct WordRecord;
struct WordTable;

class Localisation {
 public:
  // Reads the table when it is first asked.
  static Localisation& Current();
  // Forgets everything, for a fresh start of the game in the same process.
  static void Reset();

  // The text in the current language, else in English, else the identifier's name.
  std::string GetWord(WordIDs word) const;
  std::string GetWord(const std::string& name) const;
  SupportedLanguages CurrentLanguage() const { return _language; }
  void SetCurrentLanguage(SupportedLanguages language);
  engine::Event<> OnLanguageChanged;  // texts on the screen are written anew

  // Throws ArgumentError when a number is there twice.
  explicit Localisation(std::shared_ptr<WordTable> table);

 private:
  std::shared_ptr<WordTable> _table;
  std::unordered_map<int, const WordRecord*> _words;
  SupportedLanguages _language = SupportedLanguages::English;
};

}  // namespace core
