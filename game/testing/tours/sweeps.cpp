#include "game/testing/tours/sweeps.h"

#include <fmt/core.h>
#include <signal.h>
#include <sys/mman.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <chrono>
#include <cstring>
#include <filesystem>
#include <list>
#include <thread>

#include "engine/base/rng.h"
#include "engine/testing/temp_folder.h"

namespace game::test::tours {
namespace {

using Clock = std::chrono::steady_clock;
constexpr auto kLongestFrame =
    std::chrono::minutes(5);  // the first makes the city, perhaps under a sanitizer
constexpr auto kNap = std::chrono::milliseconds(20);

// An evening in a process of its own.
class Child {
 public:
  explicit Child(const Plan& plan, const Ledger& before = {}) : plan(plan) {
    void* shared = mmap(nullptr, sizeof(Diary), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0);
    if (shared == MAP_FAILED)
      throw std::system_error(errno, std::generic_category(), "No memory for a diary");
    diary = new (shared) Diary{.ledger = before};
    std::fflush(stdout);
    _process = fork();
    if (_process < 0) throw std::system_error(errno, std::generic_category(), "No process for an evening");
    if (_process > 0) return;
    prctl(PR_SET_PDEATHSIG, SIGKILL);
    SpendEvening(plan, *diary);
    std::exit(0);  // where a sanitizer has its last word
  }
  ~Child() {
    Kill();
    munmap(diary, sizeof(Diary));
  }
  Child(const Child&) = delete;

  const Plan plan;
  Diary* diary;

  // An end other than the evening's own is written into the diary as its fault.
  bool IsRunning() {
    if (_process == 0) return false;
    int status = 0;
    if (waitpid(_process, &status, WNOHANG) == _process) {
      _process = 0;
      if (WIFSIGNALED(status))
        Blame(fmt::format("the game has crashed ({})", strsignal(WTERMSIG(status))));
      else if (status != 0 || !diary->isOver)
        Blame(fmt::format("the game has ended with {}", WEXITSTATUS(status)));
    } else if (std::exchange(_frames, diary->frames) != diary->frames) {
      _lastFrame = Clock::now();
    } else if (Clock::now() > _lastFrame + kLongestFrame) {
      Kill();
      Blame("the game hangs");
    }
    return _process != 0;
  }

  void Kill() {
    if (_process == 0) return;
    kill(_process, SIGKILL);
    waitpid(std::exchange(_process, 0), nullptr, 0);
  }

  bool HasFailed() const { return !diary->fault.Get().empty(); }
  void Blame(const std::string& fault) {
    if (!HasFailed()) diary->fault = fault;
  }
  void TellFault() const {
    fmt::print("FAILED {} {}: {}\n    at {}\n", plan.temper->name, plan.seed, diary->fault.Get(),
               diary->Where());
    if (std::filesystem::exists(plan.picture)) fmt::print("    {}\n", plan.picture);
  }

 private:
  pid_t _process = 0;
  int _frames = 0;
  Clock::time_point _lastFrame = Clock::now();
};

Plan PlanFor(const Sweep& sweep, uint64_t seed, const Temper* temper) {
  Plan plan = sweep.first;
  plan.seed = seed;
  plan.temper = temper ? temper : &Tempers()[seed % Tempers().size()];
  if (sweep.pictureFolder.empty()) return plan;
  std::filesystem::create_directories(sweep.pictureFolder);
  plan.picture = fmt::format("{}/{}-{}.png", sweep.pictureFolder, plan.temper->name, seed);
  std::filesystem::remove(plan.picture);
  return plan;
}

// Runs `count` tasks, so many at a time. A task's Poll returns false once it is over.
template <class Task, class Begin>
void RunAll(int count, int atATime, Begin begin) {
  std::list<Task> running;
  for (int begun = 0; begun < count || !running.empty(); std::this_thread::sleep_for(kNap)) {
    if (begun < count && int(running.size()) < atATime) begin(running, begun++);
    running.remove_if([](Task& task) { return !task.Poll(); });
    std::fflush(stdout);
  }
}

// --- playing ---

struct Totals {
  double seconds = 0;
  int failures = 0;
  Deeds deeds{};
};

class Playing {
 public:
  Playing(const Plan& plan, bool twice, Totals& totals) : _child(plan), _twice(twice), _totals(totals) {}

