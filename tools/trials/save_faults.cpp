// Can a damaged save cost somebody his game? Puts -5, 0, 3000000000, nothing, a text and a list into all numbers of one
// record after the other. Each time he starts, plays ten seconds in the street and buys an upgrade; what has ended the
// run, taken longer or changed his belongings otherwise than with the sound save is told. Of what he owns only the last
// entry is spoilt: all others have to stay.
//
//   save_faults from FOLDER [--jobs N] [RECORD...]     the sound save is the preferences.json that lies there; a record is
//                                                      such as pets.storage, without a name all
//   --long      a record has 100,000 entries in each of its lists instead: tells the seconds until he is in the street

#include <fmt/core.h>
#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cctype>
#include <ctime>
#include <filesystem>
#include <fstream>
#include <map>
#include <set>

#include "engine/base/errors.h"
#include "engine/base/log.h"
#include "engine/content/prefs.h"
#include "engine/data/base64.h"
#include "engine/data/json.h"
#include "engine/input/input.h"
#include "engine/testing/game_run.h"
#include "game/core/start/provider_container.h"
#include "game/state/inventory/inventory_data.h"
#include "game/state/saved_game/save_machine.h"
#include "game/state/storage/storage.h"
#include "game/testing/saved_game.h"
#include "game/testing/street_ready.h"

