#pragma once
// The program as the system sees it: focus, pause, quit, and what the device offers.

#include <cstdint>
#include <functional>
#include <memory>
#include <string>

#include "engine/base/event.h"
#include "engine/data/enum.h"

namespace engine {

class Window;
class WindowListener;
struct EngineOptions;

// How much of each frame loading in the background may take.
ENGINE_ENUM(LoadingPriority, Low, BelowNormal, Normal, High);
// How much the renderer spends on a picture.
ENGINE_ENUM(QualityLevel, Low, Medium, High, Ultra);

// What the game asks of the device. Whoever works by one of these reads it each frame.
struct Performance {
  LoadingPriority loading = LoadingPriority::BelowNormal;
  int vSync = 1;       // display frames per game frame; 0: don't wait for the display
  int frameRate = -1;  // frames per second at most; -1: no limit
  QualityLevel quality = QualityLevel::High;
  int mipLimit = 0;  // so many of the largest texture levels are left out
};

struct MemoryUse {  // bytes
  int64_t allocated = 0, reserved = 0, heap = 0, graphics = 0;
};

class Application : public Tracked {
 public:
  Application(const EngineOptions& options, Window& window);
  ~Application();

  Event<bool> OnPause;  // true: the player has put the game away
  Event<bool> OnFocus;  // true: it has the focus again
  Event<> OnQuit;       // the last chance to save
  Event<> OnLowMemory;
  Event<const std::string&> OnNotOpened;  // an address or a folder that no program of this device takes

  // Ends the run after this frame.
  void Quit(int exitCode = 0);
  bool IsQuitting() const { return _quitting; }
  int ExitCode() const { return _exitCode; }
  bool HasFocus() const { return _focused; }
  bool IsPaused() const { return _paused; }

  const std::string& DataFolder() const { return _dataFolder; }
  std::string Version() const;

  Performance performance;
  MemoryUse Memory() const;
  int SystemMemoryMb() const;
  float BatteryLevel() const;          // 0 to 1; negative: unknown
  void SetSleepAllowed(bool allowed);  // false: the screen stays on
  // From now on the device says that it has this; for tests of what depends on it.
  void PretendDevice(int memoryMb, float battery);

  // --- what leaves the game ---
  // Only https addresses are opened, and no shell sees them. False when it was refused or could not be
  // opened.
  bool OpenUrl(const std::string& url);
  // Where a phone shows its share sheet, the desktop shows the file in its folder and holds the text ready to
  // paste. Without a program for folders, OnNotOpened names the folder.
  void Share(const std::string& text, const std::string& url, const std::string& file);
  // Hands an address or a folder to the system; without a window it only writes a line to the log.
  // Replaceable.
  std::function<bool(const std::string& target)> opener;
  // Writes the next frame as a PNG file; a plain name goes into the data folder. False when nothing is drawn.
  bool CaptureScreen(const std::string& file);

  // What the system says of the program; the window calls these, and so do tests.
  void SetFocused(bool focused);
  void SetPaused(bool paused);

  void BeginFrame();

 private:
  bool Open(const std::string& target);
  void WatchMemory();

  std::string _dataFolder;
  std::unique_ptr<WindowListener> _listener;
  bool _quitting = false, _focused = true, _paused = false;
  int _exitCode = 0, _forcedQuality = -1;
  int _memoryMb = 0;  // what a test pretends
  float _battery = -1;
  bool _pretends = false, _watchesMemory = false, _memoryIsLow = false;
  double _nextWatch = 0;
};

}  // namespace engine
