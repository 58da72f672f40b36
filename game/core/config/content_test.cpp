// The content that ships: all of it is read here, and nothing in it may be wrong.

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <map>
#include <regex>
#include <set>

#include "engine/content/content.h"
#include "engine/engine.h"
#include "engine/ui/pictures/sprite.h"
#include "game/core/text/csv_loader.h"
#include "game/core/text/word_ids.h"

namespace core {
namespace {

std::multiset<std::string> Placeholders(const std::string& text) {
  static const std::regex placeholder("\\{[^}]*\\}");
  return {std::sregex_token_iterator(text.begin(), text.end(), placeholder), {}};
}

TEST(ContentTest, HasNoMistake) {
  engine::Engine engine{{}};
  EXPECT_EQ(engine::TheContent().CheckAll(), std::vector<std::string>{});
}

TEST(ContentTest, EveryPictureThatIsNamedIsThere) {
  engine::Engine engine{{}};
  const std::regex reference("\"atlases/([a-z_]+)#([a-z0-9_]+)\"");
  int count = 0;
  for (auto& file : std::filesystem::recursive_directory_iterator(engine::TheContent().Folder())) {
    if (file.path().extension() != ".json") continue;
    std::ifstream stream(file.path());
    std::string text(std::istreambuf_iterator<char>(stream), {});
    for (std::sregex_iterator at(text.begin(), text.end(), reference), end; at != end; ++at, ++count) {
      auto* atlas = engine::TheContent().Find<engine::SpriteAtlas>("atlases/" + (*at)[1].str());
      EXPECT_TRUE(atlas && atlas->Find((*at)[2])) << file.path() << ": " << at->str();
    }
  }
  EXPECT_GT(count, 100);
}

TEST(ContentTest, EveryWordHasItsEnglishText) {
  engine::Engine engine{{}};
  std::map<int, const WordRecord*> records;
  auto table = CSVLoader::LoadJson();
  for (const WordRecord& record : table->allText) {
    EXPECT_TRUE(records.emplace(record.enumID, &record).second) << record.ID << " shares its number";
    EXPECT_EQ(record.ID, engine::NameOf(WordIDs(record.enumID)));
    for (const Translation& translation : record.translations) {
      EXPECT_EQ(Placeholders(translation.word), Placeholders(record.translations.front().word)) << record.ID;
    }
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
