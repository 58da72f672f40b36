#include "engine/engine.h"

#include <malloc.h>

#include <future>

#include "engine/anim/tween.h"
#include "engine/app/application.h"
#include "engine/app/window.h"
#include "engine/async/routine.h"
#include "engine/async/scheduler.h"
#include "engine/audio/audio.h"
#include "engine/base/clock.h"
#include "engine/base/errors.h"
#include "engine/base/log.h"
#include "engine/base/rng.h"
#include "engine/content/content.h"
#include "engine/content/folder_lock.h"
#include "engine/content/prefs.h"
#include "engine/input/input.h"
#include "engine/nav/navigation.h"
#include "engine/net/network.h"
#include "engine/physics/physics.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene.h"
#include "engine/ui/ui.h"

namespace engine {

namespace {

// The log is begun only once the folder is ours, and ends last.
struct DataFolder {
  explicit DataFolder(const std::string& path) : lock(path) {
    if (!path.empty()) log::OpenFile(path);
  }
  ~DataFolder() { log::CloseFile(); }
  FolderLock lock;
};

// Opening the graphics takes as long as reading the content's files, and neither needs the other.
std::future<void> IndexMeanwhile(Content& content, const EngineOptions& options) {
  return options.draws ? std::async(std::launch::async, [&content] { content.AssetKeys(); })
                       : std::future<void>();
}

}  // namespace

// Built from the top, taken down from the bottom.
struct Engine::Parts {
  explicit Parts(const EngineOptions& options)
      : dataFolder(options.dataFolder),
        random(options.seed),
        scheduler(clock),
        routines(clock),
        preferences(options.dataFolder),
        content(options.contentFolder),
        indexing(IndexMeanwhile(content, options)),
        window(options),
        application(options, window),
        input(application, window),
        renderer(options, application, window),
        audio(options, application),
        ui(renderer, input),
        tweens(clock) {
    if (indexing.valid()) indexing.get();
  }
  DataFolder dataFolder;
  Clock clock;
  Rng random;
  Scheduler scheduler;
  Network network;
  Routines routines;
  Preferences preferences;
  Content content;
  std::future<void> indexing;
  Window window;
  Application application;
  Input input;
  Renderer renderer;
  Audio audio;
  Physics physics;
  Navigation navigation;
  Ui ui;
  Tweens tweens;
  Scenes scenes;
};

namespace {

Engine::Parts* running = nullptr;
Engine::Parts& Running() {
  if (!running) throw InvalidOperation("No engine is running.");
  return *running;
}

// Left to itself, the C library soon keeps large freed blocks, of which making models leaves many: a tenth of our memory.
void HandBackLargeBlocks() {
#ifdef __GLIBC__
  mallopt(M_MMAP_THRESHOLD, 5 << 18);  // above a picture of 512 x 512: those come and go by the dozen
  mallopt(M_TRIM_THRESHOLD, 8 << 20);
  mallopt(M_ARENA_MAX, 2);  // or each thread keeps a heap of its own, as large as it has ever needed it
#endif
}

}  // namespace

Engine::Engine(const EngineOptions& options) {
  if (running) throw InvalidOperation("An engine is running already.");
  HandBackLargeBlocks();
  _parts = std::make_unique<Parts>(options);
  running = _parts.get();
  if (options.simulatedClock) _parts->clock.Simulate(options.simulatedStart);
}

Engine::~Engine() {
  // Everything can still reach the engine while it is taken down.
  _parts->scenes.TakeDownAll();
  _parts->routines.StopAll();
  _parts->network.Stop();
  _parts->scheduler.Shutdown();
  _parts->preferences.Commit(true);
  _parts.reset();
  running = nullptr;
}

void Engine::Frame(double seconds, bool draws) {
  Parts& p = *_parts;
  auto phase = [](const char* name) {
    if (onPhase) onPhase(name);
  };
  p.clock.Advance(seconds);
  phase("loopStart");
  p.window.PumpEvents();
  p.application.BeginFrame();
  p.input.BeginFrame();
  p.scheduler.RunPosted();
  phase("earlyUpdate");

  Ticker& ticker = p.scenes.GetTicker();
  ticker.RunStarts();
  int steps = p.clock.TakeSteps();
  if (steps > 0) Guard("the bodies' poses", [&] { p.physics.BeginSteps(); });
  for (; steps > 0; --steps) {
    p.clock.BeginStep();
    ticker.Run(Ticker::kFixedUpdate);
    Guard("a physics step", [&] { p.physics.Step(p.clock.FixedDeltaTime()); });
    p.routines.Run(Routines::Moment::Step);
    p.scheduler.Run(Scheduler::Moment::AfterStep);
    p.clock.EndStep();
  }
  Guard("interpolation", [&] { p.physics.Interpolate(p.clock.StepFraction()); });

  Guard("the interface", [&] { p.ui.HandleInput(); });
  ticker.RunStarts();
  phase("updatePhase");
  ticker.Run(Ticker::kUpdate);
  p.scheduler.Run(Scheduler::Moment::Update);
  p.routines.Run(Routines::Moment::Update);
  p.tweens.Run();

  ticker.Run(Ticker::kAnimation);
  ticker.Run(Ticker::kLateUpdate);
  phase("postLate");
  draws = draws && p.renderer.IsFrameDue();
  Guard("the interface", [&] { p.ui.Layout(draws); });
  phase("willRenderCanvases");

  Guard("sound", [&] { p.audio.Update(); });
  phase("renderBegin");
  if (draws) p.renderer.Draw();
  phase("renderEnd");
  p.routines.Run(Routines::Moment::EndOfFrame);
  p.scheduler.Run(Scheduler::Moment::EndOfFrame);
  p.scenes.Sweep();
  phase("loopEnd");
}

Application& TheApplication() { return Running().application; }
Audio& TheAudio() { return Running().audio; }
Clock& TheClock() { return Running().clock; }
Content& TheContent() { return Running().content; }
Input& TheInput() { return Running().input; }
Navigation& TheNavigation() { return Running().navigation; }
Network& TheNetwork() { return Running().network; }
Physics& ThePhysics() { return Running().physics; }
Preferences& ThePreferences() { return Running().preferences; }
Renderer& TheRenderer() { return Running().renderer; }
Rng& TheRandom() { return Running().random; }
Routines& TheRoutines() { return Running().routines; }
Scenes& TheScenes() { return Running().scenes; }
Tweens& TheTweens() { return Running().tweens; }
Ui& TheUi() { return Running().ui; }
Window& TheWindow() { return Running().window; }

}  // namespace engine
