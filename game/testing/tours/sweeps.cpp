/*
 * Plays whole evenings in forked processes, several side by side, and counts those that fail. Each
 * child writes its progress into a Diary in shared memory, and the parent polls that diary to
 * notice faults, hangs and good moments for a kill. PlayEvenings lets every evening run to its
 * end, if wanted twice to compare the two; KillEvenings kills its players again and again on one
 * save and hands the ledger of each life to the next. RunAll drives both by calling Poll on its
 * tasks until they return false.
 */
#include "game/testing/tours/sweeps.h"

#include <fmt/core.h>
#include <sys/mman.h>

#include <chrono>
#include <filesystem>

#include "engine/base/rng.h"
#include "engine/content/prefs.h"
#include "engine/testing/temp_folder.h"
#include "game/core/time/registration_provider.h"
#include "game/testing/tours/process.h"

namespace game::test::tours {
namespace {

using Clock = std::chrono::steady_clock;
constexpr auto kLongestFrame =
    std::chrono::minutes(5);  // the first makes the city, perhaps under a sanitizer

Diary* ShareDiary(const Ledger& before, int changesToLive) {
  // The mapping has to be shared: with a private one, the parent would not see what the child
  // writes after the fork. For the same reason whatever the diary is to tell must lie within it,
  // as heap memory of the child is out of the parent's reach.
  void* shared = mmap(nullptr, sizeof(Diary), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0);
  if (shared == MAP_FAILED) throw std::system_error(errno, std::generic_category(), "No memory for a diary");
  return new (shared) Diary{.changesToLive = changesToLive, .ledger = before};
}

// An evening in a process of its own.
class Child {
 public:
  // The fork happens while _process is constructed, so plan and diary must be declared before it.
  // The child finds both at the same addresses in its copy of the memory, plays, and exits without
  // returning from this constructor.
  explicit Child(const Plan& plan, const Ledger& before = {}, int changesToLive = 0)
      : plan(plan),
        diary(ShareDiary(before, changesToLive)),
        _process([this] { SpendEvening(this->plan, *diary); }) {}
  ~Child() {
    Kill();
    munmap(diary, sizeof(Diary));
  }

  const Plan plan;
  Diary* const diary;

  // An end other than the evening's own is written into the diary as its fault.
  bool IsRunning() {
    // The diary is read after the process has been found ended, so isOver is final by then. A
    // clean exit status alone is not enough, since the evening could have stopped halfway. Asking
    // again after the end is harmless, as the status stays and the first fault is kept.
    if (!_process.IsRunning()) {
      if (!diary->isKilled && (!_process.HasEndedWell() || !diary->isOver)) Blame(_process.End());
      return false;
    }
    // The exchange remembers the new count and tells whether it differs from the last one seen.
    // The limit thus runs from the last progress, not from the start of the evening.
    if (std::exchange(_frames, diary->frames) != diary->frames) _lastFrame = Clock::now();
    if (Clock::now() < _lastFrame + kLongestFrame) return true;
    Kill();
    Blame("the game hangs");
    return false;
  }

  void Kill() { _process.Kill(); }

  bool HasFailed() const { return !diary->fault.Get().empty(); }
  void Blame(const std::string& fault) {
    // The first fault stays, also one that the child has written itself, because later ones are
    // often mere consequences.
    if (!HasFailed()) diary->fault = fault;
  }
  void TellFault() const {
    fmt::print("FAILED {} {}: {}\n    at {}\n", plan.temper->name, plan.seed, diary->fault.Get(),
               diary->Where());
    if (std::filesystem::exists(plan.picture)) fmt::print("    {}\n", plan.picture);
  }

 private:
  Process _process;
  int _frames = 0;
  Clock::time_point _lastFrame = Clock::now();
};

Plan PlanFor(const Sweep& sweep, uint64_t seed, const Temper* temper) {
  Plan plan = sweep.first;
  plan.seed = seed;
  // Without a given temper the seed chooses: among 8 tempers, seed 19 would get the one at index
  // 3. The same seed therefore brings back the same player.
  plan.temper = temper ? temper : &Tempers()[seed % Tempers().size()];
  if (sweep.pictureFolder.empty()) return plan;
  std::filesystem::create_directories(sweep.pictureFolder);
  plan.picture = fmt::format("{}/{}-{}.png", sweep.pictureFolder, plan.temper->name, seed);
  // TellFault prints the path whenever the file exists, so a picture from an earlier sweep would
  // pass for one of this evening.
  std::filesystem::remove(plan.picture);
  return plan;
}

// --- playing ---

struct Totals {
  double seconds = 0;
  int failures = 0;
  Deeds deeds{};
};

// What is drawn must not change what happens.
Plan WithoutPictures(Plan plan) {
  plan.picture.clear();
  return plan;
}

class Playing {
 public:
  Playing(const Plan& plan, bool twice, Totals& totals) : _child(plan), _twice(twice), _totals(totals) {}

