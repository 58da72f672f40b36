/*
 * Drives the game from its options to its exit code. Run tries the picture files, begins the run
 * record and catches the signals before RunGame builds the engine and starts the first scene. From
 * then on each turn of the loop handles an asked end or a pause, or else works out the frame's
 * length, orders the pictures that are due and runs one frame. A signal sets a flag, which the
 * loop turns into an orderly quit.
 */
#include "engine/app/run.h"

#include <unistd.h>

#include <cerrno>
#include <chrono>
#include <csignal>
#include <cstring>
#include <ctime>
#include <filesystem>
#include <fstream>
#include <sstream>
#include <thread>

#include "engine/app/application.h"
#include "engine/app/frame_pacer.h"
#include "engine/app/options.h"
#include "engine/app/run_record.h"
#include "engine/app/window.h"
#include "engine/audio/audio.h"
#include "engine/base/clock.h"
#include "engine/base/errors.h"
#include "engine/base/log.h"
#include "engine/content/content.h"
#include "engine/render/renderer.h"

namespace engine {
namespace {

constexpr double kSimulatedFrame = 1.0 / 30;  // seconds
constexpr int kCoveredFrameRate = 1000;       // a load goes on a step a frame; few of these frames are drawn
constexpr unsigned kLongestEnd = 20;          // s after a signal
constexpr auto kPausedNap = std::chrono::milliseconds(50);

volatile std::sig_atomic_t endAsked = 0;
// The end is noted at once, and the first one counts, so the Quit that Run notes later does not
// replace Asked.
void AskForEnd(int signal) {
  endAsked = 1;
  RunRecord::End(RunEnd::Asked, signal);
  alarm(kLongestEnd);            // a driver that hangs does not keep the program alive
  std::signal(signal, SIG_DFL);  // a second time ends at once
}

// Of this process, from the moment the system started it.
double SecondsSinceStart() {
  std::ifstream file("/proc/self/stat");
  std::string text((std::istreambuf_iterator<char>(file)), std::istreambuf_iterator<char>());
  // The program's name stands in brackets and may itself hold spaces or brackets, so counting
  // starts after the last one. The first field there is number 3; the loop skips 19 and the next,
  // 22, is the start in clock ticks since boot.
  std::istringstream fields(text.substr(text.rfind(')') + 1));
  std::string skipped;
  for (int i = 3; i < 22; ++i) fields >> skipped;
  double ticks = 0;
  fields >> ticks;
  timespec now{};
  clock_gettime(CLOCK_BOOTTIME, &now);
  return double(now.tv_sec) + double(now.tv_nsec) * 1e-9 - ticks / double(sysconf(_SC_CLK_TCK));
}

// So that nobody waits minutes for a picture that can't be written.
void CheckWritable(const std::string& file) {
  std::error_code ignored;
  std::filesystem::create_directories(std::filesystem::path(file).parent_path(), ignored);
  const bool isNew = !std::filesystem::exists(file, ignored);
  errno = 0;
  // Appending leaves a picture that is already there untouched, and a file made just for this test
  // goes away again.
  if (!std::ofstream(file, std::ios::app))
    throw IoError("--picture: " + file + " can't be written: " + std::strerror(errno) + ".");
  if (isNew) std::filesystem::remove(file, ignored);
}

// Takes the name by value, since the coroutine may outlive the caller's string. Nobody awaits it,
// so a failure has to be handled in here.
Task<> ShowFirstScene(std::string name) {
  ContentHandle<LoadedScene> handle = TheContent().LoadScene(name);
  try {
    LoadedScene* scene = co_await handle.Wait();
    scene->Activate();
  } catch (...) {
    LogError("the start of the game", std::current_exception());
    TheApplication().Quit(1);
  }
}

}  // namespace

void OpenFirstScene(const char* name) { ShowFirstScene(name).Forget(); }

static int RunGame(const RunOptions& options) {
  if (!options.verbose) log::SetConsoleLevel(log::Level::Warning);

  Engine engine(options.engine);
  if (!options.recording.empty()) TheAudio().RecordTo(options.recording);
  Application& application = TheApplication();
  application.OnFocus.Add(RunRecord::SetFocus);
  OpenFirstScene(options.scene.empty() ? kFirstScene : options.scene.c_str());

  FramePacer pacer;
  bool hasDrawn = false;
  auto picture = options.pictures.begin();
  while (!application.IsQuitting()) {
    if (endAsked) {
      application.Quit();
      break;
    }
    if (application.IsPaused()) {
      // Events still have to be read, or the one that ends the pause would never arrive.
      TheWindow().PumpEvents();
      std::this_thread::sleep_for(kPausedNap);
      continue;
    }
    bool waits = TheWindow().IsVisible() && application.performance.vSync > 0;
    int frameRate = TheRenderer().isCovered ? kCoveredFrameRate : application.performance.frameRate;
    double seconds = options.engine.simulatedClock ? kSimulatedFrame : pacer.WaitForNext(frameRate, waits);
    double now = TheClock().UnscaledTime() + seconds;
    // A fast run only draws what somebody will see.
    bool draws = !options.engine.simulatedClock || TheWindow().IsVisible();
    // Follows the order of the list. With the clock at 0.98 s and a step of 0.033 s, now is 1.013
    // s and a picture for 1.0 s is due in this frame, which is then drawn even when nobody
    // watches.
    for (; picture != options.pictures.end() && picture->at <= now; ++picture) {
      if (!TheRenderer().SavePicture(picture->file))
        log::Error("[Run] {} could not be saved.", picture->file);
      log::Info("[Run] {} at {:.1f} s", picture->file, now);
      draws = true;
    }
    engine.Frame(seconds, draws);
    if (!hasDrawn && !options.engine.simulatedClock && TheRenderer().IsDrawing()) {
      hasDrawn = true;
      log::Info("[Run] The first picture stood after {:.2f} s.", SecondsSinceStart());
    }
    if (options.stopAfter >= 0 && now >= options.stopAfter) application.Quit();
  }
  // Lost pictures turn a success into 1 but don't hide another exit code.
  return application.ExitCode() == 0 && TheRenderer().HasLostPictures() ? 1 : application.ExitCode();
}

int Run(const RunOptions& options) {
  for (const RunOptions::Picture& picture : options.pictures) CheckWritable(picture.file);
  // Stands outside the try block, so its page is still there when the catch notes the error.
  RunRecord record(options.engine.dataFolder);
  for (int signal : {SIGINT, SIGTERM, SIGHUP}) std::signal(signal, AskForEnd);
  std::signal(SIGXFSZ, SIG_IGN);  // a file that may not grow is told as a full disk is
  try {
    const int exitCode = RunGame(options);
    RunRecord::End(RunEnd::Quit, exitCode);
    return exitCode;
  } catch (...) {
    RunRecord::End(RunEnd::Error, 0, MessageOf(std::current_exception()).c_str());
    throw;
  }
}

}  // namespace engine
