#include "engine/testing/game_run.h"

#include <fmt/format.h>

#include "engine/app/application.h"
#include "engine/app/run.h"
#include "engine/base/errors.h"
#include "engine/scene/scene.h"
#include "engine/ui/ui.h"

namespace engine::test {

GameRun::GameRun(const std::function<void(EngineOptions&)>& change) : engine(change) { OpenFirstScene(); }

void GameRun::WaitFor(std::string_view what, const std::function<bool()>& condition, double seconds) {
  bool came = engine.RunUntil([&] { return TheApplication().IsQuitting() || condition(); }, seconds);
  if (came && condition()) return;
  throw InvalidOperation(
      fmt::format("{} before {} came.",
                  came ? std::string("The game has ended") : fmt::format("{} s have passed", seconds), what));
}

void GameRun::WaitForScene(std::string_view name, double seconds) {
  WaitFor(
      fmt::format("the scene {}", name), [&] { return TheScenes().Active().Name() == name; }, seconds);
}

Node& GameRun::WaitForElement(std::string_view name, double seconds) {
  WaitFor(
      name, [&] { return TheUi().FindElement(name) != nullptr; }, seconds);
  return *TheUi().FindElement(name);
}

void GameRun::Tap(std::string_view element) {
  std::string why;
  auto canTap = [&] {
    try {
      TheUi().TapPoint(element);
      return true;
    } catch (const InvalidOperation& error) {
      why = error.what();
      return false;
    }
  };
  if (!engine.RunUntil(canTap, kPatience)) throw InvalidOperation(why);
  finger.Tap(element);
}

void GameRun::Drag(std::string_view element, Vec2 pixels, double seconds) {
  WaitForElement(element);
  finger.Press(element);
  finger.Slide(pixels, seconds);
  finger.Release();
}

void GameRun::Restart() {
  TheApplication().Quit();
  engine.Restart();
  OpenFirstScene();
}

}  // namespace engine::test
