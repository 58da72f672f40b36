// Can a damaged save cost somebody his game, or make him rich? Puts -5, 0, 3000000000, nothing, a text and a list into the
// numbers of the records, and another one's id where there are ids: first into all numbers of a record together, then into
// each alone. Each time he starts, plays ten seconds in the street, buys an upgrade and looks at some windows. What has ended
// the run is told, and what differs from the sound save but for the spoilt entries. Single faults that can't hide each other
// share a start; where something is wrong, halving them finds it. Also told is what must follow: without tokens he buys no
// upgrade, and an upgrade that is lost can be bought again.
//
//   save_faults from FOLDER [--jobs N] [RECORD...]     the sound save is the preferences.json that lies there; a record is
//                                                      such as pets.storage, without a name all
//   --results   also prints what each spoilt number has become, to see whether he gains by it
//   --long      a record has 100,000 entries in each of its lists instead: tells the seconds until he is in the street

#include <fmt/core.h>
#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cctype>
#include <ctime>
#include <deque>
#include <filesystem>
#include <fstream>
#include <map>
#include <ranges>
#include <regex>
#include <set>

#include "engine/base/errors.h"
#include "engine/base/log.h"
#include "engine/content/prefs.h"
#include "engine/data/base64.h"
#include "engine/data/json.h"
#include "engine/input/input.h"
#include "engine/testing/game_run.h"
#include "engine/testing/json_leaves.h"
#include "game/core/start/provider_container.h"
#include "game/state/inventory/inventory_data.h"
#include "game/state/saved_game/save_machine.h"
#include "game/state/storage/storage.h"
#include "game/testing/saved_game.h"
#include "game/testing/street_ready.h"

