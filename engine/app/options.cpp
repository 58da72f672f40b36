/*
 * Turns the command line into RunOptions by way of one table. Options() pairs each name with its
 * help text and a function that reads the value into the run; HelpText prints the table, and Parse
 * looks names up in it. The readers throw ArgumentError about the value alone, and Parse puts the
 * option's name before it. Rules that span several options are checked after the last argument, so
 * the order of the options doesn't matter there.
 */
#include "engine/app/options.h"

#include <fmt/format.h>

#include <algorithm>
#include <charconv>
#include <cmath>
#include <cstdlib>
#include <filesystem>
#include <functional>

#include "engine/app/application.h"
#include "engine/base/errors.h"

namespace engine {
namespace {

// An empty value means that the option takes none; otherwise it names the value in the help and in
// errors.
struct Option {
  const char *name, *value, *help;
  std::function<void(RunOptions&, const std::string&)> apply;
};

double Number(const std::string& text, double low, double high) {
  double number = 0;
  auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  // The whole text must be used up, so "5s" fails. The range is asked in the positive and then
  // negated, because nan fails both comparisons and is refused that way.
  if (error != std::errc() || end != text.data() + text.size() || !(number >= low && number <= high)) {
    throw ArgumentError(fmt::format("\"{}\" is no number from {} to {}", text, low, high));
  }
  return number;
}

// The bounds must fit an int, as the number is cast after the check; 64.0 passes and 64.5 does
// not.
int Whole(const std::string& text, double low, double high) {
  double number = Number(text, low, high);
  if (number != std::floor(number)) throw ArgumentError("\"" + text + "\" is no whole number");
  return int(number);
}

void AddPicture(RunOptions& run, const std::string& text) {
  // The first = divides, so a file name may hold others: "1=a=b.png" is moment 1 and file
  // "a=b.png".
  size_t equals = text.find('=');
  if (equals == std::string::npos || equals + 1 == text.size()) {
    throw ArgumentError("\"" + text + "\" should be a moment and a file, such as 3.5=out/a.png");
  }
  run.pictures.push_back({Number(text.substr(0, equals), 0, 1e6), text.substr(equals + 1)});
}

void SetSize(RunOptions& run, const std::string& text) {
  size_t times = text.find('x');
  if (times == std::string::npos) throw ArgumentError("\"" + text + "\" should be a size such as 1280x720");
  run.engine.width = Whole(text.substr(0, times), 64, 8192);
  // Of "1280x720x3" the second part is "720x3", which Whole refuses.
  run.engine.height = Whole(text.substr(times + 1), 64, 8192);
}

void SetQuality(RunOptions& run, const std::string& text) {
  for (auto& [number, name] : NamesOf(QualityLevel()).All()) {
    // With both ends given, equal also compares the lengths, so "lo" is not taken for Low.
    if (std::equal(name.begin(), name.end(), text.begin(), text.end(),
                   [](char a, char b) { return std::tolower(a) == std::tolower(b); })) {
      run.engine.quality = number;
      return;
    }
  }
  throw ArgumentError("\"" + text + "\" is none of low, medium, high and ultra");
}

const std::vector<Option>& Options() {
  static const std::vector<Option> options = {
      {"--help", "", "shows this", [](auto& run, auto&) { run.help = true; }},
      {"--off-screen", "", "draws without a window", [](auto& run, auto&) { run.engine.hasWindow = false; }},
      {"--no-drawing", "", "draws nothing at all",
       [](auto& run, auto&) { run.engine.hasWindow = run.engine.draws = false; }},
      {"--fast", "", "simulates the clock and runs as fast as the machine allows",
       [](auto& run, auto&) { run.engine.simulatedClock = true; }},
      {"--stop-after", "SECONDS", "ends the run after so much game time",
       [](auto& run, auto& text) { run.stopAfter = Number(text, 0, 1e6); }},
      {"--picture", "SECONDS=FILE", "saves a picture (PNG) at that moment; may stand more than once",
       AddPicture},
      {"--record", "FILE", "writes the sound into a .wav file instead of playing it",
       [](auto& run, auto& text) { run.recording = text; }},
      {"--data", "FOLDER", "keeps saved games, settings and log there",
       [](auto& run, auto& text) { run.engine.dataFolder = text; }},
      {"--size", "WIDTHxHEIGHT", "of the picture, in pixels", SetSize},
      {"--quality", "LEVEL", "low, medium, high or ultra, whatever the settings say", SetQuality},
      {"--seed", "NUMBER", "the same number gives the same chances",
       [](auto& run, auto& text) { run.engine.seed = (unsigned long long)(Number(text, 0, 9e15)); }},
      {"--scene", "NAME", "begins with another scene than the game, such as ProvingGround",
       [](auto& run, auto& text) { run.scene = text; }},
      {"--verbose", "", "shows the whole log on the console", [](auto& run, auto&) { run.verbose = true; }},
  };
  return options;
}

// Below the folder for programs' data that the desktop agreed upon.
std::string DefaultDataFolder() {
  const char* data = std::getenv("XDG_DATA_HOME");
  // A relative path is passed over, as is an empty one.
  if (data && *data == '/') return std::string(data) + "/zelvorin";
  const char* home = std::getenv("HOME");
  return (home && *home ? std::string(home) : std::string("/tmp")) + "/.local/share/zelvorin";
}

}  // namespace

// Climbs from the program's own folder: for /opt/game/bin/run it tries /opt/game/bin/content,
// /opt/game/content and /opt/content. It ends at the root, which is not tried, and falls back to
// "content" in the current folder.
std::string FindContentFolder() {
  std::error_code error;
  std::filesystem::path folder = std::filesystem::read_symlink("/proc/self/exe", error).parent_path();
  for (; folder.has_relative_path(); folder = folder.parent_path()) {
    if (std::filesystem::is_directory(folder / "content", error)) return (folder / "content").string();
  }
  return "content";
}

std::string RunOptions::HelpText() {
  std::string text = "Zelvorin\n\nOptions:\n";
  for (const Option& option : Options()) {
    text += fmt::format("  {:<26} {}\n", fmt::format("{} {}", option.name, option.value), option.help);
  }
  return text + "\nSaved games, settings and log.txt lie in " + DefaultDataFolder() + ".\n";
}

// The defaults come first and the options are applied in their order, so of two --size the later
// one holds.
RunOptions RunOptions::Parse(const std::vector<std::string>& arguments) {
  RunOptions run;
  run.engine.draws = run.engine.hasWindow = true;
  run.engine.contentFolder = FindContentFolder();
  run.engine.dataFolder = DefaultDataFolder();
  for (size_t i = 0; i < arguments.size(); ++i) {
    // Both "--size 1280x720" and "--size=1280x720".
    std::string name = arguments[i], value;
    size_t equals = name.find('=');
    bool joined = equals != std::string::npos;
    if (joined) {
      value = name.substr(equals + 1);
      name.resize(equals);
    }
    auto option =
        std::find_if(Options().begin(), Options().end(), [&](auto& known) { return name == known.name; });
    if (option == Options().end()) throw ArgumentError("There is no option " + name + "; --help shows all.");
    bool takesValue = *option->value != 0;
    if (joined && !takesValue) throw ArgumentError(name + " takes no value.");
    if (takesValue && !joined) {
      // Steps over the value, so that the loop doesn't take it for an option.
      if (++i == arguments.size()) throw ArgumentError(name + " needs a value: " + option->value + ".");
      value = arguments[i];
    }
    try {
      option->apply(run, value);
    } catch (const ArgumentError& error) {
      throw ArgumentError(name + ": " + error.what() + ".");
    }
  }
  // Stable, so pictures of the same moment keep their order on the command line; the check of the
  // last picture below relies on the sorting.
  std::stable_sort(run.pictures.begin(), run.pictures.end(), [](auto& a, auto& b) { return a.at < b.at; });
  if (!run.engine.draws && !run.pictures.empty())
    throw ArgumentError("--picture needs drawing; leave out --no-drawing.");
  if (run.stopAfter >= 0 && !run.pictures.empty() && run.pictures.back().at > run.stopAfter) {
    throw ArgumentError(
        fmt::format("--picture: {} would come after the end of the run.", run.pictures.back().file));
  }
  // Comes about with "--data=", which is joined and so passes as a value.
  if (run.engine.dataFolder.empty()) throw ArgumentError("--data: the folder has no name.");
  return run;
}

}  // namespace engine
