#include "engine/app/application.h"

#include "engine/engine.h"

namespace engine {

Application::Application(const EngineOptions& options) : _dataFolder(options.dataFolder) {}

void Application::Quit(int exitCode) {
  if (_quitting) return;
  _quitting = true;
  _exitCode = exitCode;
  OnQuit();
}

std::string Application::Version() const { return "0.1.0"; }
void Application::BeginFrame() {}

}  // namespace engine