namespace {

using engine::Json;
using engine::test::Leaf;
using engine::test::LeavesOf;
namespace fs = std::filesystem;

constexpr unsigned kLongestRun = 400;  // s
constexpr int kLongList = 100'000;
constexpr int kTogether = 64;  // faults of one record in one start

// --- saves -------------------------------------------------------------------------------------------------------

struct Save {
  std::map<std::string, std::string> others;  // as they stand in the file
  std::map<std::string, Json> records;
};

Save ReadSave(const std::string& file) {
  Save save;
  const Json json = Json::Parse(engine::test::ReadFile(file));
  for (auto& [key, value] : json.Members()) {
    if (key.ends_with(".storage")) {
      save.records[key] = Json::Parse(engine::DecodeBase64(value.AsText()));
    } else {
      save.others[key] = value.Write();
    }
  }
  return save;
}

void WriteSave(const Save& save, const std::string& file) {
  std::string all = "{";
  auto add = [&](const std::string& key, const std::string& value) {
    all += (all.size() > 1 ? ",\n\"" : "\"") + key + "\":" + value;
  };
  for (auto& [key, value] : save.others) add(key, value);
  for (auto& [key, record] : save.records) add(key, '"' + engine::EncodeBase64(record.Write()) + '"');
  engine::test::WriteFile(file, all + "}");
}

// Without the numbers of entries: when one is left out, those behind it move up.
std::string KindOf(const std::string& place) {
  static const std::regex number("[0-9]+\\]");
  return std::regex_replace(place, number, "]");
}
// The entry of the list around it, in a dictionary with its key.
std::string EntryOf(const std::string& place) {
  static const std::regex half("m_(Keys|Values)");
  const size_t end = place.rfind(']');
  return std::regex_replace(end == std::string::npos ? "" : place.substr(0, end + 1), half, "m_");
}

bool IsName(std::string place) {
  std::ranges::transform(place, place.begin(), [](unsigned char c) { return std::tolower(c); });
  return place.ends_with("id") || place.ends_with("slot") || place.ends_with("]");
}

// --- faults ------------------------------------------------------------------------------------------------------

struct Fault {
  std::string record, place, value;
  std::string other;  // where the value comes from, if it is another one's
  std::string Tell() const { return record + place + " is " + value; }
};

std::vector<Fault> FaultsOf(const std::string& key, Json record) {
  std::vector<Fault> faults;
  const std::vector<Leaf> leaves = LeavesOf(record);
  for (size_t i = 0; i < leaves.size(); ++i) {
    const auto& [place, json] = leaves[i];
    if (!json->IsNumber()) continue;
    const std::string sound = json->Write();
    for (const char* value : {"-5", "0", "3000000000", "null", "\"x\"", "[]"}) {
      if (value != sound) faults.push_back({key, place, value});
    }
    if (!IsName(place) || place.find("m_Values") != std::string::npos) continue;
    const auto next = std::find_if(leaves.begin() + long(i) + 1, leaves.end(), [&](const Leaf& other) {
      return KindOf(other.place) == KindOf(place) && other.json->Write() != sound;
    });
    if (next != leaves.end()) faults.push_back({key, place, next->json->Write(), next->place});
  }
  return faults;
}

// Each start's faults stand in different entries.
std::vector<std::vector<Fault>> ShareStarts(const std::vector<Fault>& faults) {
  std::vector<std::vector<Fault>> starts;
  std::vector<std::map<std::string, std::set<std::string>>> touched;
  std::map<std::string, size_t> firstFree;  // by record
  for (const Fault& fault : faults) {
    const std::set<std::string> entries{EntryOf(fault.place),
                                        EntryOf(fault.other.empty() ? fault.place : fault.other)};
    auto fits = [&](size_t start) {
      const std::set<std::string>& taken = touched[start][fault.record];
      return std::ranges::none_of(entries, [&](auto& entry) { return taken.contains(entry); });
    };
    size_t& first = firstFree[fault.record];
    size_t start = first;
    while (start < starts.size() && !fits(start)) ++start;
    if (start == starts.size()) starts.emplace_back(), touched.emplace_back();
    starts[start].push_back(fault);
    std::set<std::string>& taken = touched[start][fault.record];
    taken.insert(entries.begin(), entries.end());
    while (first < starts.size() && touched[first][fault.record].size() >= kTogether) ++first;
  }
  return starts;
}

// Each list is as long, or each that lies in the first entry of one; all keys and names differ.
Json Lengthen(Json json, bool isWithin) {
  auto walk = [&](auto& self, Json& at, const std::string& name, bool isInner) -> void {
    for (auto& [inner, member] : at.Members()) self(self, member, inner, isInner);
    if (!at.IsList() || at.Items().empty()) return;
    if (isWithin && !isInner) return self(self, at.Items().front(), name, true);
    const std::vector<Json> sound(at.Items().begin(), at.Items().end());
    for (int i = int(sound.size()); i < kLongList; ++i) {
      Json next = sound[size_t(i) % sound.size()];
      if (name != "m_Values" && next.IsText()) next = Json(next.AsText() + std::to_string(i));
      if (name != "m_Values" && next.GetKind() == Json::Kind::Int) next = Json(1'000'000 + i);
      for (auto& [field, value] : next.Members()) {
        if (value.IsText()) value = Json(value.AsText() + std::to_string(i));
        if (value.GetKind() == Json::Kind::Int && IsName(field)) value = Json(1'000'000 + i);
      }
      at.Add(next);
    }
  };
  walk(walk, json, "", false);
  return json;
}

// --- a run -------------------------------------------------------------------------------------------------------

// What it leaves for whoever started it: one fact a line, and beside them its save.
void Play(const std::string& saved, const std::string& report) {
  std::ofstream facts(report);
  engine::log::SetConsoleLevel(engine::log::Level::Error);
  auto tell = [&](const std::string& fact) { facts << fact << std::endl; };
  std::set<std::string> errors;
  const engine::log::Listener listener([&](engine::log::Level level, std::string_view text) {
    const std::string line(text.substr(0, text.find('\n')));
    if (level == engine::log::Level::Error && line.find(" is damaged: ") == std::string::npos &&
        errors.insert(line).second)
      tell("error " + line);
  });
  try {
    engine::test::GameRun run([&](engine::EngineOptions& options) {
      fs::create_directories(options.dataFolder);
      fs::copy(saved, options.dataFolder + "/preferences.json");
    });
    run.Tap("Play");
    game::test::WaitForStreet(run);
    tell(fmt::format("seconds {:.1f}",
                     double(std::clock()) / CLOCKS_PER_SEC));  // of work, however busy the machine is
    run.Seconds(10);
    auto key = [&](engine::Key which) {
      engine::TheInput().Feed({.kind = engine::InputEvent::Kind::KeyDown, .key = which});
      run.Seconds(0.1);
      engine::TheInput().Feed({.kind = engine::InputEvent::Kind::KeyUp, .key = which});
      run.Seconds(1);
    };
    key(engine::Key::F5);
    for (const char* button : {"Upgrade", "Yes", "Great"}) {
      try {
        run.finger.Tap(button);
        run.Seconds(1);
      } catch (const engine::Error& error) {
        if (button == std::string("Upgrade")) tell("no upgrade");
      }
    }
    run.Seconds(1);
    for (engine::Key each :
         {engine::Key::F1, engine::Key::F2, engine::Key::F3, engine::Key::F4}) {  // pages to look at
      try {
        run.finger.Tap("Close");
        run.Seconds(1);
      } catch (const engine::Error&) {
      }
      key(each);
    }
    core::ProviderContainer::Instance->SaveMachine->SaveAll();
    fs::copy(run.engine.Options().dataFolder + "/preferences.json", report + ".json");
  } catch (const std::exception& error) {
    tell(std::string("stopped ") + error.what());
  }
  tell("end");
  facts.flush();
  _exit(0);
}

struct Trial {
  std::string name;
  std::vector<Fault> faults;
  std::string report;
  pid_t process = 0;
};

struct Outcome {
  std::vector<std::string> facts;
  Save save;
};
Outcome Read(const Trial& trial) {
  Outcome outcome;
  std::ifstream file(trial.report);
  for (std::string line; std::getline(file, line);) outcome.facts.push_back(line);
  if (fs::exists(trial.report + ".json")) outcome.save = ReadSave(trial.report + ".json");
  return outcome;
}

using Kinds = std::map<std::string, std::vector<std::string>>;  // what is new in a record, by kind of value

// What differs from the sound run's save, but for the spoilt entries.
std::string Compare(Save sound, Save now, const std::vector<Fault>& faults,
                    std::map<std::string, Kinds>& news) {
  std::string told;
  for (auto& [key, record] : sound.records) {
    if (key == "counters.storage") continue;  // the small numbers on buttons follow from the rest
    std::set<std::string> spoilt;
    for (const Fault& fault : faults) {
      if (fault.record == key) spoilt.insert({fault.place, EntryOf(fault.place)});
    }
    spoilt.erase("");
    Kinds left;
    for (const Leaf& leaf : LeavesOf(now.records[key]))
      left[KindOf(leaf.place)].push_back(leaf.json->Write());
    std::set<std::string> mayBeNew;
    auto isSpoilt = [&](const Leaf& leaf) {
      return spoilt.contains(leaf.place) || spoilt.contains(EntryOf(leaf.place));
    };
    std::vector<Leaf> leaves = LeavesOf(record);
    std::ranges::stable_partition(leaves, std::not_fn(isSpoilt));  // those have to be there still
    for (const Leaf& leaf : leaves) {
      std::vector<std::string>& there = left[KindOf(leaf.place)];
      if (isSpoilt(leaf)) mayBeNew.insert({KindOf(leaf.place), KindOf(EntryOf(leaf.place))});
      if (const auto found = std::ranges::find(there, leaf.json->Write()); found != there.end()) {
        there.erase(found);
      } else if (!isSpoilt(leaf)) {
        told += "  " + key + leaf.place + " was " + leaf.json->Write() + "\n";
      }
    }
    mayBeNew.erase("");
    for (auto& [kind, values] : left) {
      if (mayBeNew.contains(kind) || mayBeNew.contains(EntryOf(kind))) continue;
      for (const std::string& value : values) told += "  " + key + kind + " is " + value + "\n";
    }
    news[key] = std::move(left);
  }
  return told;
}

}  // namespace

