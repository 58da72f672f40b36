#pragma once
// For tests of saved records: loads one again and again, each time with another number of it damaged.
//
//   DamageEachNumber(storage, ".items", [&] { EXPECT_EQ(pass.GetReadyRewards(), 0); });   // of what stands in its items

#include <gtest/gtest.h>

#include <functional>
#include <string>

#include "engine/content/prefs.h"
#include "engine/data/base64.h"
#include "engine/engine.h"
#include "engine/testing/expect_log.h"
#include "engine/testing/json_leaves.h"
#include "game/state/storage/storage.h"

namespace state {

inline void DamageEachNumber(AnyStorage& storage, const std::string& within,
                             const std::function<void()>& check) {
  using engine::Json;
  engine::test::ExpectLogs("is damaged");
  storage.Save();
  Json record = Json::Parse(engine::DecodeBase64(engine::ThePreferences().GetText(storage.Key())));
  auto load = [&] {
    engine::ThePreferences().Set(storage.Key(), engine::EncodeBase64(record.Write()));
    storage.Load();
  };
  for (const engine::test::Leaf& leaf : engine::test::LeavesOf(record)) {
    if (!leaf.json->IsNumber() || !leaf.place.starts_with(within)) continue;
    const Json sound = *leaf.json;
    for (const char* value : {"-5", "0", "3000000000", "null", "\"x\"", "[]"}) {
      SCOPED_TRACE(leaf.place + " is " + value);
      *leaf.json = Json::Parse(value);
      load();
      check();
    }
    *leaf.json = sound;
  }
  load();
}

}  // namespace state
