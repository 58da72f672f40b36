// The content that ships: all of it is read here, and nothing in it may be wrong.

#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <map>
#include <regex>
#include <set>

#include "engine/content/content.h"
#include "engine/engine.h"
#include "engine/ui/pictures/sprite.h"
#include "game/core/catalogues/catalogues.h"
#include "game/core/catalogues/unit_settings.h"
#include "game/core/text/csv_loader.h"
#include "game/core/text/word_ids.h"
#include "game/minigames/races/race_track_data.h"
#include "game/shop/catalogue/shop_data.h"
#include "game/state/inventory/items.h"
#include "game/state/player_record/inventory_mapper_data.h"
#include "game/story/missions/abstract_mission_data.h"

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

TEST(ContentTest, WhatCanNotBeIsNamed) {
  engine::Engine engine{{}};
  const struct {
    const char *type, *json, *problem;
  } cases[] = {
      {"CityPart", R"({"covers": [{"area": [5, 0, 1, 9]}]})", "covers[0].area: it is [west"},
      {"CityPart", R"({"props": [{"area": [0, 9, 5, 1]}]})", "props[0].area: it is [west"},
      {"CityPart", R"({"districts": [{"area": [0, 1]}]})", "districts[0].area: expected [west"},
      {"CityPart", R"({"buildings": [{"size": [-12, 12]}]})",
       "buildings[0].size: the number is out of range"},
      {"CityLand", R"({"bounds": [9, 9, 0, 0]})", "bounds: it is [west"},
      {"PatternTile", R"({"shapes": [{"path": "M0 0 L5"}]})", "shapes[0]: path: "},
      {"PatternTile", R"({"light": [{"path": "M0 0 L5 5 Z 7"}]})", "light[0]: path: "},
      {"SpriteAtlas", R"({"sprites": {"kite": [{"path": "M0 0 X5 5"}]}})", "kite.shapes[0]: path: "},
      {"AudioClip", R"({"length": 0})", "length: the number is out of range"},
      {"AudioClip", R"({"length": -1})", "length: the number is out of range"},
      {"AudioClip", R"({"layers": [{"length": 1e9}]})", "layers[0].length: the number is out of range"},
      {"AudioClip", R"({"layers": [{"gain": [[0, 1], [1e9, 0]]}]})", "its layers go on"},
      {"HunterSettings", R"({"callTitles": []})", "callTitles: it needs"},
      {"AmbulancePatientsSettings", R"({})", "callTitles: it needs"},
      {"VoteServiceData", R"({"events": []})", "events: it needs"},
      {"CategoryData", R"({"items": [{"content": "skins/bun/hair"}]})", "items[0].price: is missing"},
      {"SbpDqServiceData",
       R"({"questDifficultyMap": [{"count": 2, "questWeightMap": [{"rule": "quests/cash", "weight": 1}, {"rule": "quests/way"}]}]})",
       "questDifficultyMap[0]: count: its questWeightMap has only 1"},
      {"ProfileLevelingData", R"({"levelRewards": [], "startLevelForOldPlayers": 99})",
       "startLevelForOldPlayers: the last level is 1"},
  };
  for (const auto& [type, json, problem] : cases) {
    const std::unique_ptr<engine::Asset> asset = engine::AssetTypes::Find(type)();
    std::vector<engine::Archive::Problem> found;
    engine::Archive::Read(engine::Json::Parse(json), *asset, &engine::TheContent(), &found);
    std::string all;
    for (const auto& each : found) all += each.where + ": " + each.what + '\n';
    asset->Check([&](const std::string& what) { all += what + '\n'; });
    EXPECT_NE(all.find(problem), std::string::npos) << problem << " is not in\n" << all;
  }
}

// A save names an item by its number in one list, and the phone brings a vehicle by another: what is missing there would
// be gone in the next session, or never come.
TEST(ContentTest, WhatHeOwnsIsKnownToSavesAndPhone) {
  engine::Engine engine{{}};
  const auto& saved = *engine::TheContent().Find<state::InventorySettings>("inventory/settings");
  const auto& mapper = *engine::TheContent().Find<state::InventoryMapperData>("settings/mapper");
  for (const state::ItemObject* item : engine::TheContent().FindAll<state::ItemObject>()) {
    if (item->Key().starts_with("mounted/")) continue;  // on vehicles, and nobody's
    EXPECT_EQ(saved.GetById(item->id), item) << item->Key() << " is missing in content/items/inventory.json";
    const bool comes =
        dynamic_cast<const state::VehicleObject*>(item) || dynamic_cast<const state::PetObject*>(item);
    EXPECT_EQ(std::ranges::count(mapper.purchasesMap, item, &state::InventoryToUnit::item), comes)
        << item->Key() << " in the purchasesMap of content/shop/mapper.json";
  }
}

template <class T>
void ExpectOwnIds() {
  std::map<decltype(T::id), std::string> known;
  for (const T* one : engine::TheContent().FindAll<T>()) {
    const auto [first, isNew] = known.try_emplace(one->id, one->Key());
    EXPECT_TRUE(isNew) << one->Key() << " has the id of " << first->second;
  }
  EXPECT_GT(known.size(), 1u);
}

// Garages, places to wake up at, race records and the story's progress are saved as these.
TEST(ContentTest, NoTwoShareAnId) {
  engine::Engine engine{{}};
  ExpectOwnIds<state::ItemObject>();
  ExpectOwnIds<UnitSettings>();
  ExpectOwnIds<WorldId>();
  ExpectOwnIds<minigames::RaceTrackData>();
  ExpectOwnIds<story::AbstractMissionData>();
}

TEST(ContentTest, ShelvesAndCountersAskTheSamePrice) {
  engine::Engine engine{{}};
  for (const shop::ProductItemData* shelf : engine::TheContent().FindAll<shop::ProductItemData>()) {
    // A bundle has a price of its own, and no counter takes gold.
    if (shelf->lots.size() != 1 || shelf->lots[0].extraItem || shelf->currency == CurrencyType::Hard)
      continue;
    if (shelf->currency != CurrencyType::Soft && shelf->currency != CurrencyType::Token) continue;
    const state::PurchasableObject& thing = *shelf->lots[0].mainItem;
    EXPECT_EQ(shelf->price, shelf->currency == CurrencyType::Token ? thing.tokenPrice : thing.price)
        << shelf->Key();
  }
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
