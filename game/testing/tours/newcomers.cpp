/*
 * Kills the real program early in its first start, starts it again on the same folder and checks
 * from the saved preferences that the player still counts as new. Each Newcomer is a task that
 * RunAll polls about every 20 ms: it waits, kills, restarts, waits for two records to appear and
 * then judges. All of them add to one failure count, which outlives them in KillNewcomers.
 */
#include "game/testing/tours/newcomers.h"

#include <optional>

#include "engine/base/rng.h"
#include "engine/content/prefs.h"
#include "engine/data/archive.h"
#include "engine/data/base64.h"
#include "engine/testing/temp_folder.h"
#include "game/core/time/registration_provider.h"
#include "game/profile/profile_leveling_storage.h"
#include "game/story/tutorial/tutorial_storage.h"
#include "game/testing/tours/process.h"

namespace game::test::tours {
namespace {

using Clock = std::chrono::steady_clock;

template <class Record>
Record ReadRecord(const engine::Preferences& preferences, const char* key) {
  Record record;
  const std::string stored = engine::DecodeBase64(preferences.GetText(key));
  // Text that decodes to nothing is not parsed and leaves the record as it was
  // default-constructed.
  if (!stored.empty()) engine::Archive::Read(engine::Json::Parse(stored), record);
  return record;
}

class Newcomer {
 public:
  Newcomer(uint64_t seed, int& failures)
      : _seed(seed),
        _failures(failures),
        _wait(engine::Rng(seed).Range(0.0f, 2.0f)),
        _countsFromSave(seed % 2 == 0) {
    Start();
  }

  bool Poll() {
    const bool hasSaved = std::filesystem::exists(_folder / "preferences.json");
    if (!_isSecond) {
      // Even seeds count the wait from the first poll that sees a save, odd ones from the first
      // poll of all. If an even seed draws a wait of 0.5 s and the file is first seen at 1.2 s,
      // the kill comes at about 1.7 s.
      if (!_since && (hasSaved || !_countsFromSave)) _since = Clock::now();
      if (!_since || Clock::now() < *_since + _wait) return CheckRuns();
      _program->Kill();
      _isSecond = true;
      Start();
      return true;
    }
    // The tutorial is begun and the levels are dealt with before the city is loaded.
    const std::string text = hasSaved ? engine::test::ReadFile(_folder / "preferences.json") : "";
    // Both records have to be in the file, or Judge would judge the defaults of the one that is
    // not there.
    if (text.find("tutorial.storage") == text.npos || text.find("profile.leveling.storage") == text.npos)
      return CheckRuns();
    // Killed before judging, so that nothing writes to the folder while it is read.
    _program->Kill();
    Judge();
    return false;
  }

 private:
  void Start() { _program.emplace(PlayersProgram(_folder.Path(), _folder / "output.txt")); }

  bool CheckRuns() {
    if (_program->IsRunning()) return true;
    Blame(_program->End());
    return false;
  }

  void Judge() {
    const engine::Preferences preferences(_folder.Path());
    const auto levels = ReadRecord<profile::ProfileLevelingStorage>(preferences, "profile.leveling.storage");
    const auto tutorials = ReadRecord<story::TutorialStorage>(preferences, "tutorial.storage");
    if (levels.Level != 1 || levels.UnlockedFeatures.size() > 1)
      Blame(fmt::format("he is at level {} with {} features", levels.Level, levels.UnlockedFeatures.size()));
    if (tutorials.StartedTutorials.empty()) Blame("nobody welcomes him");
    if (preferences.GetInt(core::RegistrationProvider::SessionsKey) != 1) Blame("his first session is over");
  }
  void Blame(const std::string& fault) {
    ++_failures;
    fmt::print("FAILED newcomer {}, killed after {:.2f} s: {}\n", _seed, _wait.count(), fault);
  }

  // Declared before _program, so that the process is killed before its folder is destroyed.
  engine::test::TempFolder _folder;
  const uint64_t _seed;
  int& _failures;
  const std::chrono::duration<float> _wait;
  const bool _countsFromSave;  // half of the kills fall where something is written
  std::optional<Clock::time_point> _since;
  std::optional<Process> _program;
  bool _isSecond = false;
};

}  // namespace

int KillNewcomers(int count, int atATime, uint64_t seed) {
  int failures = 0;
  RunAll<Newcomer>(count, atATime,
                   [&](auto& running, int index) { running.emplace_back(seed + uint64_t(index), failures); });
  fmt::print(
      "{} newcomers killed in the first moments of their first start, {} of them are not new any more.\n",
      count, failures);
  return failures;
}

}  // namespace game::test::tours
