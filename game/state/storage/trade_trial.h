#pragma once
// For tests of trades: kills the game after every write of one.
//
//   EXPECT_EQ(SplitBy({&inventory, &rent}, [&] { shop.Rent(car); }), "");
//
// Each time that something reaches the disk, the records must be all as before the trade or all as after it; in the end
// the disk must have what the game has. Otherwise the text says which records disagree.

#include <fmt/format.h>

#include <functional>
#include <string>
#include <vector>

#include "engine/content/prefs.h"
#include "engine/engine.h"
#include "game/state/storage/storage.h"

namespace state {

inline std::string SplitBy(const std::vector<AnyStorage*>& records, const std::function<void()>& trade) {
  engine::Preferences& preferences = engine::ThePreferences();
  using Texts = std::vector<std::string>;
  auto written = [&] {
    Texts texts;
    for (AnyStorage* record : records) texts.push_back(preferences.GetText(record->Key()));
    return texts;
  };
  auto writeAll = [&] {
    for (AnyStorage* record : records) record->Save();
    return written();
  };
  const Texts before = writeAll();
  StorageSaveScheduler::Flush();

  std::vector<Texts> kills{before};
  const int listener = preferences.OnCommitted.Add([&] { kills.push_back(written()); });
  trade();
  StorageSaveScheduler::FlushPending();  // what was asked for comes within a second
  preferences.OnCommitted.Remove(listener);
  const Texts after = writeAll();
  if (after == before) return "None of these records has changed.";

  std::string faults;
  for (size_t kill = 0; kill < kills.size(); ++kill) {
    const Texts& disk = kills[kill];
    const bool isEnd = kill + 1 == kills.size();
    if (disk == after || (disk == before && !isEnd)) continue;
    faults += fmt::format("Killed after write {} of {}:", kill, kills.size() - 1);
    for (size_t i = 0; i < records.size(); ++i) {
      if (before[i] == after[i]) continue;
      faults += fmt::format(" {} is {}.", records[i]->Key(),
                            disk[i] == after[i]    ? "new"
                            : disk[i] == before[i] ? "old"
                                                   : "half done");
    }
    faults += "\n";
  }
  return faults;
}

}  // namespace state
