// The table of all words: whoever adds one gives it a text in every language.

#include <gtest/gtest.h>

#include <algorithm>
#include <set>

#include "engine/engine.h"
#include "game/core/text/csv_loader.h"

namespace core {
namespace {

// What a text takes in, "{0}", and how it marks parts of itself, "<b>".
std::multiset<std::string> SignsIn(const std::string& text) {
  std::multiset<std::string> signs;
  for (size_t i = 0; i < text.size(); ++i) {
    const char end = text[i] == '{' ? '}' : text[i] == '<' ? '>' : 0;
    if (!end) continue;
    const size_t close = std::min(text.find(end, i), text.size() - 1);
    signs.insert(text.substr(i, close - i + 1));
    i = close;
  }
  return signs;
}

TEST(WordsTest, EachHasAllLanguagesWithTheSamePlaceholdersAndTags) {
  engine::Engine engine{{}};
  const auto table = CSVLoader::LoadJson();
  ASSERT_GT(table->allText.size(), 900u);
  const size_t languages = NamesOf(SupportedLanguages()).All().size();
  for (const WordRecord& record : table->allText) {
    if (record.ID.starts_with("language_")) continue;  // each names itself
    EXPECT_EQ(record.translations.size(), languages) << record.ID;
    for (const Translation& translation : record.translations) {
      EXPECT_EQ(SignsIn(translation.word), SignsIn(record.translations[0].word))
          << record.ID << ": " << translation.word;
    }
  }
}

}  // namespace
}  // namespace core
