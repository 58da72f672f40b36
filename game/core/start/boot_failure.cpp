/*
 * Ends a failed start in one of two ways: with a visible window it puts up a screen that names the
 * stage and the error and offers only to quit, otherwise it quits at once. Both ways out use exit
 * code 1.
 */
#include "game/core/start/boot_failure.h"

#include "engine/app/application.h"
#include "engine/app/window.h"
#include "engine/base/errors.h"
#include "engine/engine.h"
#include "engine/ui/make.h"
#include "game/core/text/ln.h"
#include "game/core/text/word_ids.h"

namespace core {

// Does not ask whether the window is visible; ShowBootFailure does that first.
void MakeBootFailureScreen(const std::string& stage, const std::exception_ptr& error) {
  namespace make = engine::make;
  auto quit = [] { engine::TheApplication().Quit(1); };
  make::Screen("BootFailure", 2000)
      .With(make::Shade(),
            make::Panel("Message").Width(1000).Center().With(
                make::Text(Ln::Get(WordIDs::boot_failed)),
                make::Text(stage + ": " + engine::MessageOf(error), "small"),
                make::Button("Quit", Ln::Get(WordIDs::menu_quit), "danger").OnClick(nullptr, quit)))
      .Build()
      .KeepAcrossScenes();
}

void ShowBootFailure(const std::string& stage, const std::exception_ptr& error) {
  if (engine::TheWindow().IsVisible()) {
    MakeBootFailureScreen(stage, error);
  } else {
    engine::TheApplication().Quit(1);  // the log says why
  }
}

}  // namespace core
