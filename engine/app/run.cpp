#include "engine/app/run.h"

#include <chrono>
#include <csignal>
#include <filesystem>
#include <thread>

#include "engine/app/application.h"
#include "engine/app/frame_pacer.h"
#include "engine/app/options.h"
#include "engine/app/window.h"
#include "engine/base/clock.h"
#include "engine/base/errors.h"
#include "engine/base/log.h"
#include "engine/content/content.h"
#include "engine/render/renderer.h"

namespace engine {
namespace {

constexpr double kSimulatedFrame = 1.0 / 30;  // seconds
constexpr auto kPausedNap = std::chrono::milliseconds(50);

volatile std::sig_atomic_t endAsked = 0;
void AskForEnd(int signal) {
  endAsked = 1;
  std::signal(signal, SIG_DFL);  // a second time ends at once
}

Task<> ShowFirstScene() {
  ContentHandle<LoadedScene> handle = TheContent().LoadScene(kFirstScene);
  try {
    LoadedScene* scene = co_await handle.Wait();
    scene->Activate();
  } catch (...) {
    LogError("the start of the game", std::current_exception());
    TheApplication().Quit(1);
  }
}

}  // namespace

void OpenFirstScene() { ShowFirstScene().Forget(); }

int Run(const RunOptions& options) {
  std::signal(SIGINT, AskForEnd);
  std::signal(SIGTERM, AskForEnd);
  if (!options.verbose) log::SetConsoleLevel(log::Level::Warning);

  Engine engine(options.engine);
  Application& application = TheApplication();
  OpenFirstScene();

  FramePacer pacer;
  auto picture = options.pictures.begin();
  while (!application.IsQuitting()) {
    if (application.IsPaused()) {
      TheWindow().PumpEvents();
      std::this_thread::sleep_for(kPausedNap);
      continue;
    }
    bool waits = TheWindow().IsVisible() && application.performance.vSync > 0;
    double seconds = options.engine.simulatedClock
                         ? kSimulatedFrame
                         : pacer.WaitForNext(application.performance.frameRate, waits);
    double now = TheClock().UnscaledTime() + seconds;
    // A fast run only draws what somebody will see.
    bool draws = !options.engine.simulatedClock || TheWindow().IsVisible();
    for (; picture != options.pictures.end() && picture->at <= now; ++picture) {
      std::error_code error;
      std::filesystem::create_directories(std::filesystem::path(picture->file).parent_path(), error);
      if (!TheRenderer().SavePicture(picture->file))
        log::Error("[Run] {} could not be saved.", picture->file);
      log::Info("[Run] {} at {:.1f} s", picture->file, now);
      draws = true;
    }
    engine.Frame(seconds, draws);
    if (endAsked || (options.stopAfter >= 0 && now >= options.stopAfter)) application.Quit();
  }
  return application.ExitCode();
}

}  // namespace engine
