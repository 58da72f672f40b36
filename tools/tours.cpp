// Players who never tire play the whole game, each from a seed, and change their mind in the middle of everything.
// A failure is told with its seed, time, place and picture; the same seed plays the same evening again.

#include <fmt/core.h>

#include <charconv>
#include <chrono>
#include <filesystem>

#include "engine/base/log.h"
#include "game/testing/tour.h"
#include "game/testing/tours/newcomers.h"
#include "game/testing/tours/sweeps.h"
#include "game/testing/walker.h"

namespace {

namespace tours = game::test::tours;

// Printed after each error in the arguments. The defaults in brackets are plain text, so they have
// to be changed along with the values in Command and Sweep.
constexpr char kUsage[] = R"(tours [WHAT] [OPTIONS]
  play            evenings in the city, under the eyes of the watchdogs (the default)
  kill            kills the game, on the real clock, in the street, in jobs, missions and trades, and starts it again
  newcomers       kills the very first start in its first two seconds; its player must be as new at the next one
  walk            a minute on foot each, to find where one gets stuck

  --seed N        the first; each further evening has the next (1)
  --count N       of evenings, kills or walks (1)
  --jobs N        so many at a time (1)
  --minutes N     of game time in each evening (40)
  --temper NAME   story, worker, racer, troublemaker, spender or presser (by the seed, in this order)
                  only to be killed: upgrader, banker, gambler, shopper, dreamer, claimer, avenger or
                  slayer
  --save NAME     new, old (from before there were levels, pets and a shop) or rich (what suits his temper),
                  or a data folder, of which each player gets a copy
  --patience N    per cent of the usual time until he changes his mind (100)
  --twice         plays each evening again without pictures, and fails when the two differ
  --tell          each errand, what it brings, and why one did not come off
  --pictures DIR  for the pictures of failures (zelvorin-tours in the temporary folder)
  --no-pictures   so that no graphics driver is loaded
)";

// What Parse fills in. An empty picture folder stands for no pictures, which is why the default is
// set here and not left empty.
struct Command {
  std::string what = "play";
  tours::Sweep sweep{.pictureFolder = std::filesystem::temp_directory_path() / "zelvorin-tours"};
};

// Goes through the words once; an option given twice keeps its last value. Whatever it can't
// accept is thrown as std::invalid_argument, which main turns into the usage text and exit code 2.
Command Parse(const std::vector<std::string>& words) {
  Command command;
  tours::Sweep& sweep = command.sweep;
  for (size_t i = 0; i < words.size(); ++i) {
    const std::string& word = words[i];
    // Moves i on to the value, so the loop doesn't take it for an option. `word` still refers to
    // the option itself, while words[i] is the value from then on; the messages below rely on
    // both.
    auto text = [&]() -> const std::string& {
      if (++i == words.size()) throw std::invalid_argument(word + " needs a value.");
      return words[i];
    };
    auto number = [&] {
      const std::string& digits = text();
      int value = 0;
      auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), value);
      // The whole word must be a number: "12x" stops at the x, "0" and "-3" are below 1, and
      // "99999999999" doesn't fit an int. At the end of the string *end reads its terminating
      // zero.
      if (error != std::errc() || *end || value < 1)
        throw std::invalid_argument(word + " needs a number from 1 on.");
      return value;
    };
    // Accepted as the first word only: "--seed 3 walk" ends in "What is walk?".
    if (i == 0 && (word == "play" || word == "kill" || word == "newcomers" || word == "walk")) {
      command.what = word;
    } else if (word == "--seed") {
      sweep.first.seed = uint64_t(number());
    } else if (word == "--count") {
      sweep.count = number();
    } else if (word == "--jobs") {
      sweep.atATime = number();
    } else if (word == "--minutes") {
      sweep.first.minutes = number();
    } else if (word == "--temper") {
      sweep.first.temper = tours::FindTemper(text());
      if (!sweep.first.temper) throw std::invalid_argument("There is no temper " + words[i] + ".");
    } else if (word == "--save") {
      sweep.first.save = tours::FindSave(text());
      // A folder is accepted even if its name is no known save; the error comes only when the word
      // is neither.
      if (std::filesystem::is_directory(words[i])) {
        sweep.first.oldFolder = words[i];
      } else if (!sweep.first.save)
        throw std::invalid_argument("There is no save " + words[i] + ".");
    } else if (word == "--patience") {
      // Per cent become a factor: 50 gives 0.5.
      sweep.first.patience = float(number()) / 100;
    } else if (word == "--twice") {
      sweep.playsTwice = true;
    } else if (word == "--tell") {
      sweep.first.tells = true;
    } else if (word == "--pictures") {
      sweep.pictureFolder = text();
    } else if (word == "--no-pictures") {
      sweep.pictureFolder.clear();
    } else {
      // --help takes the same road as a mistake, with an empty message, so it prints the usage and
      // also ends with 2.
      throw std::invalid_argument(word == "--help" ? "" : "What is " + word + "?");
    }
  }
  return command;
}

