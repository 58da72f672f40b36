/*
 * Plays the game as a restless player would, until the planned minutes are over or something goes
 * wrong. SpendEvening prepares the data folder and hands over to an Evening, whose Spend repeats
 * DoNextThing: tidy up, then arrive in the city or do one errand. Meanwhile AfterFrame runs at the
 * end of each frame, keeps the diary, lets the watchdogs look, and throws CalledAway to break off
 * what is going on. DoNextThing catches that and the next round begins, while a Fault ends the
 * evening in Spend.
 */
#include "game/testing/tours/evening.h"

#include <fmt/core.h>

#include <chrono>
#include <filesystem>
#include <limits>
#include <thread>

#include "engine/app/application.h"
#include "engine/base/clock.h"
#include "engine/base/errors.h"
#include "engine/render/renderer.h"
#include "engine/testing/temp_folder.h"
#include "game/core/settings/settings_provider.h"
#include "game/core/start/provider_container.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/services/adverts/house/house_adverts.h"
#include "game/testing/tours/after_each_frame.h"
#include "game/testing/tours/chronicler.h"
#include "game/testing/tours/sight.h"
#include "game/testing/tours/tourist.h"
#include "game/testing/tours/watchdogs/watchdogs.h"

namespace game::test::tours {
namespace {

constexpr double kNever = std::numeric_limits<double>::infinity();
constexpr double kLongestEvening = 2 * 3600;  // seconds that he plays in a day
constexpr double kLongestAmongScreens = 20;   // seconds until he only looks for the way back
constexpr Errand kFindBack{"finding back", &Tourist::FindBack, ControlWatch::kScreensFor};
constexpr Errand kRabbit{"catching a rabbit", &Tourist::CatchARabbit, 25};
constexpr Errand kOrder{"finishing his order", &Tourist::FinishOrder, 150};
constexpr Errand kLearn{"learning", &Tourist::FollowStory, 150};
constexpr Errand kInvite{"inviting strangers", &Tourist::InviteStrangers, 60};

// Thrown after a frame, through whatever he was doing.
struct CalledAway {};

class Evening {
 public:
  Evening(const Plan& plan, Diary& diary, bool isFirst)
      : _plan(plan), _diary(diary), _run([&](engine::EngineOptions& options) {
          options.seed = plan.seed;
          options.simulatedClock = !plan.hasRealClock;
          options.draws = !plan.picture.empty();
          if (!plan.dataFolder.empty()) options.dataFolder = plan.dataFolder;
        }) {
    services::HouseAdverts::isOpen = true;
    if (isFirst) (plan.save ? plan.save : plan.temper->prepareSave)(_hands.random);
    const float mood = _hands.random.Value();
    _outings = plan.temper->isSingleMinded || mood < 0.35f ? Outings::None
               : mood < 0.65f                              ? Outings::Menu
                                                           : Outings::Restarts;
    if (plan.tells) fmt::print("His outings: {}.\n", engine::NameOf(_outings));
    // Even an engine that was set up to draw stays dark until TakePicture turns drawing on.
    _run.engine.draws = false;
    engine::TheRenderer().skipsFrames = true;
  }

  void Spend() {
    try {
      {
        // The inner block ends the watching before a picture is taken. TakePicture runs another
        // frame, and with the evening over AfterFrame would throw CalledAway there, where nobody
        // catches it.
        AfterEachFrame watching([this] { AfterFrame(); });
        while (!IsLate()) DoNextThing();
      }
      if (_plan.tells) TakePicture();
    } catch (const Fault& fault) {
      Fail(fault.what);
    } catch (const std::exception& error) {
      Fail(error.what());
    }
  }

 private:
  bool IsLate() const { return _diary.Seconds() >= _plan.minutes * 60; }
  bool IsLost() const { return _diary.Seconds() - _lastInControl > kLongestAmongScreens; }

