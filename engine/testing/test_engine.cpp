#include "engine/testing/test_engine.h"

#include "engine/app/options.h"
#include "engine/base/errors.h"
#include "engine/content/prefs.h"
#include "engine/engine.h"

namespace engine::test {
namespace {

TestEngine* running = nullptr;  // the newest

}  // namespace

TestEngine::TestEngine(const std::function<void(EngineOptions&)>& change) {
  _options.contentFolder = FindContentFolder();
  _options.dataFolder = _folder.Path();
  _options.simulatedClock = true;
  if (change) change(_options);
  _engine.emplace(_options);
  running = this;
}

TestEngine::~TestEngine() {
  if (running == this) running = nullptr;
}

TestEngine& TestEngine::Running() {
  if (!running) throw InvalidOperation("No test has an engine now.");
  return *running;
}

void TestEngine::Frames(int count, double seconds) {
  while (count-- > 0) _engine->Frame(seconds, draws);
}

void TestEngine::Seconds(double seconds) {
  for (double passed = 0; passed < seconds - kFrame / 2; passed += kFrame) Frames(1);
}

bool TestEngine::RunUntil(const std::function<bool()>& condition, double seconds) {
  for (double passed = 0; passed <= seconds; passed += kFrame) {
    if (condition()) return true;
    Frames(1);
  }
  return condition();
}

void TestEngine::Restart() {
  _engine.reset();
  _engine.emplace(_options);
}

void TestEngine::RestartWithoutOldState() {
  for (int64_t time : {1, 2}) {
    ThePreferences().Set("stored", time);
    ThePreferences().Commit();
  }
  Restart();
}

}  // namespace engine::test
