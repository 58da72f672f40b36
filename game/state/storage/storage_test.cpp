/*
 * Checks how records pass from memory to the preferences store and back: the text written, what
 * survives from old, damaged or cleared entries, and when pending writes are made. The tests plant
 * raw entries, load them through a Storage and compare the record that results. Pass moves the
 * time on, so that the scheduler's deadline can be watched from both sides. Errors that a test
 * provokes gather in _errors, where it counts them and then clears them.
 */
#include "game/state/storage/storage.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <cmath>
#include <limits>

#include "engine/base/errors.h"
#include "engine/data/archive.h"
#include "engine/testing/expect_log.h"
#include "game/state/saved_game/garage_data.h"
#include "game/state/saved_game/spawn_data.h"
#include "game/state/storage/fixture.h"
#include "game/state/storage/storage_record.h"
#include "game/state/storage/trade.h"

namespace state {

// Counts what is done with it.
struct CountedKey {
  int number = 0;
  // Static, so that work on the copies which containers and the archive make is counted too.
  static inline int read = 0, written = 0, compared = 0;

  std::string FromJson(const engine::Json& json) {
    ++read;
    number = int(json.AsInt());
    return {};
  }
  engine::Json ToJson() const {
    ++written;
    return number;
  }
  bool operator==(const CountedKey& other) const {
    ++compared;
    return number == other.number;
  }
};

}  // namespace state

template <>
struct std::hash<state::CountedKey> {
  // Must agree with operator==, which looks at number alone: equal keys have to hash alike.
  size_t operator()(const state::CountedKey& key) const { return std::hash<int>()(key.number); }
};

namespace state {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

// The defaults differ from what the tests store, so "new" or 1.5 after a load shows that the field
// was not taken from the entry.
struct Note {
  std::string text = "new";
  float number = 1.5f;
  SavedDictionary<std::string, int> counts;
  std::vector<float> list;

  template <class A>
  void Fields(A& a) {
    // The names are the keys of the stored JSON, and the order of the calls is the order in which
    // they are written.
    a("text", text)("number", number)("counts", counts)("list", list);
  }
};

using StorageTest = StateFixture;

TEST_F(StorageTest, TheStoredFormIsBase64OfCompactJson) {
  Storage<GarageData> garage("garage.storage");
  garage.GetData().SetGarageVehicle(3, 17);
  garage.Save();
  EXPECT_EQ(engine::ThePreferences().GetText("garage.storage"),
            "eyJnYXJhZ2UiOnsibV9LZXlzIjpbM10sIm1fVmFsdWVzIjpbMTddfX0=");

  Storage<Note> note("note.storage");
  note.GetData().text = "a \"Zürich\" 😀\n";
  note.GetData().number = std::numeric_limits<float>::quiet_NaN();
  // NaN and the infinities have no form in JSON and are expected as 0.0; a whole float keeps its
  // fraction, so 10 is written as 10.0.
  note.GetData().list = {10, 0.1f, -INFINITY};
  note.GetData().counts = {{"z", 1}, {"a", 2}};
  note.Save();
  EXPECT_EQ(Stored("note.storage"),
            R"({"text":"a \"Z\u00fcrich\" \ud83d\ude00\n","number":0.0,)"
            R"("counts":{"m_Keys":["z","a"],"m_Values":[1,2]},"list":[10.0,0.1,0.0]})");
  std::string text = note.GetData().text;
  note.Load();
  EXPECT_EQ(note.GetData().text, text);
  // The dictionary keeps the order of insertion through a save and a load: "z" stays before "a".
  EXPECT_EQ(note.GetData().counts.begin()->first, "z");
}

TEST_F(StorageTest, ReadsWhatOlderBuildsWrote) {
  Storage<Note> note("note.storage");
  struct {
    const char *json, *text;
    float number;
  } cases[] = {
      {"", "new", 1.5f},
      {R"({"list":[2],"gone":[1,{}]})", "new", 1.5f},
      {R"({"text":"","number":3})", "", 3},
      {"{\"text\":\"Z\xfcrich\"}", "Z?rich", 1.5f},
  };
  for (auto& [json, text, number] : cases) {
    SCOPED_TRACE(json);
    // A load must replace the record and not merge into it: where the entry has no text, the
    // result is the default "new" and not this "old".
    note.GetData().text = "old";
    Store("note.storage", json);
    note.Load();
    EXPECT_EQ(note.GetData().text, text);
    EXPECT_EQ(note.GetData().number, number);
  }
}