// The tests take a few of these walks; take a thousand after changing the city or how one moves in it.
int Walk(uint64_t first, int tours) {
  int errors = 0, problems = 0;
  // Set up before the game, so that errors logged while it starts are counted as well.
  engine::log::Listener listener(
      [&](engine::log::Level level, std::string_view) { errors += level == engine::log::Level::Error; });
  engine::test::GameRun game;
  game::test::Walker walker(game);
  double distance = 0;
  game::test::TourReport hardest;
  // Taken after the game has started, so the seconds per tour leave out the loading.
  auto start = std::chrono::steady_clock::now();
  for (int i = 0; i < tours; ++i) {
    // One game and one walker serve all the tours, and only the seed moves on: from seed 7, three
    // tours use 7, 8 and 9.
    game::test::TourReport tour = game::test::Wander(walker, first + uint64_t(i), tours == 1);
    distance += tour.distance;
    if (!tour.problem.empty()) {
      ++problems;
      fmt::print("tour {} {} at {:.2f} {:.2f} {:.2f} after {:.0f} s\n", first + uint64_t(i), tour.problem,
                 tour.at.x, tour.at.y, tour.at.z, tour.seconds);
    }
    // Of equally long holds the first is kept. If no tour was held at all, the last line printed
    // shows the values of an empty report.
    if (tour.held > hardest.held) hardest = tour;
    if (i % 50 == 49) fmt::print("... {} of {}, {} with trouble\n", i + 1, tours, problems);
    std::fflush(stdout);
  }
  // Parse lets no count below 1 through, so there is at least one tour to divide by.
  double seconds = std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
  fmt::print("{} tours, {:.1f} km, {} with trouble, {} errors in the log; {:.2f} s each\n", tours,
             distance / 1000, problems, errors, seconds / tours);
  fmt::print("Hardest to get away from: {:.2f} {:.2f} {:.2f}, {:.1f} s\n", hardest.heldAt.x, hardest.heldAt.y,
             hardest.heldAt.z, hardest.held);
  // An error in the log fails the run even when each tour went well.
  return problems + errors > 0;
}

}  // namespace

// Exit codes: 0 when all went well, 1 when something failed, 2 when the arguments were wrong.
int main(int count, char** arguments) {
  Command command;
  try {
    command = Parse({arguments + 1, arguments + count});
  } catch (const std::invalid_argument& error) {
    fmt::print(stderr, "{}\n{}", error.what(), kUsage);
    return 2;
  }
  engine::log::SetConsoleLevel(engine::log::Level::Error);
  const tours::Sweep& sweep = command.sweep;
  // Walks take nothing but the seed and the count; the other options are accepted and have no
  // effect on them.
  if (command.what == "walk") return Walk(sweep.first.seed, sweep.count);
  if (command.what == "newcomers")
    return tours::KillNewcomers(sweep.count, sweep.atATime, sweep.first.seed) > 0;
  return (command.what == "kill" ? tours::KillEvenings(command.sweep) : tours::PlayEvenings(command.sweep)) >
         0;
}
