// The game for whoever has neither phone nor screen: fingers by their numbers, keys and mouse, a simulated clock that
// stands still between two commands, and pictures. Reads commands, several to a line after ";".
//
//   thumbs [WIDTH HEIGHT] [new | level N | step ID | from FOLDER]    he has everything; or begins as a new player; or comes
//                                    back at that level, at a step of the story as m10_fitz, or to the
//                                    preferences.json that lies there
//   park units/gull -260 120 90      such a vehicle stands there (x, z, degrees), and he at its door
//   put -120 20 0                    he stands there and looks that way
//   face; wanted                     he turns to the nearest person; the police come
//   down 1 Gas                       finger 1 comes down on what has this name, or at a pixel: down 1 640 360
//   to 1 700 300; by 1 0 -60         it slides there, or by so much, within 0.2 s
//   up 1; tap Enter; tap 640 360     each button that a finger presses is told
//   hold W LeftShift; free W LeftShift; key E    keys of engine/input/keys.h; key presses one for a moment
//   stick left 0 1                   the gamepad's stick stands there from now on
//   look 90 -10                      the mouse moves so many pixels to the right and up
//   click 640 360                    a click with the free mouse
//   go 20 [through]                  he follows the line on the ground for so long, and stops at its end or doesn't
//   bake                             beside the pizzeria's door he goes in and serves one pizza
//   restart                          he quits and comes back another time
//   language de                      of all texts from now on
//   wait 2.5; shot out/a.png; say    when and where he is

#include <fmt/core.h>

#include <filesystem>
#include <iostream>
#include <sstream>

#include "engine/base/clock.h"
#include "engine/base/errors.h"
#include "engine/data/enum.h"
#include "engine/input/input.h"
#include "engine/render/renderer.h"
#include "engine/testing/game_run.h"
#include "engine/ui/controls.h"
#include "engine/ui/ui.h"
#include "game/core/settings/settings_provider.h"
#include "game/core/start/provider_container.h"
#include "game/npc/spawning/spawn_manager.h"
#include "game/npc/units/human_bot_unit.h"
#include "game/player/player_handler.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/services/adverts/house/house_adverts.h"
#include "game/shop/offers/game_start_offers_handler.h"
#include "game/state/modes/game_machine.h"
#include "game/testing/driver.h"
#include "game/testing/jobs/cook.h"
#include "game/testing/saved_game.h"
#include "game/testing/story/story_player.h"
#include "game/testing/story/wayfinder.h"

namespace {

using Kind = engine::InputEvent::Kind;

using engine::Vec2;
using engine::Vec3;

// Stands beside what a finger lands on, and tells that it was pressed.
struct Witness : engine::Component {
  void OnCreated() override {
    auto tell = [this] { fmt::print("pressed {}\n", GetNode().name); };
    if (auto* button = GetNode().GetComponent<engine::Button>()) button->OnClick.Add(this, tell);
    if (auto* button = GetNode().GetComponent<engine::HoldButton>()) button->OnDown.Add(this, tell);
  }
};

class Thumbs {
 public:
  // At level 0 he is new.
  Thumbs(int width, int height, std::optional<int> level, const std::string& step, const std::string& from)
      : _run([&](engine::EngineOptions& options) {
          options.draws = true, options.width = width, options.height = height;
          if (!from.empty())
            std::filesystem::copy(from + "/preferences.json", options.dataFolder + "/preferences.json");
        }) {
    if (!from.empty()) {
      services::HouseAdverts::isOpen = shop::GameStartOffersHandler::isOpen = true;
      return;
    }
    if (!step.empty()) {
      const int mission = std::stoi(step.substr(1));
      game::test::SavedGame::BeforeMission(mission).Store();
      game::test::StoryPlayer::BeginAt(mission - 1);
      game::test::StoryPlayer(_run).PlayUntil(step);
      return;
    }
    if (level) {
      if (*level == 0) {
        game::test::BeginAsNewPlayer();
      } else {
        game::test::SavedGame save = game::test::SavedGame::BeforeMission(*level);
        save.level = *level;
        save.Store();
      }
      services::HouseAdverts::isOpen = shop::GameStartOffersHandler::isOpen = true;
      return;
    }
    game::test::SavedGame::Armed().Store();
    Driver();
  }