TEST_F(StorageTest, ADamagedEntryIsKeptAsideAndTheRecordStays) {
  engine::test::ExpectLogs("is damaged");
  Storage<Note> note("note.storage");
  note.GetData().text = "mine";
  int loaded = 0;
  note.OnLoadedEvent.Add([&] { ++loaded; });
  const std::string garbage[] = {
      "?",
      "YWJj",  // not JSON
      engine::EncodeBase64(R"({"text":"cut o)"),
      engine::EncodeBase64(R"([1])"),
      engine::EncodeBase64("{}"),  // every record of ours writes all its fields
      engine::EncodeBase64("null"),
      engine::EncodeBase64(R"({"vehicles":[3]})"),  // another record
  };
  for (const std::string& text : garbage) {
    SCOPED_TRACE(text);
    engine::ThePreferences().Set("note.storage", text);
    EXPECT_THROW(note.Load(), engine::FormatError);
    // The second attempt finds the same text again. Three loads of each text may add only one
    // error, which the count at the end checks.
    EXPECT_FALSE(note.TryLoad());
    EXPECT_FALSE(note.TryLoad());
    EXPECT_EQ(engine::ThePreferences().GetText("note.storage.damaged"), text);
    EXPECT_EQ(note.GetData().text, "mine");
  }
  // Listeners push the loaded record into the live game, so a failed load must not call them.
  EXPECT_EQ(loaded, 0);
  EXPECT_EQ(_errors.size(), std::size(garbage));  // once for each
  _errors.clear();
}

TEST_F(StorageTest, OfADamagedRecordAllElseIsRead) {
  engine::test::ExpectLogs("is damaged");
  Storage<Note> note("note.storage");
  for (const char* json : {
           R"({"text":7,"counts":{"m_Keys":["a"],"m_Values":[1]}})",
           R"({"number":null,"counts":{"m_Keys":["a"],"m_Values":[1]}})",
           R"({"text":"new","counts":{"m_Keys":["a","a"],"m_Values":[1,2]}})",
           R"({"text":"new","counts":{"m_Keys":["a","b"],"m_Values":[1]}})",
           R"({"text":"new","counts":{"m_Keys":["a"],"m_Values":[1,2]}})",
           R"({"text":"new","counts":{"m_Keys":["b",[],"c","a"],"m_Values":[null,2,"x",1]}})",
           R"({"number":NaN,"text":"new","text":"old","counts":{"m_Keys":["a"],"m_Values":[1]}})",
       }) {
    SCOPED_TRACE(json);
    Store("note.storage", json);
    // Cleared for each case, or the flag left by the first would satisfy all that follow.
    engine::ThePreferences().hasLostPart = false;
    EXPECT_TRUE(note.TryLoad());
    EXPECT_TRUE(engine::ThePreferences().hasLostPart);
    EXPECT_EQ(engine::DecodeBase64(engine::ThePreferences().GetText("note.storage.damaged")), json);
    // Each case leaves "new" and a single pair, "a" with 1. Of a repeated field or key the first
    // one counts; a key without a usable value is dropped, as is a value without a usable key. In
    // the sixth case "b" has null, the second key is a list and "c" has a text, so only the last
    // pair remains.
    EXPECT_EQ(note.GetData().text, "new");
    EXPECT_EQ(note.GetData().counts.Count(), 1);
    EXPECT_EQ(note.GetData().counts.Get("a"), 1);
    note.Load();  // told once
  }
  EXPECT_EQ(_errors.size(), 7u);
  _errors.clear();

  // 1e400 is too large for a float, yet the load does not throw and the text beside it is kept.
  Store("note.storage", R"({"text":"mine","number":1e400})");
  note.Load();
  EXPECT_EQ(note.GetData().text, "mine");
}

// Uses the counted type both as a key and as a list element, so both ways through the archive are
// measured.
struct Crowd {
  SavedDictionary<CountedKey, int> counts;
  std::vector<CountedKey> list;

  template <class A>
  void Fields(A& a) {
    a("counts", counts)("list", list);
  }
};

TEST_F(StorageTest, WorkGrowsWithTheLengthOfARecordAndNotWithItsSquare) {
  constexpr int length = 5000;
  Storage<Crowd> crowd("crowd.storage");
  for (int i = 0; i < length; ++i) {
    crowd.GetData().counts.Add({i * 7}, i);
    crowd.GetData().list.push_back({i});
  }
  // compared is not set back, so the limit at the end covers the Adds above as well.
  CountedKey::read = CountedKey::written = 0;
  {
    // Names no records; only its hold matters. The hundred flushes fall together into one write
    // when it ends.
    const Trade together;
    for (int i = 0; i < 100; ++i) crowd.Flush();
  }
  crowd.Load();
  for (int i = 0; i < length; ++i) EXPECT_EQ(crowd.GetData().counts.Get({i * 7}), i);
  // One write of 5000 keys and 5000 list elements makes 10000 conversions; a hundred writes would
  // make a million.
  EXPECT_EQ(CountedKey::written, 2 * length);
  EXPECT_EQ(CountedKey::read, 2 * length);
  // Comparing each key with all before it would take about 12.5 million comparisons for 5000 keys;
  // the limit is 50000.
  EXPECT_LT(CountedKey::compared, 10 * length);
}