  bool Poll() {
    TellHours();
    if (_child.IsRunning()) return true;
    // The second evening starts only after the first has ended without a fault. Until it is over
    // too, each poll comes through here again, and _again is made just once.
    if (_twice && !_child.HasFailed()) {
      if (!_again) _again.emplace(WithoutPictures(_child.plan));
      if (_again->IsRunning()) return true;
      Compare();
    }
    Tell();
    return false;
  }

 private:
  void Compare() {
    const auto &first = _child.diary->prints, &second = _again->diary->prints;
    const auto differs = std::ranges::mismatch(first, second).in1;
    if (differs == first.end()) return;
    // A print stands for a stretch of frames, so the end of the first differing stretch is the
    // bound told. A difference at index 4 gives 5 * kFramesPerPrint frames, which a temporary
    // diary turns into seconds.
    const int frames = int(differs - first.begin() + 1) * Diary::kFramesPerPrint;
    _child.Blame(fmt::format("the second evening has gone otherwise within {:.0f} s",
                             Diary{.frames = frames}.Seconds()));
  }

  void Tell() {
    const Diary& diary = *_child.diary;
    _totals.seconds += diary.Seconds();
    // Adds 0 or 1. Time and deeds of failed evenings count in the totals as well.
    _totals.failures += _child.HasFailed();
    for (size_t i = 0; i < diary.deeds.size(); ++i) _totals.deeds[i] += diary.deeds[i];
    if (_child.HasFailed()) return _child.TellFault();
    // No full hour was told, so the first entry holds all that the evening has earned. An average
    // follows only from two hours on, as after one it would repeat that hour.
    if (_toldHours == 0) TellIncome("by then", diary.hours.front());
    if (_toldHours > 1) TellIncome("an hour on average", AverageHour());
    const Sizes &from = diary.firstSizes, &to = diary.lastSizes;
    fmt::print("ok     {} {}: {:.0f} min{}. {}\n", _child.plan.temper->name, _child.plan.seed,
               diary.Seconds() / 60, _twice ? ", twice the same" : "", tours::Tell(diary.deeds));
    if (to.nodes == 0) return;
    fmt::print("    nodes {} to {}, bodies {} to {}, listeners {} to {}, {} to {} MB\n", from.nodes, to.nodes,
               from.bodies, to.bodies, from.listeners, to.listeners, from.kilobytes >> 10,
               to.kilobytes >> 10);
  }

  // Each as soon as it is over: some play for days.
  void TellHours() {
    const Diary& diary = *_child.diary;
    // Goes on where the last poll stopped, so each hour is told once: at 7500 s two hours are
    // full, and hour 3 waits until 10800 s. Hours beyond the size of the array are not told.
    for (; _toldHours < std::min(int(diary.Seconds() / 3600), int(diary.hours.size())); ++_toldHours) {
      TellIncome(fmt::format("hour {}", _toldHours + 1), diary.hours[size_t(_toldHours)]);
    }
  }
  Income AverageHour() const {
    Income sum;
    for (const Income& hour : std::span(_child.diary->hours).first(size_t(_toldHours))) {
      sum.money += hour.money, sum.gifts += hour.gifts, sum.tokens += hour.tokens;
      sum.skinCoins += hour.skinCoins, sum.experience += hour.experience;
    }
    // _toldHours must not be zero here; Tell calls this only above one.
    for (int Income::* amount :
         {&Income::money, &Income::gifts, &Income::tokens, &Income::skinCoins, &Income::experience})
      sum.*amount /= _toldHours;
    return sum;
  }
  void TellIncome(const std::string& time, const Income& income) const {
    fmt::print("{} {}, {}: {} money ({} of it gifts), {} tokens, {} skin coins, {} experience\n",
               _child.plan.temper->name, _child.plan.seed, time, income.money, income.gifts, income.tokens,
               income.skinCoins, income.experience);
  }