int main(int count, char** arguments) {
  std::string from;
  size_t jobs = 1;
  bool isLong = false, showsResults = false;
  std::set<std::string> wanted;
  for (int i = 1; i < count; ++i) {
    const std::string word = arguments[i];
    if (word == "--jobs" && i + 1 < count) {
      jobs = size_t(std::max(1, std::atoi(arguments[++i])));
    } else if (word == "--long") {
      isLong = true;
    } else if (word == "--results") {
      showsResults = true;
    } else if (word == "from" && i + 1 < count) {
      from = arguments[++i];
    } else {
      wanted.insert(word);
    }
  }
  if (from.empty()) {
    fmt::print("save_faults needs \"from FOLDER\" with a preferences.json.\n");
    return 2;
  }
  const engine::test::TempFolder folder;
  const Save sound = ReadSave(from + "/preferences.json");
  std::vector<Trial> running;
  std::deque<Trial> waiting;
  Outcome expected;
  int faults = 0, number = 0;

  auto start = [&](Trial trial, const Save& save) {
    const std::string name = folder / std::to_string(++number);
    WriteSave(save, name + ".json");
    trial.report = name + ".facts";
    std::fflush(stdout);
    trial.process = fork();
    if (trial.process == 0) {
      alarm(kLongestRun);
      Play(name + ".json", trial.report);
    }
    running.push_back(trial);
  };
  auto startSpoilt = [&](const Trial& trial) {
    Save save = sound;
    for (const Fault& fault : trial.faults) {
      const std::vector<Leaf> leaves = LeavesOf(save.records.at(fault.record));
      *std::ranges::find(leaves, fault.place, &Leaf::place)->json = Json::Parse(fault.value);
    }
    start(trial, save);
  };
  auto finish = [&] {
    int status = 0;
    const pid_t ended = wait(&status);
    const auto found = std::ranges::find(running, ended, &Trial::process);
    const Trial trial = *found;
    running.erase(found);
    const Outcome outcome = Read(trial);
    if (expected.facts.empty()) {
      expected = outcome;
      for (const std::string& fact : outcome.facts) fmt::print("  {}\n", fact);
      return;
    }
    std::string told;
    if (WIFSIGNALED(status)) told += fmt::format("  ended by {}\n", strsignal(WTERMSIG(status)));
    for (const std::string& fact : outcome.facts) {
      if (fact.starts_with("seconds") ? isLong : !std::ranges::count(expected.facts, fact))
        told += "  " + fact + "\n";
    }
    for (const std::string& fact : expected.facts) {
      if (!fact.starts_with("seconds") && !std::ranges::count(outcome.facts, fact))
        told += "  not: " + fact + "\n";
    }
    std::map<std::string, Kinds> news;
    if (!isLong && !outcome.save.records.empty())
      told += Compare(expected.save, outcome.save, trial.faults, news);
    if (!told.empty() && trial.name.empty() && trial.faults.size() > 1) {
      const auto middle = trial.faults.begin() + long(trial.faults.size() / 2);
      waiting.push_front({"", {trial.faults.begin(), middle}});
      waiting.push_front({"", {middle, trial.faults.end()}});
      return;
    }
    if (showsResults && trial.name.empty()) {
      for (const Fault& fault : trial.faults) {
        std::string results;
        for (const std::string& value : news[fault.record][KindOf(fault.place)]) results += " " + value;
        fmt::print("{}:{}\n", fault.Tell(), results.empty() ? " nothing new" : results);
      }
    }
    if (told.empty()) return;
    ++faults;
    fmt::print("{}:\n{}", trial.name.empty() ? trial.faults.front().Tell() : trial.name, told);
    std::fflush(stdout);
  };

  start({"sound"}, sound);
  finish();
  std::vector<Fault> single;
  for (auto& [key, record] : sound.records) {
    if (!wanted.empty() && !wanted.contains(key)) continue;
    if (isLong) {
      for (bool isWithin : {false, true}) {
        Save save = sound;
        save.records[key] = Lengthen(record, isWithin);
        if (save.records[key].Write() == record.Write()) continue;
        if (running.size() >= jobs) finish();
        start({key + (isWithin ? " long within" : " long")}, save);
      }
      continue;
    }
    const std::vector<Fault> all = FaultsOf(key, record);
    single.insert(single.end(), all.begin(), all.end());
    // Of what he owns all others have to stay.
    const bool isHis = key == "inventory.storage" || key == "progression.storage";
    std::map<std::string, Trial> together;
    for (const Fault& fault : all) {
      // Who has never had a gift finds the first one: that is as it should be.
      const bool isNew = key == "gifts.storage" && fault.value == "0";
      if (!fault.other.empty() || isHis || isNew) continue;
      Trial& trial = together[fault.value];
      trial.name = key + ", all " + fault.value;
      trial.faults.push_back(fault);
    }
    for (auto& [value, trial] : together) waiting.push_back(trial);
  }
  std::vector<std::vector<Fault>> starts = ShareStarts(single);
  for (std::vector<Fault>& shared : std::views::reverse(starts)) waiting.push_front({"", std::move(shared)});
  if (!isLong) fmt::print("{} starts for {} single faults\n", waiting.size(), single.size());
  while (!waiting.empty() || !running.empty()) {
    if (waiting.empty() || running.size() >= jobs) {
      finish();
      continue;
    }
    const Trial next = waiting.front();
    waiting.pop_front();
    startSpoilt(next);
  }
  fmt::print("{} differ from the sound save\n", faults);
  return faults > 0;
}
