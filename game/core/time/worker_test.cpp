#include "game/core/time/worker.h"

#include <gtest/gtest.h>

#include "engine/async/routine.h"
#include "engine/base/clock.h"
#include "engine/base/errors.h"
#include "engine/testing/expect_log.h"
#include "game/core/time/coroutine_handler.h"
#include "game/core/time/worker_settings.h"

namespace core {
namespace {

using engine::Routine;
using engine::Wait;

class WorkerTest : public testing::Test, public ICoroutineHandler {
 public:
  engine::RoutineHandle StartCoroutine(Routine routine) override {
    return _routines.Start(std::move(routine), nullptr);
  }
  void StopCoroutine(engine::RoutineHandle handle) override { _routines.Stop(handle); }

 protected:
  WorkerTest() {
    _settings.workerName = "coins";
    _settings.enabled = true;
    _settings.rate = 1;
  }
  void Seconds(float seconds) {
    for (int i = 0; i < int(seconds * 10 + 0.5f); ++i) {
      _clock.Advance(0.1);
      _routines.Run(engine::Routines::Moment::Update);
    }
  }
  Worker::WorkerCallback Note(char what) {
    return [this, what] {
      _calls += what;
      return Routine();
    };
  }
  engine::Clock _clock;
  engine::Routines _routines{_clock};
  WorkerSettings _settings;
  std::string _calls;
};

TEST_F(WorkerTest, RunsInCyclesUntilStopped) {
  Worker worker(this, &_settings);
  worker.SetStartedCallback(Note('s'));
  worker.SetPreProcessCallback(Note('p'));
  worker.SetProcessCallback(Note('w'));
  worker.Start();
  worker.Start();
  Seconds(2.6f);
  EXPECT_EQ(_calls, "spwpwp");
  worker.Stop();
  Seconds(3);
  EXPECT_EQ(_calls, "spwpwp");
  worker.Start();
  Seconds(0.2f);
  EXPECT_EQ(_calls, "spwpwpsp");
}

TEST_F(WorkerTest, ADisabledOneNeverRuns) {
  _settings.enabled = false;
  Worker worker(this, &_settings);
  worker.SetStartedCallback(Note('s'));
  worker.Start();
  EXPECT_FALSE(worker.IsActive());
  Seconds(2);
  EXPECT_EQ(_calls, "");
}

Routine FailLater() {
  co_yield Wait::Frame();
  throw engine::InvalidOperation("no coins");
}

TEST_F(WorkerTest, AFailureIsLoggedByNameAndCostsOneTurn) {
  engine::test::ExpectLog("[Worker] coins: InvalidOperation: at once");
  engine::test::ExpectLog("[Worker] coins: InvalidOperation: no coins");
  Worker worker(this, &_settings);
  int turn = 0;
  worker.SetProcessCallback([&]() -> Routine {
    if (++turn == 1) throw engine::InvalidOperation("at once");
    return turn == 2 ? FailLater() : Routine();
  });
  worker.Start();
  Seconds(6);
  EXPECT_GE(turn, 4);
}

}  // namespace
}  // namespace core
