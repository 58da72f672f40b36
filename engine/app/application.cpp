/*
 * Carries the system's news to the game and the game's wishes to the device. Window events arrive
 * through Listener at SetFocused, SetPaused, Quit and OnLowMemory; the first three note the new
 * state, raise their event under Guard, and on loss of focus or on a pause then commit the
 * preferences. BeginFrame passes the vertical sync on to the window and looks after the free
 * memory. OpenUrl and Share both end in Open, which raises OnNotOpened when the opener fails.
 */
#include "engine/app/application.h"

#include <SDL2/SDL_clipboard.h>
#include <SDL2/SDL_video.h>
#include <malloc.h>
#include <unistd.h>

#include <cstdio>
#include <filesystem>
#include <fstream>

#include "engine/app/opener.h"
#include "engine/app/window.h"
#include "engine/base/clock.h"
#include "engine/base/errors.h"
#include "engine/base/log.h"
#include "engine/content/prefs.h"
#include "engine/engine.h"
#include "engine/render/renderer.h"

namespace engine {
namespace {

constexpr double kMemoryWatchInterval = 5;                 // seconds
constexpr double kLowMemory = 0.03, kEnoughMemory = 0.06;  // of all there is

// Registered for as long as it lives, so both the application and the window must outlive it.
class Listener : public WindowListener {
 public:
  Listener(Application& application, Window& window) : _application(application), _window(window) {
    _window.AddListener(*this);
  }
  ~Listener() override { _window.RemoveListener(*this); }
  void OnFocusChanged(bool focused) override { _application.SetFocused(focused); }
  void OnPauseChanged(bool paused) override { _application.SetPaused(paused); }
  void OnQuitAsked() override { _application.Quit(); }
  void OnLowMemory() override { _application.OnLowMemory(); }

