/*
 * Checks reading, writing and repair of records through small structs with a Fields method, and
 * the JSON parser below them. Most archive tests parse a short text, read it into a new record and
 * compare the record's written form, which covers all its fields at once. The same kind of mistake
 * is met in three ways: without a list it throws, with a list it is named by its path, and repair
 * saves what it can. One test changes the locale of the whole process and has to put it back.
 */
#include "engine/data/archive.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <clocale>
#include <cmath>
#include <cstdlib>
#include <future>
#include <limits>
#include <tuple>

#include "engine/base/errors.h"
#include "engine/testing/temp_folder.h"

namespace engine {

// Has a negative value, two names for 1 and a gap before 7. So -5 and 99 are numbers without a
// name.
ENGINE_ENUM(Taste, Sour = -1, Sweet, Salty, Savoury = Salty, Bitter = 7);

namespace {

using testing::ElementsAre;

struct Slice {
  int weight = 5;
  void Fields(Archive& a) { a("weight", weight); }
};
// Has a field for most kinds of value that an archive reads. Most defaults are not zero, so a
// default that was kept can be told from a value that was cleared.
struct Cake {
  bool fresh = true;
  int8_t layers = 3;
  int64_t crumbs = 9;
  float height = 1.5f;
  std::string name = "plain";
  Taste taste = Taste::Sweet;
  Vec3 place{1, 2, 3};
  Color icing = Color::Hex(0x102030);
  std::vector<Slice> slices;
  std::array<int, 2> pair{1, 2};
  std::shared_ptr<Slice> extra;
  void Fields(Archive& a) {
    a("fresh", fresh)("layers", layers)("crumbs", crumbs)("height", height)("name", name)("taste", taste);
    a("place", place)("icing", icing)("slices", slices)("pair", pair)("extra", extra);
  }
};

TEST(ArchiveTest, WhatIsWrittenReadsBackTheSame) {
  Cake cake;
  cake.fresh = false;
  cake.layers = -128;
  cake.crumbs = std::numeric_limits<int64_t>::min();
  // 0.1f has no exact decimal form, so the digits that are written must be enough to give the same
  // float again.
  cake.height = 0.1f;
  cake.name = "Сырник \"x\"\n\x01";
  cake.taste = Taste(99);  // a value of a later version
  cake.slices = {{1}, {2}};
  cake.extra = std::make_shared<Slice>(Slice{7});
  std::string text = Archive::Write(cake).Write();
  Cake again;
  Archive::Read(Json::Parse(text), again);
  EXPECT_EQ(Archive::Write(again).Write(), text);
  EXPECT_EQ(again.name, cake.name);
  EXPECT_EQ(again.height, cake.height);
  EXPECT_EQ(again.crumbs, cake.crumbs);
  // 0xD0 is the first byte of the Cyrillic capital in UTF-8. Its absence shows that such letters
  // are written as escapes.
  EXPECT_EQ(text.find_first_not_of("\n\t") != std::string::npos && text.find('\xd0') == std::string::npos,
            true);
  cake.height = std::nanf("");
  EXPECT_EQ(Archive::Write(cake)["height"].Write(), "0.0");  // a number that is none would end the next start
}

// Without a list of problems, reading is lenient: candles is ignored, the null name stays "plain",
// and a null in the list of slices becomes a Slice with the default weight. A pair of one item
// sets the first number and leaves the second at 2.
TEST(ArchiveTest, MissingUnknownAndNullMembersKeepTheDefaults) {
  Cake cake;
  Archive::Read(
      Json::Parse(R"({"candles": 3, "name": null, "taste": "Savoury", "slices": [{}, null], "pair": [8]})"),
      cake);
  EXPECT_EQ(cake.name, "plain");
  EXPECT_EQ(cake.taste, Taste::Salty);
  ASSERT_EQ(cake.slices.size(), 2u);
  EXPECT_EQ(cake.slices[0].weight, 5);
  EXPECT_THAT(cake.pair, ElementsAre(8, 2));
}

// Each text holds one mistake and must give exactly one problem. Some sit just past a limit, such
// as 128 for an int8_t, which ends at 127. In {"x": 5, "y": 1e300} the x is good, yet it must not
// be taken over.
TEST(ArchiveTest, AMistakeNamesItsPlaceAndLeavesTheValue) {
  const struct {
    const char *json, *problem;
  } cases[] = {
      {R"({"layers": 128})", "cake.layers: the number is out of range"},
      {R"({"layers": 1.5})", "cake.layers: expected a whole number, found a number"},
      {R"({"crumbs": 1e30})", "cake.crumbs: the number is out of range"},
      {R"({"height": "tall"})", "cake.height: expected a number, found a text"},
      {R"({"height": 1e300})", "cake.height: the number is out of range"},
      {R"({"fresh": "yes"})", "cake.fresh: expected true or false, found a text"},
      {R"({"taste": "Umami"})", "cake.taste: Taste has no value \"Umami\""},
      {R"({"place": [1, 2]})", "cake.place: expected three numbers, found a list"},
      {R"({"place": {"x": 5, "y": "up"}})", "cake.place: expected three numbers, found an object"},
      {R"({"place": {"x": 5, "y": 1e300}})", "cake.place: expected three numbers, found an object"},
      {R"({"icing": "#12345"})", "cake.icing: expected a colour such as #FFC531, found \"#12345\""},
      {R"({"slices": {}})", "cake.slices: expected a list, found an object"},
      {R"({"slices": [{}, {"weight": true}]})",
       "cake.slices[1].weight: expected a whole number, found true or false"},
      {R"([])", "cake: expected an object, found a list"},
  };
  std::string before = Archive::Write(Cake()).Write();
  for (auto& each : cases) {
    Cake cake;
    std::vector<Archive::Problem> problems;
    Json json = Json::Parse(each.json);
    Archive::Read(json, cake, nullptr, &problems, "cake");
    ASSERT_EQ(problems.size(), 1u) << each.json;
    EXPECT_EQ(problems[0].where + ": " + problems[0].what, each.problem);
    // The case with a wrong weight is left out here: its two slices are read and stay in the list,
    // the second with the default weight, so that cake does differ from a new one.
    if (cake.slices.empty()) EXPECT_EQ(Archive::Write(cake).Write(), before) << each.json;
    EXPECT_THROW(Archive::Read(json, cake), FormatError) << each.json;  // without a list of problems
  }
}

// The second text is the compact form of the first. 1e3 comes back as 1000.0 and so stays a number
// with a fraction. 9223372036854775808 is one more than int64_t can hold and becomes a
// floating-point number. Comments may stand before, within and behind the value.
TEST(JsonTest, ReadsWhatIsMeant) {
  const std::pair<const char*, const char*> cases[] = {
      {R"( {"a" : [1, -20, 2.5, 1e3, -0.25E-1], "b": {}, "c": [null, true, false]} )",
       R"({"a":[1,-20,2.5,1000.0,-0.025],"b":{},"c":[null,true,false]})"},
      {R"(["\"\\\/\n\t", "\u00e9\ud83d\ude00", "é"])", R"(["\"\\/\n\t","\u00e9\ud83d\ude00","\u00e9"])"},
      {"[9223372036854775807, 9223372036854775808]", "[9223372036854775807,9.223372e+18]"},
      {"// before\n[1 /* within */, 2] // behind", "[1,2]"},
  };
  for (auto [text, meant] : cases) EXPECT_EQ(Json::Parse(text).Write(), meant);
}

// The 100000 open brackets would exhaust the stack of a parser that recurses without a limit.
// 1e999 is beyond the range of double, and the byte 0xFF can't occur in UTF-8.
TEST(JsonTest, RefusesWhatCannotBeMeant) {
  for (const std::string& text :
       {std::string(), std::string("{"), std::string("{\"a\":1,\"a\":2}"), std::string("nul"),
        std::string(100000, '['), std::string("{} x"), std::string("1e999"), std::string("[1,]"),
        std::string("{\"a\":1,}"), std::string("01"), std::string("1."), std::string("-"),
        std::string("\"a\nb\""), std::string("\"\\x\""), std::string("\"\xff\"")}) {
    // Cut short, so that a failure does not print all the brackets.
    EXPECT_THROW(Json::Parse(text), FormatError) << text.substr(0, 20);
  }
  try {
    // The value is missing on the third line; the line that holds just a comment has to be counted
    // too.
    Json::Parse("{\n  // a comment is fine\n  \"a\": ,\n}");
    ADD_FAILURE();
  } catch (const FormatError& error) {
    EXPECT_THAT(error.what(), testing::HasSubstr("line 3"));
  }
}

// Opening a window switches the whole program to the user's language for a moment, while the content is being read.
TEST(JsonTest, NumbersKeepTheirFractionsWhileAnotherThreadChangesTheLanguage) {
  test::TempFolder folder;
  test::WriteFile(folder / "source",
                  "LC_NUMERIC\ndecimal_point \",\"\nthousands_sep \"\"\ngrouping -1\nEND LC_NUMERIC\n");
  const std::string make =
      "localedef -c -i '" + folder / "source" + "' '" + folder / "comma" + "' 2>/dev/null";
  std::ignore = std::system(make.c_str());  // it complains of all that the source leaves out
  // Makes setlocale look for "comma" in the temporary folder. It gives null if localedef could not
  // build it, and then hasComma is false.
  setenv("LOCPATH", folder.Path().c_str(), 1);
  const bool hasComma = std::setlocale(LC_NUMERIC, "comma");
  std::setlocale(LC_NUMERIC, "C");

  std::string text = "[0.5";
  for (int i = 1; i < 100000; ++i) text += ",0.5";
  // The text holds 100000 times 0.5, enough work for many switches of the locale while it is
  // parsed and written. A number cut off at its point would lose its 5, which the count at the end
  // notices.
  auto reading = std::async(std::launch::async, [&] { return Json::Parse(text + "]").Write(0); });
  for (bool comma = hasComma; reading.wait_for(std::chrono::microseconds(100)) != std::future_status::ready;
       comma = hasComma && !comma)
    std::setlocale(LC_NUMERIC, comma ? "comma" : "C");
  std::setlocale(LC_NUMERIC, "C");
  unsetenv("LOCPATH");

  // Skipped only here, after the locale and LOCPATH have been put back, so that later tests in
  // this process are not affected.
  if (!hasComma) GTEST_SKIP() << "This machine cannot make a language with a decimal comma.";
  EXPECT_EQ(std::ranges::count(reading.get(), '5'), 100000);
}

// What a damaged save still tells is worth more than none.
TEST(ArchiveTest, RepairKeepsWhatIsSound) {
  // Combines fields with a range, fields that count as used up when lost, and containers, because
  // repair treats each of them differently. extra starts with an object, so a null that is read as
  // missing leaves it there.
  struct Pantry {
    int level = 1;
    float share = 0.5f;
    std::vector<int> jars;
    std::vector<Slice> slices;
    std::vector<std::shared_ptr<Slice>> shared;
    std::shared_ptr<Slice> extra = std::make_shared<Slice>();
    std::array<int, 2> pair{1, 2};
    int eaten = 0;
    double nextMeal = 0;
    Vec2 place{3, 4};
    Taste taste = Taste::Salty;
    std::string name = "mine";
    void Fields(Archive& a) {
      a("level", level, Between(1, 9))("share", share, Between(0, 1))("jars", jars, AtLeast(0));
      a("slices", slices)("shared", shared)("taste", taste)("name", name);
      a("extra", extra)("pair", pair)("eaten", eaten, UsedUp)("nextMeal", nextMeal, LongWait)("place", place,
                                                                                              AtLeast(0));
    }
  };
  // A number brought into range is no loss: level -5 becomes 1 and 3000000000 becomes 9. A value
  // of the wrong kind is one: "two" and [] drop out of jars, while pair keeps its old number in
  // that place. {"weight": []} costs only the weight, so that slice stays with 5.
  const struct {
    const char *json, *result;  // what differs from a new one
    bool isLoss = false;
  } cases[] = {
      {R"({"level": -5, "gone": 1})", R"({"level":1})"},
      {R"({"level": 3000000000})", R"({"level":9})"},
      {R"({"level": 2.5})", R"({"level":2})"},
      {R"({"level": 1e300})", R"({"level":9})"},
      {R"({"share": -1e300})", R"({"share":0.0})"},
      {R"({"jars": [1, -5, 3]})", R"({"jars":[1,0,3]})"},
      {R"({"jars": [1, null, "two", [], 3]})", R"({"jars":[1,3]})", true},
      {R"({"level": "two", "name": "yours"})", R"({"name":"yours"})", true},
      {R"({"slices": [{"weight": 2}, 7, {"weight": []}]})", R"({"slices":[{"weight":2},{"weight":5}]})",
       true},
      {R"({"shared": [null, {"weight": 2}]})", R"({"shared":[{"weight":2}]})", true},
      {R"({"taste": -5})", "{}", true},
      {R"({"level": null, "name": "yours"})", R"({"name":"yours"})", true},
      {R"({"pair": [null, 7]})", R"({"pair":[1,7]})", true},
      {R"({"place": {"x": null, "y": 7}})", "{}", true},
      {R"({"place": [-1, 7]})", R"({"place":[0,7]})"},
      {R"({"extra": null})", "{}"},
      {R"({"eaten": 2, "nextMeal": 3})", R"({"eaten":2,"nextMeal":3})"},
      {R"({"eaten": -5, "nextMeal": -5})", R"({"eaten":1000000000,"nextMeal":1e11})"},
      {R"({"eaten": null, "nextMeal": "x"})", R"({"eaten":1000000000,"nextMeal":1e11})", true},
  };
  for (auto& [json, result, isLoss] : cases) {
    Pantry pantry, expected;
    const auto problems = Archive::Repair(Json::Parse(json), pantry, "pantry");
    // The expected text is read the ordinary way without a list, so a mistake in the table itself
    // would throw.
    Archive::Read(Json::Parse(result), expected);
    EXPECT_EQ(Archive::Write(pantry).Write(), Archive::Write(expected).Write()) << json;
    EXPECT_EQ(std::ranges::any_of(problems, &Archive::Problem::isLoss), isLoss) << json;
  }
  Pantry pantry;
  EXPECT_THROW(Archive::Repair(Json::Parse("[1]"), pantry), FormatError);
}

struct Shelf {
  std::unordered_map<std::string, std::shared_ptr<Slice>> slices;
  void Fields(Archive& a) { a("slices", slices); }
};

// An empty shared pointer is written as null. Reading makes the entry before it looks at the
// value, so the key stays and its pointer is null.
TEST(ArchiveTest, AnEmptyPlaceInAMapStaysEmpty) {
  Shelf shelf, back;
  shelf.slices["top"] = nullptr;
  Archive::Read(Archive::Write(shelf), back);
  // Has to come before the next line, where operator[] would itself add a null entry for a missing
  // key.
  ASSERT_TRUE(back.slices.contains("top"));
  EXPECT_EQ(back.slices["top"], nullptr);
}

// The two misspellings are found in different ways. runSped is left over after Inner has asked for
// its fields, so the path is that of legs. A vector has no Fields; there Y makes two members
// against one known name, and seat as a whole is refused.
TEST(ArchiveTest, AMisspeltFieldIsAProblemForWhoKeepsAList) {
  struct Inner {
    float runSpeed = 0;
    void Fields(Archive& a) { a("runSpeed", runSpeed); }
  };
  struct Outer {
    Inner legs;
    Vec3 seat;
    void Fields(Archive& a) { a("legs", legs)("seat", seat); }
  } outer;
  std::vector<Archive::Problem> problems;
  Json json = Json::Parse(R"({"legs": {"runSped": 3}, "seat": {"x": 1, "Y": 2}})");
  Archive::Read(json, outer, nullptr, &problems, "player");
  ASSERT_EQ(problems.size(), 2u);
  EXPECT_EQ(problems[0].where + ": " + problems[0].what, "player.legs: there is no field \"runSped\"");
  EXPECT_EQ(problems[1].where, "player.seat");
}

}  // namespace
}  // namespace engine