  void Do(const std::string& command) {
    engine::TheRenderer().skipsFrames = true;  // but those of which a picture is taken
    std::istringstream words(command);
    std::string verb;
    words >> verb;
    if (verb == "park") {
      std::string unit;
      float x = 0, z = 0, yaw = 0, y = 0;
      words >> unit >> x >> z >> yaw >> y;
      Driver().PutBeside(Driver().Park(unit, {x, y, z}, yaw));
    } else if (verb == "put") {
      float x = 0, z = 0, yaw = 0, y = 0;
      words >> x >> z >> yaw >> y;
      Driver();
      _walker->PutAt({x, y, z}, yaw);
    } else if (verb == "face") {
      Driver();
      const Vec3 feet = _walker->Feet();
      const npc::HumanBotUnit* nearest = nullptr;
      for (const auto& unit : scene::GamePlayHandler::Instance->Find<npc::SpawnManager>()->Npc.Spawned()) {
        if (!unit->IsActive() || unit->IsKnockedDown()) continue;
        if (!nearest || Vec3::Distance(unit->Position(), feet) < Vec3::Distance(nearest->Position(), feet))
          nearest = &*unit;
      }
      if (!nearest) return;
      const Vec3 way = nearest->Position() - feet;
      _walker->PutAt(feet, std::atan2(way.x, way.z) * engine::kRadToDeg);
    } else if (verb == "wanted") {
      scene::GamePlayHandler::Instance->Machine->Wanted();
    } else if (verb == "down") {
      const int number = Number(words);
      Finger(number).Press(Watched(Place(words)));
    } else if (verb == "to" || verb == "by") {
      auto& finger = Finger(Number(words));
      const Vec2 from = finger.At();
      if (verb == "to") {
        finger.Slide(Place(words) - from);
      } else {
        Vec2 way;
        words >> way.x >> way.y;
        finger.Slide({way.x, -way.y});
      }
    } else if (verb == "up") {
      Finger(Number(words)).Release();
    } else if (verb == "tap") {
      _run.finger.Tap(Watched(Place(words)));
    } else if (verb == "hold" || verb == "free") {
      for (std::string name; words >> name;) SetKey(name, verb == "hold");
    } else if (verb == "key") {
      std::string name;
      words >> name;
      SetKey(name, true);
      Wait(0.1);
      SetKey(name, false);
      Wait(0.1);
    } else if (verb == "stick") {
      std::string side;
      Vec2 to;
      words >> side >> to.x >> to.y;
      ((engine::WindowListener&)engine::TheInput()).OnPadStick(side == "right", to);
    } else if (verb == "look") {
      Vec2 way;
      words >> way.x >> way.y;
      constexpr int kFrames = 10;
      for (int i = 0; i < kFrames; ++i) {
        engine::TheInput().Feed({.kind = Kind::MouseMove, .position = _mouse, .delta = way / kFrames});
        _run.engine.Frames(1);
      }
    } else if (verb == "click") {
      _mouse = Place(words);
      engine::TheInput().Feed({.kind = Kind::MouseMove, .position = _mouse, .delta = {1, 0}});
      _run.engine.Frames(2);
      for (bool isDown : {true, false}) {
        SetKey("MouseLeft", isDown);
        if (!isDown || !engine::TheInput().IsMouseCaptured()) {
          engine::TheInput().Feed({.kind = isDown ? Kind::TouchDown : Kind::TouchUp,
                                   .finger = engine::InputEvent::kMouse,
                                   .position = _mouse});
        }
        _run.engine.Frames(3);
      }
    } else if (verb == "go") {
      double seconds = 0;
      std::string through;
      words >> seconds >> through;
      Go(seconds, !through.empty());
    } else if (verb == "bake") {
      _run.engine.draws = false;
      game::test::Cook cook(_run);
      fmt::print("{}\n", (cook.Job().IsActive() || cook.BeginWork()) && cook.MakePizza() ? "served"
                                                                                         : "it went wrong");
      _run.engine.draws = true;
    } else if (verb == "restart") {
      _fingers.clear(), _driver.reset(), _walker.reset();
      _run.Restart();
    } else if (verb == "language") {
      std::string code;
      words >> code;
      core::ProviderContainer::Instance->SettingsProvider->SetLanguage(code);
    } else if (verb == "wait") {
      double seconds = 0;
      words >> seconds;
      Wait(seconds);
    } else if (verb == "shot") {
      std::string path;
      words >> path;
      _run.engine.Frames(2);
      engine::TheRenderer().SavePicture(path);
      _run.engine.Frames(1);
    } else if (verb == "say") {
      fmt::print("minute {:.1f}{}\n", engine::TheClock().Time() / 60, _driver ? ", " + _driver->Where() : "");
    } else if (!verb.empty()) {
      fmt::print("unknown: {}\n", verb);
    }
  }

