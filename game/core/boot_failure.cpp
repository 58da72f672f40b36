#include "game/core/boot_failure.h"

#include "engine/app/application.h"
#include "engine/app/window.h"
#include "engine/base/errors.h"
#include "engine/engine.h"
#include "engine/ui/make.h"
#include "game/core/ln.h"
#include "game/core/word_ids.h"

namespace core {

void ShowBootFailure(const std::string& stage, const std::exception_ptr& error) {
  if (!engine::TheWindow().IsVisible()) {
    engine::TheApplication().Quit(1);  // the log says why
    return;
  }
  namespace make = engine::make;
  make::Screen("BootFailure", 2000)
      .With(make::Shade(), make::Panel("Message").Width(900).Center().With(
                               make::Text(Ln::Get(WordIDs::boot_failed)),
                               make::Text(stage + ": " + engine::MessageOf(error), "small"),
                               make::Button("Quit", Ln::Get(WordIDs::menu_quit), "danger")
                                   .OnClick(nullptr, [] { engine::TheApplication().Quit(1); })))
      .Build()
      .KeepAcrossScenes();
}

}  // namespace core
