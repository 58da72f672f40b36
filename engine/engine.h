#pragma once
// The running engine: it owns every part and runs the frame. Features reach the parts by the functions below, so
// that a test can start a fresh engine with a simulated clock.

#include <functional>
#include <memory>
#include <string>

namespace engine {

class Application;
class Audio;
class Clock;
class Content;
class Input;
class Navigation;
class Physics;
class Preferences;
class Renderer;
class Rng;
class Routines;
class Scenes;
class Scheduler;
class Tweens;
class Ui;
class Window;

struct EngineOptions {
  std::string contentFolder = "content";
  std::string dataFolder;  // preferences, log, pictures
  bool draws = false;      // without it nothing needs a graphics context
  bool hasWindow = false;  // else it draws off screen
  int width = 1280, height = 720;
  int quality = -1;                       // the level (0 to 3) whatever the game sets; -1: the game's
  bool simulatedClock = false;            // time passes by the frames alone
  long long simulatedStart = 1767225600;  // its date, in Unix seconds
  unsigned long long seed = 1;
};

class Engine {
 public:
  explicit Engine(const EngineOptions& options);
  ~Engine();
  Engine(const Engine&) = delete;
  Engine& operator=(const Engine&) = delete;

  // One frame that lasts so long:
  //   clocks, input, what other threads and loads have brought
  //   for each physics step due: components, the step itself, contacts, routines and tasks that wait for it
  //   components' updates, tasks, routines, tweens
  //   animation, components' late updates, layout of the interface
  //   sound, drawing, end-of-frame waits, deletion of what was destroyed
  // Without drawing, pictures are neither made nor saved.
  void Frame(double seconds, bool draws = true);
  // For diagnostics: called at the moments of a frame, by name.
  static inline void (*onPhase)(const char* phase) = nullptr;

  struct Parts;

 private:
  std::unique_ptr<Parts> _parts;
};

// The parts of the running engine; InvalidOperation when none runs. Include the part's own header to use it.
Application& TheApplication();  // engine/app/application.h
Audio& TheAudio();              // engine/audio/audio.h
Clock& TheClock();              // engine/base/clock.h
Content& TheContent();          // engine/content/content.h
Input& TheInput();              // engine/input/input.h
Navigation& TheNavigation();    // engine/nav/navigation.h
Physics& ThePhysics();          // engine/physics/physics.h
Preferences& ThePreferences();  // engine/content/prefs.h
Renderer& TheRenderer();        // engine/render/renderer.h
Rng& TheRandom();               // engine/base/rng.h
Routines& TheRoutines();        // engine/async/routine.h
Scenes& TheScenes();            // engine/scene/scene.h
Tweens& TheTweens();            // engine/anim/tween.h
Ui& TheUi();                    // engine/ui/ui.h
Window& TheWindow();            // engine/app/window.h

}  // namespace engine