 private:
  Application& _application;
  Window& _window;
};

// The share of the machine's memory that is still to be had; 1 when unknown.
double FreeMemory() {
  std::ifstream file("/proc/meminfo");
  std::string name, unit;
  double kilobytes = 0, total = 0, free = -1;
  // A line such as "MemTotal: 16000 kB" gives name and number; getline then takes the unit and the
  // line's end.
  while (file >> name >> kilobytes && std::getline(file, unit)) {
    if (name == "MemTotal:") total = kilobytes;
    if (name == "MemAvailable:") free = kilobytes;
  }
  return total > 0 && free >= 0 ? free / total : 1;
}

// The first battery whose charge can be read counts: a capacity of 85 gives 0.85. Errors of the
// directory search end it instead of throwing.
float ReadBattery() {
  std::error_code error;
  for (std::filesystem::directory_iterator it("/sys/class/power_supply", error), end; !error && it != end;
       it.increment(error)) {
    std::string type;
    std::ifstream(it->path() / "type") >> type;
    float percent = -1;
    if (type == "Battery" && std::ifstream(it->path() / "capacity") >> percent) return percent / 100;
  }
  return -1;
}

}  // namespace

Application::Application(const EngineOptions& options, Window& window)
    : _dataFolder(options.dataFolder),
      _listener(std::make_unique<Listener>(*this, window)),
      _forcedQuality(options.quality),
      _watchesMemory(!options.simulatedClock) {
  if (options.hasWindow) {
    opener = OpenOnDesktop;
  } else {
    opener = [](const std::string& target) {
      log::Info("[Application] There is no window to open {} from.", target);
      return false;
    };
  }
}
// Stands here, where WindowListener is a complete type, as unique_ptr needs to delete it.
Application::~Application() = default;

// The first call wins: a later one, even from a listener of OnQuit, neither changes the exit code
// nor raises the event again.
void Application::Quit(int exitCode) {
  if (_quitting) return;
  _quitting = true;
  _exitCode = exitCode;
  Guard("the end of the run", [&] { OnQuit(); });
}

void Application::SetFocused(bool focused) {
  if (_focused == focused) return;
  _focused = focused;
  Guard("a change of focus", [&] { OnFocus(focused); });
  // After the listeners, so that what they set is written too.
  if (!focused) ThePreferences().Commit();
}

void Application::SetPaused(bool paused) {
  if (_paused == paused) return;
  _paused = paused;
  Guard("a pause", [&] { OnPause(paused); });
  if (paused) ThePreferences().Commit(true);  // the system may end us without another word
}

void Application::BeginFrame() {
  // Set anew here, so a quality from the options outlasts whatever the game has chosen since.
  if (_forcedQuality >= 0) performance.quality = QualityLevel(_forcedQuality);
  TheWindow().SetVSync(performance.vSync);
  if (_watchesMemory) WatchMemory();
}

// Warns once per shortage. Free memory of 2 %, 4 % and 2 % gives one warning, as 4 % is not above
// the 6 % that arm it again; 2 %, 7 % and 2 % give two.
void Application::WatchMemory() {
  double now = TheClock().RealTime();
  if (now < _nextWatch) return;
  _nextWatch = now + kMemoryWatchInterval;
  double free = FreeMemory();
  if (!_memoryIsLow && free < kLowMemory) {
    _memoryIsLow = true;
    log::Warning("[Application] The machine is running out of memory.");
    Guard("low memory", [&] { OnLowMemory(); });
  } else if (free > kEnoughMemory) {
    _memoryIsLow = false;
  }
}

std::string Application::Version() const { return "0.1.0"; }

MemoryUse Application::Memory() const {
  MemoryUse use;
  // statm counts in pages, first the whole address space and then what is resident: 1000 pages of
  // 4096 bytes are 4096000. Without it both stay 0.
  if (std::FILE* file = std::fopen("/proc/self/statm", "r")) {
    long long total = 0, resident = 0;
    if (std::fscanf(file, "%lld %lld", &total, &resident) == 2) {
      use.reserved = total * sysconf(_SC_PAGESIZE);
      use.allocated = resident * sysconf(_SC_PAGESIZE);
    }
    std::fclose(file);
  }
  // Large blocks lie outside the heap proper, or in it, by what was freed before.
  const struct mallinfo2 blocks = mallinfo2();
  use.heap = int64_t(blocks.uordblks + blocks.hblkhd);
  return use;
}

int Application::SystemMemoryMb() const {
  if (_pretends) return _memoryMb;
  return int(int64_t(sysconf(_SC_PHYS_PAGES)) * sysconf(_SC_PAGESIZE) / (1 << 20));
}

float Application::BatteryLevel() const { return _pretends ? _battery : ReadBattery(); }

void Application::PretendDevice(int memoryMb, float battery) {
  _pretends = true;
  _memoryMb = memoryMb;
  _battery = battery;
}

void Application::SetSleepAllowed(bool allowed) {
  if (!TheWindow().IsVisible()) return;
  allowed ? SDL_EnableScreenSaver() : SDL_DisableScreenSaver();
}

bool Application::OpenUrl(const std::string& url) {
  // A refused address reaches neither the opener nor OnNotOpened.
  if (!IsSafeUrl(url)) {
    log::Warning("[Application] This address is not opened, as it is not a plain https one: {}", url);
    return false;
  }
  return Open(url);
}

bool Application::Open(const std::string& target) {
  if (opener(target)) return true;
  OnNotOpened(target);
  return false;
}

void Application::Share(const std::string& text, const std::string& url, const std::string& file) {
  std::filesystem::path path(file);
  // A missing file is refused before the clipboard is touched.
  if (!std::filesystem::exists(path)) throw IoError("There is no file " + file + " to share.");
  if (TheWindow().IsVisible()) SDL_SetClipboardText((url.empty() ? text : text + ' ' + url).c_str());
  Open(std::filesystem::absolute(path.parent_path()).string());
}

bool Application::CaptureScreen(const std::string& file) {
  std::filesystem::path path(file);
  return TheRenderer().SavePicture((path.is_absolute() ? path : _dataFolder / path).string(), false);
}

}  // namespace engine