 private:
  static int Number(std::istream& words) {
    int number = 0;
    words >> number;
    return number;
  }
  engine::test::Finger& Finger(int number) {
    return _fingers.try_emplace(number, _run.engine, 100 + number).first->second;
  }
  // Of an element, or a pixel from the upper left corner as pictures have them.
  static Vec2 Place(std::istream& words) {
    std::string first;
    words >> first;
    if (float y = 0; words >> y) return {std::stof(first), engine::TheUi().ScreenSize().y - y};
    return engine::TheUi().TapPoint(first);
  }
  static Vec2 Watched(Vec2 pixels) {
    engine::Node* pressed = engine::TheUi().PressedBy(pixels);
    if (pressed && !pressed->GetComponent<Witness>()) pressed->AddComponent<Witness>();
    return pixels;
  }
  static void SetKey(const std::string& name, bool isDown) {
    engine::Key key{};
    if (!engine::ParseEnum(name, key)) throw engine::ArgumentError("There is no key " + name + ".");
    engine::TheInput().Feed({.kind = isDown ? Kind::KeyDown : Kind::KeyUp, .key = key});
  }
  void Wait(double seconds) {
    _run.engine.draws = false;  // drawing is what takes the time
    _run.Seconds(seconds);
    _run.engine.draws = true;
  }

  // He who stands on the street, once there is one.
  game::test::Driver& Driver() {
    if (!_driver) _driver.emplace(_run, _walker ? *_walker : _walker.emplace(_run));
    return *_driver;
  }

  void Go(double seconds, bool through) {
    Driver();
    game::test::Wayfinder way(_run, *_walker, *_driver);
    _run.engine.draws = false;
    const double end = engine::TheClock().UnscaledTime() + seconds;  // a window may open on the way
    while (engine::TheClock().UnscaledTime() < end && way.Target()) {
      const auto path = way.Way();
      if (!through && game::test::Wayfinder::LengthOf(path) < 2) break;
      _driver->Vehicle() ? way.DriveAlong(path, 60, through ? 45 : 0) : way.WalkAlong(path);
    }
    if (_driver->Vehicle() && !through) _driver->Stop(3);
    way.LetGo();
    _run.engine.draws = true;
  }

  engine::test::GameRun _run;
  std::optional<game::test::Walker> _walker;
  std::optional<game::test::Driver> _driver;
  std::map<int, engine::test::Finger> _fingers;
  Vec2 _mouse{640, 360};
};

}  // namespace

int main(int count, char** words) {
  std::vector<std::string> options(words + 1, words + count);
  int width = 1280, height = 720;
  std::optional<int> level;
  std::string from, step;
  for (size_t i = 0; i < options.size(); ++i) {
    const bool hasNext = i + 1 < options.size();
    if (options[i] == "new") {
      level = 0;
    } else if (options[i] == "level" && hasNext) {
      level = std::max(1, std::atoi(options[++i].c_str()));
    } else if (options[i] == "step" && hasNext) {
      step = options[++i];
    } else if (options[i] == "from" && hasNext) {
      from = options[++i];
      engine::test::GameRun::prepareData = nullptr;
    } else if (hasNext) {
      width = std::atoi(options[i].c_str()), height = std::atoi(options[i + 1].c_str());
      ++i;
    }
  }
  Thumbs thumbs(width, height, level, step, from);
  fmt::print("ready\n");
  for (std::string line; std::getline(std::cin, line);) {
    std::istringstream commands(line);
    for (std::string command; std::getline(commands, command, ';');) {
      try {
        thumbs.Do(command);
      } catch (const std::exception& problem) {
        fmt::print("{}: {}\n", command, problem.what());
      }
    }
    fmt::print("done\n");
    std::fflush(stdout);
  }
}
