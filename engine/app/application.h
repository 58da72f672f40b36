#pragma once
// The program as the system sees it: focus, pause, quit, and what the device offers.

#include <cstdint>
#include <string>

#include "engine/base/event.h"
#include "engine/data/enum.h"

namespace engine {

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

class Application {
 public:
  explicit Application(const EngineOptions& options);

  Event<bool> OnPause;  // true: the player has put the game away
  Event<bool> OnFocus;  // true: it has the focus again
  Event<> OnQuit;       // the last chance to save
  Event<> OnLowMemory;

  // Ends the run after this frame.
  void Quit(int exitCode = 0);
  bool IsQuitting() const { return _quitting; }
  int ExitCode() const { return _exitCode; }

  const std::string& DataFolder() const { return _dataFolder; }
  std::string Version() const;

  Performance performance;
  MemoryUse Memory() const;
  int SystemMemoryMb() const;

  void BeginFrame();

 private:
  std::string _dataFolder;
  bool _quitting = false;
  int _exitCode = 0;
};

}  // namespace engine