  Child _child;
  std::optional<Child> _again;
  const bool _twice;
  int _toldHours = 0;
  Totals& _totals;
};

// --- killing ---

struct Victim {
  const char* temper;
  // Matters only for those who do not trade, as IsDue returns before it looks at the situation of
  // the others.
  Situation situation;
  bool trades = false;  // half of his kills come in the middle of a trade, the others soon after one
  int lives = 5;        // of one save
  bool beats = false;   // only bosses and their boxes count as trades
};
constexpr Victim kVictims[] = {{"troublemaker", Situation::Street},
                               {"worker", Situation::Job},
                               {"story", Situation::Mission},
                               {"upgrader", Situation::Street, true},
                               {"banker", Situation::Street, true, 1},
                               {"gambler", Situation::Street, true},
                               {"shopper", Situation::Street, true},
                               {"dreamer", Situation::Street, true},
                               {"claimer", Situation::Street, true},
                               {"avenger", Situation::Street, true, 1, true},
                               {"slayer", Situation::Street, true, 1, true}};
constexpr double kLastLife = 0.2;  // minutes, in which he only has to start

struct KillTotals {
  // Indexed like kVictims.
  std::array<int, std::size(kVictims)> kills{};
  int starting = 0, inCity = 0;  // kills of the program
  int inTrades = 0;              // between taking and giving
  int failures = 0;
};

// The program that players start, on a save that a kill has left. Nobody plays it: it is killed in its turn, either
// while it starts and writes all its records, or some seconds after the street has shown.
class Program {
 public:
  // The members are initialized in the order of their declaration, and Start already needs _log,
  // _output and _killsInCity, so _process has to stay last. About 7 in 10 are killed up to 12 s
  // after the city has shown, the rest within 3 s of the start.
  Program(const std::string& dataFolder, engine::Rng& random)
      : _log(dataFolder + "/log.txt"),
        _output(dataFolder + "/output.txt"),
        _killsInCity(random.Chance(0.7f)),
        _wait(random.Range(0.0f, _killsInCity ? 12.0f : 3.0f)),
        _process(Start(dataFolder)) {}

  // False once it is over; then `fault` is empty unless something was wrong.
  bool Poll() {
    const std::string log = engine::test::ReadFile(_log);
    if (!IsInCity() && log.find("GameplayReadyWait") != log.npos) _cityShown = Clock::now();
    // Empty as long as a kill in the city waits for the city to show; a kill during the start has
    // its moment from the beginning.
    const auto since = _killsInCity ? _cityShown : _begun;
    // The order of these cases matters: an error in the log is told even if the program has ended
    // as well, and an end by itself is a fault even if the kill was due. When none of them
    // applies, the time has come and the fault stays empty.
    if (size_t error = log.find(" error   "); error != log.npos) {
      // If the line has no end yet, the length becomes huge and substr stops at the end of the
      // text.
      fault = "the log says" + log.substr(error, log.find('\n', error) - error);
    } else if (!_process.IsRunning()) {
      fault = _process.End() + LastWords();
    } else if (!since && Clock::now() > _begun + kLongestStart) {
      fault = "the city does not come";
    } else if (!since || Clock::now() < *since + _wait) {
      return true;
    }
    _process.Kill();
    return false;
  }
  bool IsInCity() const { return _cityShown.has_value(); }

  std::string fault;

 private:
  static constexpr auto kLongestStart = std::chrono::seconds(90);

  // The data folder goes with the test.
  std::string LastWords() const {
    constexpr size_t kEnough = 400;  // letters
    std::string words;
    for (const std::string& file : {_log, _output}) {
      const std::string text = engine::test::ReadFile(file);
      // Of 1000 letters the last 400 are shown; a text of 100 is shown whole.
      words += "\n" + std::filesystem::path(file).filename().string() + " ends with:\n" +
               text.substr(text.size() - std::min(text.size(), kEnough));
    }
    return words;
  }

  std::function<void()> Start(const std::string& dataFolder) const {
    // An old log would show the city, or an error, before this program has written anything.
    std::filesystem::remove(_log);
    if (_killsInCity) {  // later sessions begin in the menu, where nobody would tap
      // This runs before the fork, so the program does not read the preferences while they are
      // being changed.
      engine::Preferences preferences(dataFolder);
      preferences.Delete(core::RegistrationProvider::SessionsKey);
      preferences.Commit();
    }
    return PlayersProgram(dataFolder, _output);
  }

