#include "game/core/text/localisation.h"

#include "engine/base/errors.h"
#include "game/core/text/composite_format.h"
#include "game/core/text/csv_loader.h"
#include "game/core/text/word_ids.h"

namespace core {
namespace {

std::unique_ptr<Localisation> current;

NumberSigns SignsOf(SupportedLanguages language) {
  switch (language) {
    case SupportedLanguages::English:
      return {".", ","};
    case SupportedLanguages::French:
      return {",", "\u202F"};
    case SupportedLanguages::Russian:
      return {",", "\u00A0"};
    default:
      return {",", "."};
  }
}

const std::string* TextIn(const WordRecord& record, SupportedLanguages language) {
  for (const Translation& translation : record.translations) {
    if (translation.language == language) return &translation.word;
  }
  return nullptr;
}

}  // namespace

Localisation& Localisation::Current() {
  if (!current) current = std::make_unique<Localisation>(CSVLoader::LoadJson());
  return *current;
}
void Localisation::Reset() {
  current.reset();
  TheNumberSigns() = {};
}

Localisation::Localisation(std::shared_ptr<WordTable> table) : _table(std::move(table)) {
  _words.reserve(_table->allText.size());
  for (const WordRecord& record : _table->allText) {
    if (!_words.emplace(record.enumID, &record).second) {
      throw engine::ArgumentError("The words " + record.ID + " and " + _words[record.enumID]->ID +
                                  " share a number.");
    }
  }
}

std::string Localisation::GetWord(WordIDs word) const {
  auto found = _words.find(int(word));
  if (found != _words.end()) {
    if (const std::string* text = TextIn(*found->second, _language)) return *text;
    if (const std::string* text = TextIn(*found->second, SupportedLanguages::English)) return *text;
  }
  return engine::NameOf(word);
}

std::string Localisation::GetWord(const std::string& name) const {
  WordIDs word = kEmptyWord;
  return engine::ParseEnum(name, word) ? GetWord(word) : name;
}

void Localisation::SetCurrentLanguage(SupportedLanguages language) {
  if (language == _language) return;
  _language = language;
  TheNumberSigns() = SignsOf(language);
  OnLanguageChanged();
}

}  // namespace core