  bool Poll() {
    if (_child.IsRunning()) return true;
    if (_twice && !_child.HasFailed()) {
      if (!_again) _again.emplace(_child.plan);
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
    const int frames = int(differs - first.begin() + 1) * Diary::kFramesPerPrint;
    _child.Blame(fmt::format("the second evening has gone otherwise within {:.0f} s",
                             Diary{.frames = frames}.Seconds()));
  }

  void Tell() {
    const Diary& diary = *_child.diary;
    _totals.seconds += diary.Seconds();
    _totals.failures += _child.HasFailed();
    for (size_t i = 0; i < diary.deeds.size(); ++i) _totals.deeds[i] += diary.deeds[i];
    if (_child.HasFailed()) return _child.TellFault();
    const Sizes &from = diary.firstSizes, &to = diary.lastSizes;
    fmt::print("ok     {} {}: {:.0f} min{}. {}\n", _child.plan.temper->name, _child.plan.seed,
               diary.Seconds() / 60, _twice ? ", twice the same" : "", tours::Tell(diary.deeds));
    if (to.nodes == 0) return;
    fmt::print("    nodes {} to {}, bodies {} to {}, listeners {} to {}, {} to {} MB\n", from.nodes, to.nodes,
               from.bodies, to.bodies, from.listeners, to.listeners, from.kilobytes >> 10,
               to.kilobytes >> 10);
  }

  Child _child;
  std::optional<Child> _again;
  const bool _twice;
  Totals& _totals;
};

// --- killing ---

struct Victim {
  const char* temper;
  Situation situation;
};
constexpr Victim kVictims[] = {
    {"troublemaker", Situation::Street}, {"worker", Situation::Job}, {"story", Situation::Mission}};
constexpr int kLives = 5;          // of one save
constexpr double kLastLife = 0.2;  // minutes, in which he only has to start

struct KillTotals {
  std::array<int, std::size(kVictims)> kills{};
  int failures = 0;
};

// One save that is killed again and again. Half of the kills come right after he has earned or spent something.
class Killing {
 public:
  Killing(const Plan& plan, size_t victim, int kills, KillTotals& totals)
      : _plan(plan), _victim(victim), _left(kills), _totals(totals), _random(plan.seed) {
    _plan.dataFolder = _folder.Path();
    _plan.minutes = 600;
    Revive({});
  }

  bool Poll() {
    if (!_child->IsRunning()) {
      if (_child->HasFailed()) _child->TellFault(), ++_totals.failures;
      return false;
    }
    if (_left == 0 || !IsDue()) return true;
    _child->Kill();
    if (_child->HasFailed()) return true;
    ++_totals.kills[_victim], --_left;
    fmt::print("killed {} {} at {}\n", _plan.temper->name, _plan.seed, _child->diary->Where());
    Revive(Ledger(_child->diary->ledger));
    return true;
  }

 private:
  bool IsDue() {
    const Diary& diary = *_child->diary;
    const bool hasPaid = std::exchange(_money, diary.ledger.Last().money) != diary.ledger.Last().money;
    if (diary.Seconds() < _earliest) return false;
    if (hasPaid) _latest = std::min(_latest, diary.Seconds() + _random.Range(0.0f, 3.0f));
    // A story that is not followed only waits: he is in the street for all that.
    const Situation wanted = kVictims[_victim].situation;
    const bool isThere =
        diary.situation == wanted || (wanted == Situation::Street && diary.situation == Situation::Mission);
    return isThere && diary.Seconds() >= _latest;
  }

  void Revive(const Ledger& before) {
    _plan.seed += 1000;
    if (_left == 0) _plan.minutes = kLastLife;
    _earliest = _random.Range(10.0f, 60.0f);
    _latest = _earliest + (_random.Chance(0.5f) ? 0 : 60);
    _child.emplace(_plan, before);
  }

  engine::test::TempFolder _folder;
  Plan _plan;
  const size_t _victim;
  int _left, _money = 0;
  KillTotals& _totals;
  engine::Rng _random;
  std::optional<Child> _child;
  double _earliest = 0, _latest = 0;  // seconds of his life
};

}  // namespace

int PlayEvenings(const Sweep& sweep) {
  Totals totals;
  RunAll<Playing>(sweep.count, sweep.atATime, [&](auto& running, int index) {
    running.emplace_back(PlanFor(sweep, sweep.first.seed + uint64_t(index), sweep.first.temper),
                         sweep.playsTwice, totals);
  });
  fmt::print("{:.2f} hours played in {} evenings, {} failed. {}\n", totals.seconds / 3600, sweep.count,
             totals.failures, Tell(totals.deeds));
  return totals.failures;
}

int KillEvenings(const Sweep& sweep) {
  KillTotals totals;
  RunAll<Killing>((sweep.count + kLives - 1) / kLives, sweep.atATime, [&](auto& running, int index) {
    const size_t victim = size_t(index) % std::size(kVictims);
    running.emplace_back(
        PlanFor(sweep, sweep.first.seed + uint64_t(index), FindTemper(kVictims[victim].temper)), victim,
        std::min(kLives, sweep.count - index * kLives), totals);
  });
  fmt::print("{} kills in the street, {} in jobs, {} in missions; {} failed.\n", totals.kills[0],
             totals.kills[1], totals.kills[2], totals.failures);
  return totals.failures;
}

}  // namespace game::test::tours
