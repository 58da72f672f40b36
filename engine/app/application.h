#pragma once
// The program as the system sees it: focus, pause, quit, and what the device offers.

#include <string>

#include "engine/base/event.h"

namespace engine {

struct EngineOptions;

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

  void BeginFrame();

 private:
  std::string _dataFolder;
  bool _quitting = false;
  int _exitCode = 0;
};

}  // namespace engine