TEST_F(StorageTest, WritesComeTogetherOneSecondAfterTheFirstRequest) {
  Storage<Note> a("a.storage"), b("b.storage");
  std::vector<std::string> written;
  a.OnSavedEvent.Add([&] { written.push_back("a"); });
  b.OnSavedEvent.Add([&] { written.push_back("b"); });

  a.RequestFlush();
  Pass(0.5);
  // Replaces the first request but keeps its place and its deadline. Counted from the first
  // request, nothing is written at 0.9 seconds, and at 1.05 both are, "a" still first.
  a.RequestFlush();
  b.RequestFlush();
  Pass(0.4);
  EXPECT_THAT(written, IsEmpty());
  engine::TheClock().SetTimeScale(0);  // a pause of the game holds nothing up
  Pass(0.15);
  engine::TheClock().SetTimeScale(1);
  EXPECT_THAT(written, ElementsAre("a", "b"));
  EXPECT_FALSE(engine::ThePreferences().IsDirty());

  // A direct write covers the request.
  a.RequestFlush();
  a.Save();
  Pass(2);
  EXPECT_THAT(written, ElementsAre("a", "b", "a"));

  // A load sees what was asked to be written, of every storage.
  a.RequestFlush();
  b.Load();
  EXPECT_THAT(written, ElementsAre("a", "b", "a", "a"));

  // What a listener asks for during a flush comes a second later.
  written.clear();
  b.OnSavedEvent.Add([&] { a.RequestFlush(); });
  b.RequestFlush();
  // Flush walks a copy of the list taken before the writes. The request for a arrives while b is
  // being written, so it is not in that copy and stays pending with a new deadline.
  StorageSaveScheduler::Flush();
  EXPECT_THAT(written, ElementsAre("b"));
  Pass(0.9);
  EXPECT_THAT(written, ElementsAre("b"));
  Pass(0.15);
  EXPECT_THAT(written, ElementsAre("b", "a"));
}

TEST_F(StorageTest, AFailedWriteIsTriedAgainAndCostsNobodyElse) {
  engine::test::ExpectLogs("not now");
  Storage<Note> bad("bad.storage"), good("good.storage");
  bool fails = true;
  bad.OnBeforeSaveEvent.Add([&] {
    if (fails) throw engine::InvalidOperation("not now");
  });
  // Asked for first, so that good is written only if the loop goes on after the exception.
  bad.RequestFlush();
  good.RequestFlush();
  Pass(1.1);
  EXPECT_TRUE(engine::ThePreferences().Has("good.storage"));
  EXPECT_FALSE(engine::ThePreferences().Has("bad.storage"));
  EXPECT_FALSE(engine::ThePreferences().IsDirty());
  EXPECT_THAT(_errors, ElementsAre(HasSubstr("not now")));
  // The failed write went back into the list, and the end of the flush set the next deadline a
  // second later, so it is tried once more here and logs a second error.
  Pass(1.1);
  EXPECT_EQ(_errors.size(), 2u);
  fails = false;
  Pass(1.1);
  EXPECT_TRUE(engine::ThePreferences().Has("bad.storage"));

  fails = true;
  EXPECT_THROW(bad.Flush(), engine::InvalidOperation);  // the caller hears of it, and it stays wanted
  EXPECT_TRUE(StorageSaveScheduler::IsPending(bad));
  _errors.clear();
}

TEST_F(StorageTest, WhatWasOnlySavedReachesTheDiskToo) {
  Storage<SpawnData> spawn("spawn.storage");
  // A second Preferences over the same folder sees what was committed, not what this process still
  // holds in memory.
  auto isOnDisk = [&] { return engine::Preferences(_folder).Has("spawn.storage"); };
  Pass(0.1);
  spawn.Save();
  EXPECT_FALSE(isOnDisk());
  // No write needs to be pending for this: Update also flushes when the store is merely dirty.
  Pass(1.1);
  EXPECT_TRUE(isOnDisk());

  // A pause or the end of the game may come sooner.
  engine::ThePreferences().Delete("spawn.storage");
  // Commits even with nothing pending, which is how the deletion gets to the disk.
  StorageSaveScheduler::FlushToDisk();
  EXPECT_FALSE(isOnDisk());
}

TEST_F(StorageTest, ClearDeletesTheEntryOnly) {
  Storage<SpawnData> spawn("spawn.storage");
  spawn.GetData().SetSpawnId(4);
  spawn.Flush();
  spawn.RequestFlush();
  // Must also drop the request just made, or the write would bring the entry back during the next
  // two seconds.
  spawn.Clear();
  Pass(2);
  EXPECT_FALSE(engine::ThePreferences().Has("spawn.storage"));
  EXPECT_EQ(spawn.GetData().spawnId, 4);
  SpawnData& before = spawn.GetData();
  spawn.Load();
  // The entry is gone, so Load makes a new record, whose spawnId is -1.
  EXPECT_EQ(spawn.GetData().spawnId, -1);
  EXPECT_EQ(before.spawnId, 4);  // a copy of its own now
}

}  // namespace
}  // namespace state