  void AfterFrame() {
    if (_plan.hasRealClock) WaitForNextFrame();
    // The diary comes first, so that the watchdogs judge by the entries of this frame.
    _chronicler.AfterFrame();
    for (auto& watchdog : _watchdogs) watchdog->Look();
    if (_plan.tells) TellIncome();
    // Time without a running game doesn't count as being lost, so a stay in the menu doesn't send
    // him looking for the way back.
    if (_diary.frames % 25 == 0 && (HasControl() || !RunningGame())) _lastInControl = _diary.Seconds();
    // When another game, or none, has taken the place of the tourist's, the empty _scene makes the
    // next line throw, and DoNextThing then drops him.
    if (_tourist && RunningGame() != _scene.Get()) _scene.Clear();
    if (IsLate() || engine::TheApplication().IsQuitting() || (_tourist && !_scene)) throw CalledAway();
    if (_errand && _errand != &kFindBack && IsLost()) throw CalledAway();
    // Nobody lets a rabbit with coins go by, whatever he is about.
    if (_diary.frames % 100 == 0 && _tourist && _errand != &kRabbit) {
      const bool sees = HasControl() && _tourist->SeesARabbit();
      // The flag is set just before the throw, and ChooseErrand turns it into the errand. While it
      // stays set, the same sight doesn't call him away again.
      if (sees && !std::exchange(_hasSeenRabbit, sees)) throw CalledAway();
      _hasSeenRabbit = sees;
    }
    if (_diary.Seconds() < _patientUntil) return;
    _diary.Count(Deed::ChangesOfMind);
    throw CalledAway();
  }

  void WaitForNextFrame() {
    std::this_thread::sleep_until(_frameBegun +
                                  std::chrono::duration<double>(engine::test::TestEngine::kFrame));
    // Timed from now and not from when the frame was due, so a slow frame isn't followed by
    // hurried ones.
    _frameBegun = std::chrono::steady_clock::now();
  }

  void DoNextThing() {
    _patientUntil = kNever, _errand = nullptr;
    if (_diary.Seconds() >= _bedtime) Sleep();
    if (!_scene) _tourist.reset();
    try {
      if (engine::TheApplication().IsQuitting()) {
        _tourist.reset();
        _diary.Count(Deed::Restarts);
        const int64_t date = engine::TheClock().UnixSeconds();
        _run.Restart();
        // The simulated date from before the restart is put back, so that quitting doesn't move
        // him to another day.
        if (engine::TheClock().IsSimulated()) engine::TheClock().Simulate(date);
        engine::TheRenderer().skipsFrames = true;
      }
      LetGo();
      _tourist ? Do(ChooseErrand()) : Arrive();
    } catch (const CalledAway&) {
    } catch (const engine::InvalidOperation& error) {  // what he waited for or wanted to tap did not come
      if (_plan.tells) fmt::print("    {}\n", error.what());
    }
  }

  // The game lies in his pocket until the next day, whose tokens, gifts and quests are new.
  void Sleep() {
    constexpr int kDay = 24 * 3600;
    _bedtime = _diary.Seconds() + kLongestEvening;
    engine::Clock& clock = engine::TheClock();
    if (!clock.IsSimulated()) return;
    if (_plan.tells) fmt::print("{:.1f} s, sleeping\n", _diary.Seconds());
    engine::TheApplication().SetPaused(true);
    // The next midnight in UTC: 100,000 s becomes 172,800, and so does exactly 86,400, a whole day
    // on. The game is paused around the jump, as if it had been put away.
    clock.Simulate((clock.UnixSeconds() / kDay + 1) * kDay);
    engine::TheApplication().SetPaused(false);
  }

  void LetGo() {
    if (_tourist) _tourist->LetGo(), _tourist->driver.LetGo();
    _hands.LetGoOfEverything();
    engine::TheApplication().SetFocused(true);
    // Gives the game a frame with everything released before a new errand presses anything.
    // AfterFrame may throw in it, which is why DoNextThing calls this within its try.
    _run.engine.Frames(1);
  }

  const Errand& ChooseErrand() {
    if (IsLost()) return kFindBack;
    if (std::exchange(_hasSeenRabbit, false)) return kRabbit;
    if (_plan.temper->isSingleMinded) return _plan.temper->Choose(_hands.random);
    if (_plan.temper->isDiligent && _tourist->HasAnOrder()) return kOrder;
    // Set when an ordinary errand is chosen below and used up here, so two distractions don't
    // follow each other directly.
    if (std::exchange(_hasErrandEnded, false)) {
      if (const Errand* distraction = ChooseDistraction(_hands.random, _outings)) return *distraction;
    }
    if ((!HasControl() || Reaches("PhoneOff")) && _hands.random.Chance(0.8f)) return kFindBack;
    // Every other player likes company.
    const bool isAlone = !RunningGame()->ProviderContainer->SettingsProvider->GetBotsState();
    if (_plan.seed % 2 == 0 && isAlone && _hands.random.Chance(0.7f)) return kInvite;
    _hasErrandEnded = true;
    // The tutorial holds a new player until he has learned.
    if (!Pupil::Step().empty() && _hands.random.Chance(0.8f)) return kLearn;
    return _plan.temper->Choose(_hands.random);
  }

