// Pictures of the armed vehicles on Sunset Street: from the front, and as their driver sees them fire.
//
//   armed_pictures FOLDER [UNIT ...]        all of them, or such as "ironpal"

#include <fmt/core.h>

#include "engine/render/cameras/virtual_camera.h"
#include "engine/render/renderer.h"
#include "engine/ui/ui.h"
#include "game/testing/driver.h"
#include "game/testing/street_watch.h"

namespace {

using engine::Node;
using engine::Vec3;

struct QuietRun : engine::test::GameRun {
  QuietRun()
      : GameRun([](engine::EngineOptions& options) {
          options.draws = true;
          options.width = 960, options.height = 540;
        }) {
    engine::TheRenderer().skipsFrames = true;
    game::test::KeepStreetsEmpty();
  }
};

class Sheet {
 public:
  explicit Sheet(std::string folder) : _folder(std::move(folder)) {}

  void Show(const std::string& name) {
    _walker.PutAt({-90, 0, 0}, 90);
    Node& vehicle = _driver.Park("units/" + name, {-80, 0, 0}, 90);
    Node& victim = _driver.Park("units/pico", {-52, 0, 2}, 20);
    _game.Seconds(1);
    _driver.PutBeside(vehicle);
    if (!_driver.GetIn(vehicle)) return fmt::print(stderr, "{}\n", _driver.Where());
    _game.Seconds(1);
    if (engine::TheUi().FindElement("Walk")) {
      _game.finger.Press("Walk");
      _game.finger.Slide({0, 100}, 0.5);
    }
    TakeFromTheFront(name + "_front", vehicle);
    if (_game.finger.IsDown()) _game.finger.Release();

    _driver.Hold("FireSecondary");
    _game.Seconds(0.7);
    _game.Tap("FirePrimary");
    _game.Seconds(0.14);
    Take(name + "_firing");
    _driver.LetGo();
    _game.Seconds(1);
    _game.Tap("Exit");
    vehicle.Destroy();
    victim.Destroy();
  }

 private:
  void Take(const std::string& name) {
    engine::TheRenderer().SavePicture(_folder + "/" + name + ".png");
    _game.engine.Frames(1);
  }

  void TakeFromTheFront(const std::string& name, Node& vehicle) {
    Node& eye = Node::Create("Eye", &vehicle);
    eye.SetLocalPosition({-5, 1.5f, 6});
    eye.LookAt(vehicle.Position());
    eye.AddComponent<engine::VirtualCamera>();
    _game.Seconds(1.2);
    Take(name);
    eye.Destroy();
  }

  std::string _folder;
  QuietRun _game;
  game::test::Walker _walker{_game};
  game::test::Driver _driver{_game, _walker};
};

}  // namespace

int main(int count, char** arguments) {
  if (count < 2) return fmt::print(stderr, "armed_pictures FOLDER [UNIT ...]\n"), 2;
  std::vector<std::string> names(arguments + 2, arguments + count);
  if (names.empty()) names = {"ironpal", "marauder", "tank", "army_helicopter", "police_helicopter"};
  Sheet sheet(arguments[1]);
  for (const std::string& name : names) sheet.Show(name);
}
