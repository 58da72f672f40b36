#pragma once
// For tests of saved state: a fresh engine on a simulated clock with an empty data folder.

#include <gtest/gtest.h>

#include <algorithm>
#include <string>
#include <vector>

#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/content/prefs.h"
#include "engine/data/base64.h"
#include "engine/engine.h"
#include "engine/testing/temp_folder.h"
#include "game/state/storage/storage_save_scheduler.h"

namespace state {

class StateFixture : public testing::Test {
 protected:
  StateFixture() : _engine(Options(_folder)) {
    StorageSaveScheduler::Reset();  // the clock begins anew
  }
  // What the test expects of them it takes out.
  void TearDown() override { EXPECT_TRUE(_errors.empty()) << _errors.front(); }

  static std::string Stored(const std::string& key) {
    return engine::DecodeBase64(engine::ThePreferences().GetText(key));
  }
  static void Store(const std::string& key, const std::string& json) {
    engine::ThePreferences().Set(key, engine::EncodeBase64(json));
  }
  // In frames of a quarter of a second: game time leaves out what a frame lasts longer than that.
  void Pass(double seconds) {
    for (; seconds > 0; seconds -= 0.25) {
      _engine.Frame(std::min(seconds, 0.25));
      StorageSaveScheduler::Update();
    }
  }

  engine::test::TempFolder _tempFolder;
  std::string _folder = _tempFolder / "data";
  engine::Engine _engine;
  std::vector<std::string> _errors;

 private:
  static engine::EngineOptions Options(const std::string& folder) {
    engine::EngineOptions options;
    options.dataFolder = folder;
    options.simulatedClock = true;
    return options;
  }
  engine::log::Listener _listener{[this](engine::log::Level level, std::string_view text) {
    if (level == engine::log::Level::Error) _errors.emplace_back(text);
  }};
};

}  // namespace state