namespace {

using engine::Json;
namespace fs = std::filesystem;

constexpr unsigned kLongestRun = 400;  // s
constexpr int kLongList = 100'000;

std::string Spoil(const std::string& record, const std::string& value, bool isLastOnly) {
  Json json = Json::Parse(engine::DecodeBase64(record));
  auto walk = [&](auto& self, Json& at) -> void {
    for (auto& [name, member] : at.Members()) self(self, member);
    const std::span<Json> items = at.Items();
    for (Json& item : isLastOnly && !items.empty() ? items.last(1) : items) self(self, item);
    if (at.IsNumber()) at = Json::Parse(value);
  };
  walk(walk, json);
  return engine::EncodeBase64(json.Write());
}

bool IsName(std::string field) {
  std::ranges::transform(field, field.begin(), [](unsigned char c) { return std::tolower(c); });
  return field.ends_with("id") || field == "slot";
}

// Each list is as long, or each that lies in the first entry of one; all keys and names differ.
std::string Lengthen(const std::string& record, bool isWithin) {
  Json json = Json::Parse(engine::DecodeBase64(record));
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
  return engine::EncodeBase64(json.Write());
}

// What a run leaves for whoever started it: one fact a line.
void Play(const std::string& saved, const std::string& report) {
  std::ofstream facts(report);
  engine::log::SetConsoleLevel(engine::log::Level::Error);
  auto tell = [&](const std::string& fact) { facts << fact << std::endl; };
  std::set<std::string> errors;
  const engine::log::Listener listener([&](engine::log::Level level, std::string_view text) {
    const std::string line(text.substr(0, text.find('\n')));
    if (level == engine::log::Level::Error && !line.ends_with("the rest is read:") &&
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
    const auto& save = *core::ProviderContainer::Instance->SaveMachine;
    std::map<int, int> things;
    for (auto [id, amount] : save.InventoryStorage->GetData().inventory) things[id] = amount;
    for (auto [id, amount] : things) tell(fmt::format("has {} of {}", amount, id));
  } catch (const std::exception& error) {
    tell(std::string("stopped ") + error.what());
  }
  tell("end");
  facts.flush();
  _exit(0);
}

struct Trial {
  std::string name, report;
  pid_t process = 0;
};

std::vector<std::string> Facts(const Trial& trial) {
  std::ifstream file(trial.report);
  std::vector<std::string> facts;
  for (std::string line; std::getline(file, line);) facts.push_back(line);
  return facts;
}

std::map<std::string, std::string> ReadPreferences(const std::string& file) {
  std::map<std::string, std::string> values;
  const Json json = Json::Parse(engine::test::ReadFile(file));
  for (auto& [key, value] : json.Members())
    values[key] = value.IsText() ? "\"" + value.AsText() + "\"" : value.Write();
  return values;
}

std::string With(const std::map<std::string, std::string>& preferences, const std::string& key,
                 const std::string& text) {
  std::string all = "{";
  for (auto& [name, value] : preferences) {
    if (all.size() > 1) all += ",\n";
    all += "\"" + name + "\":" + (name == key ? "\"" + text + "\"" : value);
  }
  return all + "}";
}

}  // namespace

int main(int count, char** arguments) {
  std::string from;
  size_t jobs = 1;
  bool isLong = false;
  std::set<std::string> wanted;
  for (int i = 1; i < count; ++i) {
    const std::string word = arguments[i];
    if (word == "--jobs" && i + 1 < count) {
      jobs = size_t(std::max(1, std::atoi(arguments[++i])));
    } else if (word == "--long") {
      isLong = true;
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
  const std::map<std::string, std::string> sound = ReadPreferences(from + "/preferences.json");
  std::vector<Trial> running;
  std::vector<std::string> expected;
  int faults = 0;
  const Json owned = Json::Parse(engine::DecodeBase64(Json::Parse(sound.at("inventory.storage")).AsText()));
  const std::vector<Json>& items = owned["inventory"]["m_Keys"].Items();
  const std::string spoiltItem = items.empty() ? "none" : " of " + items.back().Write();

  auto start = [&](const std::string& name, const std::string& preferences) {
    const std::string saved = folder / name + ".json";
    engine::test::WriteFile(saved, preferences);
    Trial trial{name, folder / name + ".facts"};
    std::fflush(stdout);
    trial.process = fork();
    if (trial.process == 0) {
      alarm(kLongestRun);
      Play(saved, trial.report);
    }
    running.push_back(trial);
  };
  auto finish = [&] {
    int status = 0;
    const pid_t ended = wait(&status);
    const auto found = std::ranges::find(running, ended, &Trial::process);
    const Trial trial = *found;
    running.erase(found);
    std::vector<std::string> facts = Facts(trial);
    std::erase_if(facts, [&](const std::string& fact) { return fact.ends_with(spoiltItem); });
    if (expected.empty()) {
      expected = facts;
      for (const std::string& fact : facts) {
        if (!fact.starts_with("has")) fmt::print("  {}\n", fact);
      }
      return;
    }
    std::string told;
    if (WIFSIGNALED(status)) told += fmt::format("  ended by {}\n", strsignal(WTERMSIG(status)));
    for (const std::string& fact : facts) {
      if (fact.starts_with("seconds") ? isLong : !std::ranges::count(expected, fact))
        told += "  " + fact + "\n";
    }
    for (const std::string& fact : expected) {
      if (!fact.starts_with("seconds") && !std::ranges::count(facts, fact)) told += "  not: " + fact + "\n";
    }
    if (!told.empty()) ++faults;
    fmt::print("{}{}\n{}", trial.name, told.empty() ? " is as with the sound save" : ":", told);
    std::fflush(stdout);
  };

  start("sound", With(sound, "", ""));
  finish();
  for (auto& [key, value] : sound) {
    if (!key.ends_with(".storage") || (!wanted.empty() && !wanted.contains(key))) continue;
    const std::string record = value.substr(1, value.size() - 2);
    std::map<std::string, std::string> versions;
    if (isLong) {
      versions["long"] = Lengthen(record, false);
      versions["long within"] = Lengthen(record, true);
    } else {
      const bool isHis = key == "inventory.storage" || key == "progression.storage";
      for (const auto& [name, spoilt] : {std::pair{"-5", "-5"},
                                         {"0", "0"},
                                         {"huge", "3000000000"},
                                         {"nothing", "null"},
                                         {"text", "\"x\""},
                                         {"list", "[]"}}) {
        // Who has never had a gift finds the first one: that is as it should be.
        if (key != "gifts.storage" || spoilt != std::string("0"))
          versions[name] = Spoil(record, spoilt, isHis);
      }
    }
    for (auto& [name, text] : versions) {
      if (text == record) continue;
      if (running.size() >= jobs) finish();
      start(key + " " + name, With(sound, key, text));
    }
  }
  while (!running.empty()) finish();
  fmt::print("{} differ from the sound save\n", faults);
  return faults > 0;
}