  const std::string _log, _output;  // files
  const bool _killsInCity;
  const std::chrono::duration<float> _wait;
  const Clock::time_point _begun = Clock::now();
  std::optional<Clock::time_point> _cityShown;
  Process _process;
};

// One save that is killed again and again, on the real clock. Half of the kills come right after he has earned or
// spent something. Between two of his lives the program has the save.
class Killing {
 public:
  // The plan's own length is replaced by one so long that the kill normally comes first. Revive
  // then begins the first life with an empty ledger.
  Killing(const Plan& plan, size_t victim, int kills, KillTotals& totals)
      : _plan(plan), _victim(victim), _left(kills), _totals(totals), _random(plan.seed) {
    _plan.dataFolder = _folder.Path();
    _plan.minutes = 600;
    _plan.hasRealClock = true;
    Revive({});
  }

  bool Poll() {
    // While the program has the save, _child is dead but kept, because its diary still holds the
    // ledger and takes the program's fault.
    if (_program) return PollProgram();
    // An evening that ends by itself ends the task. That is the expected way once no kills are
    // left, since the next line then lets the last life run out.
    if (!_child->IsRunning() && !_child->diary->isKilled) return End();
    if (!_child->diary->isKilled && (_left == 0 || !IsDue())) return true;
    _child->Kill();
    // Asked after the kill, because the child could write a fault until then.
    if (_child->HasFailed()) return End();
    ++_totals.kills[_victim], --_left;
    _totals.inTrades += _child->diary->isKilled;
    fmt::print("killed {} {} after {} trades and {} prizes at {}{}\n", _plan.temper->name, _plan.seed,
               _child->diary->trades, _child->diary->prizes, _child->diary->Where(),
               _child->diary->isKilled ? ", in the middle of a trade" : "");
    if (kVictims[_victim].trades && _random.Chance(0.7f)) {
      // The copy is needed: emplace in Revive first destroys the old child and unmaps the diary in
      // which this ledger lies.
      Revive(Ledger(_child->diary->ledger));
    } else {
      _program.emplace(_folder.Path(), _random);
    }
    return true;
  }

 private:
  bool PollProgram() {
    if (_program->Poll()) return true;
    if (!_program->fault.empty()) {
      // Written into the dead child's diary, so that TellFault reports it with the temper, seed
      // and place of the life before.
      _child->Blame("in the program, after this kill, " + _program->fault);
      return End();
    }
    ++(_program->IsInCity() ? _totals.inCity : _totals.starting);
    _program.reset();
    // Copied for the same reason as in Poll, and because GoOn is to work on the ledger handed on.
    Ledger before = _child->diary->ledger;
    before.GoOn();
    Revive(before);
    return true;
  }

  bool End() {
    // A save counts as one failure, however many kills it has been through.
    if (_child->HasFailed()) _child->TellFault(), ++_totals.failures;
    return false;
  }

  bool IsDue() {
    const Diary& diary = *_child->diary;
    if (kVictims[_victim].trades) {
      // Not every trade changes what he carries.
      constexpr int kEnough = 4;
      const bool isOverdue = diary.changesToLive == 0 || diary.trades > kEnough;
      const int trades = kVictims[_victim].beats ? diary.prizes : diary.trades;
      // The exchange comes first, so a new trade is noted even when it sets no date. While
      // changesToLive is not zero, trades set a date only from the fifth on. A trade at 20 s with
      // a draw of 1.5 moves _latest from 45 to 21.5 s; min keeps an earlier date.
      if (std::exchange(_trades, trades) != trades && isOverdue)
        _latest = std::min(_latest, diary.Seconds() + _random.Range(0.0f, kSoon));
      return diary.Seconds() >= _latest;
    }
    // Noted before the check of _earliest, so that the money he starts with, or earns too early,
    // does not count as a payment later.
    const bool hasPaid = std::exchange(_money, diary.ledger.Last().money) != diary.ledger.Last().money;
    if (diary.Seconds() < _earliest) return false;
    if (hasPaid) _latest = std::min(_latest, diary.Seconds() + _random.Range(0.0f, 3.0f));
    // A story that is not followed only waits: he is in the street for all that.
    const Situation wanted = kVictims[_victim].situation;
    const bool isThere =
        diary.situation == wanted || (wanted == Situation::Street && diary.situation == Situation::Mission);
    // Being in the wrong place puts the kill off even when _latest has passed.
    return isThere && diary.Seconds() >= _latest;
  }