  void Do(const Errand& errand) {
    Begin(errand.name);
    _errand = &errand;
    const bool isInEarnest = &errand == &kFindBack || &errand == &kRabbit || &errand == &kOrder;
    const float share = isInEarnest ? 1 : _plan.patience * _hands.random.Range(0.05f, 1.0f);
    // With a patience of 1 he learns for 7.5 to 150 s, which is 150 times 0.05 to 1; a rabbit gets
    // its full 25 s whatever the plan's patience.
    _patientUntil = _diary.Seconds() + errand.patience * share;
    (*_tourist.*errand.run)();
  }

  void Begin(std::string_view errand) {
    _diary.errand = std::string(errand);
    if (!_plan.tells) return;
    if (std::exchange(_census, _diary.census.Get()) != _diary.census.Get()) fmt::print("    {}\n", _census);
    const Income& hour = _diary.ThisHour();
    fmt::print("{}{}; so far in this hour {} money, {} tokens, {} skin coins, {} experience\n",
               _diary.Where(), _tourist ? "; " + _tourist->Where() : "", hour.money, hour.tokens,
               hour.skinCoins, hour.experience);
    std::fflush(stdout);
  }

  void TellIncome() {
    const Income now = _diary.ThisHour(), before = std::exchange(_income, now);
    // In a new hour the amounts start again from zero: after 500 money it reads 0, which would
    // otherwise be told as a loss of 500.
    if (now == before || now == Income()) return;
    fmt::print("    {:.1f} s: {:+} money, {:+} tokens, {:+} skin coins, {:+} experience\n", _diary.Seconds(),
               now.money - before.money, now.tokens - before.tokens, now.skinCoins - before.skinCoins,
               now.experience - before.experience);
  }

  // Through the start, the menu and the intro, in which he is no more patient than elsewhere.
  void Arrive() {
    Begin("arriving");
    engine::Rng& random = _hands.random;
    while (!RunningGame() || !RunningGame()->IsGamePlayReady() || !Reaches("Move")) {
      // AfterFrame sees at the end of the next frame that the game is quitting and throws out of
      // this loop; DoNextThing then restarts it.
      if (random.Chance(0.01f) && _outings == Outings::Restarts) engine::TheApplication().Quit();
      if (random.Chance(0.3f)) random.Chance(0.5f) ? _hands.TapAny() : _hands.TapWayOn();
      _hands.Wait(0.1f, 0.6f);
    }
    // No frame may run between this line and the next, for AfterFrame takes a tourist without a
    // scene for one whose game is gone.
    _tourist.emplace(_hands);
    _scene = RunningGame();
  }

  void Fail(const std::string& fault) {
    // Written before the picture, so that the fault is on record even if drawing fails.
    _diary.fault = fault;
    TakePicture();
  }

  void TakePicture() {
    _run.engine.draws = true;
    if (engine::TheRenderer().SavePicture(_plan.picture)) _run.engine.Frames(1);
  }

  const Plan& _plan;
  Diary& _diary;
  std::vector<std::unique_ptr<Watchdog>> _watchdogs = AllWatchdogs(_diary);
  Chronicler _chronicler{_diary};
  // Built before the hands that are given it and destroyed after them, as they are for the
  // tourist; the order of these members matters.
  engine::test::GameRun _run;
  Hands _hands{_run, _diary, _plan.seed};
  std::optional<Tourist> _tourist;
  engine::Ref<scene::GamePlayHandler> _scene;  // the tourist's
  const Errand* _errand = nullptr;
  double _patientUntil = kNever, _lastInControl = 0;
  // Whoever plays on from an old folder is due for bed at once, so with a simulated clock he
  // begins on a new day.
  double _bedtime = _plan.oldFolder.empty() ? kLongestEvening : 0;
  std::chrono::steady_clock::time_point _frameBegun;
  std::string _census;  // that was last told
  Income _income;       // the same
  Outings _outings = Outings::None;
  bool _hasErrandEnded = false, _hasSeenRabbit = false;
};

}  // namespace

void SpendEvening(const Plan& plan, Diary& diary) {
  Plan his = plan;
  engine::test::TempFolder copy;
  if (!plan.oldFolder.empty()) {
    std::filesystem::copy(plan.oldFolder, copy.Path(), std::filesystem::copy_options::recursive);
    // The game writes to the copy, and the old folder stays as it was for another evening with the
    // same plan.
    his.dataFolder = copy.Path();
  }
  Evening(his, diary, his.dataFolder.empty() || std::filesystem::is_empty(his.dataFolder)).Spend();
  // Reached after a fault as well, since Spend catches it; a crash leaves it false.
  diary.isOver = true;
}

}  // namespace game::test::tours
