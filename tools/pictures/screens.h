#pragma once
// What programs that take pictures of screens share: the game at the size that was asked for, and pictures that are looked
// over for faults. Their arguments: FOLDER [WIDTH HEIGHT [LANGUAGE]], as "de"
//
//   pictures::Screens screens(count, arguments);
//   screens.run.Tap("Play");
//   screens.Shoot("wheel", 1);  // a second later

#include <fmt/core.h>

#include <cstdlib>
#include <string>
#include <utility>

#include "engine/render/renderer.h"
#include "engine/testing/game_run.h"
#include "game/core/settings/settings_provider.h"
#include "game/core/start/provider_container.h"
#include "game/testing/screen_languages.h"

namespace pictures {

class Screens {
 public:
  Screens(int count, char** arguments)
      : run([&](engine::EngineOptions& options) {
          if (count != 2 && count != 4 && count != 5) {
            fmt::print(stderr, "{} FOLDER [WIDTH HEIGHT [LANGUAGE]]\n", arguments[0]);
            std::exit(2);
          }
          options.draws = true;
          options.width = count > 2 ? std::atoi(arguments[2]) : 1280;
          options.height = count > 2 ? std::atoi(arguments[3]) : 720;
        }),
        _folder(arguments[1]),
        _language(count > 4 ? arguments[4] : "") {
    engine::TheRenderer().skipsFrames = true;
  }

  void Shoot(const std::string& name, double after = 0) {
    Keep(name, after);
    game::test::TellFaults(run, name);
  }
  void Shoot() { Shoot(fmt::format("{:02}", ++_number)); }

  // Without looking for faults.
  void Keep(const std::string& name, double after = 0) {
    run.Seconds(after);
    if (!_language.empty()) {  // what was written before stays in English
      core::ProviderContainer::Instance->SettingsProvider->SetLanguage(std::exchange(_language, {}));
      run.Seconds(0.1);
    }
    engine::TheRenderer().SavePicture(fmt::format("{}/{}.png", _folder, name));
    run.engine.Frames(1);
  }

  engine::test::GameRun run;

 private:
  const std::string _folder;
  std::string _language;
  int _number = 0;
};

}  // namespace pictures