  void Revive(const Ledger& before) {
    // Each life gets another seed, the first one too: seed 7 plays as 1007, then 2007. Saves of
    // one sweep start from neighboring seeds and stay apart as long as there are no more than
    // 1000.
    _plan.seed += 1000;
    if (_left == 0) _plan.minutes = kLastLife;
    _earliest = _random.Range(10.0f, 60.0f);
    // Half of the lives are due at _earliest, the others leave a minute for a payment to come.
    // With _earliest at 30, a payment at 41 s and a draw of 2 bring _latest from 90 down to 43.
    _latest = _earliest + (_random.Chance(0.5f) ? 0 : 60);
    int changesToLive = 0;
    if (kVictims[_victim].trades) {
      // A new diary counts its trades from zero, so the last count seen must start there too.
      _trades = 0;
      _latest = 45;  // he may have nothing left to trade
      // The last life has to end by itself, so it gets no such limit.
      if (_left > 0 && !kVictims[_victim].beats && _random.Chance(0.5f)) changesToLive = _random.Range(1, 6);
    }
    _child.emplace(_plan, before, changesToLive);
  }

  // Declared first and so destroyed last, after the child and the program that use it have been
  // killed.
  engine::test::TempFolder _folder;
  Plan _plan;
  const size_t _victim;
  static constexpr float kSoon = 4;  // seconds
  int _left, _money = 0, _trades = 0;
  KillTotals& _totals;
  engine::Rng _random;
  std::optional<Child> _child;
  std::optional<Program> _program;
  double _earliest = 0, _latest = 0;  // seconds of his life
};

}  // namespace

int PlayEvenings(const Sweep& sweep) {
  Totals totals;
  RunAll<Playing>(sweep.count, sweep.atATime, [&](auto& running, int index) {
    // Neighboring seeds give each evening its own course; a null temper leaves the choice to
    // PlanFor.
    running.emplace_back(PlanFor(sweep, sweep.first.seed + uint64_t(index), sweep.first.temper),
                         sweep.playsTwice, totals);
  });
  fmt::print("{:.2f} hours played in {} evenings, {} failed. {}\n", totals.seconds / 3600, sweep.count,
             totals.failures, Tell(totals.deeds));
  return totals.failures;
}

int KillEvenings(const Sweep& sweep) {
  struct Save {
    size_t victim;
    int kills;
  };
  KillTotals totals;
  std::vector<size_t> victims;
  for (size_t i = 0; i < std::size(kVictims); ++i) {
    const Temper* temper = FindTemper(kVictims[i].temper);
    // Without a temper in the sweep, all victims take part; otherwise those of that temper.
    if (!sweep.first.temper || sweep.first.temper == temper) victims.push_back(i);
  }
  if (victims.empty()) throw std::invalid_argument("Nobody kills players of this temper.");
  std::vector<Save> saves;  // by turns
  // The count is one of kills, not of saves. With all victims, 12 kills make three saves: the
  // troublemaker with 5, the worker with 5 and the story with the remaining 2. If more are left
  // after the last victim, the turns begin anew.
  for (int left = sweep.count; left > 0; left -= saves.back().kills) {
    const size_t victim = victims[saves.size() % victims.size()];
    saves.push_back({victim, std::min(kVictims[victim].lives, left)});
  }
  RunAll<Killing>(int(saves.size()), sweep.atATime, [&](auto& running, int index) {
    const auto [victim, kills] = saves[size_t(index)];
    running.emplace_back(
        PlanFor(sweep, sweep.first.seed + uint64_t(index), FindTemper(kVictims[victim].temper)), victim,
        kills, totals);
  });
  for (size_t victim : victims) fmt::print("{} kills: {}\n", kVictims[victim].temper, totals.kills[victim]);
  fmt::print("{} of them in the middle of a trade; of the program {} in the city, {} before; {} failed.\n",
             totals.inTrades, totals.inCity, totals.starting, totals.failures);
  return totals.failures;
}

}  // namespace game::test::tours
