// The content that ships: all of it is read here, and nothing in it may be wrong.

#include <gtest/gtest.h>

#include <map>

#include "engine/content/content.h"
#include "engine/engine.h"
#include "game/core/csv_loader.h"
#include "game/core/word_ids.h"

namespace core {
namespace {

TEST(ContentTest, HasNoMistake) {
  engine::Engine engine{{}};
  EXPECT_EQ(engine::TheContent().CheckAll(), std::vector<std::string>{});
}

TEST(ContentTest, EveryWordHasItsEnglishText) {
  engine::Engine engine{{}};
  std::map<int, const WordRecord*> records;
  auto table = CSVLoader::LoadJson();
  for (const WordRecord& record : table->allText) {
    EXPECT_TRUE(records.emplace(record.enumID, &record).second) << record.ID << " shares its number";
    EXPECT_EQ(record.ID, engine::NameOf(WordIDs(record.enumID)));
  }
  for (auto& [number, name] : NamesOf(WordIDs{}).All()) {
    const WordRecord* record = records[number];
    bool hasEnglish = record && !record->translations.empty() &&
                      record->translations.front().language == SupportedLanguages::English;
    EXPECT_TRUE(hasEnglish) << name;
  }
}

}  // namespace
}  // namespace core
